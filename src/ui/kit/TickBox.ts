import { showPicture } from './showPicture';

const PICTURES = ['checkbox_0.bmp', 'checkbox_1.bmp'] as const;

interface TickBoxOptions {
    readonly checked?: boolean;
    /** The pictures without and with the tick, if they differ from the usual ones. */
    readonly pictures?: readonly [off: string, on: string];
    /** Another element that can be pressed: the text beside the box, or the whole row. */
    readonly label?: HTMLElement;
    /** Called when the player has changed the box. */
    onChange?(isChecked: boolean): void;
}

/** Makes an element a tick box, which is drawn with two pictures. */
export class TickBox {
    private readonly element: HTMLElement;
    private readonly options: TickBoxOptions;

    constructor(element: HTMLElement, options: TickBoxOptions = {}) {
        this.element = element;
        this.options = options;
        element.classList.add('checkbox', 'ui-tickbox');
        element.role = 'checkbox';
        const { label } = options;
        for (const target of [label, label?.contains(element) ? undefined : element]) {
            target?.setAttribute('data-no-drag', '');
            target?.addEventListener('click', () => this.toggle());
        }
        this.checked = options.checked ?? false;
    }

    get checked(): boolean {
        return this.element.ariaChecked === 'true';
    }

    /** Changes the box without calling `onChange`. */
    set checked(isChecked: boolean) {
        const [off, on] = this.options.pictures ?? PICTURES;
        this.element.ariaChecked = String(Boolean(isChecked));
        showPicture(this.element, isChecked ? on : off);
    }

    /** Changes the box as if the player had pressed it. */
    toggle(): void {
        this.checked = !this.checked;
        this.options.onChange?.(this.checked);
    }
}
