import { getBindingLabel, getEffectiveBinding, ShortCutControls } from '../../preferences/ShortCutControls';

export const SLOTS_PER_ROW = 9;
export const ROW_COUNT = 4;
export const SLOT_COUNT = ROW_COUNT * SLOTS_PER_ROW;

/** What a slot of the hotkey bar holds. */
export interface Hotkey {
    isSkill: boolean | number;
    /** Of the skill or the item; 0 in an empty slot. */
    ID: number;
    /** A skill's level. An item's amount is the inventory's, whatever stands here. */
    count: number;
}

export const holds = (hotkey: Hotkey | undefined, isSkill: boolean | number, id: number): hotkey is Hotkey =>
    hotkey?.ID === id && Boolean(hotkey.isSkill) === Boolean(isSkill);

/** The slot's entry in the key table, "F1_1" to "F4_9". */
export const getSlotEntryName = (index: number): string =>
    `F${Math.floor(index / SLOTS_PER_ROW) + 1}_${(index % SLOTS_PER_ROW) + 1}`;

export const getSlotKeyLabel = (index: number): string =>
    getBindingLabel(getEffectiveBinding(ShortCutControls.ShortCuts[getSlotEntryName(index)]));
