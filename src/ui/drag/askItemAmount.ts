import { askNumber } from '../kit/prompts';
import type { DraggedSlot } from './DragPayload';

/** Asks for the number of items to take from a stack. For a single item, it calls back at once. */
export function askItemAmount({ count = 1, ITID }: DraggedSlot, onAmount: (amount: number) => void): void {
    if (count > 1) askNumber(count, onAmount, { type: 'item', itemId: ITID });
    else onAmount(1);
}
