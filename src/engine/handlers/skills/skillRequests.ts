import type { SessionRequest } from '../../../core/state/Session';
import { SKID } from '../../../db/tables/skills/SKID';
import { SkillInfo } from '../../../db/tables/skills/SkillInfo';
import { SHORTEST_WALK } from '../../../entities/control/attackAfterWalk';
import { onceArrived, requestAfterWalk, WALK_ANSWER_MS } from '../../../entities/control/requestAfterWalk';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { getPlayer } from '../../../entities/getPlayer';
import { findPathTo } from '../../../entities/motion/findPathTo';
import { MAX_WALK_CELLS } from '../../../entities/motion/WalkState';
import { NetworkManager } from '../../../network/NetworkManager';
import { PACKET } from '../../../network/packets/PACKET';
import { createRequest, sendRequest } from '../../../network/sendRequest';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { homunculus, mercenary } from '../../../player/company/companions';
import { playerSkills } from '../../../player/skills/skillBooks';
import { Renderer } from '../../../renderer/frame/Renderer';
import { TickTimers } from '../../../renderer/frame/TickTimers';
import { ChangeCart } from '../../../windows/events/carts/ChangeCart';

const { CZ } = PACKET;

const OVERWEIGHT_MESSAGE = 243;

const path = new Int16Array(MAX_WALK_CELLS * 2);

type Cell = [x: number, y: number];

/**
 * Finds the caster: homunculus and mercenary cast their own skills. Returns nothing while the last skill's motion
 * lasts.
 */
function findReadyCaster(skillId: number): Entity | undefined {
    const caster = findCaster(skillId);
    return caster && caster.amotionTick <= Renderer.tick ? caster : undefined;
}

function findCaster(skillId: number): Entity | null | undefined {
    const findCompanion = (GID: number) => (GID ? EntityManager.get(GID) : null);
    if (skillId >= SKID.HOMUN_BEGIN && skillId <= SKID.HOMUN_LAST) return findCompanion(homunculus.id);
    if (skillId >= SKID.MERCENARY_BEGIN && skillId <= SKID.MERCENARY_LAST) return findCompanion(mercenary.id);
    return getPlayer();
}

function findRange(caster: Entity, skillId: number, level: number): number {
    const range = playerSkills.owned.get(skillId)?.attackRange ?? SkillInfo[skillId]?.AttackRange[level - 1];
    return range === undefined ? caster.attack_range : range + 1;
}

const askNothing = () => {};

/**
 * Makes a companion walk until its target is in range, and then use the skill. If the walk doesn't begin in time, the
 * skill isn't used. Each companion can have one waiting skill.
 */
function sendCompanion(companion: Entity, request: SessionRequest, dest: Cell): void {
    const onWalkEnd = () => onceArrived(companion, dest, cast);
    const forget = () => {
        if (companion.onWalkEnd === onWalkEnd) companion.onWalkEnd = askNothing;
    };
    const cast = () => {
        if (companion.onWalkEnd !== onWalkEnd) return;
        forget();
        NetworkManager.sendPacket(request);
    };
    companion.onWalkEnd = onWalkEnd;
    TickTimers.setTimeout(() => companion.walk.total === 0 && forget(), WALK_ANSWER_MS);
    sendRequest(CZ.REQUEST_MOVENPC, { GID: Number(companion.GID), dest });
}

/**
 * Sends a request at once if the caster is in range. Otherwise the caster first walks `cellCount` cells along the path
 * that was found last.
 */
function sendInRange(request: SessionRequest, caster: Entity, cellCount: number): void {
    if (cellCount < SHORTEST_WALK) {
        NetworkManager.sendPacket(request);
        return;
    }
    const dest: Cell = [path[cellCount * 2 - 2], path[cellCount * 2 - 1]];
    if (caster === getPlayer()) requestAfterWalk(request, dest);
    else sendCompanion(caster, request, dest);
}

/**
 * Sends the requests to use skills, for windows, hotkeys and aiming. A caster who is too far away walks into range
 * first.
 */
export const skillRequests = {
    /** Uses a skill on a unit, or on the player if there is no target. */
    useOnTarget(skillId: number, level: number, targetId?: number): void {
        const caster = findReadyCaster(skillId);
        if (!caster) return;
        const target = (targetId && EntityManager.get(targetId)) || caster;
        const cellCount = target === caster ? 1 : findPathTo(target, caster, findRange(caster, skillId, level), path);
        if (cellCount === 0) return;
        if (skillId === SKID.MC_CHANGECART) ChangeCart.onChangeCartSkill();
        const fields = { SKID: skillId, selectedLevel: level, targetID: targetId || Number(getPlayer()?.GID) };
        sendInRange(createRequest(CZ.USE_SKILL, fields), caster, cellCount);
    },

    /** Uses a skill on a cell. Returns true if it is refused because the player carries too much. */
    useOnCell(skillId: number, level: number, xPos: number, yPos: number): boolean {
        const player = getPlayer();
        if (player?.isOverWeight && findCaster(skillId) === player) {
            addChatMessage(OVERWEIGHT_MESSAGE, ChatType.ERROR, { filter: ChatFilter.SKILL_FAIL });
            return true;
        }
        const caster = findReadyCaster(skillId);
        if (!caster || !player) return false;
        const cellCount = findPathTo({ position: [xPos, yPos] }, caster, findRange(caster, skillId, level), path);
        if (cellCount === 0) return false;
        const request = createRequest(CZ.USE_SKILL_TOGROUND, { SKID: skillId, selectedLevel: level, xPos, yPos });
        player.lastSKID = skillId;
        player.lastSkLvl = level;
        sendInRange(request, caster, cellCount);
        return false;
    },
};
