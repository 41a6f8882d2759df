import type { ItemEntry } from '../../db/lookups/ItemEntry';
import { findWindow } from '../../ui/window/findWindow';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import type { ShortCutCommand } from '../../ui/window/windowTypes';

/** What a place of the hotkey bar fires. */
export interface Hotkey {
    readonly isSkill: boolean | number;
    /** Of the skill or the item; 0 in an empty place. */
    readonly ID: number;
    /** The skill's level or the number of items. */
    readonly count: number;
}

export interface LearnedSkill {
    readonly SKID: number;
    readonly level: number;
    /** The level that the player wants to use. */
    readonly selectedLevel?: number;
}

/** What the gamepad uses of the hotkey bar, four rows of nine places. */
export interface HotkeyBar extends GUIComponent {
    getList(): ReadonlyArray<Hotkey | undefined>;
    addElement(index: number, isSkill: boolean, id: number, count: number): void;
    removeElement(isSkill: boolean, id: number, row: number, count: number): void;
    setList(list: readonly Hotkey[]): void;
    setElement(isSkill: boolean, id: number, count: number): void;
    onChange(index: number, isSkill: boolean | number, id: number, count: number): void;
    onSlotChanged(listener: (index: number) => void): () => void;
    onListSet(listener: () => void): () => void;
    onElementSet(listener: (id: number) => void): () => void;
    getSkillById(skillId: number): LearnedSkill | null | undefined;
    onShortCut(command: ShortCutCommand): void;
}

export interface Inventory extends GUIComponent {
    /** The player has locked it, which its first layout doesn't know. */
    readonly itemlock?: boolean;
    getItemById(itemId: number): ItemEntry | null | undefined;
    getItemByIndex(index: number): ItemEntry | null | undefined;
}

export const findHotkeyBar = () => findWindow<HotkeyBar>('ShortCut');
export const findInventory = () => findWindow<Inventory>('Inventory');

/** What a place of the hotkey bar holds, unless it is empty. */
export function findHotkey(index: number): Hotkey | undefined {
    const hotkey = findHotkeyBar()?.getList()[index];
    return hotkey?.ID ? hotkey : undefined;
}
