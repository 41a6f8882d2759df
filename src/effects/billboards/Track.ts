import type { BillboardFields, TrackFields } from '../EffectPart';
import type { Draw } from '../effectMath';

/** Of the middle of a random size. */
export const DEFAULT_SIZE = 100;

/** A quantity that moves from one value to another over a life. */
export class Track {
    start: number;
    end: number;
    /** Fast at first and slow at the end. */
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

/** Of the fields that set an end of the track, the last one read counts. */
export function readTrack<Name extends string>(part: TrackFields<NoInfer<Name>>, name: Name, draw: Draw): Track {
    const fields = part as Readonly<Record<string, number | boolean | undefined>>;
    const get = (ending: string) => Number(fields[name + ending] ?? 0);
    const track = new Track(get('Start'), get('End'), get('Smooth') !== 0);
    if (get('')) track.hold(get(''));
    if (get('Rand')) track.hold(drawAround(draw, 0, get('Rand')));
    if (get('RandDiff')) {
        track.start = drawAround(draw, 0, get('RandDiff'));
        track.end = drawAround(draw, 0, get('RandDiff'));
    }
    if (get('StartRand')) track.start = drawAround(draw, get('StartRandMiddle'), get('StartRand'));
    if (get('EndRand')) track.end = drawAround(draw, get('EndRandMiddle'), get('EndRand'));
    return track;
}

/** Width and height. `plain` is the size where no other field speaks, `middle` that around which `sizeRand` draws. */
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
