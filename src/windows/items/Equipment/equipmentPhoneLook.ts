/*
 * Gives the equipment window its look on a phone and the texts that it needs there. The look is
 * passed to the window's constructor, and `labelEquipment` runs once the markup is built, because
 * it searches for the controls and slots.
 */
import badge from 'lucide-static/icons/backpack.svg?raw';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import type { PhoneLook } from '../../../ui/window/windowTypes';
import { labelControls } from '../../kit/labelControls';
import titleStyles from '../../quests/TitleBrowser/TitleBrowser.phone.css?raw';
import phoneStyles from './Equipment.phone.css?raw';

/** Labels for controls that are pictures on the desktop. */
const CONTROL_LABELS = {
    '.remove_equip': 'Unequip All',
    '.switch_equip': 'Switch equipment',
    '.show_equip': 'Show equipment',
    '.show_costume': 'Show costume',
};

/** The label of an empty slot, by the slot's class. */
const SLOT_LABELS = {
    head_top: 'Upper headgear',
    head_mid: 'Middle headgear',
    head_bottom: 'Lower headgear',
    armor: 'Armor',
    weapon: 'Weapon',
    shield: 'Shield',
    garment: 'Garment',
    shoes: 'Footgear',
    accessory1: 'Accessory',
    accessory2: 'Accessory',
    ammo: 'Ammo',
};

/**
 * The title browser's styles are joined in because that browser is attached inside this window.
 */
export const equipmentPhoneLook: PhoneLook = {
    form: 'panel',
    badge,
    isNavy: true,
    sheet: phoneStyles + titleStyles,
    takesItems: true,
};

export function labelEquipment(window: GUIComponent): void {
    labelControls(window, CONTROL_LABELS);
    for (const [name, label] of Object.entries(SLOT_LABELS)) {
        // One entry covers three kinds of slot: `head_top` matches `.head_top`,
        // `.costume_head_top` and `.shadow_head_top`.
        const slots = `.content :is(.${name}, .costume_${name}, .shadow_${name})`;
        // Written as the attribute `data-slot-label`, which a stylesheet can read.
        for (const slot of window.queryAll(slots)) slot.dataset.slotLabel = label;
    }
}
