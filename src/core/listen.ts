/** Subscribes to an event. Returns a function that unsubscribes. */
export function listen<E extends Event = Event>(
    target: EventTarget,
    type: string,
    handler: (event: E) => void,
    options?: AddEventListenerOptions,
): () => void {
    const listener = handler as (event: Event) => void;
    target.addEventListener(type, listener, options);
    return () => target.removeEventListener(type, listener, options);
}
