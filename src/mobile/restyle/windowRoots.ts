export function addStyle(parent: ParentNode, text: string): HTMLStyleElement {
    const style = document.createElement('style');
    style.textContent = text;
    parent.append(style);
    return style;
}

/** Hands over an element of a window once: at once, or when the window's markup has brought it. */
export function whenRendered(root: ShadowRoot, selector: string, use: (element: HTMLElement) => void): void {
    const look = () => {
        const element = root.querySelector<HTMLElement>(selector);
        if (!element) return;
        watch.disconnect();
        use(element);
    };
    const watch = new MutationObserver(look);
    watch.observe(root, { childList: true, subtree: true });
    look();
}

export function addElement<Tag extends keyof HTMLElementTagNameMap>(parent: Element, tag: Tag, text = '') {
    const element = document.createElement(tag);
    element.textContent = text;
    parent.append(element);
    return element;
}
