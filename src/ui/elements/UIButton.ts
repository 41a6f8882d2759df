import { PageElement } from '../window/PageElement';
import { loadInterfacePicture, toBackground } from './interfacePictures';
import { WhenDrawn } from './WhenDrawn';

/** `ui-button`: a button drawn from the game's pictures `bg`, `hover` and `down`. */
export class UIButton extends PageElement {
    static readonly observedAttributes = ['disabled'];

    private isSetUp = false;
    private isHovered = false;
    private isDown = false;
    private normal: string | undefined;
    private hover: string | undefined;
    private down: string | undefined;

    get disabled(): boolean {
        return this.hasAttribute('disabled');
    }
    set disabled(isDisabled: boolean) {
        this.toggleAttribute('disabled', isDisabled);
    }

    connectedCallback(): void {
        if (this.isSetUp) return;
        this.isSetUp = true;
        this.adoptDisabled();
        WhenDrawn(this, () => this.loadPictures());
        this.addEventListener('pointerover', () => {
            if (!this.disabled) this.setState(true, this.isDown);
        });
        this.addEventListener('pointerout', () => this.setState(false, false));
        this.addEventListener('mousedown', () => {
            if (!this.disabled) this.setState(this.isHovered, true);
        });
        this.addEventListener('mouseup', () => this.setState(this.isHovered, false));
        this.addEventListener('click', (event) => this.stopWhenDisabled(event), { capture: true });
        if (this.disabled) this.repaint();
    }

    attributeChangedCallback(): void {
        if (this.isSetUp) this.repaint();
    }

    /**
     * Applies a value of `disabled` that was set before this element was ready, as happens in hidden windows. Such a
     * value is a plain field, which would hide the element's accessor.
     */
    private adoptDisabled(): void {
        if (!Object.hasOwn(this, 'disabled')) return;
        const isDisabled = this.disabled;
        Reflect.deleteProperty(this, 'disabled');
        this.disabled = isDisabled;
    }

    private loadPictures(): void {
        const load = (attribute: string, use: (address: string) => void) => {
            const name = this.getAttribute(attribute);
            if (name) loadInterfacePicture(name, use);
        };
        load('bg', (address) => {
            this.normal = address;
            this.dataset.pictured = '';
            this.repaint();
        });
        load('hover', (address) => {
            this.hover = address;
        });
        load('down', (address) => {
            this.down = address;
        });
    }

    private setState(isHovered: boolean, isDown: boolean): void {
        this.isHovered = isHovered;
        this.isDown = isDown;
        this.repaint();
    }

    private repaint(): void {
        const { disabled, style } = this;
        const picture = (this.isDown && this.down) || (this.isHovered && this.hover) || this.normal;
        style.backgroundImage = toBackground(disabled ? this.normal : picture);
        style.opacity = disabled ? '0.5' : '';
        style.cursor = disabled ? 'default' : '';
    }

    private stopWhenDisabled(event: MouseEvent): void {
        if (!this.disabled) return;
        event.preventDefault();
        event.stopImmediatePropagation();
    }
}
