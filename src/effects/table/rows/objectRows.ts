/*
 * Ties effect ids and named keys to parts that create objects in the scene instead of describing a
 * picture. Each row hands a callback to a helper such as addOnOwner, addAtPlace, layOnGround or
 * startWeather. Owner, position and ticks reach the callbacks as arguments, so the table can be
 * built before any effect plays. Some callbacks construct the object themselves, while those for
 * ground, weather and overlays return classes or lists. Where a row needs more, such as a sound or
 * the lasts flag, it spreads the helper's part and adds the field.
 */
import { EffectIds as Ids } from '../../../db/tables/skills/EffectIds';
import { FlatColorTile } from '../../../renderer/map/ground/FlatColorTile';
import { Blind } from '../../../renderer/map/weather/Blind';
import { CloudWeather } from '../../../renderer/map/weather/clouds/CloudWeather';
import { FireworksWeather } from '../../../renderer/map/weather/FireworksWeather';
import { LeavesWeather } from '../../../renderer/map/weather/LeavesWeather';
import { PoisonOverlay } from '../../../renderer/map/weather/PoisonOverlay';
import { RainWeather } from '../../../renderer/map/weather/rain/RainWeather';
import { SnowWeather } from '../../../renderer/map/weather/SnowWeather';
import { AuraEffect } from '../../auras/AuraEffect';
import { LightColumnsEffect } from '../../auras/LightColumnsEffect';
import { RingBandsEffect } from '../../auras/RingBandsEffect';
import { SpiritSpheresEffect } from '../../auras/SpiritSpheresEffect';
import { EntityCylinderEffect } from '../../bands/EntityCylinderEffect';
import { RingCylinderEffect } from '../../bands/RingCylinderEffect';
import type { EffectRows } from '../../EffectPart';
import { GroundEffectSets } from '../../ground/GroundEffectSets';
import { PulseGroundQuadEffect, SpiderWebEffect } from '../../ground/GroundQuadEffect';
import { LockOnEffect } from '../../ground/LockOnEffect';
import { MagicTargetEffect } from '../../ground/MagicTargetEffect';
import { quake } from '../behaviours/actions';
import { addAtPlace, addOnOwner, layOnGround, showOverlay, startWeather, summonSpheres } from '../behaviours/objects';

/**
 * Stands in for Inst.endTick in the '496_beforecast' row, which gives its cylinder a fixed limit
 * counted from the start: a startTick of 5000 yields 15000. The other rows that need an end pass
 * the endTick of the instance, so this number affects that cylinder alone.
 */
const LONGEST_CAST_MS = 10_000;

/** A part that stays on its owner until it is removed. */
const keepOnOwner = (create: Parameters<typeof addOnOwner>[0]) => ({ ...addOnOwner(create), lasts: true });
/**
 * The number of spheres is read from Init when the callback runs, not when the table is built. A
 * missing spiritNum becomes 0, and a given 0 stays 0. The flag is fixed for each row: EF_CHOOKGI3
 * alone asks for coins. As the part comes from keepOnOwner, it carries lasts and stays until
 * something removes it.
 */
const spheres = (areCoins: boolean) =>
    keepOnOwner((owner, { Init }) => new SpiritSpheresEffect(owner, Init.spiritNum ?? 0, areCoins));
/**
 * Bound to the position of the effect instance and not to an owner, so no entity is needed. The
 * three song rows that use it differ only in their texture and share the same dimensions. The
 * texture name has no extension here, as with EntityCylinderEffect, whereas RingBandsEffect and
 * AuraEffect are given full file names.
 */
const fieldRing = (texture: string) =>
    addAtPlace(({ Inst }) => new RingCylinderEffect(Inst.position, 3, 1, 2, texture));
/**
 * One part serves two rows. EF_SPHEREWIND2 spreads it into a new object to add its sound, so
 * '394_ground' stays silent. FlatColorTile is called inside the callback, which keeps that work
 * out of the import. The colour runs from 0 to 1, hence the division: 138 / 255 is about 0.54.
 * layOnGround expects a list, so a single tile is wrapped in an array, while most GroundEffectSets
 * members are returned as they are.
 */
const MOONLIT_TILE = layOnGround(() => [FlatColorTile('salmon', { r: 1, g: 138 / 255, b: 187 / 255, a: 0.6 })]);
/**
 * The same part object stands in all eight cloud rows, so a change to it reaches every one of
 * them. To make one id differ, give its row a part of its own. The callback returns the class
 * itself, not an instance, as in the other weather rows.
 */
const CLOUDS = startWeather(() => CloudWeather);

