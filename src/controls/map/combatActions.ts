import { attackAfterWalk, SHORTEST_WALK } from '../../entities/control/attackAfterWalk';
import { requestAfterWalk } from '../../entities/control/requestAfterWalk';
import { sendPickUp } from '../../entities/control/sendPickUp';
import type { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { ObjectTypes } from '../../entities/entityTypes';
import { getPlayer } from '../../entities/getPlayer';
import { PACKET } from '../../network/packets/PACKET';
import { createRequest, sendRequest } from '../../network/sendRequest';
import { chatLog } from '../../player/chat/chatLog';
import { ChatType } from '../../player/chat/lineKinds';
import { findFreeCellNear } from './findFreeCellNear';
import { focusNearestMonster } from './touchTargeting';

/** The distance in cells up to which an item is picked up without walking. */
const PICK_UP_RANGE = 2;
const TALK_RANGE = 3;

/** Tells why a press on a combat control does nothing. The phone's HUD fills this slot, and tells it over the map. */
export const CombatRefusal = {
    present: (text: string): unknown => chatLog.add(text, ChatType.ERROR),
};

/** Answers a press that needs a monster when none is in reach. */
export const tellNoMonster = (): unknown => CombatRefusal.present('No nearby monster targets.');

function findLivingFocus(): Entity | undefined {
    const entity = EntityManager.getFocusEntity();
    return entity && !entity.isDead() ? entity : undefined;
}

/** Attacks the selected target, or else the nearest monster. If it is too far away, the character walks there first. */
export function attackFocusedTarget(): void {
    const player = getPlayer();
    if (!player) return;
    if (!findLivingFocus()) focusNearestMonster();
    const target = findLivingFocus();
    if (target) attackAfterWalk(player, target, SHORTEST_WALK);
    else tellNoMonster();
}

/** Picks up the nearest item on the ground, and walks to it when it is far. */
export function pickUpNearestItem(): void {
    const player = getPlayer();
    const item = player && EntityManager.getClosestEntity(player, ObjectTypes.TYPE_ITEM);
    if (!item) return;
    const [x, y] = item.position;
    const distance = Math.max(Math.abs(x - player.position[0]), Math.abs(y - player.position[1]));
    const dest: [number, number] = [0, 0];
    const pickUp = createRequest(PACKET.CZ.ITEM_PICKUP, { ITAID: Number(item.GID) });
    if (distance > PICK_UP_RANGE && findFreeCellNear(Math.round(x), Math.round(y), 1, dest)) {
        // The server refuses an item that is too far away, so the request is sent again when the walk ends.
        requestAfterWalk(pickUp, dest);
    }
    sendPickUp(pickUp);
}

export function talkToNearestNpc(): void {
    const player = getPlayer();
    if (!player) return;
    let nearest: Entity | undefined;
    let shortest = TALK_RANGE;
    EntityManager.forEach((entity) => {
        if (entity.objecttype !== ObjectTypes.TYPE_NPC) return;
        const distance = player.distance(player, entity);
        if (distance > shortest) return;
        nearest = entity;
        shortest = distance;
    });
    if (nearest) sendRequest(PACKET.CZ.CONTACTNPC, { NAID: Number(nearest.GID), type: 0 });
}
