import type { ReadonlyMat4 } from 'gl-matrix';
import { EffectIds } from '../db/tables/skills/EffectIds';
import type { Entity } from '../entities/Entity';
import { EntityManager } from '../entities/EntityManager';
import { type EntityId, ObjectTypes } from '../entities/entityTypes';
import { MapPreferences } from '../preferences/MapPreferences';
import { EffectBudget, type EffectBudgetSnapshot } from '../renderer/frame/EffectBudget';
import { Renderer } from '../renderer/frame/Renderer';
import { WalkGrid } from '../renderer/map/grid/WalkGrid';
import type { Fog } from '../renderer/sprites/SpriteView';
import { EffectStore } from './drawing/EffectStore';
import type { EffectPart } from './EffectPart';
import { EffectRegistry } from './EffectRegistry';
import {
    type EffectClass,
    type EffectFilter,
    type EffectId,
    type EffectIdList,
    type EffectObject,
    type EffectPosition,
    type EffectRequest,
    type EffectSpawn,
    NO_END,
    type PartOrder,
    type SpawnRequest,
} from './effectTypes';
import { createCarrier } from './spawning/createCarrier';
import { type HatEffectRequest, putOnHatEffect, takeOffHatEffect } from './spawning/hatEffects';
import { heldRequests } from './spawning/heldRequests';
import { spawnPart } from './spawning/spawnPart';
import { EffectTable, isFound, isStandIn } from './table/EffectTable';
import { findSkillStatus } from './table/findSkillStatus';
import { ItemEffectTable } from './table/ItemEffectTable';
import { type SkillEffectRecord, SkillEffectTable } from './table/SkillEffectTable';
import { UnitGroundEffectTable } from './table/UnitGroundEffectTable';

const MAX_COPIES = 999;
const COPY_GAP_MS = 200;
/** Number of effects on the map from which new ones get fewer copies. */
const CROWDED = 200;

type Party = EntityId | null | undefined;
type Tick = number | null | undefined;
type Place = EffectPosition | null | undefined;

let registry: EffectRegistry | undefined;
/** The context of the last frame, needed to free effects that are removed between two frames. */
let context: WebGL2RenderingContext | undefined;

function getRegistry(): EffectRegistry {
    registry ??= new EffectRegistry(spawnPart);
    return registry;
}

const findEntity = (id: Party) => (id === null || id === undefined ? null : EntityManager.get(id));
const toList = (ids: EffectIdList): readonly EffectId[] => (typeof ids === 'object' ? ids : [ids]);

/** The flashes of plain hits, of which a crowded fight shows only some. */
function isOverBudget({ effectId, ownerAID, persistent, repeatEnd }: EffectRequest): boolean {
    const isHit = typeof effectId === 'number' && effectId >= EffectIds.EF_HIT1 && effectId <= EffectIds.EF_HIT6;
    return isHit && !persistent && !repeatEnd && !EffectBudget.allow('hit', Number(ownerAID), Renderer.tick);
}

/** Matches the effects of one owner: those with the given ids, or all without ids. */
function createFilter(ownerAID: EntityId, effectIds: EffectIdList | null | undefined): EffectFilter {
    const ids = effectIds === null || effectIds === undefined ? undefined : toList(effectIds);
    return ({ Init, Inst }) => Init.ownerAID === ownerAID && (!ids || ids.includes(Inst.effectID));
}

/** Finds how many milliseconds before the effect's start tick its first part starts. */
function findLead(parts: readonly EffectPart[]): number {
    let leadMs = 0;
    for (const { delayStart = 0 } of parts) leadMs = Math.max(leadMs, -delayStart);
    return leadMs;
}

function countCopies({ duplicate = 1, reducedDuplicate }: EffectPart): number {
    if (reducedDuplicate && (MapPreferences.mineffect || getRegistry().size > CROWDED)) return reducedDuplicate;
    return duplicate === -1 ? MAX_COPIES : Math.min(duplicate || 1, MAX_COPIES);
}

/** Whether the repeating parts of an effect may go on, judged by the unit that shows them. */
type Condition = (unit: Entity) => boolean;

const isCasting: Condition = ({ cast }) => cast.display;
const never: Condition = () => false;

/**
 * Lets a skill's repeating parts go on only while the unit has the skill's status. All other effects of a skill are
 * short.
 */
function hasStatusOf(skillId: number): Condition {
    return ({ state: { statuses } }) => statuses.size > 0 && statuses.has(findSkillStatus(skillId) ?? -1);
}

function spamAll(
    ids: EffectIdList | undefined,
    lasts: Condition,
    ownerAID: Party,
    otherAID: Party,
    startTick: Tick,
    position?: Place,
): void {
    if (!ids) return;
    const isOn = () => {
        const owner = findEntity(ownerAID);
        return owner !== null && lasts(owner);
    };
    const list = toList(ids);
    // When a skill has several effects whose files are missing, only one of them is replaced by a look of our own. If
    // the game's files contain any of the skill's effects, none is replaced.
    let hasLook = list.some(isFound);
    for (const effectId of list) {
        if (isStandIn(effectId)) {
            if (hasLook) continue;
            hasLook = true;
        }
        EffectManager.spam({ effectId, ownerAID, position, startTick, otherAID, isOn });
    }
}

