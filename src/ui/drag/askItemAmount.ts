import { InputBox } from '../boxes/InputBox/InputBox';
import type { DraggedSlot } from './DragPayload';

/** Asks how many items of a stack the player means; a single item goes on at once. */
export function askItemAmount({ count = 1, ITID }: DraggedSlot, onAmount: (amount: number) => void): void {
    if (count <= 1) {
        onAmount(1);
        return;
    }
    InputBox.append();
    InputBox.setType('item', false, count, ITID);
    InputBox.onSubmitRequest = (amount) => {
        InputBox.remove();
        onAmount(Number(amount));
    };
}
