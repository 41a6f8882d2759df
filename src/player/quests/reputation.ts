import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';

interface Standing {
    /** The id of the town or people in the reputation table. */
    readonly type: number;
    readonly points: number;
}

/** The player's reputation points with towns and peoples. */
class Reputation {
    private readonly pointsById = new Map<number, number>();
    private readonly changed = new Emitter();
    readonly onChange = this.changed.on;

    /** The points by the id of the town or people. */
    get points(): ReadonlyMap<number, number> {
        return this.pointsById;
    }

    /** Takes over the points that the server has sent; all others stay. */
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
