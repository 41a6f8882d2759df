import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';

/** An amount, and the most that it can be. */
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
    /** In tenths, as all the server's weights. */
    readonly weight: Measure;
}

const NO_JOB = -1;
const NO_POINTS: Measure = { value: 0, max: 0 };

/** Until the server tells more. No experience bar may say by then that the last level is reached. */
const UNKNOWN: Figures = {
    ...{ name: '', job: NO_JOB, guild: '', blvl: 0, jlvl: 0, zeny: 0 },
    ...{ hp: NO_POINTS, sp: NO_POINTS, ap: NO_POINTS },
    ...{ bexp: { value: 0, max: 1 }, jexp: { value: 0, max: -1 }, weight: { value: 0, max: 1 } },
};

/** Who the player's character is, and how it stands. */
class Character {
    private told: Figures = UNKNOWN;
    private readonly changed = new Emitter<[changes: Partial<Figures>]>();
    /** Tells what the server has told. */
    readonly onChange = this.changed.on;

    get figures(): Figures {
        return this.told;
    }

    /** Takes over what the server tells. */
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
