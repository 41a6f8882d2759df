import { keepFromMap, swallow } from '../../controls/touch/keepFromMap';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { Disposables } from '../../core/Disposables';
import { spans } from '../../core/state/spans';
import { createButton, createElement } from '../../ui/kit/createElement';
import { isEscape } from '../../ui/kit/keys';
import { coverLastPress } from '../../ui/window/coverLastPress';
import { holdBack } from '../../ui/window/holdBack';
import { routeKeysTo } from '../../ui/window/keyRouting';
import { isUnasked } from '../../ui/window/layers';
import { coverSecondPress } from './coverSecondPress';
import { installCompactPanelLayout } from './installCompactPanelLayout';

/** Holds the one touch dialog that can be open. */
export class DialogLayer {
    /** Cleanups that run when the open dialog closes. */
    readonly whileOpen = new Disposables();
    isOpen = false;

    private readonly hud: HTMLElement;
    private readonly element = createElement('div', {
        className: 'touch-dialog',
        role: 'dialog',
        hidden: true,
        attributes: { 'aria-modal': true },
    });

    constructor(hud: HTMLElement) {
        this.hud = hud;
        const { element } = this;
        let isPressOnBackdrop = false;
        element.addEventListener('pointerdown', ({ target }) => (isPressOnBackdrop = target === element), true);
        element.addEventListener('pointerup', ({ target }) => (isPressOnBackdrop &&= target === element), true);
        element.addEventListener('click', ({ target }) => {
            if (isPressOnBackdrop && target === element) this.close();
        });
        hud.append(keepFromMap(element, { keys: true }));
    }

    /**
     * Blocks the HUD as an open dialog does. Without a title, this is for the time in which the player chooses something
     * in one of the game's own windows.
     */
    occupy(title = ''): void {
        // A dialog that its own button draws anew, such as "Apply", takes the next press on it at once.
        const isDrawnAnew = this.isOpen && this.element.ariaLabel === title;
        this.close();
        this.isOpen = true;
        this.element.ariaLabel = title;
        this.hud.classList.add('choosing-slot');
        this.whileOpen.add(MobileUI.lift());
        // The HUD closes its dialog when it leaves the page. If it was never shown, only this closes the dialog when
        // the character leaves the game.
        this.whileOpen.add(spans.stay.own(() => this.close()));
        if (!isDrawnAnew && !isUnasked()) this.whileOpen.add(coverSecondPress());
    }

    open(title: string, text: string): HTMLElement {
        this.occupy(title);
        const close = createButton('Close', () => this.close(), { className: 'touch-close' });
        const header = createElement('header', {}, createElement('h2', { text: title }), close);
        const panel = createElement(
            'section',
            { className: 'touch-dialog-panel' },
            header,
            createElement('p', { text }),
        );
        this.element.hidden = false;
        this.element.append(panel);
        if (isUnasked()) this.whileOpen.add(holdBack(this.element));
        installCompactPanelLayout(panel);
        const onKeyDown = (event: KeyboardEvent) => this.closeOnEscape(event);
        const place = { element: this.element, isBeforeFields: true, isModal: true, keepsAllKeys: true };
        this.whileOpen.add(routeKeysTo({ ...place, onKeyDown }));
        return panel;
    }

    close(): void {
        if (!this.isOpen) return;
        this.isOpen = false;
        coverLastPress(this.element);
        this.element.hidden = true;
        this.element.replaceChildren();
        this.hud.classList.remove('choosing-slot');
        this.whileOpen.dispose();
    }

    /**
     * Closes the dialog by Escape. The game must not get the key, since it would open its options beneath the dialog.
     */
    private closeOnEscape(event: KeyboardEvent): void {
        if (!isEscape(event)) return;
        swallow(event);
        this.close();
    }
}
