import type { GUIComponent } from './GUIComponent';
import { UIManager } from './UIManager';
import { UIVersionSelector } from './UIVersionSelector';

/** The window of a name, or the chosen layout of a window that has several; undefined while there is none. */
export const findWindow = <Window extends GUIComponent>(name: string): Window | undefined =>
    UIManager.components.get(UIVersionSelector.getUIAlias(name) || name) as Window | undefined;
