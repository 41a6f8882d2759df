import { Session } from '../../core/state/Session';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { addChatMessage } from '../../player/chat/addChatMessage';
import { Cursor } from '../../renderer/cursor/Cursor';
import type { Entity } from '../Entity';
import { getPlayer } from '../getPlayer';
import { attackAfterWalk, SHORTEST_WALK } from './attackAfterWalk';

const TOO_HEAVY_MESSAGE = 243;

/** Turns the player to an entity, and tells the server. */
export function facePlayerTo({ position }: Entity): void {
    const player = getPlayer();
    if (!player) return;
    player.lookTo(position[0], position[1]);
    sendRequest(PACKET.CZ.CHANGE_DIRECTION, { headDir: player.headDir, dir: player.direction });
}

/** Attacks the target, after a walk when it is out of reach. */
function attack(target: Entity): void {
    const player = getPlayer();
    if (!player) return;
    attackAfterWalk(player, target, SHORTEST_WALK, () => {
        if (player.isOverWeight) addChatMessage(TOO_HEAVY_MESSAGE);
        else facePlayerTo(target);
        return !player.isOverWeight;
    });
}

/** Marks an entity as the player's target, and attacks it unless another part of the game does. */
export function lockOn(target: Entity): void {
    target.attachments.add({
        uid: 'lockon',
        spr: 'data/sprite/cursors.spr',
        act: 'data/sprite/cursors.act',
        frame: Cursor.ACTION.LOCK,
        repeat: true,
        depth: 10,
    });
    if (!Session.TouchTargeting && !Session.autoFollow) attack(target);
}
