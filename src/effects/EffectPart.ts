import type { EffectHost, EffectSpawn } from './effectTypes';

// The ingredients of an effect, as the effect table writes them. Distances are cells, angles degrees, times
// milliseconds. Unless a field says otherwise, 0 counts as absent.

export type NumberRange = readonly [low: number, high: number];

/** The fields that all kinds of parts have in common. */
export interface CommonPartFields {
    /** How many copies are shown for each request; -1 means as many as possible. */
    readonly duplicate?: number;
    /** The copies while effects are reduced, or many are on the screen. */
    readonly reducedDuplicate?: number;
    /** Milliseconds between the starts of two copies. The default is 200; with 0, all start together. */
    readonly timeBetweenDupli?: number;
    readonly renderBeforeEntities?: boolean;
    /** Whether the part follows its owner. */
    readonly attachedEntity?: boolean;
    /** Whether the part starts again whenever it ends. By default, the request's `persistent` decides. */
    readonly repeat?: boolean;
    readonly repeatEnd?: number;
    /** Whether the part stays until it is removed, without being repeated. */
    readonly lasts?: boolean;
    /** Milliseconds from the end of a copy to the start of the next; may be negative. */
    readonly repeatDelay?: number;
    /** Sound file under "data/wav/", without ".wav". */
    readonly wav?: string | null;
    /** Range of the random number that replaces "%d" in the names of sound and animation. */
    readonly rand?: NumberRange;
    readonly delayWav?: number;
    /** The duration in milliseconds. By default, it is the request's. */
    readonly duration?: number;
    /**
     * Delays the first copy. With a value below 0 the copy starts before the effect's start tick, for example a missile
     * that has to arrive at that tick.
     */
    readonly delayStart?: number;
    /** Delays each repetition, and makes it longer by the same time. */
    readonly delayOffset?: number;
    readonly delayOffsetDelta?: number;
    /** Delays each repetition, without making it longer. */
    readonly delayLate?: number;
    readonly delayLateDelta?: number;
}

/** A part that only plays its sound. */
export interface SoundPart extends CommonPartFields {
    readonly type?: undefined;
}

export interface StrPart extends CommonPartFields {
    readonly type: 'STR';
    /** File under "data/texture/effect/", without ".str". */
    readonly file: string;
    /** A file that plays instead while effects are reduced. */
    readonly min?: string;
    /** Files that are tried in turn when `file` can't be loaded. */
    readonly fallback?: readonly string[];
    /** The folder of the textures under "data/texture/effect/", with its last slash. */
    readonly texturePath?: string;
    /** Offsets that the effect data file writes. Nothing reads them. */
    readonly xOffset?: number;
    readonly yOffset?: number;
}

/** A sprite that an entity carries. */
export interface SprPart extends CommonPartFields {
    readonly type: 'SPR';
    /** File in the folder of the effect sprites, without an extension. */
    readonly file: string;
    readonly head?: boolean;
    /** The offset in sprite pixels; y grows downward. */
    readonly xOffset?: number;
    readonly yOffset?: number;
    /** The action to show, unless `direction` lets the carrier's facing choose it. */
    readonly frame?: number;
    readonly direction?: boolean;
    readonly delayFrame?: number;
    readonly stopAtEnd?: boolean;
    readonly stackable?: boolean;
}

export interface RsmPart extends CommonPartFields {
    readonly type: 'RSM' | 'RSM2';
    /** File under "data/model/", without ".rsm". */
    readonly file: string;
    readonly size?: number;
}

interface TintFields {
    readonly red?: number;
    readonly green?: number;
    readonly blue?: number;
    readonly alphaMax?: number;
    /** The way to blend: 2 adds light, 8 is the ordinary blend; see `blendModes`. */
    readonly blendMode?: number;
    readonly zIndex?: number;
}

