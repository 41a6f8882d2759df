import { Frame } from '../../ui/kit/Frame';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import { WindowCatalogue } from '../../windows/WindowCatalogue';
import { replayDebugLog } from '../replayDebugLog';

/** The windows by the index under which a recording knows them. */
export const ReplayWindowName: readonly string[] = [
    'BasicInfo',
    'ItemInfo',
    'ItemSelection',
    'Inventory',
    'Equipment',
    'WinStats',
    'SkillList',
    'ChatBox',
    'ChatRoom',
    'MiniMap',
    'PartyFriends',
    'Guild',
    'Emoticons',
    'ShortCut',
    'GraphicsOption',
    'Escape',
    'Quest',
    'NpcStore',
    'PetInformations',
    'HomunInformations',
    'MercenaryInformations',
    'CartItems',
    'Storage',
    'WorldMap',
    'Navigation',
];

const findFrame = (window: GUIComponent): Frame | undefined =>
    'frame' in window && window.frame instanceof Frame ? window.frame : undefined;

/** Shows or hides a window by its own method if it has one, because that may do more than its frame's method. */
function switchView(window: GUIComponent, action: 'show' | 'hide'): void {
    const own: unknown = Reflect.get(window, action);
    if (typeof own === 'function') own.call(window);
    else (findFrame(window) ?? window.ui)?.[action]();
}

/** Opens a window, even if it is on the page but hidden. */
export function openWindow(window: GUIComponent): void {
    if (!window.__active || !window._host?.isConnected) window.append();
    switchView(window, 'show');
}

/** A window that its own button only hides stays in the page: the inventory would lose its items by leaving it. */
export function closeWindow(window: GUIComponent): void {
    if (!window.__active && !window._host?.isConnected) return;
    if ('show' in (findFrame(window)?.record ?? {})) switchView(window, 'hide');
    else window.remove();
}

/** An index without a name is passed over. A failure is logged as `failure` and the window's name. */
export function withWindow(index: number, action: (window: GUIComponent) => void, failure: string): void {
    const name = ReplayWindowName.at(index);
    if (!name) return;
    try {
        action(UIManager.getComponent(name));
    } catch (error) {
        replayDebugLog(`${failure} ${name}:`, error);
    }
}

export function moveWindow(index: number, x: number, y: number): void {
    const host = WindowCatalogue.find(ReplayWindowName.at(index) ?? '')?._host;
    if (host) Object.assign(host.style, { left: `${x}px`, top: `${y}px` });
}