/** The fields of a skill's record that hold nothing but effects. */
type SkillMoment = Exclude<keyof SkillEffectRecord, 'effectId' | 'hideCastBar' | 'hideCastAura'>;

function spamMoment(skillId: number, moment: SkillMoment, ownerAID: Party, otherAID: Party, startTick: Tick): void {
    spamAll(SkillEffectTable[skillId]?.[moment], hasStatusOf(skillId), ownerAID, otherAID, startTick);
}

/** Starts, draws and ends the effects of the current map. */
export class EffectManager {
    /** Called whenever a map has loaded. */
    static init(gl: WebGL2RenderingContext): void {
        context = gl;
    }

    /** Ends all effects. New ones can start at once, as after a warp within the map. */
    static free(gl: WebGL2RenderingContext): void {
        heldRequests.free();
        getRegistry().free(gl);
        EffectStore.free(gl);
    }

    /** Forgets the GL objects of a lost context. */
    static contextLost(gl: WebGL2RenderingContext): void {
        getRegistry().release(gl);
        EffectStore.free(gl);
    }

    /** Running effects go on and create their GL objects again when they are next drawn. */
    static contextRestored(gl: WebGL2RenderingContext): void {
        EffectManager.contextLost(gl);
        context = gl;
    }

    static mobileStats(): { active: number; budget: EffectBudgetSnapshot } {
        return { active: getRegistry().list().length, budget: EffectBudget.snapshot() };
    }

    static debug(): void {
        const lists: Record<string, unknown[]> = {};
        for (const effect of getRegistry().list()) {
            const { name } = effect.object.constructor;
            lists[name] = [...(lists[name] ?? []), effect];
        }
        console.log('%c[DEBUG] EffectManager _list: ', 'color:#F5B342', lists);
    }

    /** Adds the object that draws one copy of an effect's part. */
    static add(object: EffectObject, spawn: EffectSpawn): void {
        getRegistry().add(object, spawn);
    }

    /** Draws the effects before or after the entities. Each frame calls this once for both. */
    static render(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: Fog,
        tick: number,
        beforeEntities: boolean,
    ): void {
        context = gl;
        if (MapPreferences.effect) heldRequests.start();
        getRegistry().render(gl, modelView, projection, fog, tick, beforeEntities);
    }

    /** Starts all parts of an entry of the effect table. While effects are switched off, lasting ones wait. */
    static spam(request: EffectRequest | null | undefined): void {
        if (!request || (MapPreferences.effect && isOverBudget(request))) return;
        const { effectId = EffectIds.EF_NONE } = request;
        const parts = EffectTable[effectId];
        if (!parts) return;
        const Init: SpawnRequest = {
            ...request,
            effectId,
            startTick: request.startTick || Renderer.tick + findLead(parts),
            ownerEntity: findEntity(request.ownerAID),
            otherEntity: findEntity(request.otherAID),
        };
        if (!MapPreferences.effect) {
            const lasts = request.persistent || parts.some((part) => part.repeat || part.lasts);
            if (lasts) heldRequests.add(Init, () => EffectManager.spam({ ...request, startTick: null }));
            return;
        }
        // Using a skill again replaces its lasting effects on a unit.
        if (request.ownerAID && parts.some(({ repeat }) => repeat)) {
            EffectManager.endRepeat(null, request.ownerAID, effectId);
        }
        EffectManager.spamParts(parts, Init);
    }

    /** Starts all copies of some parts. */
    static spamParts(parts: readonly EffectPart[], Init: SpawnRequest): void {
        for (const effect of parts) {
            const count = countCopies(effect);
            for (let duplicateID = 0; duplicateID < count; duplicateID++) {
                const startTick = Init.startTick + (effect.timeBetweenDupli ?? COPY_GAP_MS) * duplicateID;
                spawnPart({ effect, Inst: { effectID: Init.effectId, duplicateID, startTick }, Init });
            }
        }
    }

    /** Starts one copy of one part. */
    static spamEffect(order: PartOrder): void {
        spawnPart(order);
    }

    static spamSkill(skillId: number, ownerAID: Party, position?: Place, startTick?: Tick, otherAID?: Party): void {
        const { effectId, effectIdOnCaster } = SkillEffectTable[skillId] ?? {};
        const ids = typeof effectId === 'function' ? effectId(otherAID) : effectId;
        const lasts = hasStatusOf(skillId);
        spamAll(ids, lasts, ownerAID, otherAID, startTick, position);
        if (otherAID) spamAll(effectIdOnCaster, lasts, otherAID, ownerAID, startTick, position);
    }

    static spamSkillSuccess(skillId: number, ownerAID: Party, startTick?: Tick, otherAID?: Party): void {
        spamMoment(skillId, 'successEffectId', ownerAID, otherAID, startTick);
        spamMoment(skillId, 'successEffectIdOnCaster', otherAID, ownerAID, startTick);
    }

