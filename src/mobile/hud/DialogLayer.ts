import { Disposables } from '../../core/Disposables';
import { listen } from '../../core/listen';
import { createButton, createElement } from '../../ui/kit/createElement';
import { keepFromMap, swallow } from '../kit/keepFromMap';
import { installCompactPanelLayout } from './installCompactPanelLayout';

/** Holds the one touch dialog that can be open. */
export class DialogLayer {
    /** What ends with the open dialog. */
    readonly whileOpen = new Disposables();
    isOpen = false;

    private readonly hud: HTMLElement;
    private readonly isCovered: () => boolean;
    private readonly element = createElement('div', {
        className: 'touch-dialog',
        role: 'dialog',
        hidden: true,
        attributes: { 'aria-modal': true },
    });

    /** `isCovered`: one of the game's prompts lies above the dialog, and has the keys. */
    constructor(hud: HTMLElement, isCovered: () => boolean) {
        this.hud = hud;
        this.isCovered = isCovered;
        const { element } = this;
        let isPressOnBackdrop = false;
        element.addEventListener('pointerdown', ({ target }) => (isPressOnBackdrop = target === element), true);
        element.addEventListener('pointerup', ({ target }) => (isPressOnBackdrop &&= target === element), true);
        element.addEventListener('click', ({ target }) => isPressOnBackdrop && target === element && this.close());
        hud.append(keepFromMap(element, { keys: true }));
    }

    /** Counts as an open dialog, for a chooser that is no panel. */
    occupy(): void {
        this.close();
        this.isOpen = true;
        this.hud.classList.add('choosing-slot');
    }

    open(title: string, text: string): HTMLElement {
        this.occupy();
        const close = createButton('Close', () => this.close(), { className: 'touch-close' });
        const header = createElement('header', {}, createElement('h2', { text: title }), close);
        const panel = createElement(
            'section',
            { className: 'touch-dialog-panel' },
            header,
            createElement('p', { text }),
        );
        this.element.ariaLabel = title;
        this.element.hidden = false;
        this.element.append(panel);
        installCompactPanelLayout(panel);
        this.whileOpen.add(
            listen<KeyboardEvent>(window, 'keydown', (event) => this.closeOnEscape(event), { capture: true }),
        );
        return panel;
    }

    close(): void {
        if (!this.isOpen) return;
        this.isOpen = false;
        this.element.hidden = true;
        this.element.replaceChildren();
        this.hud.classList.remove('choosing-slot');
        this.whileOpen.dispose();
    }

    /** Left to the game, the key would open its options beneath the dialog. */
    private closeOnEscape(event: KeyboardEvent): void {
        if (event.key !== 'Escape' || this.isCovered()) return;
        swallow(event);
        this.close();
    }
}
