import { MouseState } from '../../core/input/MouseState';
import { ContextMenu } from '../../ui/boxes/ContextMenu/ContextMenu';

export type MenuEntry = readonly [text: string, action: () => void];

/** Opens the menu where a right click or a long press was; an entry that is `false` is left out. */
export function showMenu({ pageX, pageY }: MouseEvent, entries: readonly (MenuEntry | false)[]): void {
    Object.assign(MouseState.screen, { x: pageX, y: pageY });
    ContextMenu.remove();
    ContextMenu.append();
    for (const entry of entries) if (entry) ContextMenu.addElement(...entry);
}
