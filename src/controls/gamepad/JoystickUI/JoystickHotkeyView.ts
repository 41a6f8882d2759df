import { describeHotkey } from '../../../player/skills/describeHotkey';
import { hotkeys } from '../../../player/skills/hotkeys';
import { loadInterfacePicture, toBackground } from '../../../ui/elements/interfacePictures';
import { openBeneath } from '../../../ui/window/layers';
import type { UIProxy } from '../../../ui/window/UIProxy';
import type { ButtonStates } from '../GamepadButton';
import { GamepadMapping } from '../GamepadMapping';
import { ShortCutSet } from '../ShortCutSet';

let overlay: UIProxy | undefined;

const isShown = () => overlay !== undefined && overlay.css('display') !== 'none';

function showIcon(icon: HTMLElement, address: string, amount: string): void {
    const [picture, label] = icon.querySelectorAll<HTMLElement>('.picture, .amount');
    picture.style.backgroundImage = toBackground(address);
    label.textContent = amount;
}

function drawSlot(slot: HTMLElement, index: number): void {
    const icon = slot.querySelector<HTMLElement>('.icon');
    if (!icon) return;
    const hotkey = hotkeys.find(index);
    const content = hotkey ? `${hotkey.isSkill ? 'skill' : 'item'} ${hotkey.ID}` : '';
    icon.hidden = !hotkey;
    // An item that is used up keeps its icon.
    if (icon.dataset.content !== content) showIcon(icon, '', '');
    icon.dataset.content = content;
    const look = hotkey && describeHotkey(hotkey);
    if (!look?.amount) return;
    const { icon: picture, amount } = look;
    icon.dataset.wanted = `${picture} ${amount}`;
    loadInterfacePicture(`item/${picture}.bmp`, (address) => {
        const isOutdated = icon.dataset.content !== content || icon.dataset.wanted !== `${picture} ${amount}`;
        if (!isOutdated) showIcon(icon, address, String(amount));
    });
}

function drawSlots(isWanted: (hotkeyIndex: number) => boolean): void {
    overlay?.find('.slot').each((slot, element) => {
        const index = GamepadMapping.getHotkeyIndex(slot);
        if (isWanted(index)) drawSlot(element, index);
    });
}

/** Shows the hotkey bar's slots in the gamepad's overlay. Does nothing while there is no overlay. */
export const JoystickHotkeyView = {
    attach(ui: UIProxy): void {
        overlay = ui;
        // Hotkeys and set may have changed before the overlay was there.
        JoystickHotkeyView.updateSetIndicator();
        JoystickHotkeyView.sync();
    },

    dispose(): void {
        JoystickHotkeyView.hide();
        overlay = undefined;
    },

    /** Draws every slot of the current set. */
    sync(): void {
        drawSlots(() => true);
    },

    /** Draws the slots that hold a skill or an item. */
    updateById(id: number): void {
        drawSlots((index) => hotkeys.find(index)?.ID === id);
    },

    /** Draws the slots of the overlay that show this slot of the hotkey bar. */
    updateByIndex(changed: number): void {
        drawSlots((index) => index === changed);
    },

    updateSetIndicator(): void {
        overlay?.find('.set').each((index, label) => {
            label.classList.toggle('active', index + 1 === ShortCutSet.getCurrentSet());
        });
    },

    /** Highlights the box of hotkeys that the held shoulder buttons choose. */
    updateVisuals(buttons: ButtonStates): void {
        const group = GamepadMapping.getGroup(buttons);
        overlay?.find('.group').each((_index, box) => {
            box.classList.toggle('active', box.dataset.group === group);
        });
    },

    show(): void {
        if (!isShown()) openBeneath(() => overlay?.show());
    },

    hide(): void {
        if (isShown()) overlay?.hide();
    },
};
