import { askAmount } from '../kit/prompts';
import type { DraggedSlot } from './DragPayload';

/** Like `askAmount`, in a box that names the item. */
export function askItemAmount({ count, ITID }: DraggedSlot, onAmount: (amount: number) => void): void {
    askAmount(count, onAmount, { type: 'item', itemId: ITID });
}
