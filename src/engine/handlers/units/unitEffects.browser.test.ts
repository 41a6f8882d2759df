import { mat4 } from 'gl-matrix';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { LoadedTables } from '../../../db/state/LoadedTables';
import { EFST_IDs } from '../../../db/tables/skills/EFST_IDs';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { SKID } from '../../../db/tables/skills/SKID';
import { SkillUnitType } from '../../../db/tables/skills/SkillUnitType';
import { EffectManager } from '../../../effects/EffectManager';
import type { CommonPartFields } from '../../../effects/EffectPart';
import type { EffectSpawn } from '../../../effects/effectTypes';
import { EffectTable } from '../../../effects/table/EffectTable';
import { SkillEffectTable } from '../../../effects/table/SkillEffectTable';
import { UnitGroundEffectTable } from '../../../effects/table/UnitGroundEffectTable';
import { graphicsSettings } from '../../../entities/drawing/graphicsSettings';
import { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { VanishReasons } from '../../../entities/entityTypes';
import { StateConsts } from '../../../entities/look/StateConsts';
import { PACKET } from '../../../network/packets/PACKET';
import { MapPreferences } from '../../../preferences/MapPreferences';
import { Renderer } from '../../../renderer/frame/Renderer';
import { mapState } from '../../../renderer/map/mapState';
import { Blind } from '../../../renderer/map/weather/Blind';
import { LeavesWeather } from '../../../renderer/map/weather/LeavesWeather';
import { PoisonOverlay } from '../../../renderer/map/weather/PoisonOverlay';
import { SnowWeather } from '../../../renderer/map/weather/SnowWeather';
import { SkillHandlers } from '../skills/SkillHandlers';
import { EntityHandlers } from './EntityHandlers';

const { ZC } = PACKET;
const stay = useHandlers([EntityHandlers, SkillHandlers]);
const OTHER = 77;
const ZONE = 500;
const HAT_LOOK = 90_001;
const HATS = [EffectIds.EF_BEGINSPELL, 99];
const PERIOD_MS = 100;
/** A stand-in for the graphics context, since nothing in this file draws. */
const gl = {} as WebGL2RenderingContext;
const builtIn = { ...EffectTable };

let drawn: string[] = [];

/** Replaces all effects. An endless one stays until it is removed. */
class Probe {
    static readonly ready = true;
    readonly ready = true;
    needCleanUp = false;
    private readonly spawn: EffectSpawn;

    constructor(spawn: EffectSpawn) {
        this.spawn = spawn;
    }

    static beforeRender(): void {}
    static afterRender(): void {}

    render(_gl: WebGL2RenderingContext, tick: number): void {
        const { endTick, effectID } = this.spawn.Inst;
        drawn.push(String(effectID));
        this.needCleanUp = endTick > 0 && endTick < tick;
    }
}

function replaceLook(effectId: number | string, fields: CommonPartFields = {}): void {
    EffectTable[effectId] = [
        {
            type: 'FUNC',
            attachedEntity: true,
            func(spawn) {
                this.add(new Probe(spawn), spawn);
            },
            ...fields,
        },
    ];
}

/** Draws frames for a time. Returns the effects that the last one has shown. */
function watch(ms: number): string[] {
    for (let passed = 0; passed < ms; passed += 20) {
        stay.pass(20);
        drawn = [];
        EntityManager.cull();
        for (const isBefore of [true, false]) {
            EffectManager.render(gl, mat4.create(), mat4.create(), mapState.fog, Renderer.tick, isBefore);
        }
    }
    return drawn.sort();
}

const useSkill = (skillId: number, target: number) =>
    stay.receive(ZC.USE_SKILL, { SKID: skillId, targetAID: target, srcAID: Session.AID, result: 1 });
const setStatus = (AID: number, index: number, state: number) =>
    stay.receive(ZC.MSG_STATE_CHANGE4, { AID, index, state, RemainMS: 9999, val: [1, 0, 0] });
const setState = (AID: number, effectState: number) => stay.receive(ZC.STATE_CHANGE3, { AID, effectState });
const setHats = (GID: number, enabled: number, ...hatEffectIDs: number[]) =>
    stay.receive(ZC.HAT_EFFECT, { GID, enabled, hatEffectIDs });

beforeEach(() => {
    EffectManager.init(gl);
    for (const id of [EffectIds.EF_LEVEL99_3, EffectIds.EF_CHOOKGI]) replaceLook(id, { lasts: true });
    replaceLook(HAT_LOOK, { duration: PERIOD_MS });
    replaceLook('infinite', { duration: PERIOD_MS, repeat: true });
    replaceLook('zone', { duration: PERIOD_MS, attachedEntity: false });
    UnitGroundEffectTable[SkillUnitType.UNT_LULLABY] = 'zone';
    SkillEffectTable[SKID.AL_ANGELUS] = { effectId: 'infinite' };
    SkillEffectTable[SKID.SM_BASH] = { effectId: 'infinite' };
    // Two hats with the same look. The first has the same number as the effect of a cast.
    Object.assign(LoadedTables.hatEffectTable, Object.fromEntries(HATS.map((id) => [id, { hatEffectID: HAT_LOOK }])));
});
afterEach(() => {
    EffectManager.free(gl);
    Object.assign(EffectTable, builtIn);
    for (const id of HATS) delete LoadedTables.hatEffectTable[id];
    MapPreferences.effect = true;
});

test.each([
    ['dies', VanishReasons.DEAD],
    ['leaves', VanishReasons.OUTOFSIGHT],
    ['vanishes by playing dead', VanishReasons.TRICKDEAD],
])('the lasting effects of a unit end when it %s', (_, type) => {
    const monster = stay.addUnit(OTHER, { clevel: 99 });
    monster.aura.load(EffectManager);
    setHats(OTHER, 1, HATS[1]);
    stay.receive(ZC.SPIRITS, { AID: OTHER, num: 3 });
    setStatus(OTHER, EFST_IDs.ANGELUS, 1);
    useSkill(SKID.AL_ANGELUS, OTHER);
    expect(watch(3 * PERIOD_MS)).toEqual(['202', '228', String(HAT_LOOK), 'infinite']);
    stay.receive(ZC.NOTIFY_VANISH, { GID: OTHER, type });
    watch(20);
    expect(EffectManager.mobileStats().active).toBe(0);
});

test('an arrow still strikes where its target has left, and all else on the target ends', () => {
    const [ARROW, OWN_LOOK] = ['ef_arrow_projectile', 'ef_ancilla'];
    stay.addUnit(OTHER);
    for (const effectId of [ARROW, OWN_LOOK, 'row']) replaceLook(effectId, { duration: PERIOD_MS });
    for (const effectId of [ARROW, 'row']) EffectManager.spam({ effectId, ownerAID: OTHER, otherAID: Session.AID });
    EffectManager.spam({ effectId: OWN_LOOK, ownerAID: OTHER, otherAID: OTHER });
    expect(watch(20)).toEqual([OWN_LOOK, ARROW, 'row']);
    stay.receive(ZC.NOTIFY_VANISH, { GID: OTHER, type: VanishReasons.OUTOFSIGHT });
    expect(watch(20)).toEqual([ARROW]);
});

test('a repeating effect lasts as long as the status of its skill, is shown once, and ends soon without a status', () => {
    stay.addUnit(OTHER);
    for (let use = 0; use < 5; use++) useSkill(SKID.SM_BASH, OTHER);
    expect([watch(20).length, watch(3 * PERIOD_MS)]).toEqual([5, []]);
    setStatus(OTHER, EFST_IDs.ANGELUS, 1);
    for (let use = 0; use < 5; use++) useSkill(SKID.AL_ANGELUS, OTHER);
    expect(watch(5 * PERIOD_MS)).toEqual(['infinite']);
    setStatus(OTHER, EFST_IDs.ANGELUS, 0);
    expect(watch(2 * PERIOD_MS)).toEqual([]);
});

test('two hats with the same look show it both, and neither loses it when another effect with its number ends', () => {
    setHats(Session.AID, 1, ...HATS);
    stay.receive(ZC.DISPEL, { AID: Session.AID });
    expect(watch(PERIOD_MS / 2)).toEqual([String(HAT_LOOK), String(HAT_LOOK)]);
    setHats(Session.AID, 0, HATS[0]);
    expect(watch(3 * PERIOD_MS)).toEqual([String(HAT_LOOK)]);
    setHats(Session.AID, 0, HATS[1]);
    expect(watch(20)).toEqual([]);
});

test('a player who hides, or is left out of a crowd, shows no aura, spheres, bars or emblem', () => {
    const rogue = stay.addUnit(OTHER, { objecttype: Entity.TYPE_PC, clevel: 99 });
    stay.receive(ZC.SPIRITS, { AID: OTHER, num: 3 });
    const { HIDE, FALCON } = StateConsts.EffectState;
    const look = () => [watch(20), rogue.falcon?.culled, rogue.life.overlay.isShown, rogue.emblem.overlay.isShown];
    for (const { overlay } of [rogue.life, rogue.emblem]) overlay.place(7, 9);
    setState(OTHER, FALCON);
    expect(look()).toEqual([['202', '228'], false, true, true]);
    setState(OTHER, FALCON | HIDE);
    expect(look()).toEqual([[], true, false, false]);
    setState(OTHER, FALCON);
    expect(look()).toEqual([['202', '228'], false, true, true]);
    graphicsSettings.mobilePlayerVisibility = 'self';
    expect(look()).toEqual([[], true, false, false]);
    graphicsSettings.mobilePlayerVisibility = undefined;
});

test("only the player's own blindness and poison cloud the view", () => {
    stay.addUnit(OTHER);
    const see = (AID: number) => {
        for (const effectID of [EffectIds.EF_BLIND, EffectIds.EF_POISON]) {
            stay.receive(ZC.NOTIFY_EFFECT3, { AID, effectID, numdata: 1 });
        }
        return [Blind.isActive(), PoisonOverlay.isActive()];
    };
    expect([see(OTHER), see(Session.AID)]).toEqual([
        [false, false],
        [true, true],
    ]);
    const { BLIND, POISON } = StateConsts.HealthState;
    for (const healthState of [BLIND | POISON, 0]) stay.receive(ZC.STATE_CHANGE3, { AID: Session.AID, healthState });
    expect([Blind.isActive(), PoisonOverlay.isActive()]).toEqual([false, false]);
});

test('effects that came while effects were switched off, and still last, show when they are on again', () => {
    MapPreferences.effect = false;
    const seen = stay.addUnit(OTHER, { clevel: 99 });
    seen.aura.load(EffectManager);
    setHats(OTHER, 1, HATS[1]);
    for (const GID of [ZONE, ZONE + 1]) {
        stay.receive(ZC.SKILL_ENTRY, { AID: GID, job: SkillUnitType.UNT_LULLABY, xPos: 20, yPos: 20 });
    }
    stay.addUnit(OTHER + 1, { clevel: 99 }).aura.load(EffectManager);
    useSkill(SKID.SM_BASH, OTHER);
    const send = (effectID: number, numdata: number) =>
        stay.receive(ZC.NOTIFY_EFFECT3, { AID: Session.AID, effectID, numdata });
    for (const effectId of [EffectIds.EF_SNOW, EffectIds.EF_MAPLE]) send(effectId, 1);
    expect(watch(20)).toEqual([]);
    send(EffectIds.EF_MAPLE, 0);
    stay.receive(ZC.SKILL_DISAPPEAR, { AID: ZONE + 1 });
    stay.receive(ZC.NOTIFY_VANISH, { GID: OTHER + 1, type: VanishReasons.DEAD });
    MapPreferences.effect = true;
    expect(watch(2.5 * PERIOD_MS)).toEqual(['202', String(HAT_LOOK), 'zone']);
    expect([SnowWeather, LeavesWeather].map((kind) => Boolean(kind.isActive()))).toEqual([true, false]);
    spans.map.end();
});
