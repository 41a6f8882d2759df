import { isLaidOut, readStyle, type StyleValue, writeStyles } from './elementStyle';
import { UIElementList } from './UIElementList';

interface Position {
    readonly left: number;
    readonly top: number;
}

type ElementList = { readonly 0: Element | undefined };
type HostOwner = { readonly _host: HTMLElement | undefined };
type AppendTarget = string | Element | ElementList;

const toElement = (target: AppendTarget): Element | null | undefined => {
    if (typeof target === 'string') return document.querySelector(target);
    return target instanceof Element ? target : target[0];
};

/** Moves, shows and queries a window through its host element. None of it runs the window's hooks. */
export class UIProxy {
    /** The host. */
    readonly 0: HTMLElement;
    readonly length = 1;
    private readonly host: HTMLElement;
    private readonly onShow: (wasHidden: boolean) => void;

    constructor(host: HTMLElement, onShow: (wasHidden: boolean) => void) {
        this[0] = host;
        this.host = host;
        this.onShow = onShow;
    }

    css(name: string): string;
    css(name: string, value: StyleValue): this;
    css(styles: Readonly<Record<string, StyleValue>>): this;
    css(name: string | Readonly<Record<string, StyleValue>>, value?: StyleValue): this | string {
        if (typeof name === 'string' && value === undefined) return readStyle(this.host, name);
        writeStyles(this.host, typeof name === 'string' ? { [name]: value ?? '' } : name);
        return this;
    }

    /** On the page. */
    offset(): Position {
        const box = this.host.getBoundingClientRect();
        return { left: box.left + window.scrollX, top: box.top + window.scrollY };
    }

    /** The nearest positioned ancestor. */
    offsetParent(): [Element] {
        let parent = this.host.offsetParent;
        while (parent instanceof HTMLElement && getComputedStyle(parent).position === 'static') {
            parent = parent.offsetParent;
        }
        return [parent ?? document.documentElement];
    }

    /** In the positioned ancestor. */
    position(): Position {
        return { left: this.host.offsetLeft, top: this.host.offsetTop };
    }

    width(): number {
        return this.host.getBoundingClientRect().width;
    }

    height(): number {
        return this.host.getBoundingClientRect().height;
    }

    /** Answers ":visible" (in the page and laid out) and any other selector. */
    is(selector: string): boolean {
        return selector === ':visible' ? isLaidOut(this.host) : this.host.matches(selector);
    }

    show(): this {
        const wasHidden = this.host.style.display === 'none';
        this.host.style.display = '';
        this.onShow(wasHidden);
        return this;
    }

    hide(): this {
        this.host.style.display = 'none';
        return this;
    }

    toggle(): this {
        return readStyle(this.host, 'display') === 'none' ? this.show() : this.hide();
    }

    /** Where the window is; `append` puts another window or an element beside it. */
    parent(): { readonly length: number; append(content: Element | ElementList | HostOwner): void } {
        const parent = this.host.parentElement;
        return {
            length: parent ? 1 : 0,
            append: (content) => {
                const element = '_host' in content ? content._host : toElement(content);
                if (element) parent?.append(element);
            },
        };
    }

    detach(): this {
        this.host.remove();
        return this;
    }

    appendTo(target: AppendTarget): this {
        toElement(target)?.append(this.host);
        return this;
    }

    trigger(name: string): this {
        this.host.dispatchEvent(new CustomEvent(name, { bubbles: true }));
        return this;
    }

    find(selector: string): UIElementList {
        const root = this.host.shadowRoot ?? this.host;
        return new UIElementList([...root.querySelectorAll<HTMLElement>(selector)]);
    }
}
