import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';

interface Standing {
    /** The repute entry's id. */
    readonly type: number;
    readonly points: number;
}

/** The player's standing with towns and peoples. */
class Reputation {
    private readonly pointsById = new Map<number, number>();
    private readonly changed = new Emitter();
    /** Tells after every change. */
    readonly onChange = this.changed.on;

    /** By repute id. */
    get points(): ReadonlyMap<number, number> {
        return this.pointsById;
    }

    /** The others stay as they are. */
    learn(standings: readonly Standing[]): void {
        for (const { type, points } of standings) this.pointsById.set(type, points);
        this.changed.emit();
    }

    clear(): void {
        this.pointsById.clear();
        this.changed.emit();
    }
}

export const reputation = new Reputation();

spans.stay.onEnd(() => reputation.clear());
