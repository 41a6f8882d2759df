import { clock } from '../../core/clock';
import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';

/** The remaining time that the server sends for a status that doesn't end by itself. */
const ENDLESS_MS = 9999;

/** Start and end of a status, in milliseconds since 1970 as the game tick counts them. */
export interface Lasting {
    readonly start: number;
    /** Infinite for a status that doesn't end by itself. */
    readonly end: number;
}

/** The active statuses of the player's character, by id. A status stays until the server says that it is over. */
class Statuses {
    private readonly told = new Map<number, Lasting>();
    private readonly changed = new Emitter<[statusId: number, lasting: Lasting | undefined]>();
    /** Tells when a status has begun, been renewed or ended. */
    readonly onChange = this.changed.on;

    get active(): ReadonlyMap<number, Lasting> {
        return this.told;
    }

    /**
     * Sets or removes a status. One that is sent as "off" but has time left counts as on. Older servers don't send the
     * time.
     */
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
