/*
 * Keeps one DOM button for each instance and moves it in and out of the document. It is built at
 * the first `show()`, and `hide()` merely detaches it, so a later `show()` uses the same element
 * with its listeners.
 */
import { spans } from '../../core/state/spans';
import { holdBack } from '../../ui/window/holdBack';
import { openBeneath, placeOnTop } from '../../ui/window/layers';

const SIZE = '43px';
const PRESSES = ['mousedown', 'touchstart', 'touchend'];

/**
 * The button in a lower corner of the screen that appears at a new level. It stays until a click, or until the player
 * leaves the map.
 */
export class LevelUpButton {
    private readonly id: string;
    private readonly corner: 'left' | 'right';
    private readonly onClick: () => void;
    private button: HTMLElement | undefined;

    constructor(id: string, corner: 'left' | 'right', onClick: () => void) {
        this.id = id;
        this.corner = corner;
        this.onClick = onClick;
    }

    show(): void {
        this.button ??= this.create();
        document.body.append(this.button);
        const { button } = this;
        openBeneath(() => placeOnTop(button));
        holdBack(button);
        // `hide()` may run again after a click, as removing a detached element does nothing.
        spans.map.own(() => this.hide());
    }

    hide(): void {
        this.button?.remove();
    }

    private create(): HTMLElement {
        const button = document.createElement('ui-button');
        button.id = this.id;
        button.ariaLabel = 'Level up';
        button.setAttribute('bg', 'basic_interface/lv_up_off.bmp');
        button.setAttribute('down', 'basic_interface/lv_up_on.bmp');
        const place = { position: 'fixed', bottom: '0', [this.corner]: '0' };
        Object.assign(button.style, place, { width: SIZE, height: SIZE });
        // Keeps presses from listeners further up the page. The default action is left alone, so
        // the click still follows.
        for (const type of PRESSES)
            button.addEventListener(type, (event) => event.stopPropagation(), { passive: true });
        button.addEventListener('click', () => {
            // Hides first, so that `onClick` can show the button again.
            this.hide();
            this.onClick();
        });
        return button;
    }
}
