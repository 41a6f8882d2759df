import type { GUIComponent } from '../ui/window/GUIComponent';
import { UIManager } from '../ui/window/UIManager';
import { UIVersionSelector } from '../ui/window/UIVersionSelector';
import type { StatusIcons } from './status/StatusIcons/StatusIcons';

/** The windows whose own members are used by somebody who has only their name, by public name. */
export interface CataloguedWindows {
    StatusIcons: typeof StatusIcons;
}

type WindowOf<Name extends string> = Name extends keyof CataloguedWindows ? CataloguedWindows[Name] : GUIComponent;

/** For names that are data: a key binding, a drag's source, a menu entry. Everybody else imports the window. */
export const WindowCatalogue = {
    /** The window of a name, or the chosen layout of one that has several; undefined while there is none. */
    find: <Name extends string>(name: Name) =>
        UIManager.components.get(UIVersionSelector.getUIAlias(name) || name) as WindowOf<Name> | undefined,
};
