import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';

/** A value and its maximum, such as hit points. */
export interface Measure {
    readonly value: number;
    readonly max: number;
}

export interface Figures {
    readonly name: string;
    /** The job's id. */
    readonly job: number;
    readonly guild: string;
    readonly blvl: number;
    readonly jlvl: number;
    readonly zeny: number;
    readonly hp: Measure;
    readonly sp: Measure;
    readonly ap: Measure;
    /** Base experience; `max` is what the next level needs, and 0 at the last one. */
    readonly bexp: Measure;
    readonly jexp: Measure;
    /** The weight in tenths of a unit, like all weights from the server. */
    readonly weight: Measure;
}

const NO_JOB = -1;
const NO_POINTS: Measure = { value: 0, max: 0 };

/** Figures to show before the server has sent any. `max` isn't 0 here, because that would mean the last level. */
const UNKNOWN: Figures = {
    ...{ name: '', job: NO_JOB, guild: '', blvl: 0, jlvl: 0, zeny: 0 },
    ...{ hp: NO_POINTS, sp: NO_POINTS, ap: NO_POINTS },
    ...{ bexp: { value: 0, max: 1 }, jexp: { value: 0, max: -1 }, weight: { value: 0, max: 1 } },
};

/** The player's character: name, job, levels, points, money and weight. */
class Character {
    private told: Figures = UNKNOWN;
    private readonly changed = new Emitter<[changes: Partial<Figures>]>();
    /** Tells which figures the server has changed. */
    readonly onChange = this.changed.on;

    get figures(): Figures {
        return this.told;
    }

    /** Takes over the figures that the server has sent. */
    update(changes: Partial<Figures>): void {
        this.told = { ...this.told, ...changes };
        this.changed.emit(changes);
    }

    forget(): void {
        this.update(UNKNOWN);
    }
}

export const character = new Character();

spans.stay.onEnd(() => character.forget());
