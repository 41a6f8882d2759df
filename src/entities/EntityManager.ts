import type { ReadonlyMat4 } from 'gl-matrix';
import { clock } from '../core/clock';
import { KeyState } from '../core/input/KeyState';
import { spans } from '../core/state/spans';
import { SpriteRenderer } from '../renderer/sprites/SpriteRenderer';
import type { Fog } from '../renderer/sprites/SpriteView';
import { pickEntity, setSupportPicking } from './control/pickEntity';
import { cullEntities } from './drawing/cullEntities';
import { EntityComposite } from './drawing/EntityComposite';
import { graphicsSettings } from './drawing/graphicsSettings';
import { sortByKeys } from './drawing/sortByKeys';
import type { Entity } from './Entity';
import { depthKey, entitySet } from './entitySet';
import { type EntityId, ObjectTypes } from './entityTypes';
import { findClosestEntity, findLowestHpEntity } from './findEntity';
import { getPlayer } from './getPlayer';
import { GR2ModelRenderer } from './gr2/GR2ModelRenderer';
import type { Transformations } from './look/EntityView';
import { toEntityRecord } from './toEntityRecord';

/** Number of passes between two sorts of the drawing order. A frame has two passes. */
const PASSES_PER_SORT = 3;
const PASSES_PER_SORT_SAVING = 6;

export interface LifeValues {
    hp?: number;
    hp_max?: number;
    sp?: number;
    sp_max?: number;
    hunger?: number;
    hunger_max?: number;
}

type PendingTransformation = Partial<Transformations>;

const LIFE_KEYS = ['hp', 'hp_max', 'sp', 'sp_max', 'hunger', 'hunger_max'] as const;

const renderKeys: number[] = [];
const lifeCache = new Map<EntityId, LifeValues>();
let passes = 0;
let overEntity: Entity | null = null;
let wasShiftHeld = false;
let focusEntity: Entity | null = null;

const isNegative = (id: EntityId) => typeof id === 'number' && id < 0;

function markOrderStale(): void {
    entitySet.isRenderOrderStale = true;
    entitySet.isPickingOrderStale = true;
}

/** The entity with an id. Undefined if that entity has been cleaned and no longer has an id. */
function findRegistered(GID: EntityId): Entity | undefined {
    const entity = entitySet.byGID.get(GID);
    return isNegative(GID) || entity?.GID === -1 ? undefined : entity;
}

/** Frees an entity's objects in the renderers, and cleans it. */
function release(entity: Entity): void {
    if (entity.gr2Model) GR2ModelRenderer.detach(entity.gr2Model);
    EntityComposite.remove(entity);
    entity.clean();
}

function endFocus(entity: Entity): void {
    if (focusEntity !== entity) return;
    entity.onFocusEnd();
    focusEntity = null;
}

function drop(entity: Entity): void {
    endFocus(entity);
    // An entity whose id has changed may still be listed under the old one.
    for (const [GID, known] of entitySet.byGID) {
        if (known === entity) entitySet.byGID.delete(GID);
    }
    release(entity);
    entitySet.list.splice(entitySet.list.indexOf(entity), 1);
    entitySet.isPickingOrderStale = true;
}

/**
 * Lists the player again after a time off the map. Another entity may have taken the id meanwhile, and a packet may
 * have begun the player's removal.
 */
function admitPlayer(player: Entity): void {
    const other = findRegistered(player.GID);
    if (other && other !== player) drop(other);
    player.remove_tick = player.remove_delay = 0;
}

function sortForRendering(): void {
    const limit = graphicsSettings.performanceMode ? PASSES_PER_SORT_SAVING : PASSES_PER_SORT;
    if (++passes < limit && !entitySet.isRenderOrderStale) return;
    const { list } = entitySet;
    for (let i = 0; i < list.length; i++) renderKeys[i] = -depthKey(list[i]);
    sortByKeys(list, renderKeys);
    entitySet.isRenderOrderStale = false;
    entitySet.isPickingOrderStale = true;
    passes = 0;
}

function renderPass(modelView: ReadonlyMat4, projection: ReadonlyMat4, areEffectHolders: boolean): void {
    const now = clock.now();
    const { list } = entitySet;
    for (let i = 0; i < list.length; i++) {
        const entity = list[i];
        if ((entity.objecttype === ObjectTypes.TYPE_EFFECT) !== areEffectHolders) continue;
        entity.cast.finishIfDue();
        if (entity.remove_tick && entity.remove_tick + entity.remove_delay < now) {
            drop(entity);
            i--;
        } else if (!entity.culled) {
            entity.render(modelView, projection);
        }
    }
}

