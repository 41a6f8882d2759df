/**
 * Lets a module tell higher floors that something happened. The module keeps the emitter private and offers only its
 * `on`, as in `onResize: resized.on`.
 */
export class Emitter<Values extends unknown[] = []> {
    /** The list is replaced, never changed in place, so that listeners can be added and removed during an `emit`. */
    private listeners: readonly { readonly hear: (...values: Values) => void }[] = [];

    /** Subscribes and returns the way to unsubscribe. */
    readonly on = (hear: (...values: Values) => void): (() => void) => {
        const listener = { hear };
        this.listeners = [...this.listeners, listener];
        return () => {
            this.listeners = this.listeners.filter((other) => other !== listener);
        };
    };

    /** Calls every listener. An error in one is logged, so that the others and the caller still go on. */
    emit(...values: Values): void {
        for (const listener of this.listeners) {
            if (!this.listeners.includes(listener)) continue;
            try {
                listener.hear(...values);
            } catch (error) {
                console.error('[Emitter] listener error', error);
            }
        }
    }
}
