import { clock } from '../../core/clock';
import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';

/** How the server says that a status doesn't end by itself. */
const ENDLESS_MS = 9999;

/** When a status has begun and when it ends, in milliseconds since 1970, as the game tick counts. */
export interface Lasting {
    readonly start: number;
    /** Infinite when it doesn't end by itself. */
    readonly end: number;
}

/** Which statuses the player's character has, by their ids. The server says when one is over. */
class Statuses {
    private readonly told = new Map<number, Lasting>();
    private readonly changed = new Emitter<[statusId: number, lasting: Lasting | undefined]>();
    /** Tells when a status has begun, been renewed or ended. */
    readonly onChange = this.changed.on;

    get active(): ReadonlyMap<number, Lasting> {
        return this.told;
    }

    /** One that is told to be off but has time left is on. Older servers don't tell the time. */
    update(statusId: number, isOn: boolean, remainingMs?: number): void {
        if (!isOn && !(remainingMs && remainingMs > 0)) {
            this.end(statusId);
            return;
        }
        const start = clock.now();
        const isEndless = remainingMs === undefined || remainingMs === ENDLESS_MS;
        const lasting = { start, end: isEndless ? Number.POSITIVE_INFINITY : start + remainingMs };
        this.told.set(statusId, lasting);
        this.changed.emit(statusId, lasting);
    }

    clear(): void {
        for (const statusId of [...this.told.keys()]) this.end(statusId);
    }

    private end(statusId: number): void {
        if (this.told.delete(statusId)) this.changed.emit(statusId, undefined);
    }
}

export const statuses = new Statuses();

spans.stay.onEnd(() => statuses.clear());
