import type { ReadonlyMat4 } from 'gl-matrix';
import { Session } from '../core/state/Session';
import { EffectIds } from '../db/tables/skills/EffectIds';
import { isDrawn } from '../entities/drawing/isDrawn';
import { GraphicsPreferences } from '../preferences/GraphicsPreferences';
import type { Fog } from '../renderer/sprites/SpriteView';
import type { EffectClass, EffectFilter, EffectId, EffectObject, EffectSpawn, PartOrder } from './effectTypes';
import { findRepetition, mayRepeat } from './spawning/findRepetition';
import { hasLeft } from './spawning/hasLeft';

/** Distance from the player in cells, beyond which effects are not drawn. */
const CULLING_RADIUS = 20;
const ORIGIN = [0, 0, 0];

/** The auras of high levels lie behind their wearers, whatever their parts say. */
const ALWAYS_BEFORE_ENTITIES = new Set<EffectId>([
    EffectIds.EF_LEVEL99,
    EffectIds.EF_LEVEL99_2,
    EffectIds.EF_LEVEL99_3,
    EffectIds.EF_LEVEL99_4,
    EffectIds.EF_LEVEL99_5,
    EffectIds.EF_LEVEL99_6,
    EffectIds.EF_LEVEL99_150,
]);

/** An effect object and the registry's notes about it. */
interface LiveEffect {
    readonly object: EffectObject;
    readonly _Params: EffectSpawn;
    readonly renderBeforeEntities: boolean;
    /** The number of the drawing pass that was running, or had run last, when the effect was added. */
    readonly addedIn: number;
    needInit: boolean;
    /** Whether the effect was freed. It stays in its list until no loop is running over the list. */
    isGone: boolean;
}

interface ClassList {
    readonly effectClass: EffectClass;
    readonly effects: LiveEffect[];
    readonly addedIn: number;
    needInit: boolean;
    hasGaps: boolean;
}

/** The circle around the player in which effects are drawn, for the current pass. */
const view = { x: 0, y: 0, radius: CULLING_RADIUS };

function placeView(): void {
    const centre = Session.Entity?.position ?? ORIGIN;
    view.x = centre[0];
    view.y = centre[1];
    view.radius = GraphicsPreferences.performanceMode ? GraphicsPreferences.viewArea : CULLING_RADIUS;
}

function isFar({ Inst: { position } }: EffectSpawn): boolean {
    const dx = position[0] - view.x;
    const dy = position[1] - view.y;
    return dx * dx + dy * dy > view.radius * view.radius;
}

/**
 * Whether an effect is hidden because the unit that carries it is. Effects that a unit leaves on the ground stay
 * visible.
 */
const isHidden = ({ Inst: { position }, Init: { ownerEntity } }: EffectSpawn): boolean =>
    Boolean(ownerEntity && ownerEntity.position === position && !isDrawn(ownerEntity));

/** Whether the effect's owner has left. An effect with an end of its own still plays to it. */
function isForsaken({ object, _Params: { Inst, Init } }: LiveEffect): boolean {
    if (!Init.ownerEntity || !hasLeft(Init.ownerEntity)) return false;
    return Inst.persistent || Inst.repeatEnd !== 0 || (Inst.endTick <= 0 && !object.isOver);
}

/** Whether the time of an effect that is not being drawn has run out. */
function hasExpired({ object, _Params: { Inst } }: LiveEffect, tick: number): boolean {
    if (Inst.endTick > 0) return tick > Inst.endTick;
    return Boolean(object.hasFailed || (!mayRepeat(Inst) && object.isOver?.(tick)));
}

/** The live effects, in one list for each class, and their life from frame to frame. */
export class EffectRegistry {
    private readonly lists = new Map<EffectClass, ClassList>();
    /** The classes that have GL objects of their own, which they keep when `remove` takes their last effect. */
    private readonly startedClasses = new Set<EffectClass>();
    private readonly spawn: (order: PartOrder) => void;
    private pass = 0;
    /** Number of live effects. */
    size = 0;
    private isWalking = false;

    /** `spawn` is called to start an effect again when it repeats. */
    constructor(spawn: (order: PartOrder) => void) {
        this.spawn = spawn;
    }

    add(object: EffectObject, _Params: EffectSpawn): void {
        const effectClass = object.constructor as unknown as EffectClass;
        const addedIn = this.pass;
        let list = this.lists.get(effectClass);
        if (!list) {
            list = { effectClass, effects: [], addedIn, needInit: true, hasGaps: false };
            this.lists.set(effectClass, list);
        }
        const { effectID, renderBeforeEntities: isWanted = effectClass.renderBeforeEntities } = _Params.Inst;
        const renderBeforeEntities = Boolean(isWanted) || ALWAYS_BEFORE_ENTITIES.has(effectID);
        this.size++;
        list.effects.push({ object, _Params, renderBeforeEntities, addedIn, needInit: true, isGone: false });
    }

    /** Lists the live effects of one class, or of all. */
    list(effectClass?: EffectClass | null): LiveEffect[] {
        const lists = effectClass ? [this.lists.get(effectClass)] : [...this.lists.values()];
        return lists.flatMap((list) => list?.effects.filter(({ isGone }) => !isGone) ?? []);
    }

