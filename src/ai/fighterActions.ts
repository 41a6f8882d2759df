// The actors that a companion's script sees, and the skills that it uses.

import { Session } from '../core/state/Session';
import { SkillInfo } from '../db/tables/skills/SkillInfo';
import type { Entity } from '../entities/Entity';
import { EntityManager } from '../entities/EntityManager';
import { ObjectTypes } from '../entities/entityTypes';
import { PACKET } from '../network/packets/PACKET';
import { sendRequest } from '../network/sendRequest';
import { homunculus, mercenary } from '../player/company/companions';

/** A companion that looks for the nearest monster finds only those that are nearer than this many cells. */
const ASSIST_REACH = 32;
const MONSTER_TYPES: readonly number[] = [ObjectTypes.TYPE_MOB, ObjectTypes.TYPE_NPC_ABR, ObjectTypes.TYPE_NPC_BIONIC];
const READY_ACTIONS = ['IDLE', 'WALK', 'ATTACK', 'ATTACK2', 'ATTACK3'] as const;
const GROUND_SKILL_ACTIONS: readonly number[] = [0, 1, 4];

function findMonster(id: number): Entity | undefined {
    const entity = id > 0 ? EntityManager.get(id) : null;
    if (!entity || !MONSTER_TYPES.includes(entity.objecttype)) return undefined;
    return !entity.isDead() && entity.isVisible() ? entity : undefined;
}

export const isMonster = (id: unknown): boolean => typeof id === 'number' && findMonster(id) !== undefined;

/**
 * Lists the ids of all actors. It starts with a 0, because lists count from 1 in scripts. A hunter's animals are left
 * out, because their ids are texts.
 */
export function listActors(): number[] {
    const ids = [0];
    EntityManager.forEach(({ GID }) => {
        if (typeof GID === 'number' && GID > 0) ids.push(GID);
    });
    return ids;
}

/** Finds the nearest monster. Of two at the same distance, the first counts. */
export function findNearestMonster(companion: Entity, ids: readonly number[]): number | undefined {
    const own = [Session.AID, homunculus.id, mercenary.id];
    let nearest: number | undefined;
    let shortest = ASSIST_REACH;
    for (const id of ids) {
        const monster = own.includes(id) ? undefined : findMonster(id);
        const distance = monster ? companion.distance(companion, monster) : Infinity;
        if (distance >= shortest) continue;
        nearest = id;
        shortest = distance;
    }
    return nearest;
}

function isReady({ action, ACTION }: Entity): boolean {
    if (action < 0 || action === ACTION.DIE || action === ACTION.HURT) return false;
    return READY_ACTIONS.some((name) => ACTION[name] === action);
}

const isPlaced = ({ position }: Entity) => position[0] > 0 && position[1] > 0;

/** Uses a skill on a target in range. Walking into range is the script's job. */
export function useSkillOnTarget(caster: Entity, selectedLevel: number, SKID: number, targetID: number): void {
    const target = EntityManager.get(targetID);
    if (!target || !isPlaced(caster) || !isPlaced(target) || !isReady(caster)) return;
    const skillRange = SkillInfo[SKID]?.AttackRange?.[selectedLevel - 1];
    const range = skillRange === undefined ? caster.attack_range || 1 : skillRange + 1;
    if (caster.distance(caster, target) > range) return;
    sendRequest(PACKET.CZ.USE_SKILL, { SKID, selectedLevel, targetID });
}

export function useSkillOnCell(caster: Entity, selectedLevel: number, SKID: number, xPos: number, yPos: number): void {
    if (caster.isDead() || !GROUND_SKILL_ACTIONS.includes(caster.action)) return;
    sendRequest(PACKET.CZ.USE_SKILL_TOGROUND, { SKID, selectedLevel, xPos, yPos });
}
