// What the handlers of pet, homunculus and mercenary do alike.

import { MouseState } from '../../../core/input/MouseState';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { getMessage } from '../../../db/lookups/messages';
import type { Entity } from '../../../entities/Entity';
import { EntityManager, type LifeValues } from '../../../entities/EntityManager';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { ChatType } from '../../../windows/chat/lineKinds';
import type { FighterWindow } from '../../../windows/companions/FighterWindow/FighterWindow';
import { addChatMessage } from '../../../windows/kit/addChatMessage';

export const FULL = 100;
export const Questions = { FEED: 601, DISMISS: 356 } as const;
const NO_FOOD = 591;

interface Points {
    readonly hp: number;
    readonly maxHP: number;
    readonly sp: number;
    readonly maxSP: number;
}

let question: GUIComponent | undefined;

/** A second press asks anew, and leaves no box under the other. */
export function confirm(messageId: number, onOk: () => void): void {
    question?.remove();
    question = UIManager.showPromptBox(getMessage(messageId), 'ok', 'cancel', onOk);
}

export function reportMissingFood(itemId: number): void {
    addChatMessage(NO_FOOD, ChatType.ERROR, { values: [getItemInfo(itemId).identifiedDisplayName ?? ''] });
}

export const toLife = ({ hp, maxHP, sp, maxSP }: Points): LifeValues => ({ hp, hp_max: maxHP, sp, sp_max: maxSP });

/** Shows the values, and keeps them for when the entity comes into view anew. */
export function setLife(entity: Entity, values: LifeValues): void {
    Object.assign(entity.life, values).update();
    EntityManager.storeLife(entity.GID, values);
}

/** Fills the requests by which scripts move a fighter. */
export function connectFighter(window: FighterWindow): void {
    const { CZ } = PACKET;
    window.reqMoveToOwner = (GID) => sendRequest(CZ.REQUEST_MOVETOOWNER, { GID });
    window.reqAttack = (GID, targetGID) => sendRequest(CZ.REQUEST_ACTNPC, { GID, targetGID, action: 0 });
    window.reqMoveTo = (GID, x = 0, y = 0) => {
        const pointer = MouseState.world;
        sendRequest(CZ.REQUEST_MOVENPC, { GID, dest: [x > 0 ? x : pointer.x, y > 0 ? y : pointer.y] });
    };
    window.fighter.storeAssist();
}
