import type { GUIComponent } from '../ui/window/GUIComponent';
import { UIManager } from '../ui/window/UIManager';
import { UIVersionSelector } from '../ui/window/UIVersionSelector';

/**
 * Finds a window by a name that is data, such as in a key binding, a drag or a menu entry. Other code imports the
 * window.
 */
export const WindowCatalogue = {
    /** The window with this name, or its chosen layout if it has several; undefined while there is none. */
    find: (name: string): GUIComponent | undefined =>
        UIManager.components.get(UIVersionSelector.getUIAlias(name) || name),
};
