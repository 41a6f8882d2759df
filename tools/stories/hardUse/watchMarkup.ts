/**
 * Watches for hostile texts on the page in two ways. A mutation observer reports through
 * `reportStoryFault` when one has turned into an element. Marks of texts that stayed text collect
 * in `seen`, from canvas drawing as it happens and from the document and its shadow roots whenever
 * `lookAround` is called. Wrapping `attachShadow` makes those roots known to both.
 */
declare global {
    /** Presses the tabs, points at every marked text and opens its menu. Returns the marks seen so far. */
    function lookAround(): string[];
}

/**
 * Runs on the page before the app does, as text. Reports every element that a hostile text has become, and notes the
 * mark of each such text that is in sight or is drawn on a canvas.
 */
export function watchMarkup(): void {
    const HOSTILE = 'img[onerror], img[src="x"], img[src^="q"]';
    const TABS = '[data-tab], [role=tab], .tabs button, .ui-tabs button';
    const roots: (Document | ShadowRoot)[] = [document];
    const seen = new Set<string>();
    const leafedThrough = new Set<string>();
    const pointedAt = new WeakSet<Element>();
    // Either attribute is enough, so a text cut off before its `onerror` still yields its mark.
    const marksOf = (text: string) =>
        Array.from(text.matchAll(/(?:<img src=|onerror=)(q\w\w)/gi), ([, mark]) => mark.toLowerCase());
    const note = (text: string) => {
        for (const mark of marksOf(text)) seen.add(mark);
    };

    const observer = new MutationObserver((changes) => {
        for (const node of changes.flatMap(({ addedNodes }) => [...addedNodes])) {
            // `closest` finds a hostile element that is the added node or surrounds it,
            // `querySelector` one deeper inside what was added.
            const found = node instanceof Element && (node.closest(HOSTILE) ?? node.querySelector(HOSTILE));
            if (found) reportStoryFault(`A text became markup: ${(found.parentElement ?? found).outerHTML}`);
        }
    });
    const watched = { subtree: true, childList: true };
    observer.observe(document, watched);
    const { attachShadow } = Element.prototype;
    // Observing the document doesn't reach into shadow trees, so each root is observed on its own
    // from its creation.
    Element.prototype.attachShadow = function (options) {
        const root = attachShadow.call(this, options);
        roots.push(root);
        observer.observe(root, watched);
        return root;
    };
    const { fillText } = CanvasRenderingContext2D.prototype;
    CanvasRenderingContext2D.prototype.fillText = function (text, ...place) {
        note(String(text));
        fillText.call(this, text, ...place);
    };

    function findMarked(root: Document | ShadowRoot): [Element, string][] {
        const texts: [Element | null, string][] = [];
        const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
        while (walker.nextNode()) texts.push([walker.currentNode.parentElement, walker.currentNode.nodeValue ?? '']);
        for (const field of root.querySelectorAll<HTMLInputElement>('input, textarea, select'))
            texts.push([field, field.value]);
        for (const titled of root.querySelectorAll<HTMLElement>('[title]')) texts.push([titled, titled.title]);
        return texts.filter((found): found is [Element, string] => Boolean(found[0]) && found[1].includes('<img'));
    }

    function lookAt(root: Document | ShadowRoot): void {
        for (const [element, text] of findMarked(root)) {
            // An option in a closed list isn't drawn by itself, so the visibility of its `select`
            // decides.
            if (!(element.closest('select') ?? element).checkVisibility()) continue;
            note(text);
            // The text is noted before this check, so a new text in a known element still counts,
            // while the events go out once per element.
            if (pointedAt.has(element)) continue;
            pointedAt.add(element);
            for (const type of ['mouseover', 'mouseenter', 'mousemove', 'contextmenu', 'mouseout']) {
                element.dispatchEvent(new MouseEvent(type, { bubbles: true, composed: true, cancelable: true }));
            }
        }
    }

    globalThis.lookAround = () => {
        for (const root of roots.filter(({ isConnected }) => isConnected)) {
            // The joined marks, such as `q1a,q1b`, stand for a window's content: if it is built
            // anew with the same marks, its tabs aren't pressed again.
            const marks = String(findMarked(root).flatMap(([, text]) => marksOf(text)));
            if (!marks) continue;
            lookAt(root);
            if (root === document || root.querySelector('#chatbox') || leafedThrough.has(marks)) continue;
            leafedThrough.add(marks);
            for (const tab of root.querySelectorAll<HTMLElement>(TABS)) {
                tab.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
                tab.dispatchEvent(new MouseEvent('mouseup', { bubbles: true }));
                tab.click();
                // A tab may bring hidden texts into sight, so the root is searched again after
                // each press.
                lookAt(root);
            }
        }
        return [...seen];
    };
}
