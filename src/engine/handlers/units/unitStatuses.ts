// The effects of state bits and statuses on a unit.

import { clock } from '../../../core/clock';
import { Session } from '../../../core/state/Session';
import { EFST_IDs } from '../../../db/tables/skills/EFST_IDs';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { EffectManager } from '../../../effects/EffectManager';
import type { EffectId } from '../../../effects/effectTypes';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import type { ActionRecord, ActionTable } from '../../../entities/entityTypes';
import { getPlayer } from '../../../entities/getPlayer';
import { StateConsts } from '../../../entities/look/StateConsts';
import type { PacketOf } from '../../../network/hookPackets';
import type { PACKET } from '../../../network/packets/PACKET';
import { cooldowns } from '../../../player/skills/cooldowns';
import { statuses } from '../../../player/status/statuses';
import { WeatherEffects } from '../../../renderer/map/weather/WeatherEffects';
import { followOwnCart } from '../items/cartAnswers';
import { dismissAnimal, HUNTING_ANIMALS, placeAnimal } from './huntingAnimals';
import { playOnce } from './poses';
import { removeEffects, showEffect, WARLOCK_SPHERES } from './unitEffects';
import { leaveClan, pendingClanEmblems, showClanEmblem } from './unitNames';

/** A change of status. Some versions of the packet lack the state, and the oldest has neither time nor values. */
interface StatusChange {
    /**
     * The number of the status in EFST_IDs, by which the rule is found.
     */
    readonly index: number;
    readonly AID: number;
    /**
     * 1 means on. If it is missing, isOn takes the status as off and isOnUnlessDenied takes it as
     * on, so each rule must choose the reading that suits it.
     */
    readonly state?: number;
    readonly RemainMS?: number;
    /**
     * The meaning depends on the status: the first value may be an amount, a cart number or a
     * monster, and CLAN_INFO has its clan in the second.
     */
    readonly val?: readonly number[];
    /** Whether to skip effects that mark the moment of the change, because nobody would see them. */
    readonly isUnseen?: boolean;
}

/**
 * Ties the table of rules to the known statuses, so that a misspelt name fails to compile.
 */
type StatusName = keyof typeof EFST_IDs;
type StatusRule = (unit: Entity, change: StatusChange) => void;
type Veil = 'Camouflage' | 'Stealthfield' | 'Shadowform';

/**
 * The order matters, because summon picks the field by its place in this list.
 */
const SUMMONS = ['Summon1', 'Summon2', 'Summon3', 'Summon4', 'Summon5'] as const;
/**
 * The length of this list is also the highest clan number that keepForEntry accepts.
 */
const CLANS = ['SWORDCLAN', 'ARCWANDCLAN', 'GOLDENMACECLAN', 'CROSSBOWCLAN'] as const;
const TRANSFORMS: Readonly<Record<number, 'monster_transform' | 'active_monster_transform' | undefined>> = {
    [EFST_IDs.MONSTER_TRANSFORM]: 'monster_transform',
    [EFST_IDs.ACTIVE_MONSTER_TRANSFORM]: 'active_monster_transform',
};
/**
 * A fixed id, so that the end of the status removes the very attachment that its start added.
 */
const STOP_UID = 'status-stop';
const STOP_SPRITE = '\xBD\xBA\xC5\xE9'; // 스톱

const isOn = ({ state }: StatusChange) => state === 1;
const isOnUnlessDenied = ({ state = 1 }: StatusChange) => state === 1;
/**
 * Gives 0 both for a status that is off and for one that comes without values.
 */
const getAmount = (change: StatusChange) => (isOn(change) ? (change.val?.[0] ?? 0) : 0);
const getMonster = (change: StatusChange) => (isOn(change) || change.val?.[0] === 1 ? (change.val?.[0] ?? 0) : null);
/** Converts a status to the number of its clan, from 1 to 4. */
const getClan = ({ index }: StatusChange) => index - EFST_IDs.SWORDCLAN + 1;

function updateWarlockSpheres(unit: Entity): void {
    // Anything but 0 counts as a sphere, even undefined, so the five fields must hold 0 when
    // empty.
    const hasSpheres = SUMMONS.some((summon) => unit[summon] !== 0);
    if (hasSpheres) showEffect(unit, WARLOCK_SPHERES);
    else if (unit.WarlockSpheres) removeEffects(unit.GID, WARLOCK_SPHERES);
    // Remembers whether spheres are shown, so that the effect is removed once, when the last one
    // goes, and not at each later change.
    unit.WarlockSpheres = hasSpheres;
}

const guard: StatusRule = (unit, { index, state }) => unit.state.noteGuardStatus(index, Boolean(state));

