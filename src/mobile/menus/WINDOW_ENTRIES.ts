import { MENU_ENTRIES, type MenuKey } from '../../windows/status/BasicInfo/MENU_ENTRIES';

export interface WindowEntry {
    /** The entry's key in the status window's own menu. */
    readonly key: MenuKey;
    readonly label: string;
    /** The position of the entry's picture in the atlas, counted row by row. */
    readonly cell: number;
    readonly drawing: string;
    readonly color: string;
}

/** The windows that both the status card's menu sheet and the game menu offer. */
export const WINDOW_ENTRIES: readonly WindowEntry[] = (Object.keys(MENU_ENTRIES) as MenuKey[]).flatMap((key, cell) => {
    const { phone } = MENU_ENTRIES[key];
    return phone ? [{ key, cell, ...phone }] : [];
});
