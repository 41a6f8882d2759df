import type { GUIComponent } from '../ui/window/GUIComponent';
import { UIManager } from '../ui/window/UIManager';
import { UIVersionSelector } from '../ui/window/UIVersionSelector';

/** For names that are data: a key binding, a drag's source, a menu entry. Everybody else imports the window. */
export const WindowCatalogue = {
    /** The window of a name, or the chosen layout of one that has several; undefined while there is none. */
    find: (name: string): GUIComponent | undefined =>
        UIManager.components.get(UIVersionSelector.getUIAlias(name) || name),
};