const seeHidden: StatusRule = (unit, { state }) => {
    if (unit !== getPlayer()) return;
    unit.intravision = Boolean(state);
    // The player's sight affects how others look, so every unit is refreshed, after the new flag
    // is set. The inner state is that of the unit and not the one of the status.
    EntityManager.forEach(({ state }) => {
        state.refreshEffectState();
    });
};

const pushCart: StatusRule = (unit, change) => {
    unit.hasCart = isOnUnlessDenied(change);
    // The cart number stays as it was if the cart goes away or the packet has no values.
    if (unit.hasCart && change.val) [unit.CartNum] = change.val;
    // Comes last, when the fields of the cart are up to date.
    if (unit === getPlayer()) followOwnCart();
};

function joinClan(unit: Entity, change: StatusChange, clanId: number | undefined): void {
    // A clan of 0 becomes undefined, which tells leaveClan that the clan isn't known. Joining
    // without a clan number does nothing.
    if (!isOnUnlessDenied(change)) leaveClan(unit, clanId || undefined);
    else if (clanId) showClanEmblem(unit, clanId);
}

const glow: StatusRule = (unit, change) => unit.toggleOpt3(change.index, isOn(change));

const glowInTheNight: StatusRule = (unit, change) => {
    glow(unit, change);
    if (unit === getPlayer()) WeatherEffects.setNight(isOn(change));
};

const markStop: StatusRule = ({ attachments }, change) => {
    if (isOn(change)) attachments.add({ uid: STOP_UID, file: STOP_SPRITE, repeat: true });
    else attachments.remove(STOP_UID);
};

const transform: StatusRule = (unit, change) => {
    const key = TRANSFORMS[change.index];
    if (key) unit[key] = getMonster(change);
};

/**
 * Builds a rule for effects that mark the moment of change. Without an offEffect, the end of the
 * status shows nothing. The check is against undefined, so that an effect with the id 0 would
 * still be shown.
 */
function flash(onEffect: EffectId, offEffect?: EffectId): StatusRule {
    return (unit, change) => {
        const effectId = isOn(change) ? onEffect : offEffect;
        if (effectId !== undefined && !change.isUnseen) showEffect(unit, effectId);
    };
}

/** A pose until the next action, for a unit that stands. */
function pose(name: keyof ActionTable, record: ActionRecord): StatusRule {
    return (unit, change) => {
        const { ACTION, action, walk } = unit;
        // Walking and sitting units keep their pose. The check applies to the start alone: the end
        // of the status is always passed on.
        const isStanding = walk.total === 0 && action !== ACTION.SIT;
        // The index of the status serves as the cause of the pose, so its end takes away this pose
        // and not one that something else has set.
        if (!isOn(change)) unit.pose.end(change.index);
        else if (isStanding) unit.setAction({ ...record, action: ACTION[name], cause: change.index });
    };
}

/** A pose that lasts as long as the status. */
function poseWhileOn(name: keyof ActionTable, record: ActionRecord = {}): StatusRule {
    return (unit, change) => {
        // Unlike in pose, the unit needn't stand still. A change without a state neither starts
        // nor ends the pose.
        if (isOn(change)) unit.pose.hold(change.index, name, record);
        else if (change.state === 0) unit.pose.end(change.index);
    };
}

function veil(field: Veil): StatusRule {
    return (unit, change) => {
        unit[field] = getAmount(change);
        // The look depends on the field just written, so the refresh must come second.
        unit.state.refreshEffectState();
    };
}

/**
 * Slots count from 0: SUMMON1 uses slot 0 and writes the field Summon1. The spheres are then
 * judged by all five fields together.
 */
function summon(slot: number): StatusRule {
    return (unit, change) => {
        unit[SUMMONS[slot]] = getAmount(change);
        updateWarlockSpheres(unit);
    };
}

/**
 * Builds a rule that just stores a value. The type parameter makes sure that the reader returns
 * what the field can hold.
 */
function keep<Field extends keyof Entity>(field: Field, read: (change: StatusChange) => Entity[Field]): StatusRule {
    return (unit, change) => {
        unit[field] = read(change);
    };
}

const delayAllSkills: StatusRule = (unit, { RemainMS }) => {
    // The state isn't looked at: a remaining time above 0 is what starts the delay. Changes made
    // by endUnseen have none, so they start nothing.
    if (unit === getPlayer() && RemainMS) cooldowns.start(RemainMS);
};