    static spamSkillHit(skillId: number, ownerAID: Party, startTick?: Tick, otherAID?: Party): void {
        spamMoment(skillId, 'hitEffectId', ownerAID, otherAID, startTick);
        spamMoment(skillId, 'hitEffectIdOnCaster', otherAID, ownerAID, startTick);
    }

    /**
     * Starts the effects of a skill that are shown before its hit, such as flying missiles. Looks of our own begin
     * before their start tick, so theirs is the time of the hit.
     */
    static spamSkillBeforeHit(
        skillId: number,
        ownerAID: Party,
        startTick?: Tick,
        otherAID?: Party,
        hitTick = startTick,
    ): void {
        const { beforeHitEffectId: id = EffectIds.EF_NONE } = SkillEffectTable[skillId] ?? {};
        const tick = toList(id).every(isStandIn) ? hitTick : startTick;
        spamMoment(skillId, 'beforeHitEffectId', ownerAID, otherAID, tick);
        spamMoment(skillId, 'beforeHitEffectIdOnCaster', otherAID, ownerAID, tick);
    }

    static spamSkillRelease(skillId: number, ownerAID: Party, startTick?: Tick, otherAID?: Party): void {
        spamMoment(skillId, 'releaseEffectId', ownerAID, otherAID, startTick);
    }

    static spamSkillCast(skillId: number, ownerAID: Party, startTick?: Tick, otherAID?: Party): void {
        spamAll(SkillEffectTable[skillId]?.beginCastEffectId, isCasting, ownerAID, otherAID, startTick);
    }

    static spamItem(itemId: number, ownerAID: Party, position?: Place, startTick?: Tick, otherAID?: Party): void {
        spamAll(ItemEffectTable[itemId]?.effectId, never, ownerAID, otherAID, startTick, position);
        if (otherAID)
            spamAll(ItemEffectTable[itemId]?.effectIdOnCaster, never, otherAID, ownerAID, startTick, position);
    }

    /** Shows a skill unit's effect on its cell until it is removed. It replaces earlier effects with the same id. */
    static spamSkillZone(unitType: number, x: number, y: number, uid: EntityId, creatorUid?: Party): void {
        const effectId = UnitGroundEffectTable[unitType];
        if (effectId === undefined || !EffectTable[effectId]) return;
        EffectManager.remove(null, uid);
        if (!MapPreferences.effect) {
            const start = () => EffectManager.spamSkillZone(unitType, x, y, uid, creatorUid);
            heldRequests.add({ effectId, ownerAID: uid, startTick: Renderer.tick }, start);
            return;
        }
        const position = [x, y, WalkGrid.getCellHeight(x, y)];
        const carrier = EntityManager.add(createCarrier(uid, position, unitType));
        carrier.creatorGID = creatorUid ?? 0;
        const otherAID = creatorUid;
        EffectManager.spam({ effectId, ownerAID: uid, position, persistent: true, duration: NO_END, otherAID });
    }

    static spamHatEffect(request: HatEffectRequest | null | undefined): void {
        if (request) putOnHatEffect(request);
    }

    static removeHatEffect(ownerAID: Party, hatEffectId: number | null | undefined): void {
        if (ownerAID && typeof hatEffectId === 'number') takeOffHatEffect(ownerAID, hatEffectId);
    }

    /**
     * Ends the effects of an owner: all, or only those of a class and with certain ids. An entity that was made only to
     * carry the effects is removed too.
     */
    static remove(effectClass: EffectClass | null, ownerAID: EntityId, effectIds?: EffectIdList | null): void {
        const matches = createFilter(ownerAID, effectIds);
        if (EntityManager.get(ownerAID)?.objecttype === ObjectTypes.TYPE_EFFECT) EntityManager.remove(ownerAID);
        getRegistry().remove(context, effectClass, matches);
        if (!effectClass) heldRequests.remove(matches);
    }

    /**
     * Ends the effects of a unit that leaves. Only looks of our own that others have caused play on, so that a missile
     * still strikes where the unit was last seen.
     */
    static removeWithUnit(ownerAID: EntityId): void {
        const playsOn = ({ effectId, otherAID }: SpawnRequest) =>
            isStandIn(effectId) && Boolean(otherAID) && otherAID !== ownerAID;
        getRegistry().remove(context, null, ({ Init }) => Init.ownerAID === ownerAID && !playsOn(Init));
    }

    /** Ends the effects of a class that a unit has caused on others. */
    static removeCausedBy(effectClass: EffectClass, otherAID: EntityId): void {
        getRegistry().remove(context, effectClass, ({ Init }) => Init.otherAID === otherAID);
    }

    /** Stops the repetition of an owner's effects. Each one still plays to its end. */
    static endRepeat(effectClass: EffectClass | null, ownerAID: EntityId, effectIds?: EffectIdList | null): void {
        const matches = createFilter(ownerAID, effectIds);
        for (const { _Params } of getRegistry().list(effectClass)) {
            if (matches(_Params)) Object.assign(_Params.Inst, { persistent: false, repeatEnd: 0 });
        }
    }
}
