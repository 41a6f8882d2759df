import type { GUIComponent } from './GUIComponent';

/** The windows in the page that hold the map: who sets `Session.FreezeUI` for another reason restores it from these. */
export const shownFreezeWindows = new Set<GUIComponent>();
