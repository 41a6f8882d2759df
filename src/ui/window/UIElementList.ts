import { readStyle, type StyleValue, writeStyles } from './elementStyle';

/** The elements of a window that match a selector. */
export class UIElementList {
    readonly 0: HTMLElement | undefined;
    readonly length: number;
    private readonly elements: readonly HTMLElement[];

    constructor(elements: readonly HTMLElement[]) {
        this.elements = elements;
        this[0] = elements[0];
        this.length = elements.length;
    }

    each(visit: (this: HTMLElement, index: number, element: HTMLElement) => void): this {
        this.elements.forEach((element, index) => {
            visit.call(element, index, element);
        });
        return this;
    }

    click(listener: (this: HTMLElement, event: MouseEvent) => void): this {
        for (const element of this.elements) element.addEventListener('click', listener);
        return this;
    }

    /** The first element's text. */
    text(): string;
    text(value: StyleValue): this;
    text(value?: StyleValue): this | string {
        if (value === undefined) return this[0]?.textContent ?? '';
        for (const element of this.elements) element.textContent = String(value);
        return this;
    }

    show(): this {
        return this.css({ display: '' });
    }

    hide(): this {
        return this.css({ display: 'none' });
    }

    /** The first element's computed value. */
    css(name: string): string;
    css(name: string, value: StyleValue): this;
    css(styles: Readonly<Record<string, StyleValue>>): this;
    css(name: string | Readonly<Record<string, StyleValue>>, value?: StyleValue): this | string {
        if (typeof name === 'string' && value === undefined) return this[0] ? readStyle(this[0], name) : '';
        const styles = typeof name === 'string' ? { [name]: value ?? '' } : name;
        for (const element of this.elements) writeStyles(element, styles);
        return this;
    }

    width(): number {
        return this[0]?.getBoundingClientRect().width ?? 0;
    }

    height(): number {
        return this[0]?.getBoundingClientRect().height ?? 0;
    }
}
