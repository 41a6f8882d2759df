interface PageSetUp {
    /** Settings that replace those of the shipped configuration and of its one server. */
    readonly config: object;
    readonly serverEntry: object;
    /** Values to put into local storage, unless it has the key already. */
    readonly storage: Readonly<Record<string, string>>;
    /** Looks for missing messages in all that is written. */
    readonly checksTexts: boolean;
}

/** Runs on the page before the app does, as text: it can use nothing from outside itself. */
export function preparePage({ config, serverEntry, storage, checksTexts }: PageSetUp): void {
    if (window !== window.top || !location.protocol.startsWith('http')) return;
    for (const [key, value] of Object.entries(storage)) {
        if (localStorage.getItem(key) === null) localStorage.setItem(key, value);
    }

    let settings: object | undefined;
    Object.defineProperty(globalThis, 'WOConfig', {
        get: () => settings,
        set(shipped: { servers: object[] }) {
            settings = { ...shipped, servers: [{ ...shipped.servers[0], ...serverEntry }], ...config };
        },
    });
    if (!checksTexts) return;

    // A message that the game lacks is caught wherever it is written, however briefly it shows.
    const checkText = (text: string | null) => {
        for (const [gap] of text?.matchAll(/NO MSG \d*/g) ?? []) reportStoryFault(gap);
    };
    const observer = new MutationObserver((changes) => {
        for (const { type, target, addedNodes } of changes) {
            for (const node of type === 'characterData' ? [target] : addedNodes) checkText(node.textContent);
        }
    });
    const watched = { subtree: true, childList: true, characterData: true };
    observer.observe(document, watched);
    const { attachShadow } = Element.prototype;
    Element.prototype.attachShadow = function (options) {
        const root = attachShadow.call(this, options);
        observer.observe(root, watched);
        return root;
    };
    const { fillText } = CanvasRenderingContext2D.prototype;
    CanvasRenderingContext2D.prototype.fillText = function (text, ...place) {
        checkText(String(text));
        fillText.call(this, text, ...place);
    };
}