// biome-ignore format: a list of names reads best as running text
const GLOWING: readonly StatusName[] = [
    'EXPLOSIONSPIRITS', 'MARIONETTE_MASTER', 'MARIONETTE', 'TWOHANDQUICKEN', 'ONEHANDQUICKEN', 'SPEARQUICKEN',
    'LKCONCENTRATION', 'BERSERK', 'ENERGYCOAT', 'OVERTHRUST', 'OVERTHRUSTMAX', 'SWOO', 'NJ_BUNSINJYUTSU', 'STEELBODY',
    'AURABLADE', 'ASSUMPTIO', 'ASSUMPTIO2', 'SG_WARM', 'SG_SUN_WARM', 'SG_MOON_WARM', 'SG_STAR_WARM', 'KAITE',
    'PROPERTYUNDEAD', 'DA_CONTRACT', 'HALLUCINATIONWALK',
];

/**
 * Pairs groups of statuses with the rule that they share. The table is built when the module
 * loads, so rules that are constants must be defined above it. To support another status, add its
 * name to a fitting row or write a new row.
 */
const ROWS: readonly (readonly [statuses: readonly StatusName[], rule: StatusRule])[] = [
    [['CLAIRVOYANCE'], seeHidden],
    [['GROUNDMAGIC', 'POSTDELAY'], delayAllSkills],
    [['ON_PUSH_CART'], pushCart],
    [['HIDING'], flash(EffectIds.EF_BASH, EffectIds.EF_SUMMONSLAVE)],
    [['FALCON'], (unit, change) => isOnUnlessDenied(change) && placeAnimal(unit, 'falcon')],
    [GLOWING, glow],
    [['SOULLINK', 'SKE'], glowInTheNight],
    [['RUN'], flash(EffectIds.EF_RUN, EffectIds.EF_STOPEFFECT)],
    [['TING'], flash(EffectIds.EF_QUAKEBODY, EffectIds.EF_QUAKEBODY)],
    [['STORMKICK_ON', 'STORMKICK_READY'], pose('SKILL', { frame: 0, play: false })],
    [['DOWNKICK_ON', 'DOWNKICK_READY'], pose('SKILL', { frame: 2, play: false })],
    [['TURNKICK_ON', 'TURNKICK_READY'], pose('SKILL', { frame: 3, play: false })],
    [['COUNTER_ON', 'COUNTER_READY'], pose('SKILL', { frame: 4, play: false })],
    [['DODGE_ON', 'DODGE_READY'], pose('PICKUP', { frame: 1, play: false })],
    [['TRUESIGHT'], pose('IDLE', { frame: 3, repeat: true })],
    [['ROLLINGCUTTER'], keep('RollCounter', getAmount)],
    [['CAMOUFLAGE'], veil('Camouflage')],
    [['STEALTHFIELD'], veil('Stealthfield')],
    [['SHADOWFORM'], veil('Shadowform')],
    [['SUMMON1'], summon(0)],
    [['SUMMON2'], summon(1)],
    [['SUMMON3'], summon(2)],
    [['SUMMON4'], summon(3)],
    [['SUMMON5'], summon(4)],
    [['TRICKDEAD'], poseWhileOn('DIE')],
    [['MONSTER_TRANSFORM', 'ACTIVE_MONSTER_TRANSFORM'], transform],
    [['ILLUSION'], keep('isHallucinating', isOn)],
    [['STOP'], markStop],
    [['C_MARKER'], flash('ef_c_marker2')],
    [['SUHIDE'], poseWhileOn('SKILL', { frame: 4, play: false })],
    [['SU_STOOP'], poseWhileOn('SKILL', { frame: 1, length: 3, repeat: true })],
    [['ALL_RIDING'], keep('allRidingState', ({ state, val }) => Boolean(state ?? val?.[0]))],
    [['WEIGHTOVER90'], keep('isOverWeight', ({ state }) => Boolean(state))],
    [CLANS, (unit, change) => joinClan(unit, change, getClan(change))],
    [['CLAN_INFO'], (unit, change) => joinClan(unit, change, change.val?.[1])],
    [['KYRIE', 'AUTOGUARD', 'PARRYING'], guard],
];

/**
 * Flattens the rows into one entry for each status. A status has one rule: if a name stood in two
 * rows, the later row would win.
 */
const RULES = new Map<number, StatusRule>(
    ROWS.flatMap(([statuses, rule]) => statuses.map((name) => [EFST_IDs[name], rule] as const)),
);

/** Saves a transformation or clan that the server reports before the unit comes into view. */
function keepForEntry(change: StatusChange): void {
    const key = TRANSFORMS[change.index];
    // Computed for every status, though it makes sense for clans alone. Hence the range check
    // below, which drops all the others.
    const clan = getClan(change);
    if (key) EntityManager.storePendingTransform(change.AID, key, getMonster(change));
    else if (clan >= 1 && clan <= CLANS.length) {
        // The end of a clan clears the saved number only if it is the same one. If clan 2 is saved
        // and the end of clan 1 arrives late, 2 stays.
        if (isOnUnlessDenied(change)) pendingClanEmblems.set(change.AID, clan);
        else if (pendingClanEmblems.get(change.AID) === clan) pendingClanEmblems.delete(change.AID);
    }
}

