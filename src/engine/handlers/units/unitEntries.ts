// Units that enter and leave the view.

import { hasFeature } from '../../../core/state/features';
import { Session } from '../../../core/state/Session';
import { isHunter } from '../../../db/lookups/looks/jobFamilies';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { EffectManager } from '../../../effects/EffectManager';
import type { EntityRecord } from '../../../entities/applyEntityRecord';
import { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { ObjectTypes, VanishReasons } from '../../../entities/entityTypes';
import { getPlayer } from '../../../entities/getPlayer';
import { StateConsts } from '../../../entities/look/StateConsts';
import { bag } from '../../../player/belongings/bag';
import { TickTimers } from '../../../renderer/frame/TickTimers';
import { findFighter } from '../../../windows/companions/Fighter';
import { Escape } from '../../../windows/options/Escape/Escape';
import { SkillTargetSelection } from '../../../windows/skills/SkillTargetSelection/SkillTargetSelection';
import { loseCompanion, meetCompanion } from '../companions/ownCompanions';
import { resolveHandGear } from './handGear';
import { dismissAnimal, HUNTING_ANIMALS, placeAnimal } from './huntingAnimals';
import { recallPlayer } from './recallPlayer';
import { removeEffects, SPIRIT_SPHERES, showEffect, WARLOCK_SPHERES } from './unitEffects';
import { pendingClanEmblems, showClanEmblem, showGuildEmblem } from './unitNames';
import { showQuestIcon } from './unitNotices';
import { removeCastSigns } from './unitSkills';

const WARP_JOB = 45;
const RESURRECTION_TOKEN = 7621;
/** Milliseconds for which a monster stays after its last hit. */
const DEATH_REMOVE_MARGIN = 200;

const SPHERES = [
    ...SPIRIT_SPHERES,
    EffectIds.EF_CHOOKGI_FIRE,
    EffectIds.EF_CHOOKGI_WIND,
    EffectIds.EF_CHOOKGI_WATER,
    EffectIds.EF_CHOOKGI_GROUND,
    WARLOCK_SPHERES,
];

/** The fields of all entry packets. Each version has some of them. */
interface UnitEntry extends EntityRecord {
    readonly GID: number;
    readonly job: number;
    readonly effectState: number;
    readonly body?: number;
    /** HP; -1 if the server doesn't tell them. */
    readonly hp?: number;
    readonly maxhp?: number;
    readonly isBoss?: number;
}

const isInvisible = ({ effectState }: Entity) => (effectState & StateConsts.EffectState.INVISIBLE) !== 0;

function createUnit(entry: UnitEntry): Entity {
    const unit = new Entity();
    unit.set(entry);
    // The unit is added before its effect, which looks for its owner.
    EntityManager.add(unit);
    if (entry.job === WARP_JOB) {
        showEffect(unit, hasFeature('secondWarpEffects') ? EffectIds.EF_WARPZONE2 : EffectIds.EF_WARPZONE);
    }
    const life = EntityManager.getLife(entry.GID);
    if (life) Object.assign(unit.life, life).update();
    showQuestIcon(unit);
    return unit;
}

function dressPlayer(unit: Entity, { weapon, shield, body = 0 }: UnitEntry): void {
    Object.assign(unit, resolveHandGear(weapon, shield, unit));
    if (hasFeature('announcedOutfits') && unit.body !== body) unit.body = body;
}

/** Shows a unit that stands or walks in view. A known unit is updated. */
export function onEntityEntry(entry: UnitEntry): Entity {
    if (entry.GID === Session.AID) recallPlayer();
    const known = EntityManager.get(entry.GID);
    known?.set(entry);
    const unit = known ?? createUnit(entry);
    const { hp = -1, maxhp = 0 } = entry;
    if (hp > -1 && maxhp > 0) EntityManager.setLife(entry.GID, { hp, hp_max: maxhp });
    const { FALCON, WUG } = StateConsts.EffectState;
    if (entry.effectState & FALCON && isHunter(entry.job)) placeAnimal(unit, 'falcon');
    if (entry.effectState & WUG) placeAnimal(unit, 'wug');
    if (unit.objecttype === ObjectTypes.TYPE_PC) dressPlayer(unit, entry);
    if (unit.objecttype === ObjectTypes.TYPE_MOB && entry.isBoss) unit.mobtype = entry.isBoss;
    const clanId = pendingClanEmblems.get(entry.GID);
    pendingClanEmblems.delete(entry.GID);
    if (clanId) showClanEmblem(unit, clanId);
    if (unit.GUID) showGuildEmblem(unit);
    unit.aura.load(EffectManager);
    meetCompanion(unit);
    return unit;
}

/** Shows a unit that has just arrived on the map. */
export function onNewEntry(entry: UnitEntry): void {
    const unit = onEntityEntry(entry);
    if (unit.objecttype !== ObjectTypes.TYPE_PC || isInvisible(unit)) return;
    showEffect(unit, hasFeature('secondEntryEffect') ? EffectIds.EF_ENTRY2 : EffectIds.EF_ENTRY);
}

function leaveView(unit: Entity, reason: number): void {
    if (reason !== VanishReasons.OUTOFSIGHT && !isInvisible(unit)) {
        const effectId = hasFeature('secondWarpEffects') ? EffectIds.EF_TELEPORTATION2 : EffectIds.EF_TELEPORTATION;
        EffectManager.spam({ effectId, position: Array.from(unit.position) });
    }
    for (const [kind] of HUNTING_ANIMALS) dismissAnimal(unit, kind, reason);
    EffectManager.removeWithUnit(unit.GID);
}

function canUseResurrectionToken(): boolean {
    if (Session.IsPKZone || Session.IsSiegeMode || Session.IsEventPVPMode) return false;
    return (bag.carried.findById(RESURRECTION_TOKEN)?.count ?? 0) > 0;
}

/**
 * Shows the death of a unit. A player stays known, to be raised again. Any other unit falls once the hits that killed
 * it have been shown.
 */
function die(unit: Entity): void {
    if (unit === getPlayer()) {
        SkillTargetSelection.hide();
        Escape.showDeathMenu(canUseResurrectionToken());
    }
    EntityManager.removeLife(unit.GID);
    const fall = () => unit.remove(VanishReasons.DEAD);
    if (unit.objecttype === ObjectTypes.TYPE_PC || unit === getPlayer()) {
        fall();
        return;
    }
    if (unit.aura.isLoaded) unit.aura.remove(EffectManager);
    EntityManager.removeGID(unit.GID);
    const lastHitMs = unit.life.takeHitDelay();
    if (lastHitMs > 0) TickTimers.setTimeout(fall, lastHitMs + DEATH_REMOVE_MARGIN);
    else fall();
}

export function onEntityVanish({ GID, type: reason }: { readonly GID: number; readonly type: number }): void {
    const unit = EntityManager.get(GID);
    if (!unit) return;
    if (unit === getPlayer()) showEffect(unit, EffectIds.EF_DEVIL);
    findFighter(unit)?.stopAI();
    loseCompanion(unit, reason);
    removeEffects(GID, SPHERES);
    if (reason === VanishReasons.DEAD) {
        removeCastSigns(GID);
        die(unit);
        return;
    }
    if (reason < VanishReasons.TRICKDEAD) leaveView(unit, reason);
    EntityManager.removeGID(GID);
    unit.remove(reason);
}
