const waiting = new WeakMap<Element, (() => void)[]>();
let observer: IntersectionObserver | undefined;

function runCallbacks(entries: readonly IntersectionObserverEntry[]): void {
    for (const { isIntersecting, target } of entries) {
        if (!isIntersecting) continue;
        const callbacks = waiting.get(target) ?? [];
        waiting.delete(target);
        observer?.unobserve(target);
        for (const callback of callbacks) {
            try {
                callback();
            } catch (error) {
                console.error('[WhenDrawn]', error);
            }
        }
    }
}

/** The elements that wait to be drawn: the given one itself, and those inside it and its shadow root. */
function findWaiting(element: Element): Element[] {
    const inside = element.shadowRoot?.querySelectorAll('*') ?? [];
    return [element, ...element.querySelectorAll('*'), ...inside].filter((item) => waiting.has(item));
}

function whenDrawn(element: Element | null | undefined, callback: () => void): void {
    if (!element || typeof IntersectionObserver === 'undefined') {
        callback();
        return;
    }
    const callbacks = waiting.get(element);
    if (callbacks) {
        callbacks.push(callback);
        return;
    }
    waiting.set(element, [callback]);
    observer ??= new IntersectionObserver(runCallbacks);
    observer.observe(element);
}

/** Calls a function once, when an element is first visible on the screen. */
export const WhenDrawn = Object.assign(whenDrawn, {
    /** Stops watching an element and everything inside it. The functions are kept for later. */
    suspend(element: Element): void {
        for (const item of findWaiting(element)) observer?.unobserve(item);
    },

    resume(element: Element): void {
        for (const item of findWaiting(element)) observer?.observe(item);
    },
});
