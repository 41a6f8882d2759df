// Effects that the server names itself, and skills reported on a cell.
import { isGunslinger, isMonk, isRoyalGuard } from '../../../db/lookups/looks/jobFamilies';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { SKID } from '../../../db/tables/skills/SKID';
import { EffectManager } from '../../../effects/EffectManager';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { ObjectTypes } from '../../../entities/entityTypes';
import type { PacketOf } from '../../../network/hookPackets';
import type { PACKET } from '../../../network/packets/PACKET';
import { Renderer } from '../../../renderer/frame/Renderer';
import { WalkGrid } from '../../../renderer/map/grid/WalkGrid';
import { CloudWeather } from '../../../renderer/map/weather/clouds/CloudWeather';
import { FireworksWeather } from '../../../renderer/map/weather/FireworksWeather';
import { LeavesWeather } from '../../../renderer/map/weather/LeavesWeather';
import { RainWeather } from '../../../renderer/map/weather/rain/RainWeather';
import { SnowWeather } from '../../../renderer/map/weather/SnowWeather';
import { holdFrame, playOnce } from '../units/poses';
import { removeEffects, SPIRIT_SPHERES, showEffect } from '../units/unitEffects';

/**
 * PACKET is imported only as a type here, so this alias doesn't load the packet table at run time.
 */
type Replies = typeof PACKET.ZC;

/** Effects by their number in the oldest effect packet. */
const FIXED_EFFECTS = [
    EffectIds.EF_ANGEL,
    EffectIds.EF_JOBLVUP,
    EffectIds.EF_REFINEFAIL,
    EffectIds.EF_REFINEOK,
    undefined,
    EffectIds.EF_PHARMACY_OK,
    EffectIds.EF_PHARMACY_FAIL,
    EffectIds.EF_ANGEL2,
    EffectIds.EF_JOBLVUP50,
    EffectIds.EF_ANGEL3,
];

/**
 * Weather that can be ended, by effect id. Each entry is a function, so the weather object is read
 * when it is needed and not while the modules are still loading. Two ids can lead to the same
 * object: ending either maple or sakura calls stop on LeavesWeather.
 */
const WEATHER: Readonly<Record<number, (() => { stop(ownerAID: number, tick: number): void }) | undefined>> = {
    [EffectIds.EF_SNOW]: () => SnowWeather,
    [EffectIds.EF_RAIN]: () => RainWeather,
    [EffectIds.EF_POKJUK]: () => FireworksWeather,
    [EffectIds.EF_MAPLE]: () => LeavesWeather,
    [EffectIds.EF_SAKURA]: () => LeavesWeather,
    [EffectIds.EF_CLOUD]: () => CloudWeather,
    [EffectIds.EF_CLOUD2]: () => CloudWeather,
};

/**
 * Each kind of caster leaves a trail, but only a player character takes the held attack frame.
 * Other units keep the action they have.
 */
function dash(caster: Entity): void {
    caster.walk.leavesTrail = true;
    if (caster.objecttype === ObjectTypes.TYPE_PC)
        caster.setAction({ ...holdFrame(caster.ACTION.ATTACK), cause: 'leap' });
}

/**
 * Unlike `dash`, this sets the held frame for units of every type, and takes it from the skill
 * action.
 */
function slip(caster: Entity): void {
    caster.walk.leavesTrail = true;
    caster.setAction({ ...holdFrame(caster.ACTION.SKILL), cause: 'leap' });
}

/** Skills that move their caster to the cell, with the action on the way. */
const LEAPS: Readonly<Record<number, ((caster: Entity) => void) | undefined>> = {
    [SKID.MO_BODYRELOCATION]: dash,
    [SKID.NJ_SHADOWJUMP]: slip,
    [SKID.RL_FALLEN_ANGEL]: slip,
    // Plays the skill action once instead of holding a frame, and doesn't turn on the trail.
    [SKID.SU_LOPE]: (caster) => caster.setAction({ ...playOnce(caster.ACTION.SKILL), cause: 'leap' }),
};

