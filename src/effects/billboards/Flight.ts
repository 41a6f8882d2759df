import type { Part3D } from '../EffectPart';
import { DEGREE, drawReal } from '../effectMath';
import type { PartInstance } from '../effectTypes';
import { drawAround, type Track } from './Track';

/**
 * The angle that a picture travels in one round of its orbit. With 360 degrees, it would end exactly where it began.
 */
const DEGREES_PER_ROTATION = 350;
const LANE_COUNT = 5;
const LANE_RADIUS = 2;
/** A path that is shorter than this number of cells has no clear direction. */
const SHORTEST_PATH = 0.001;

type Axes = readonly [x: Track, y: Track, z: Track];

/** One of the paths on which bolts leave their start. */
interface Lane {
    readonly degrees: number;
    readonly retreat: number;
    readonly arc: number;
}

/** The path that a bolt's first copy took. The later copies follow it. */
let leaderLane: Lane | undefined;

function chooseLane(part: Part3D, { duplicateID, startTick }: PartInstance): Lane {
    const { drainPattern, retreat = 0, arc = 0, duration } = part;
    if (!drainPattern && duplicateID > 0 && leaderLane) return leaderLane;
    const byTime = duration ? Math.floor((startTick / duration) % LANE_COUNT) : 0;
    const lane = part.soulStrikePattern ? byTime : duplicateID + 1;
    leaderLane = {
        degrees: (360 / LANE_COUNT) * lane,
        retreat: retreat * (1 + 0.2 * lane) + (drainPattern ? drawReal(0, 2) : 0),
        arc: arc * (1 + 0.1 * lane) + (drainPattern ? drawReal(0, 2) : 0),
    };
    return leaderLane;
}

/** Lets the path run between the effect's two positions. That of a homing flight is completed when it begins. */
function connectPositions(axes: Axes, part: Part3D, { position, otherPosition }: PartInstance): void {
    const offsets = [part.xOffset ?? 0, part.yOffset ?? 0, part.zOffset ?? 0];
    (['posx', 'posy', 'posz'] as const).forEach((name, i) => {
        const distance = part.homing ? 0 : otherPosition[i] - position[i];
        const jitter = (end: 'Start' | 'End') => drawAround(drawReal, 0, part[`${name}${end}Rand`] ?? 0);
        axes[i].start = offsets[i] + jitter('Start') + (part.toSrc ? distance : 0);
        axes[i].end = offsets[i] + jitter('End') + (part.toSrc ? 0 : distance);
    });
    axes[2].start += part.zOffsetStart ?? 0;
    axes[2].end += part.zOffsetEnd ?? 0;
}

const positive = (value: number | undefined) => Math.max(value ?? 0, 0);

/**
 * The path of a picture through the world, relative to the effect's position: a line or an orbit, which can be curved.
 */
export class Flight {
    private readonly axes: Axes;
    private readonly orbitX: number;
    private readonly orbitY: number;
    private readonly orbitSweep: number;
    private readonly orbitLag: number;
    private retreat: number;
    private arc: number;
    private readonly instance: PartInstance;
    /** The place on the map where a homing flight begins. Other flights have none. */
    private readonly origin: Float32Array | undefined;
    private hasBegun = false;

    /** Changes `axes` if the part flies from one of its two positions to the other. */
    constructor(axes: Axes, part: Part3D, instance: PartInstance) {
        if (part.fromSrc || part.toSrc) connectPositions(axes, part, instance);
        this.axes = axes;
        this.orbitX = positive(part.rotatePosX) * (part.rotationClockwise ? -1 : 1);
        this.orbitY = positive(part.rotatePosY);
        this.orbitSweep = (positive(part.nbOfRotation) || 1) * DEGREES_PER_ROTATION * DEGREE;
        this.orbitLag = (positive(part.rotateLate) + (part.rotateLateDelta ?? 0) * instance.duplicateID) * 90 * DEGREE;
        this.retreat = part.retreat ?? 0;
        this.arc = part.arc ?? 0;
        this.instance = instance;
        this.origin = part.homing ? new Float32Array(3) : undefined;
    }

    /**
     * Moves the start of the flight to one of the paths that bolts take, and returns the angle of this path in degrees.
     */
    enterLane(part: Part3D, instance: PartInstance): number {
        const { degrees, retreat, arc } = chooseLane(part, instance);
        this.axes[0].start += LANE_RADIUS * Math.cos(degrees * DEGREE);
        this.axes[1].start += LANE_RADIUS * Math.sin(degrees * DEGREE);
        this.retreat = retreat;
        this.arc = arc;
        return degrees;
    }

    /** Writes how far the picture is from the effect's position; `progress` runs from 0 to 1. */
    writeOffset(offset: Float32Array, progress: number): void {
        const { axes, orbitX, orbitY, retreat, arc, origin } = this;
        if (origin) this.holdOrigin(origin);
        const x = axes[0];
        const y = axes[1];
        const bow = retreat || arc ? Math.sin(progress * Math.PI) : 0;
        if (retreat) {
            const length = Math.hypot(x.end - x.start, y.end - y.start);
            const reached = progress - (length > SHORTEST_PATH ? (bow * retreat) / length : 0);
            offset[0] = x.straightAt(reached);
            offset[1] = y.straightAt(reached);
        } else {
            const angle = progress * this.orbitSweep - this.orbitLag;
            offset[0] = orbitX ? orbitX * Math.cos(angle) : x.at(progress);
            offset[1] = orbitY ? orbitY * Math.sin(angle) : y.at(progress);
        }
        offset[2] = axes[2].at(progress) + arc * bow;
    }

    /** Keeps the start of the path in its place on the map, while the end moves with the effect's position. */
    private holdOrigin(origin: Float32Array): void {
        const { axes, instance, hasBegun } = this;
        const { position, otherPosition } = instance;
        for (let i = 0; i < 3; i++) {
            if (!hasBegun) origin[i] = otherPosition[i] + axes[i].start;
            axes[i].start = origin[i] - position[i];
        }
        this.hasBegun = true;
    }
}
