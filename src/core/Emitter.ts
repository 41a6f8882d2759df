/**
 * Tells higher floors what happened. The owner keeps the emitter to itself and offers its `on`:
 * `onResize: resized.on`.
 */
export class Emitter<Values extends unknown[] = []> {
    /** Replaced, never changed in place, so that a listener may come or go during a round. */
    private listeners: readonly { readonly hear: (...values: Values) => void }[] = [];

    /** Subscribes and returns the way to unsubscribe. */
    readonly on = (hear: (...values: Values) => void): (() => void) => {
        const listener = { hear };
        this.listeners = [...this.listeners, listener];
        return () => {
            this.listeners = this.listeners.filter((other) => other !== listener);
        };
    };

    /** A listener that fails is logged: it must not break off the owner's step, nor cost the others their turn. */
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
