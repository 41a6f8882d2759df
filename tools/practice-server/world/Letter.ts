import type { Item } from './items';
import type { Player } from './Player';

/** A mail of either system. */
export interface Letter {
    readonly id: number;
    readonly from: { readonly name: string };
    readonly to: Player;
    readonly title: string;
    readonly text: string;
    zeny: number;
    items: Item[];
    isRead: boolean;
}

export const isEmptied = ({ zeny, items }: Letter): boolean => zeny === 0 && items.length === 0;

export function takeZeny(letter: Letter): void {
    letter.to.set({ zeny: letter.to.zeny + letter.zeny });
    letter.zeny = 0;
}

/** Gives the receiver all attached items, or none if there is not enough room. */
export function takeItems({ to, items }: Letter): boolean {
    if (to.inventory.items.length + items.length > to.inventory.capacity) return false;
    for (const item of items.splice(0)) to.give(item.id, item.count, item);
    return true;
}
