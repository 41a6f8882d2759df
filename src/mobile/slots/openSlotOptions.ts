/*
 * Shows the dialog with the actions for one skill or item slot. Choosing new content or adding a
 * button leads on to a picker or a further dialog, and moving hands over to the mover. Resetting
 * and removing change the model directly, then close the dialog and save. Positions and sizes are
 * stored under the same `kind:index` key with which the slot's button is registered.
 */
import { createButton, createElement } from '../../ui/kit/createElement';
import { Hud } from '../hud/Hud';
import { createMoveButton, createSizeSlider } from './editHud';
import { assignTouchSlot, nameSlot, openItemPicker, openSkillPicker } from './slotPickers';
import {
    addSkillSlot,
    BASE_SKILL_SLOTS,
    countSlots,
    extraSlotPosition,
    MAX_SLOTS,
    removeTouchSlot,
    type SlotKind,
} from './TouchSlotModel';
import { TouchSlots } from './TouchSlots';

function openAddButtonDialog(): void {
    const { model } = TouchSlots;
    const count = countSlots(model);
    const text = `${count} of ${MAX_SLOTS} skill/item shortcuts. Choose the new button type.`;
    const panel = Hud.openDialog('Add button', text);
    const add = createButton('Add skill', () => {
        const index = addSkillSlot(model, 'skills');
        // A negative index means that no slot was added, so there is nothing to place or save.
        if (index < 0) return;
        model.positions[`skills:${index}`] = extraSlotPosition(index, innerHeight > innerWidth);
        // The slot is saved before the picker opens, so it stays even if the player cancels the
        // choice of a skill.
        TouchSlots.save();
        openSkillPicker(index);
    });
    add.disabled = count >= MAX_SLOTS;
    panel.append(add);
    if (!add.disabled) return;
    panel.append(createElement('p', { text: `${MAX_SLOTS}-button limit reached. Remove a button to make room.` }));
}

function createChangeButton(text: string, change: () => void): HTMLElement {
    return createButton(text, () => {
        change();
        Hud.closeDialog();
        // Saving comes last for the same reason as in `assignTouchSlot`: a message about full
        // storage must not vanish with the dialog.
        TouchSlots.save();
    });
}

export function openSlotOptions(kind: SlotKind, index: number): void {
    const { model } = TouchSlots;
    const key = `${kind}:${index}`;
    const isSkill = kind === 'skills';
    // This depends on the number of skill slots and not on `index`. With nine slots none can be
    // removed, and with ten any of them can, including one of the first nine.
    const isNeeded = isSkill && model.skills.length <= BASE_SKILL_SLOTS;
    const text = isNeeded
        ? 'Keep nine skills per set and five items per page. Hold to replace or empty a slot.'
        : 'Choose an action for this button.';
    // The slider may be undefined and the conditional buttons may be `false`, so `createElement`
    // has to leave out such children.
    const options = createElement(
        'div',
        { className: 'touch-slot-options' },
        createSizeSlider('Button size', key),
        isSkill
            ? createButton('Choose another', () => openSkillPicker(index))
            : createButton('Replace item', () => openItemPicker(index)),
        createButton(isSkill ? 'Clear slot' : 'Empty slot', () => assignTouchSlot(kind, index, null)),
        createMoveButton('Move button', key),
        isSkill && createButton('Add button', openAddButtonDialog),
        createChangeButton('Reset position', () => delete model.positions[key]),
        createChangeButton('Reset size', () => delete model.sizes[key]),
        isSkill && !isNeeded && createChangeButton('Remove button', () => removeTouchSlot(model, kind, index)),
    );
    Hud.openDialog(nameSlot(kind, index), text).append(options);
}