    remove(
        gl: WebGL2RenderingContext | undefined,
        effectClass: EffectClass | null | undefined,
        matches: EffectFilter,
    ): void {
        for (const list of this.lists.values()) {
            if (effectClass && list.effectClass !== effectClass) continue;
            for (const effect of list.effects) {
                if (matches(effect._Params)) this.drop(gl, list, effect);
            }
            if (!this.isWalking) this.closeGaps(list);
        }
    }

    render(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: Fog,
        tick: number,
        beforeEntities: boolean,
    ): void {
        const pass = ++this.pass;
        placeView();
        for (const list of this.lists.values()) {
            if (list.addedIn === pass) continue;
            const { effectClass } = list;
            let isDrawing = false;
            this.isWalking = true;
            try {
                this.startClass(gl, list);
                // Effects that repeat add their successors to the list during this loop. These are drawn at once, so
                // that there is no frame without the effect.
                for (const effect of list.effects) {
                    if (effect.isGone || effect.renderBeforeEntities !== beforeEntities) continue;
                    if (effect.addedIn === pass && !effect._Params.Inst.noDelay) continue;
                    if (isForsaken(effect)) {
                        this.drop(gl, list, effect);
                        continue;
                    }
                    if (this.prepare(gl, effectClass, effect, tick)) {
                        if (!isDrawing) effectClass.beforeRender(gl, modelView, projection, fog, tick);
                        isDrawing = true;
                        effect.object.render(gl, tick);
                    }
                    if (this.repeatEffect(effect, tick) && effect.object.needCleanUp) this.drop(gl, list, effect);
                }
            } finally {
                this.isWalking = false;
                if (isDrawing) effectClass.afterRender(gl);
            }
            this.closeGaps(list);
            if (list.effects.length === 0 && this.startedClasses.delete(effectClass)) effectClass.free?.(gl);
        }
    }

    /** Frees all GL objects. The effects stay, and create new ones when they are next drawn. */
    release(gl: WebGL2RenderingContext): void {
        for (const list of this.lists.values()) {
            list.needInit = true;
            for (const effect of list.effects) {
                if (!effect.isGone) effect.object.free?.(gl);
                effect.needInit = true;
            }
        }
        for (const effectClass of this.startedClasses) effectClass.free?.(gl);
        this.startedClasses.clear();
    }

    free(gl: WebGL2RenderingContext): void {
        this.release(gl);
        for (const { object } of this.list()) object.end?.();
        this.lists.clear();
        this.size = 0;
    }

    private startClass(gl: WebGL2RenderingContext, list: ClassList): void {
        const { effectClass, needInit } = list;
        list.needInit = false;
        if (!needInit || effectClass.ready || !effectClass.init) return;
        this.startedClasses.add(effectClass);
        effectClass.init(gl);
    }

    /** Whether the effect can be drawn now. An effect that can't be drawn still ends when its time is over. */
    private prepare(gl: WebGL2RenderingContext, effectClass: EffectClass, effect: LiveEffect, tick: number): boolean {
        const { object, _Params } = effect;
        if (object.needCleanUp) return false;
        if (effectClass.ready && !isFar(_Params) && !isHidden(_Params)) {
            if (effect.needInit) object.init?.(gl);
            effect.needInit = false;
            if (object.ready) return tick >= _Params.Inst.startTick;
        }
        if (hasExpired(effect, tick)) object.needCleanUp = true;
        return false;
    }

    /**
     * Starts an effect again if it repeats and its time has come. Returns false while the old effect must stay until
     * then.
     */
    private repeatEffect({ object, _Params, addedIn }: LiveEffect, tick: number): boolean {
        const { effect, Inst, Init } = _Params;
        if (!mayRepeat(Inst)) return true;
        // Without its picture, a part with a duration still repeats for its sound. A part without a duration has
        // nothing to repeat, so it ends.
        if (object.hasFailed && (Inst.endTick <= 0 || effect.type === 'STR')) return true;
        // An effect that ends in the pass in which it started must not repeat in it, or the loop would never end.
        if (addedIn === this.pass) return false;
        const startTick = findRepetition(Inst, tick, Boolean(object.needCleanUp));
        if (startTick !== undefined && (Init.isOn?.() ?? true)) {
            Inst._AlreadyRepeated = true;
            const { effectID, duplicateID } = Inst;
            this.spawn({ effect, Inst: { effectID, duplicateID, startTick, noDelay: true }, Init });
        }
        return true;
    }

    private drop(gl: WebGL2RenderingContext | undefined, list: ClassList, effect: LiveEffect): void {
        if (effect.isGone) return;
        effect.isGone = list.hasGaps = true;
        this.size--;
        if (gl) effect.object.free?.(gl);
        effect.object.end?.();
    }

    private closeGaps(list: ClassList): void {
        if (!list.hasGaps) return;
        const { effects } = list;
        let count = 0;
        for (const effect of effects) {
            if (!effect.isGone) effects[count++] = effect;
        }
        effects.length = count;
        list.hasGaps = false;
        if (count === 0) this.lists.delete(list.effectClass);
    }
}