/** A band between a ring on the ground and a ring above it. Here, a colour value of 0 doesn't count as absent. */
export interface CylinderPart extends CommonPartFields, TintFields {
    readonly type: 'CYLINDER';
    /** File under "data/texture/effect/", without ".tga". */
    readonly textureName: string;
    readonly bottomSize: number;
    readonly topSize: number;
    readonly height: number;
    readonly totalCircleSides?: number;
    readonly circleSides?: number;
    readonly repeatTextureX?: number;
    /** How the band moves: 1 rises, 2 opens, 3 rises and falls while it shrinks, 4 grows, 5 rises and falls. */
    readonly animation?: number;
    readonly fade?: boolean;
    readonly posX?: number;
    readonly posY?: number;
    readonly posZ?: number;
    readonly angleX?: number;
    readonly angleY?: number;
    readonly angleZ?: number;
    readonly angleXRandom?: number;
    readonly angleYRandom?: number;
    readonly angleZRandom?: number;
    readonly rotate?: boolean;
    readonly rotateToTarget?: boolean;
    readonly rotateWithSource?: boolean;
    readonly rotateWithCamera?: boolean;
    readonly fixedPerspective?: boolean;
}

export type TrackEnding = '' | 'Start' | 'End' | 'Rand' | 'RandDiff' | `${'Start' | 'End'}Rand${'' | 'Middle'}`;

/** The fields of a quantity that moves from a start to an end value: `posx`, `posxStart`, `posxEndRandMiddle`... */
export type TrackFields<Name extends string> = { readonly [Field in `${Name}${TrackEnding}`]?: number } & {
    readonly [Field in `${Name}Smooth`]?: boolean;
};

type SizeField = `size${'' | 'Start' | 'End' | 'Rand'}${'' | 'X' | 'Y'}` | `sizeRand${'X' | 'Y'}Middle`;

/** The fields of pictures that face the camera. Sizes are sprite pixels, 35 to a cell. */
export interface BillboardFields
    extends CommonPartFields,
        TintFields,
        TrackFields<'posx' | 'posy' | 'posz'>,
        Readonly<Partial<Record<SizeField, number>>> {
    readonly sizeSmooth?: boolean;
    readonly fadeIn?: boolean;
    readonly fadeOut?: boolean;
    /** Whether the picture is drawn on top of everything in front of it. */
    readonly overlay?: boolean;
    readonly shadowTexture?: boolean;
    readonly angle?: number;
    /** Whether the picture turns from `angle` to `toAngle`. */
    readonly rotate?: boolean;
    readonly toAngle?: number;
    readonly rotateToTarget?: boolean;
}

/** A picture that moves on the screen, as the camera sees it. Its random values are whole numbers. */
export interface Part2D extends BillboardFields, TrackFields<'offsetx' | 'offsety'> {
    readonly type: '2D';
    /** File under "data/texture/". */
    readonly file: string;
    readonly angleDelta?: number;
    readonly angleRand?: NumberRange;
    /** Whether the picture flies outward along its angle. */
    readonly circlePattern?: boolean;
    readonly circleInnerSize?: number;
    readonly circleOuterSizeRand?: NumberRange;
    readonly sizeRandStartX?: NumberRange;
    readonly sizeRandStartY?: NumberRange;
    readonly sizeRandEndX?: NumberRange;
    readonly sizeRandEndY?: NumberRange;
    readonly durationRand?: NumberRange;
}

/**
 * A picture that moves in the world. It shows a sprite, whose size is in per cent, or else `fileList`, or else `file`.
 */
