import { every } from '../../core/every';
import { listen } from '../../core/listen';

/** Like `every`, but the timer rests while the page is hidden, and the task runs at once when it is back. */
export function everyWhileVisible(intervalMs: number, task: () => void): () => void {
    let stopTimer = document.hidden ? undefined : every(intervalMs, task);
    const stopListening = listen(document, 'visibilitychange', () => {
        stopTimer?.();
        stopTimer = document.hidden ? undefined : every(intervalMs, task);
        if (!document.hidden) task();
    });
    return () => {
        stopTimer?.();
        stopListening();
    };
}
