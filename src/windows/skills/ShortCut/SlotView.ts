import type { HotkeyLook } from '../../../player/skills/describeHotkey';
import { createElement } from '../../../ui/kit/createElement';
import { showPicture } from '../../../ui/kit/showPicture';

/**
 * The styles that darken an icon during a cooldown, for every whole degree. They are made beforehand, so that no frame
 * has to build a text.
 */
const SWEEPS = Array.from(
    { length: 361 },
    (_, angle) => `conic-gradient(transparent ${angle}deg, rgb(0 0 0 / 75%) ${angle}deg)`,
);

function addPart(parent: HTMLElement, className: string): HTMLElement {
    return parent.appendChild(createElement('div', className));
}

/**
 * One slot of the bar. Its elements stay the same when the amount changes, so that a cooldown, a drag or a double click
 * goes on.
 */
export class SlotView {
    look: HotkeyLook | undefined;

    private readonly icon: HTMLElement;
    private readonly picture: HTMLElement;
    private readonly overlay: HTMLElement;
    private readonly amount: HTMLElement;
    private angle = -1;

    constructor(slot: HTMLElement) {
        this.icon = addPart(slot, 'icon');
        this.picture = addPart(this.icon, 'img');
        this.overlay = addPart(this.icon, 'cooldown-overlay');
        this.amount = addPart(this.icon, 'amount');
        this.icon.draggable = this.icon.hidden = this.overlay.hidden = true;
        this.icon.dataset.noDrag = '';
    }

    /** Shows a skill or an item. Undefined empties the slot. */
    show(look: HotkeyLook | undefined): void {
        const isDrawn = !this.icon.hidden && look?.icon === this.look?.icon;
        this.look = look;
        this.amount.textContent = look ? String(look.amount) : '';
        if (isDrawn) return;
        this.icon.hidden = true;
        showPicture(this.picture, look && `item/${look.icon}.bmp`, () => {
            this.icon.hidden = false;
        });
    }

    /** Darkens the part of the icon that stands for the remaining cooldown. */
    showSweep(remainingMs: number, totalMs = 1): void {
        const angle = remainingMs > 0 ? Math.floor(Math.max(1 - remainingMs / totalMs, 0) * 360) : -1;
        if (angle === this.angle) return;
        if (angle < 0 || this.angle < 0) this.overlay.hidden = angle < 0;
        this.angle = angle;
        if (angle >= 0) this.overlay.style.backgroundImage = SWEEPS[angle];
    }
}
