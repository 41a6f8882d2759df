import { ContextMenu } from './ContextMenu';

export type MenuEntry = readonly [text: string, action: () => void];

/** Opens the menu at the pointer; an entry that is `false` is left out. */
export function openMenu(entries: readonly (MenuEntry | false)[]): void {
    ContextMenu.hide();
    ContextMenu.show();
    for (const entry of entries) if (entry) ContextMenu.addElement(...entry);
}

/** Opens the menu at the place of a right click or a long press. */
export function showMenu({ pageX, pageY }: MouseEvent, entries: readonly (MenuEntry | false)[]): void {
    openMenu(entries);
    ContextMenu.placeAt(pageX, pageY);
}
