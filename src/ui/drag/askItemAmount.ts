import { askNumber } from '../kit/prompts';
import type { DraggedSlot } from './DragPayload';

/** Asks how many items of a stack the player means; a single item goes on at once. */
export function askItemAmount({ count = 1, ITID }: DraggedSlot, onAmount: (amount: number) => void): void {
    if (count > 1) askNumber(count, onAmount, { type: 'item', itemId: ITID });
    else onAmount(1);
}
