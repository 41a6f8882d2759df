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

/** Runs an action on a recorded window. Ignores unknown indexes, and logs an error after the text `failure`. */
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
