import type { GUIComponent } from './GUIComponent';

/**
 * The shown windows that block the map. Code that changes `Session.FreezeUI` for another reason restores it from this
 * list.
 */
export const shownFreezeWindows = new Set<GUIComponent>();
