import type { ReadonlyMat4 } from 'gl-matrix';
import type { Entity } from '../entities/Entity';
import type { EntityId } from '../entities/entityTypes';
import type { Fog } from '../renderer/sprites/SpriteView';
import type { EffectPart } from './EffectPart';

/** A key of the effect table. */
export type EffectId = number | string;
export type EffectIdList = EffectId | readonly EffectId[];

/** Cell x, cell y and height. An effect that gets an entity's own position follows that entity. */
export type EffectPosition = ArrayLike<number>;

/** The end tick of an effect without a duration. */
export const NO_END = -1;

/** A request for `EffectManager.spam`. It needs a position, or an owner that is on the map. */
export interface EffectRequest {
    readonly effectId?: EffectId;
    readonly skillId?: number | null;
    /** The owner: a unit, or a thing with a name of its own. Lasting effects end when the unit leaves. */
    readonly ownerAID?: EntityId | null;
    readonly position?: EffectPosition | null;
    /** The start tick. Without it, the effect begins at once. */
    readonly startTick?: number | null;
    /** The duration in milliseconds, for parts without one of their own. */
    readonly duration?: number | null;
    /** Whether the effect starts again whenever it ends, until it is removed. */
    readonly persistent?: boolean;
    /** The tick until which the effect starts again whenever it ends. */
    readonly repeatEnd?: number | null;
    readonly repeatDelay?: number;
    /** Whether a part that repeats by itself may go on. It may while the cast, or the status of the skill, lasts. */
    readonly isOn?: () => boolean;
    /** The second party: the caster of a skill that hits the owner, or the target of a skill that the owner casts. */
    readonly otherAID?: EntityId | null;
    readonly otherPosition?: EffectPosition | null;
    /** Number of spirit spheres to show. */
    readonly spiritNum?: number;
}

/** A request as the manager has completed it; all its copies and repetitions share it. */
export interface SpawnRequest extends EffectRequest {
    readonly effectId: EffectId;
    readonly startTick: number;
    readonly ownerEntity?: Entity | null;
    readonly otherEntity?: Entity | null;
}

/** One copy of a part, and the tick from which its delays count. */
export interface PartCopy {
    readonly effectID: EffectId;
    readonly duplicateID: number;
    readonly startTick: number;
    /** Whether the copy is a repetition. */
    readonly noDelay?: boolean;
    /** The look of light columns, for parts without a `flag1` of their own. */
    readonly flag1?: number;
}

/** Place and time of one copy of a part. */
export interface PartInstance extends PartCopy {
    position: EffectPosition;
    readonly otherPosition: EffectPosition;
    readonly renderBeforeEntities?: boolean;
    persistent: boolean;
    /** The tick until which the part repeats; 0 for no repetition. */
    repeatEnd: number;
    readonly repeatDelay: number;
    /** The owner's direction, for a part that is attached to it. */
    readonly direction: number;
    /** The duration in milliseconds; none if it is 0 or less. */
    duration: number;
    readonly delayOffset: number;
    readonly delayLate: number;
    endTick: number;
    /**
     * Whether the copy has been repeated. This is noted here and not in the effect object, because one function part
     * may add several objects and must run again only once.
     */
    _AlreadyRepeated?: boolean;
}

/** An order for `EffectManager.spamEffect`. */
export interface PartOrder {
    readonly effect: EffectPart;
    readonly Inst: PartCopy;
    readonly Init: SpawnRequest;
}

/** A copy of a part, with the part and the request it belongs to. */
export interface EffectSpawn<Part extends EffectPart = EffectPart> {
    readonly effect: Part;
    readonly Inst: PartInstance;
    readonly Init: SpawnRequest;
}

/** Chooses effects by their owner and ids. */
export type EffectFilter = (spawn: {
    readonly Init: SpawnRequest;
    readonly Inst: Pick<PartInstance, 'effectID'>;
}) => boolean;

/** Something that the manager draws. After the loss of the graphics context it gets `free`, and `init` once more. */
export interface EffectObject {
    readonly ready: boolean;
    /** Whether the effect has finished. */
    needCleanUp?: boolean;
    /** Whether a file that the effect needs can't be loaded. */
    readonly hasFailed?: boolean;
    init?(gl: WebGL2RenderingContext): void;
    /** Draws the effect. Called from the effect's start tick on, while it is ready and near the player. */
    render(gl: WebGL2RenderingContext, tick: number): void;
    free?(gl: WebGL2RenderingContext): void;
    /** Called when the effect leaves the manager, finished or not. */
    end?(): void;
    /**
     * Whether the effect has finished. Asked of effects with a clock of their own while they are too far away to be
     * drawn.
     */
    isOver?(tick: number): boolean;
}

/** The static side of an effect object: its objects are drawn in a row, between `beforeRender` and `afterRender`. */
export interface EffectClass {
    readonly name: string;
    readonly ready: boolean;
    readonly renderBeforeEntities?: boolean;
    init?(gl: WebGL2RenderingContext): void;
    free?(gl: WebGL2RenderingContext): void;
    beforeRender(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: Fog,
        tick: number,
    ): void;
    afterRender(gl: WebGL2RenderingContext): void;
}

/** What a part that runs a function may ask of the `EffectManager`. */
export interface EffectHost {
    add(object: EffectObject, spawn: EffectSpawn): void;
    remove(effectClass: EffectClass | null, ownerAID: EntityId): void;
    spamParts(parts: readonly EffectPart[], Init: SpawnRequest): void;
}
