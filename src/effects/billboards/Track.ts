import type { BillboardFields, TrackEnding, TrackFields } from '../EffectPart';
import type { Draw } from '../effectMath';

/** The middle of the range from which a random size is drawn. */
export const DEFAULT_SIZE = 100;

/** A quantity that moves from one value to another over a life. */
export class Track {
    start: number;
    end: number;
    /** Whether the change is fast at first and slow at the end. */
    readonly isSmooth: boolean;

    constructor(start: number, end: number, isSmooth = false) {
        this.start = start;
        this.end = end;
        this.isSmooth = isSmooth;
    }

    /** `progress` runs from 0 to 1. */
    at(progress: number): number {
        if (this.start === this.end) return this.start;
        return this.straightAt(this.isSmooth ? Math.log(1 + 9 * progress) * Math.LOG10E : progress);
    }

    straightAt(progress: number): number {
        return this.start + (this.end - this.start) * progress;
    }

    hold(value: number): void {
        this.start = this.end = value;
    }
}

export const drawAround = (draw: Draw, middle: number, reach: number) => draw(middle - reach, middle + reach);

/** The values of all fields of a part that describe one track. */
type TrackPlan = Readonly<Record<Exclude<TrackEnding, ''> | 'Value' | 'Smooth', number>>;

/**
 * The plans of each part, by the track's name. Each part is read once, because checking its many optional fields takes
 * longer than all other work for a new effect.
 */
const plans = new WeakMap<object, Map<string, TrackPlan>>();

function getPlan(part: object, name: string): TrackPlan {
    const known = plans.get(part) ?? new Map<string, TrackPlan>();
    let plan = known.get(name);
    if (!plan) {
        const get = (ending: string) => Number((part as Readonly<Record<string, unknown>>)[name + ending] ?? 0);
        plan = {
            Value: get(''),
            Start: get('Start'),
            End: get('End'),
            Smooth: get('Smooth'),
            Rand: get('Rand'),
            RandDiff: get('RandDiff'),
            StartRand: get('StartRand'),
            StartRandMiddle: get('StartRandMiddle'),
            EndRand: get('EndRand'),
            EndRandMiddle: get('EndRandMiddle'),
        };
        known.set(name, plan);
        plans.set(part, known);
    }
    return plan;
}

/** Creates a track from a part's fields. If several of them set the same end, the last one read counts. */
export function readTrack<Name extends string>(part: TrackFields<NoInfer<Name>>, name: Name, draw: Draw): Track {
    const plan = getPlan(part, name);
    const track = new Track(plan.Start, plan.End, plan.Smooth !== 0);
    if (plan.Value) track.hold(plan.Value);
    if (plan.Rand) track.hold(drawAround(draw, 0, plan.Rand));
    if (plan.RandDiff) {
        track.start = drawAround(draw, 0, plan.RandDiff);
        track.end = drawAround(draw, 0, plan.RandDiff);
    }
    if (plan.StartRand) track.start = drawAround(draw, plan.StartRandMiddle, plan.StartRand);
    if (plan.EndRand) track.end = drawAround(draw, plan.EndRandMiddle, plan.EndRand);
    return track;
}

/**
 * Width and height. `plain` is the size when no field gives one, and `middle` the middle of the range for `sizeRand`.
 */
export function readSizes(part: BillboardFields, plain: number, middle: number, draw: Draw): [Track, Track] {
    const shared = part.sizeRand ? middle + drawAround(draw, 0, part.sizeRand) : undefined;
    const readAxis = (axis: 'X' | 'Y') => {
        const both = part[`size${axis}`];
        const start = part[`sizeStart${axis}`] || both || part.sizeStart || plain;
        const end = part[`sizeEnd${axis}`] || both || part.sizeEnd || plain;
        const track = new Track(shared ?? start, shared ?? end, part.sizeSmooth);
        const reach = part[`sizeRand${axis}`];
        if (reach) track.hold(drawAround(draw, part[`sizeRand${axis}Middle`] || DEFAULT_SIZE, reach));
        return track;
    };
    return [readAxis('X'), readAxis('Y')];
}
