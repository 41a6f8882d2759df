import type { ReadonlyMat4 } from 'gl-matrix';
import { EffectIds } from '../db/tables/skills/EffectIds';
import { EntityManager } from '../entities/EntityManager';
import { type EntityId, ObjectTypes } from '../entities/entityTypes';
import { MapPreferences } from '../preferences/MapPreferences';
import { EffectBudget, type EffectBudgetSnapshot } from '../renderer/frame/EffectBudget';
import { Renderer } from '../renderer/frame/Renderer';
import { WalkGrid } from '../renderer/map/grid/WalkGrid';
import type { Fog } from '../renderer/sprites/SpriteView';
import { EffectStore } from './drawing/EffectStore';
import { EffectRegistry } from './EffectRegistry';
import {
    type EffectClass,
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
import { spawnPart } from './spawning/spawnPart';
import { EffectTable } from './table/EffectTable';
import { ItemEffectTable } from './table/ItemEffectTable';
import { SkillEffectTable } from './table/SkillEffectTable';
import { UnitGroundEffectTable } from './table/UnitGroundEffectTable';

const MAX_COPIES = 999;
const COPY_GAP_MS = 200;

type Party = EntityId | null | undefined;
type Tick = number | null | undefined;
type Place = EffectPosition | null | undefined;

let registry: EffectRegistry | undefined;
/** For what is removed between two frames. */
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

/** An owner or an effect id that is absent or 0 matches all. */
function createFilter(ownerAID: Party, effectIds: EffectIdList | null | undefined) {
    const ids = effectIds ? toList(effectIds) : undefined;
    return ({ Init, Inst }: EffectSpawn) =>
        (!ownerAID || Init.ownerAID === ownerAID) && (!ids || ids.includes(Inst.effectID));
}

function spamAll(ids: EffectIdList | undefined, ownerAID: Party, otherAID: Party, startTick: Tick, position?: Place) {
    if (!ids) return;
    for (const effectId of toList(ids)) EffectManager.spam({ effectId, ownerAID, position, startTick, otherAID });
}

/** Starts, draws and ends the effects of the current map. */
export class EffectManager {
    /** Called whenever a map has loaded. */
    static init(gl: WebGL2RenderingContext): void {
        context = gl;
    }

    /** Ends all effects. New ones can start at once, as after a warp within the map. */
    static free(gl: WebGL2RenderingContext): void {
        getRegistry().free(gl);
        EffectStore.free(gl);
    }

    /** Lets go of the GL objects while that still costs no GL error. */
    static contextLost(gl: WebGL2RenderingContext): void {
        getRegistry().release(gl);
        EffectStore.free(gl);
    }

    /** What runs goes on, and makes its GL objects anew when it is next drawn. */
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

    /** Takes an object that was made for a copy of a part. */
    static add(object: EffectObject, spawn: EffectSpawn): void {
        getRegistry().add(object, spawn);
    }

    /** One of the frame's two passes, before or after the entities. */
    static render(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: Fog,
        tick: number,
        beforeEntities: boolean,
    ): void {
        context = gl;
        getRegistry().render(gl, modelView, projection, fog, tick, beforeEntities);
    }

    /** Starts all parts of an entry of the effect table. */
    static spam(request: EffectRequest | null | undefined): void {
        if (!request || !MapPreferences.effect || isOverBudget(request)) return;
        const { effectId = EffectIds.EF_NONE } = request;
        const parts = EffectTable[effectId];
        if (!parts) return;
        const Init: SpawnRequest = {
            ...request,
            effectId,
            startTick: request.startTick || Renderer.tick,
            ownerEntity: findEntity(request.ownerAID),
            otherEntity: findEntity(request.otherAID),
        };
        for (const effect of parts) {
            const count = effect.duplicate === -1 ? MAX_COPIES : Math.min(effect.duplicate || 1, MAX_COPIES);
            for (let duplicateID = 0; duplicateID < count; duplicateID++) {
                const startTick = Init.startTick + (effect.timeBetweenDupli ?? COPY_GAP_MS) * duplicateID;
                spawnPart({ effect, Inst: { effectID: effectId, duplicateID, startTick }, Init });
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
        spamAll(ids, ownerAID, otherAID, startTick, position);
        if (otherAID) spamAll(effectIdOnCaster, otherAID, ownerAID, startTick, position);
    }

    static spamSkillSuccess(skillId: number, ownerAID: Party, startTick?: Tick, otherAID?: Party): void {
        spamAll(SkillEffectTable[skillId]?.successEffectId, ownerAID, otherAID, startTick);
        spamAll(SkillEffectTable[skillId]?.successEffectIdOnCaster, otherAID, ownerAID, startTick);
    }

    static spamSkillHit(skillId: number, ownerAID: Party, startTick?: Tick, otherAID?: Party): void {
        spamAll(SkillEffectTable[skillId]?.hitEffectId, ownerAID, otherAID, startTick);
        spamAll(SkillEffectTable[skillId]?.hitEffectIdOnCaster, otherAID, ownerAID, startTick);
    }

    static spamSkillBeforeHit(skillId: number, ownerAID: Party, startTick?: Tick, otherAID?: Party): void {
        spamAll(SkillEffectTable[skillId]?.beforeHitEffectId, ownerAID, otherAID, startTick);
        spamAll(SkillEffectTable[skillId]?.beforeHitEffectIdOnCaster, otherAID, ownerAID, startTick);
    }

    static spamSkillRelease(skillId: number, ownerAID: Party, startTick?: Tick, otherAID?: Party): void {
        spamAll(SkillEffectTable[skillId]?.releaseEffectId, ownerAID, otherAID, startTick);
    }

    static spamSkillCast(skillId: number, ownerAID: Party, startTick?: Tick, otherAID?: Party): void {
        spamAll(SkillEffectTable[skillId]?.beginCastEffectId, ownerAID, otherAID, startTick);
    }

    static spamItem(itemId: number, ownerAID: Party, position?: Place, startTick?: Tick, otherAID?: Party): void {
        spamAll(ItemEffectTable[itemId]?.effectId, ownerAID, otherAID, startTick, position);
        if (otherAID) spamAll(ItemEffectTable[itemId]?.effectIdOnCaster, otherAID, ownerAID, startTick, position);
    }

    /** Shows a skill unit on its cell, in place of what had its id, until its effects are removed. */
    static spamSkillZone(unitType: number, x: number, y: number, uid: EntityId, creatorUid?: Party): void {
        const effectId = UnitGroundEffectTable[unitType];
        if (!MapPreferences.effect || effectId === undefined || !EffectTable[effectId]) return;
        // An owner of 0 would match every effect on the map.
        if (uid) EffectManager.remove(null, uid);
        const position = [x, y, WalkGrid.getCellHeight(x, y)];
        const carrier = EntityManager.add(createCarrier(uid, position, unitType));
        carrier.creatorGID = creatorUid ?? 0;
        const otherAID = creatorUid;
        EffectManager.spam({ effectId, ownerAID: uid, position, persistent: true, duration: NO_END, otherAID });
    }

    static spamHatEffect(request: HatEffectRequest | null | undefined): void {
        if (request && MapPreferences.effect) putOnHatEffect(request);
    }

    static removeHatEffect(ownerAID: Party, hatEffectId: number | null | undefined): void {
        if (ownerAID && typeof hatEffectId === 'number') takeOffHatEffect(ownerAID, hatEffectId);
    }

    /** Ends the effects of a class, an owner and ids; what is left out matches all. An owner that is a holder goes too. */
    static remove(
        effectClass: EffectClass | null | undefined,
        ownerAID?: Party,
        effectIds?: EffectIdList | null,
    ): void {
        getRegistry().remove(context, effectClass, createFilter(ownerAID, effectIds));
        const owner = ownerAID ? EntityManager.get(ownerAID) : null;
        if (owner?.objecttype === ObjectTypes.TYPE_EFFECT) {
            EntityManager.remove(owner.GID);
        } else if (owner && effectIds && typeof effectIds !== 'object') {
            owner.attachments.remove(effectIds);
            delete owner._hatEffects[effectIds];
        }
    }

    /** Ends the effects of a class that a unit has brought on others. */
    static removeCausedBy(effectClass: EffectClass, otherAID: EntityId): void {
        getRegistry().remove(context, effectClass, ({ Init }) => Init.otherAID === otherAID);
    }

    /** Lets the same effects play to their end, and no more. */
    static endRepeat(effectClass: EffectClass | null | undefined, ownerAID?: Party, effectIds?: EffectIdList | null) {
        const matches = createFilter(ownerAID, effectIds);
        for (const { _Params } of getRegistry().list(effectClass)) {
            if (matches(_Params)) Object.assign(_Params.Inst, { persistent: false, repeatEnd: 0 });
        }
    }
}
