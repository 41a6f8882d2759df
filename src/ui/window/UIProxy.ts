import { isLaidOut, readStyle, type StyleValue, writeStyles } from './elementStyle';
import { UIElementList } from './UIElementList';

interface Position {
    readonly left: number;
    readonly top: number;
}

type ElementList = { readonly 0: Element | undefined };
type HostOwner = { readonly _host: HTMLElement | undefined };
interface ViewListeners {
    onShow(wasHidden: boolean): void;
    onHide(): void;
}
type AppendTarget = string | Element | ElementList;

const toElement = (target: AppendTarget): Element | null | undefined => {
    if (typeof target === 'string') return document.querySelector(target);
    return target instanceof Element ? target : target[0];
};

/**
 * Moves, shows and queries a window through its element on the page. This doesn't call the window's own functions, such
 * as `onAppend`.
 */
export class UIProxy {
    /** The window's element on the page. */
    readonly 0: HTMLElement;
    readonly length = 1;
    private readonly host: HTMLElement;
    private readonly listeners: ViewListeners;

    constructor(host: HTMLElement, listeners: ViewListeners) {
        this[0] = host;
        this.host = host;
        this.listeners = listeners;
    }

    css(name: string): string;
    css(name: string, value: StyleValue): this;
    css(styles: Readonly<Record<string, StyleValue>>): this;
    css(name: string | Readonly<Record<string, StyleValue>>, value?: StyleValue): this | string {
        if (typeof name === 'string' && value === undefined) return readStyle(this.host, name);
        writeStyles(this.host, typeof name === 'string' ? { [name]: value ?? '' } : name);
        return this;
    }

    /** The position on the page. */
    offset(): Position {
        const box = this.host.getBoundingClientRect();
        return { left: box.left + window.scrollX, top: box.top + window.scrollY };
    }

    /** The nearest positioned element around the window. */
    offsetParent(): [Element] {
        let parent = this.host.offsetParent;
        while (parent instanceof HTMLElement && getComputedStyle(parent).position === 'static') {
            parent = parent.offsetParent;
        }
        return [parent ?? document.documentElement];
    }

    /** The position inside the nearest positioned element around the window. */
    position(): Position {
        return { left: this.host.offsetLeft, top: this.host.offsetTop };
    }

    width(): number {
        return this.host.getBoundingClientRect().width;
    }

    height(): number {
        return this.host.getBoundingClientRect().height;
    }

    /** Whether the window matches ":visible" (in the page and laid out) or any other selector. */
    is(selector: string): boolean {
        return selector === ':visible' ? isLaidOut(this.host) : this.host.matches(selector);
    }

    show(): this {
        const wasHidden = this.host.style.display === 'none';
        this.host.style.display = '';
        this.listeners.onShow(wasHidden);
        return this;
    }

    hide(): this {
        this.host.style.display = 'none';
        this.listeners.onHide();
        return this;
    }

    toggle(): this {
        return readStyle(this.host, 'display') === 'none' ? this.show() : this.hide();
    }

    /** The element that contains the window. `append` adds another window or element to it. */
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