/** Markers, auras, the grounds of songs and fields, and weather. */
export const objectRows: EffectRows = {
    [Ids.EF_LOCKON]: [addOnOwner((owner, { Inst }) => new LockOnEffect(owner, Inst.startTick, Inst.endTick))],
    [Ids.EF_GROUNDSAMPLE]: [
        addAtPlace(
            ({ Init, Inst: { position, endTick } }) =>
                new MagicTargetEffect(Init.skillId, position[0], position[1], endTick, Init.otherEntity),
        ),
    ],
    '496_beforecast': [
        addOnOwner(
            (owner, { Inst }) =>
                new EntityCylinderEffect(owner, 2.45, 0.8, 2.8, 'ring_jadu', Inst.startTick + LONGEST_CAST_MS),
        ),
    ],

    [Ids.EF_LEVEL99]: [
        keepOnOwner(({ position }, { Inst }) => new RingBandsEffect(position, 'ring_blue.tga', Inst.startTick)),
    ],
    [Ids.EF_LEVEL99_2]: [
        keepOnOwner(({ position }, { Inst }) => new AuraEffect(position, 100, 15, 'pikapika2.bmp', Inst.startTick)),
    ],
    [Ids.EF_LEVEL99_3]: [
        keepOnOwner(
            ({ position }, { effect, Inst }) =>
                new LightColumnsEffect(position, 'whitelight.tga', Inst.startTick, effect.flag1 ?? Inst.flag1),
        ),
    ],
    [Ids.EF_CHOOKGI]: [spheres(false)],
    [Ids.EF_CHOOKGI2]: [spheres(false)],
    [Ids.EF_CHOOKGI3]: [spheres(true)],
    [Ids.EF_CHOOKGI_N]: [spheres(false)],
    temporary_warlock_sphere: [{ ...summonSpheres(), lasts: true }],

    [Ids.EF_BOTTOM_VO]: [fieldRing('ring_red')],
    [Ids.EF_BOTTOM_DE]: [fieldRing('ring_blue')],
    [Ids.EF_BOTTOM_VI]: [fieldRing('ring_yellow')],
    [Ids.EF_BOTTOM_LA]: [layOnGround(() => [PulseGroundQuadEffect])],
    [Ids.EF_BOTTOM_SPIDER]: [layOnGround(() => [SpiderWebEffect])],
    [Ids.EF_BOTTOM_EVILLAND]: [layOnGround(() => GroundEffectSets.EvillandEffects)],
    [Ids.EF_SPHEREWIND2]: [
        {
            ...MOONLIT_TILE,
            wav: 'effect/\xb4\xde\xba\xfb\xbc\xbc\xb7\xb9\xb3\xaa\xb5\xa5', // 달빛세레나데
        },
    ],
    '394_ground': [MOONLIT_TILE],
    '277_ground': [layOnGround(() => GroundEffectSets.DissonanceEffects)],
    '278_ground': [layOnGround(() => GroundEffectSets.LullabyEffects)],
    '279_ground': [layOnGround(() => GroundEffectSets.MrKimEffects)],
    '280_ground': [layOnGround(() => GroundEffectSets.EtChaosEffects)],
    '281_ground': [layOnGround(() => GroundEffectSets.DrumEffects)],
    '282_ground': [layOnGround(() => GroundEffectSets.NibelungEffects)],
    '283_ground': [layOnGround(() => GroundEffectSets.LokiEffects)],
    '284_ground': [layOnGround(() => GroundEffectSets.AbyssEffects())],
    '285_ground': [layOnGround(() => GroundEffectSets.SiegfiedEffects)],
    '286_ground': [layOnGround(() => GroundEffectSets.WhistleEffects)],
    '287_ground': [layOnGround(() => GroundEffectSets.SinEffects)],
    '288_ground': [layOnGround(() => [GroundEffectSets.getBragiSpellNote()])],
    '289_ground': [layOnGround(() => GroundEffectSets.AppleEffects)],
    '290_ground': [layOnGround(() => GroundEffectSets.UglyEffects)],
    '291_ground': [layOnGround(() => GroundEffectSets.HummingEffects)],
    '292_ground': [layOnGround(() => GroundEffectSets.ForgetEffects)],
    '293_ground': [layOnGround(() => GroundEffectSets.FortuneEffects)],
    '294_ground': [layOnGround(() => GroundEffectSets.ServiceEffects)],
    '370_ground': [layOnGround(() => GroundEffectSets.GospelEffects)],
    '405_ground': [layOnGround(() => GroundEffectSets.FogEffects)],
    '522_ground': [{ ...layOnGround(() => GroundEffectSets.GravityEffects), attachedEntity: true }, quake(0, 200)],

    [Ids.EF_RAIN]: [startWeather(() => RainWeather)],
    [Ids.EF_SNOW]: [startWeather(() => SnowWeather)],
    [Ids.EF_SAKURA]: [startWeather(() => LeavesWeather)],
    [Ids.EF_MAPLE]: [startWeather(() => LeavesWeather)],
    [Ids.EF_POKJUK]: [startWeather(() => FireworksWeather)],
    [Ids.EF_CLOUD]: [CLOUDS],
    [Ids.EF_CLOUD2]: [CLOUDS],
    [Ids.EF_CLOUD3]: [CLOUDS],
    [Ids.EF_CLOUD4]: [CLOUDS],
    [Ids.EF_CLOUD5]: [CLOUDS],
    [Ids.EF_CLOUD6]: [CLOUDS],
    [Ids.EF_CLOUD7]: [CLOUDS],
    [Ids.EF_CLOUD8]: [CLOUDS],
    [Ids.EF_BLIND]: [{ ...showOverlay(() => Blind), wav: '_blind' }],
    [Ids.EF_POISON]: [showOverlay(() => PoisonOverlay)],
};