export function onFixedEffect({ AID, effectID }: PacketOf<Replies['NOTIFY_EFFECT']>): void {
    // The number is a position in the table: 3 gives EF_REFINEOK, while 4 and anything from 10 up
    // give undefined and show nothing. New entries must keep the order, and the gap at 4 must
    // stay.
    const effectId = FIXED_EFFECTS[effectID];
    if (effectId !== undefined) EffectManager.spam({ effectId, ownerAID: AID });
}

/** Shows an effect. For weather, `numdata` of 0 or less means that it ends. */
export function onEffect({ AID, effectID, numdata = 1 }: { AID: number; effectID: number; numdata?: number }): void {
    // Both conditions are needed to end something. EF_SNOW with `numdata` 0 finds SnowWeather and
    // stops it. EF_SNOW with 1, or without `numdata`, takes the other branch and starts. An id
    // that isn't in WEATHER is shown even with 0.
    const weather = numdata <= 0 ? WEATHER[effectID]?.() : undefined;
    if (weather) {
        weather.stop(AID, Renderer.tick);
        // While effects are switched off, the weather is waiting to start. It must not start later.
        removeEffects(AID, effectID);
    } else {
        EffectManager.spam({ effectId: effectID, ownerAID: AID });
    }
}

/**
 * Shows the skill's effect on the cell at ground height, even if the caster isn't known here. A
 * known caster then ends its cast pose, and moves to the cell if the skill is one of LEAPS.
 */
export function onGroundSkill({ SKID: skillId, AID, xPos, yPos }: PacketOf<Replies['NOTIFY_GROUNDSKILL']>): void {
    EffectManager.spamSkill(skillId, AID, [xPos, yPos, WalkGrid.getCellHeight(xPos, yPos)], null, AID);
    const leap = LEAPS[skillId];
    const caster = EntityManager.get(AID);
    // Ends the cast pose first, so that this can't disturb the action that the leap sets below.
    caster?.pose.end('cast');
    // The order of the tests matters: `fastMoveTo` moves the caster, so it may run only for a
    // leaping skill. The leap's action is set only if that call reports success.
    if (leap && caster?.fastMoveTo(xPos, yPos)) leap(caster);
}

/**
 * The first matching job family decides, and all other jobs get EF_CHOOKGI.
 */
function findSphereEffect(job: number): number {
    if (isMonk(job)) return EffectIds.EF_CHOOKGI2;
    if (isGunslinger(job)) return EffectIds.EF_CHOOKGI3;
    return isRoyalGuard(job) ? EffectIds.EF_CHOOKGI_N : EffectIds.EF_CHOOKGI;
}

export function onSpirits({ AID, num }: PacketOf<Replies['SPIRITS']>): void {
    // `num` is the new total, not an increase, so the old spheres go first. After 3 and then 5,
    // one effect with 5 spheres is left. With 0, the old ones are removed and nothing replaces
    // them.
    removeEffects(AID, SPIRIT_SPHERES);
    const unit = EntityManager.get(AID);
    if (unit && num > 0) showEffect(unit, findSphereEffect(Number(unit.job)), { spiritNum: num });
}

export function onMillenniumShield({ AID, num, state }: PacketOf<Replies['MILLENNIUMSHIELD']>): void {
    removeEffects(AID, EffectIds.EF_MILSHIELD_STR);
    const unit = EntityManager.get(AID);
    // Needs both a positive count and a positive state. If either is 0, the removal above is all
    // that happens.
    if (unit && num > 0 && state > 0) showEffect(unit, EffectIds.EF_MILSHIELD_STR, { spiritNum: num });
}

/** Shows a line from a protector to each unit under protection. */
export function onDevotionList({ myAID, AID: wards }: PacketOf<Replies['DEVOTIONLIST']>): void {
    const effectId = EffectIds.EF_LINELINK;
    // Each packet replaces the whole set of lines from this protector. Without the removal, units
    // that are no longer protected would keep their persistent lines.
    removeEffects(myAID, effectId);
    for (const otherAID of wards) {
        // Entries of 0 are empty places: a list of 150, 0, 0 draws a single line.
        if (otherAID > 0) EffectManager.spam({ effectId, ownerAID: myAID, otherAID, persistent: true });
    }
}
