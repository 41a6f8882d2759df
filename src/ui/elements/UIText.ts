import { getMessage } from '../../db/lookups/messages';
import { PageElement } from '../window/PageElement';

/** `ui-text`: shows the game message `msg`; without such a message its own text stays. */
export class UIText extends PageElement {
    static readonly observedAttributes = ['msg'];

    private isSetUp = false;

    connectedCallback(): void {
        if (this.isSetUp) return;
        this.isSetUp = true;
        this.applyMessage();
    }

    attributeChangedCallback(): void {
        this.applyMessage();
    }

    private applyMessage(): void {
        const id = this.getAttribute('msg');
        const message = id ? getMessage(Number(id), '') : '';
        if (message) this.textContent = message;
    }
}
