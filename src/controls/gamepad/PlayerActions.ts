import { attackAfterWalk } from '../../entities/control/attackAfterWalk';
import { sendPickUp } from '../../entities/control/sendPickUp';
import { EntityManager } from '../../entities/EntityManager';
import { ObjectTypes } from '../../entities/entityTypes';
import { getPlayer } from '../../entities/getPlayer';
import { PACKET } from '../../network/packets/PACKET';
import { createRequest, sendRequest } from '../../network/sendRequest';
import { dropOrders } from '../map/dropOrders';
import { toMapDirection } from '../map/toMapDirection';
import { GamepadTarget } from './GamepadTarget';

/** How many cells ahead the character is sent when the stick is pushed fully. */
const STEP_CELLS = 3;

const toCell = (position: number, step: number) => Math.max(0, Math.round(position + step * STEP_CELLS));

/** What the gamepad makes the player's character do. */
export const PlayerActions = {
    /** Walks as far and in the direction that a stick is pushed; y points upward. */
    move(x: number, y: number): void {
        const player = getPlayer();
        if (!player) return;
        dropOrders();
        const [mapX, mapY] = toMapDirection(x, y);
        const { position } = player;
        sendRequest(PACKET.CZ.REQUEST_MOVE, { dest: [toCell(position[0], mapX), toCell(position[1], mapY)] });
    },

    /** Attacks the chosen target. If it is too far away, the character walks there first. */
    attack(): void {
        const player = getPlayer();
        const chosen = GamepadTarget.getEntity();
        if (!player || !chosen) return;
        GamepadTarget.focus(chosen);
        const target = EntityManager.getFocusEntity();
        if (target) attackAfterWalk(player, target, player.attack_range + 1);
    },

    /** Picks up the nearest item without walking to it. */
    pickUp(): void {
        const player = getPlayer();
        const item = player && EntityManager.getClosestEntity(player, ObjectTypes.TYPE_ITEM);
        if (item) sendPickUp(createRequest(PACKET.CZ.ITEM_PICKUP, { ITAID: Number(item.GID) }));
    },
};
