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

/** The waiting ones among an element, its descendants and the elements of its shadow root. */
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

/** Runs a callback once, as soon as the element is first drawn inside the viewport. */
export const WhenDrawn = Object.assign(whenDrawn, {
    /** Stops watching an element and everything inside it; the callbacks stay. */
    suspend(element: Element): void {
        for (const item of findWaiting(element)) observer?.unobserve(item);
    },

    resume(element: Element): void {
        for (const item of findWaiting(element)) observer?.observe(item);
    },
});
