import { Session } from '../../core/state/Session';
import { DBManager } from '../../db/DBManager';
import { Cursor } from '../../renderer/cursor/Cursor';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import type { Entity } from '../Entity';
import { getPlayer } from '../getPlayer';
import { attackAfterWalk, SHORTEST_WALK } from './attackAfterWalk';
import { entityRequests } from './entityRequests';

type ChatWindow = GUIComponent & {
    readonly TYPE: { readonly ERROR: number };
    readonly FILTER: { readonly PUBLIC_LOG: number };
    addText(text: string, type: number, filter: number): void;
};

const TOO_HEAVY_MESSAGE = 243;

function complainOfWeight(): void {
    const chat = UIManager.getComponent<ChatWindow>('ChatBox');
    chat.addText(DBManager.getMessage(TOO_HEAVY_MESSAGE), chat.TYPE.ERROR, chat.FILTER.PUBLIC_LOG);
}

/** Turns the player to an entity, and tells the server. */
export function facePlayerTo({ position }: Entity): void {
    const player = getPlayer();
    if (!player) return;
    player.lookTo(position[0], position[1]);
    entityRequests.send('CHANGE_DIRECTION', { headDir: player.headDir, dir: player.direction });
}

/** Attacks the target, after a walk when it is out of reach. */
function attack(target: Entity): void {
    const player = getPlayer();
    if (!player) return;
    attackAfterWalk(player, target, SHORTEST_WALK, () => {
        if (player.isOverWeight) complainOfWeight();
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