function changeStatus(unit: Entity, change: StatusChange): void {
    // Every status is noted on the unit, even one without a rule.
    unit.state.noteStatus(change.index, isOnUnlessDenied(change));
    RULES.get(change.index)?.(unit, change);
    // The list of active statuses covers the player's own character alone.
    if (unit === getPlayer()) statuses.update(change.index, Boolean(change.state), change.RemainMS);
}

export function onStatusChange(change: StatusChange): void {
    const unit = EntityManager.get(change.AID);
    if (unit) changeStatus(unit, change);
    else keepForEntry(change);
}

function endUnseen(player: Entity, indexes: Iterable<number>): void {
    // Ends go through the ordinary rules with a state of 0, so that poses, glows and fields are
    // reset as if the server had ended them. Marking them unseen keeps flash from playing its
    // closing effects.
    for (const index of indexes) changeStatus(player, { index, AID: Session.AID, state: 0, isUnseen: true });
}

/** Ends all statuses of the player's character. The next map server sends only those that it still has. */
export function endAllStatuses(player: Entity): void {
    // Either collection may hold statuses that the other lacks, and the set ends each just once.
    // It is also a copy, so the loop doesn't run over collections that change as statuses end.
    endUnseen(player, new Set([...player.state.statuses, ...statuses.active.keys()]));
}

/** Ends statuses that ran out while the connection was lost. */
export function endOutdatedStatuses(): void {
    const player = getPlayer();
    // Returning an empty list drops the entry, so this filters and maps in one pass. A status
    // whose end is exactly now counts as outdated.
    const outdated = [...statuses.active].flatMap(([index, { end }]) => (end <= clock.now() ? index : []));
    if (player) endUnseen(player, outdated);
}

/** Restarts the effect of a state bit that is still set. */
function toggleOptionEffect(unit: Entity, effectState: number, bit: number, effectId: number): void {
    // The unit still holds its old bits here. Old and new set: the effect restarts. Only old set:
    // it is removed. Only new set: it starts.
    if (unit.effectState & bit) removeEffects(unit.GID, effectId);
    if (effectState & bit) showEffect(unit, effectId);
}

export function onStateChange(packet: PacketOf<typeof PACKET.ZC.STATE_CHANGE>): void {
    const { AID, bodyState, healthState, effectState, isPKModeON } = packet;
    const unit = EntityManager.get(AID);
    if (!unit) return;
    // Both calls must come before the new state is assigned, or the old bits would be lost and
    // running effects wouldn't be removed.
    toggleOptionEffect(unit, effectState, StateConsts.EffectState.SIGHT, EffectIds.EF_SIGHT);
    toggleOptionEffect(unit, effectState, StateConsts.EffectState.RUWACH, EffectIds.EF_RUWACH);
    Object.assign(unit, { bodyState, healthState, effectState, isPKModeON });
    // Comes after the assignment, so that the aura is loaded with the new state in place.
    unit.aura.load(EffectManager);
    for (const [kind, bit] of HUNTING_ANIMALS) {
        // A cleared bit sends the animal away. A set bit places one only if the unit has none, so
        // an animal already there isn't placed again with each change of state.
        if (!(effectState & bit)) dismissAnimal(unit, kind);
        else if (!unit[kind]) placeAnimal(unit, kind);
    }
}

/**
 * Handles one side of the pair, so the caller runs it twice with the roles exchanged. The unit
 * turns to the other at the end of the lock as well.
 */
function lockBlades(unit: Entity, { position }: Entity, isLocked: boolean): void {
    unit.lookTo(position[0], position[1]);
    unit.toggleOpt3(EFST_IDs.BLADESTOP, isLocked);
    // The cause is the same id that pose.end uses below, which is how the release finds this pose.
    if (isLocked) unit.setAction({ ...playOnce(unit.ACTION.READYFIGHT), cause: EFST_IDs.BLADESTOP });
    else unit.pose.end(EFST_IDs.BLADESTOP);
}

/** Handles a blade stop, in which one unit holds the other's weapon, and its end. */
export function onBladeStop({ srcAID, destAID, flag }: PacketOf<typeof PACKET.ZC.BLADESTOP>): void {
    const catcher = EntityManager.get(srcAID);
    const caught = EntityManager.get(destAID);
    // Each side must face the other's position, so nothing happens unless both are in sight.
    if (!catcher || !caught) return;
    // A flag of 1 locks the two, and any other value releases them.
    lockBlades(catcher, caught, flag === 1);
    lockBlades(caught, catcher, flag === 1);
}