export interface Part3D extends BillboardFields {
    readonly type: '3D';
    /** File under "data/texture/". */
    readonly file?: string;
    readonly fileList?: readonly string[];
    readonly frameDelay?: number;
    /** File in the folder of the effect sprites. */
    readonly spriteName?: string;
    readonly absoluteSpriteName?: string;
    readonly playSprite?: boolean;
    readonly sprDelay?: number;
    /** Each `...Delta` is added once for every earlier copy. */
    readonly alphaMaxDelta?: number;
    readonly sizeDelta?: number;
    readonly sparkling?: boolean;
    readonly sparkNumber?: number;
    readonly sparkNumberRand?: NumberRange;
    /** The radii of an orbit. */
    readonly rotatePosX?: number;
    readonly rotatePosY?: number;
    readonly nbOfRotation?: number;
    /** How far behind on its orbit the first copy starts, in quarter turns. */
    readonly rotateLate?: number;
    readonly rotateLateDelta?: number;
    readonly rotationClockwise?: boolean;
    /**
     * With `fromSrc`, the picture flies from the effect's position to the other party, and with `toSrc` the other way.
     * The offsets move both ends of the flight.
     */
    readonly fromSrc?: boolean;
    readonly toSrc?: boolean;
    /**
     * For a flight with `toSrc` that is attached to its owner: it begins where the other party stands when it starts,
     * and follows the owner. All other flights keep the places that the two had at the request.
     */
    readonly homing?: boolean;
    readonly xOffset?: number;
    readonly yOffset?: number;
    readonly zOffset?: number;
    readonly zOffsetStart?: number;
    readonly zOffsetEnd?: number;
    readonly arc?: number;
    readonly retreat?: number;
    readonly rotateWithCamera?: boolean;
    readonly soulStrikePattern?: boolean;
    readonly drainPattern?: boolean;
}

export interface WaterfallPart extends CommonPartFields {
    readonly type: 'WATERFALL';
    readonly variant?: 'large' | 'small' | 'dark-large' | 'dark-small';
    /** Whether the sheet of water runs along the map's y axis. */
    readonly vertical?: boolean;
}

/** A spike of ice or stone. If a field is a range, each spike gets a random value from it. */
export interface QuadHornPart extends CommonPartFields {
    readonly type: 'QuadHorn';
    /** File under "data/texture/". */
    readonly textureFile: string;
    /** Half the spike's length. */
    readonly height?: number | NumberRange;
    readonly bottomSize?: number | NumberRange;
    /** The distance from the corner of the cell. Here, 0 is a real value and not the default. */
    readonly offsetX?: number | NumberRange;
    readonly offsetY?: number | NumberRange;
    readonly offsetZ?: number | NumberRange;
    readonly rotateX?: number | NumberRange;
    readonly rotateY?: number | NumberRange;
    readonly rotateZ?: number | NumberRange;
    readonly riseDistance?: number | NumberRange;
    readonly blendMode?: number;
    readonly color?: readonly [red: number, green: number, blue: number, alpha: number];
    /** How the spike appears: 1 grows, 2 rises, 3 pops up, 4 rises and slows down. */
    readonly animation?: number;
    readonly animationSpeed?: number;
    /** Whether the spike sinks at its end. */
    readonly animationOut?: boolean;
    readonly fadeOut?: number;
}

/** A part that runs along the ground unseen, and leaves other parts behind. */
export interface TrailPart extends CommonPartFields {
    readonly type: 'TRAIL';
    readonly spawn?: readonly EffectPart[];
    /** The speed in cells a second. */
    readonly speed?: number;
    readonly interval?: number;
    readonly startOffset?: number;
    readonly stopAtTarget?: boolean;
    readonly overshoot?: number;
    readonly spread?: number | NumberRange;
    /** The directions in which parts run outward, as angles in degrees. Without them, the trail runs to a target. */
    readonly angles?: readonly number[];
    readonly sourceIsOwner?: boolean;
}

/** A part that runs a function, for example to shake the camera, tint the owner or add an object to the manager. */
export interface FuncPart extends CommonPartFields {
    readonly type: 'FUNC';
    readonly func?: (this: EffectHost, spawn: EffectSpawn<FuncPart>) => void;
    /** The look of light columns, as numbered in `LightColumnsEffect`. */
    readonly flag1?: number;
}

export type EffectPart =
    | SoundPart
    | StrPart
    | SprPart
    | RsmPart
    | CylinderPart
    | Part2D
    | Part3D
    | WaterfallPart
    | QuadHornPart
    | TrailPart
    | FuncPart;

/** Entries of the effect table, by their number or name. */
export type EffectRows = Readonly<Record<number | string, readonly EffectPart[]>>;