/** The entities of the current map. */
export const EntityManager = {
    /** Transformations that came before their entity, by GID; `Entity.set` takes them. */
    pendingTransformations: new Map<EntityId, PendingTransformation>(),

    /** Registers an entity. One that is registered under the same GID takes its values instead, and is returned. */
    add(entity: Entity): Entity {
        if (entity === getPlayer()) admitPlayer(entity);
        const known = findRegistered(entity.GID);
        if (known) {
            if (known !== entity) known.set(toEntityRecord(entity));
            return known;
        }
        if (!entitySet.list.includes(entity)) entitySet.list.push(entity);
        if (!isNegative(entity.GID)) entitySet.byGID.set(entity.GID, entity);
        markOrderStale();
        return entity;
    },

    get(GID: EntityId): Entity | null {
        if (isNegative(GID)) return null;
        const player = getPlayer();
        return player?.GID === GID ? player : (findRegistered(GID) ?? null);
    },

    /** Finds an entity by its second id. For players, this is the character's id. */
    getByCID(id: number): Entity | null {
        if (id < 0) return null;
        const player = getPlayer();
        return player?.AID === id ? player : (entitySet.list.find(({ AID }) => AID === id) ?? null);
    },

    remove(GID: EntityId): void {
        const entity = findRegistered(GID);
        if (!entity) return;
        drop(entity);
        markOrderStale();
    },

    /** Removes the id from the index. The entity itself is still drawn until its removal is complete. */
    removeGID(GID: EntityId): void {
        entitySet.byGID.delete(GID);
    },

    free(): void {
        const player = getPlayer();
        const playerId = player?.GID;
        for (const entity of entitySet.list) release(entity);
        // The player's entity keeps its id, because the server sends packets about it while the next map loads.
        if (player && playerId !== undefined) player.GID = playerId;
        entitySet.list.length = 0;
        entitySet.byGID.clear();
        overEntity = focusEntity = null;
        markOrderStale();
    },

    /** Calls back for every entity, until a callback returns false. */
    forEach(callback: (entity: Entity) => unknown): void {
        for (const entity of entitySet.list) {
            if (callback(entity) === false) return;
        }
    },

    find(isWanted: (entity: Entity) => boolean): Entity | undefined {
        return entitySet.list.find(isWanted);
    },

    getOverEntity: (): Entity | null => overEntity,

    setOverEntity(entity: Entity | null): void {
        if (entity === overEntity && KeyState.SHIFT === wasShiftHeld) return;
        wasShiftHeld = KeyState.SHIFT;
        overEntity?.onMouseOut();
        overEntity = entity;
        entity?.onMouseOver();
    },

    getFocusEntity: (): Entity | null => focusEntity,

    setFocusEntity(entity: Entity | null): void {
        focusEntity = entity;
    },

    /** Ends the lock-on to an entity that goes: while it fades it has no id that could be attacked. */
    endFocus,

    /** The nearest living entity of a type that can be reached, or false. */
    getClosestEntity(from: Entity, objecttype: number): Entity | false {
        return findClosestEntity(from, objecttype);
    },

    getLowestHpEntity(from: Entity, objecttype: number): Entity | null {
        return findLowestHpEntity(from, objecttype);
    },

    /** Stores HP, SP and hunger of a unit, which may be out of view. */
    storeLife(GID: EntityId, values: LifeValues): void {
        const life = lifeCache.get(GID) ?? {};
        for (const key of LIFE_KEYS) {
            if (values[key] !== undefined) life[key] = values[key];
        }
        lifeCache.set(GID, life);
    },

    /** Shows HP, SP and hunger in the unit's life bar, at once or when the unit comes into view. */
    setLife(GID: EntityId, values: LifeValues): void {
        EntityManager.storeLife(GID, values);
        const life = EntityManager.get(GID)?.life;
        if (life) Object.assign(life, values).update();
    },

    getLife: (GID: EntityId): LifeValues | null => lifeCache.get(GID) ?? null,

    removeLife(GID: EntityId): void {
        lifeCache.delete(GID);
    },

    clearLifeCache(): void {
        lifeCache.clear();
    },

    storePendingTransform<Key extends keyof PendingTransformation>(
        GID: EntityId,
        key: Key,
        value: PendingTransformation[Key],
    ): void {
        const pending = EntityManager.pendingTransformations.get(GID) ?? {};
        pending[key] = value;
        EntityManager.pendingTransformations.set(GID, pending);
    },

    /** Decides which entities are hidden. Runs once a frame, before drawing. */
    cull(): void {
        cullEntities();
    },

    /** Draws one of the frame's two passes: the effect holders, or everything else. */
    render(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: Fog,
        areEffectHolders: boolean,
    ): void {
        if (entitySet.list.length === 0) {
            EntityComposite.endFrame(gl);
            return;
        }
        sortForRendering();
        SpriteRenderer.bind3DContext(gl, modelView, projection, fog);
        SpriteRenderer.beginBatch(gl);
        try {
            renderPass(modelView, projection, areEffectHolders);
        } finally {
            SpriteRenderer.endBatch();
            EntityComposite.endFrame(gl);
        }
        SpriteRenderer.unbind(gl);
    },

    /** The entity under the pointer. */
    intersect(): Entity | null {
        return pickEntity();
    },

    /** Picks friends before monsters, while a skill for friends is aimed. */
    setSupportPicking(isOn: boolean): void {
        setSupportPicking(isOn);
    },
};

spans.stay.onEnd(() => EntityManager.pendingTransformations.clear());
