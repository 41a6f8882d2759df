/*
 * Lets the player fill a slot, with a skill from the game's own skill window or with an item from
 * a list of the bag. Both pickers turn the choice into a slot entry and pass it to
 * `assignTouchSlot`, which puts it into the model, closes the dialog and saves. The skill window
 * is only borrowed: its `picker` callback, banner and marker are there while the dialog is open
 * and are taken away when it closes.
 */
import { keepFromMap } from '../../controls/touch/keepFromMap';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { bag } from '../../player/belongings/bag';
import { findSkill } from '../../player/skills/skillBooks';
import { createButton, createElement } from '../../ui/kit/createElement';
import { SkillList } from '../../windows/skills/SkillList/SkillList';
import { Hud } from '../hud/Hud';
import { createItemChoice } from '../inventory/createItemChoice';
import { installSheet } from '../kit/installSheet';
import styles from './skillPicker.css?raw';
import { type ItemSlotEntry, itemSlotEntry, resolveItemSlot, type SkillSlotEntry, skillSlotEntry } from './slotEntries';
import type { SlotKind } from './TouchSlotModel';
import { TouchSlots } from './TouchSlots';

export const SlotKindLabels = { skills: 'Skill', items: 'Item' } as const;

/**
 * Slots are counted from 0 in the model but from 1 in texts, so index 0 is called slot 1.
 */
export const nameSlot = (kind: SlotKind, index: number): string => `${SlotKindLabels[kind]} slot ${index + 1}`;

/** Puts a skill or an item into a slot, or empties it with `null`. This neither casts the skill nor uses the item. */
export function assignTouchSlot(kind: SlotKind, index: number, value: SkillSlotEntry | ItemSlotEntry | null): void {
    // The wider element type lets one assignment serve both kinds. The compiler therefore can't
    // tell whether `value` suits `kind`, and the caller has to make sure of it.
    const slots: (typeof value)[] = TouchSlots.model[kind];
    slots[index] = value;
    Hud.closeDialog();
    Hud.message(value ? `${nameSlot(kind, index)} ready. Hold it to change.` : 'Slot cleared. Tap it to choose again.');
    // Saving comes last, so that a message about full storage stays on the screen.
    TouchSlots.save();
}

/** Lets the player choose a skill for a slot in the game's own skill window. */
export function openSkillPicker(index: number): void {
    const list = SkillList.getUI();
    if (!list) return;
    Hud.dialogs.occupy();
    const body = list.query('.ui-window');
    const root = body.getRootNode() as ShadowRoot;
    const hint = createElement('span', { text: 'Tap a learned active skill to equip it.', role: 'status' });
    const banner = createElement(
        'div',
        { className: 'touch-skill-banner' },
        createElement('strong', { text: `Skill Tree · Slot ${index + 1}` }),
        hint,
        createButton('Cancel', Hud.closeDialog),
    );
    const backdrop = keepFromMap(createElement('div', { className: 'touch-tree-backdrop' }));
    backdrop.addEventListener('click', Hud.closeDialog);

    // Styles of the page don't reach into a shadow root, so the picker's rules are installed in
    // the root that contains the window.
    installSheet(root, 'touch-skill-picker-style', styles);
    root.host.toggleAttribute('data-mobile-picker', true);
    body.prepend(banner);
    Hud.element.append(backdrop);
    // For a passive or unlearned skill `skillSlotEntry` gives null. The picker then stays open and
    // changes its hint, so that the player can tap another skill.
    list.picker = (skillId) => {
        const slot = skillSlotEntry(findSkill(skillId));
        if (slot) assignTouchSlot('skills', index, slot);
        else hint.textContent = 'Choose a learned active skill. Passive and unlearned skills cannot be equipped.';
    };
    list.show();

    // Undoes all changes to the game's window, which is also used without the picker. If `picker`
    // stayed set, a later tap on a skill there could still fill this slot.
    Hud.dialogs.whileOpen.add(() => {
        list.picker = undefined;
        list.hide();
        root.host.removeAttribute('data-mobile-picker');
        banner.remove();
        backdrop.remove();
    });
    // If the skill window is closed by its own means, the dialog has to end too, or the backdrop
    // and the callback would stay behind.
    Hud.dialogs.whileOpen.add(list.onHidden(Hud.closeDialog));
}

function describePiece(entry: ItemEntry): string {
    // The order decides which state is named: an unidentified piece is called that even if it is
    // broken, and a broken one even if it is worn.
    if (!entry.IsIdentified) return 'Unidentified';
    if (entry.IsDamaged) return 'Broken';
    return entry.equipped ? 'Equipped' : 'Equip';
}

export function openItemPicker(index: number): void {
    const advice = 'Choose an item or equipment. Assigning a shortcut does not use or equip it.';
    const panel = Hud.openDialog(`Inventory · Slot ${index + 1}`, advice);
    const choices = new Map<string, HTMLElement>();
    for (const entry of bag.listAll()) {
        const slot = itemSlotEntry(entry);
        // A stack's slot stores just the item's id, so two stacks with id 7 share the one choice
        // `item:7`. Equipment is told apart by its place in the bag: equal pieces at 3 and 4 are
        // listed as `equipment:3` and `equipment:4`.
        const identity = slot?.equipment ? `equipment:${entry.index}` : `item:${entry.ITID}`;
        if (!slot || choices.has(identity)) continue;
        const choice = createItemChoice(entry, slot.equipment ? describePiece(entry) : `×${entry.count}`, () => {
            // The bag may have changed since the list was built, so the entry is looked up again
            // at the tap. For equipment, an equal piece at another index is enough.
            if (resolveItemSlot(bag.listAll(), slot)) assignTouchSlot('items', index, slot);
            else Hud.message('That item is no longer in your inventory.');
        });
        choice.dataset.itemId = String(entry.ITID);
        choices.set(identity, choice);
    }
    if (choices.size > 0) panel.append(createElement('div', { className: 'touch-item-list' }, ...choices.values()));
    else panel.append(createElement('p', { text: 'No usable items or equipment in your inventory yet.' }));
}
