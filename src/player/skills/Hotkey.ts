import { getBindingLabel, getEffectiveBinding, ShortCutControls } from '../../preferences/ShortCutControls';

export const SLOTS_PER_ROW = 9;
export const ROW_COUNT = 4;
export const SLOT_COUNT = ROW_COUNT * SLOTS_PER_ROW;

/** The skill or item in a slot of the hotkey bar. */
export interface Hotkey {
    isSkill: boolean | number;
    /** The id of the skill or item; 0 in an empty slot. */
    ID: number;
    /** The level of a skill. For an item this number doesn't count: the inventory knows how many there are. */
    count: number;
}

export const holds = (hotkey: Hotkey | undefined, isSkill: boolean | number, id: number): hotkey is Hotkey =>
    hotkey?.ID === id && Boolean(hotkey.isSkill) === Boolean(isSkill);

/** The slot's entry in the key table, "F1_1" to "F4_9". */
export const getSlotEntryName = (index: number): string =>
    `F${Math.floor(index / SLOTS_PER_ROW) + 1}_${(index % SLOTS_PER_ROW) + 1}`;

export const getSlotKeyLabel = (index: number): string =>
    getBindingLabel(getEffectiveBinding(ShortCutControls.ShortCuts[getSlotEntryName(index)]));
