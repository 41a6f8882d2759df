// Functions that the handlers of pet, homunculus and mercenary share.

import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import type { LifeValues } from '../../../entities/EntityManager';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { ChatType } from '../../../player/chat/lineKinds';

export const FULL = 100;
const NO_FOOD = 591;

interface Points {
    readonly hp: number;
    readonly maxHP: number;
    readonly sp: number;
    readonly maxSP: number;
}

export function reportMissingFood(itemId: number): void {
    addChatMessage(NO_FOOD, ChatType.ERROR, { values: [getItemInfo(itemId).identifiedDisplayName ?? ''] });
}

export const toLife = ({ hp, maxHP, sp, maxSP }: Points): LifeValues => ({ hp, hp_max: maxHP, sp, sp_max: maxSP });
