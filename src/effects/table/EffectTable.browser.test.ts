/*
 * Runs effects from the table on two real entities and checks what they do to bodies, camera, chat
 * and the list of active effects. Effects are requested through EffectManager, and then frameAt
 * moves the shared clock and runs the timers and animations by hand. Entities, quakes and the
 * session are global state, so they are set up before each test and cleared after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Session } from '../../core/state/Session';
import { LoadedTables } from '../../db/state/LoadedTables';
import { JOBID } from '../../db/tables/jobs/JOBID';
import { EffectIds } from '../../db/tables/skills/EffectIds';
import { SKID } from '../../db/tables/skills/SKID';
import { TrailStyles } from '../../entities/drawing/MotionTrail';
import { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { Sound } from '../../renderer/audio/Sound';
import { Camera } from '../../renderer/camera/Camera';
import { Renderer } from '../../renderer/frame/Renderer';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import { EffectLinks } from '../EffectLinks';
import { EffectManager } from '../EffectManager';
import type { EffectId, EffectRequest } from '../effectTypes';

/**
 * Times in the tests are milliseconds after this tick.
 */
const START = 1_700_000_000_000;
const WHITE = [1, 1, 1, 1];

let owner: Entity;
let other: Entity;

function addEntity(GID: number): Entity {
    const entity = new Entity();
    entity.GID = GID;
    return EntityManager.add(entity);
}

const active = () => EffectManager.mobileStats().active;
/**
 * The owner is entity 1 unless `more` names another, because `more` is spread last.
 */
const spam = (effectId: EffectId, more?: EffectRequest) => EffectManager.spam({ effectId, ownerAID: 1, ...more });
/**
 * The colours are stored as 32-bit floats, so they are rounded to two places before they are
 * compared. For example, 205 / 255 becomes 0.8 and 5 / 255 becomes 0.02.
 */
const colorOf = ({ state }: Entity) => [...state.flashColor].map((value) => Math.round(value * 100) / 100);

/**
 * The tick has to be set first, since effects read it. The timers run before the animations of
 * both entities.
 */
function frameAt(ms: number): void {
    Renderer.tick = START + ms;
    TickTimers.process(Renderer.tick);
    owner.animations.process();
    other.animations.process();
}

beforeEach(() => {
    vi.spyOn(Sound, 'playPosition').mockImplementation(() => {});
    [owner, other] = [addEntity(1), addEntity(2)];
    // Puts the clock at START before a test requests anything, so that elapsed times count from
    // there.
    frameAt(0);
});
afterEach(() => {
    // Only the effects of entities 1 and 2 are removed here. A test that gives effects to other
    // ids has to remove them itself.
    for (const id of [1, 2]) EffectManager.remove(null, id);
    EntityManager.free();
    TickTimers.free();
    // Empties the list in place, so that the quakes of one test are not counted in the next.
    Camera.quakes.length = 0;
    Session.Entity = undefined;
    vi.restoreAllMocks();
    vi.useRealTimers();
});

// biome-ignore format: the time, the colour, and whether there is a halo
test.each<[EffectId, [number, number[], boolean][]]>([
    [EffectIds.EF_TRANSBLUEBODY, [[499, WHITE, false], [500, [0.8, 0.8, 1, 1], true], [700, [0.02, 0.02, 1, 1], true], [900, WHITE, false]]],
    [EffectIds.EF_BASH3D, [[149, WHITE, false], [450, [1, 0.78, 0.78, 1], true], [451, WHITE, false]]],
    [EffectIds.EF_BASH3D3, [[0, [1, 1, 0.8, 1], true], [350, [1, 1, 0.51, 1], true], [500, WHITE, false]]],
    [EffectIds.EF_BASH3D4, [[500, WHITE, true], [501, WHITE, false]]],
    [EffectIds.EF_PORTAL5, [[199, [1, 1, 0, 0.1], false], [500, [1, 1, 0.5, 0.55], false], [800, WHITE, false]]],
    [1111, [[50, [1, 0, 0, 0.5], false], [300, [1, 0, 0, 1], false], [301, WHITE, false]]],
    ['ef_swing_dance', [[10, [1, 0.1, 0.5, 0.4], false], [11, WHITE, false], [500, WHITE, false]]],
])('the flash of %s', (effectId, moments) => {
    spam(effectId);
    // The moments must be in rising order, because one flash runs through all of them.
    // Neighbouring times such as 450 and 451 pin down the exact end of a flash or halo.
    for (const [ms, color, hasHalo] of moments) {
        frameAt(ms);
        expect([ms, colorOf(owner), owner.drawing.hasHalo]).toEqual([ms, color, hasHalo]);
    }
});

test('a drain flashes its second party at once, and its owner later', () => {
    spam(EffectIds.EF_ENERGYDRAIN, { otherAID: 2 });
    // Runs the animations at time 0, as the tint is read from what a frame has painted.
    frameAt(0);
    // Index 0 is red, the channel that drops to 0.8 when the blue flash begins.
    expect([colorOf(owner)[0], colorOf(other)[0]]).toEqual([1, 0.8]);
    frameAt(500);
    expect([colorOf(owner)[0], colorOf(other)[0]]).toEqual([0.8, 1]);
});

test('the flash of a cast ends with the casting bar', () => {
    owner.cast.display = true;
    spam('339_beforecast');
    // Long after the other flashes would have ended, this one still pulses, because it depends on
    // `cast.display` and not on a time.
    frameAt(5000);
    expect(colorOf(owner)).toEqual([1, 0.98, 0.98, 1]);
    owner.cast.display = false;
    frameAt(5010);
    expect(colorOf(owner)).toEqual(WHITE);
});

test('a map change in the middle of a flash leaves no tint and no halo', () => {
    spam(EffectIds.EF_BASH3D3);
    // Brings the flash to its middle first; otherwise there would be no tint or halo for `clean`
    // to take away.
    frameAt(200);
    owner.clean();
    expect([[...owner.effectColor], owner.drawing.hasHalo]).toEqual([WHITE, false]);
});

// biome-ignore format: pairs of a time and the direction then
test.each<[EffectId, number, number[][]]>([
    [EffectIds.EF_SONICBLOWHIT, 100, [[99, 7], [100, 1], [900, 1]]],
    [EffectIds.EF_CASTSPIN2, 0, [[130, 2], [440, 7]]],
    [EffectIds.EF_CASTSPIN, 0, [[150, 3], [490, 0]]],
])('%s turns its owner', (effectId, delayMs, moments) => {
    // Starting from the last of the eight directions makes the turns wrap around: a quarter turn
    // gives (7 + 2) % 8 = 1. The quickening spin adds up to 1134 degrees, which is 25 whole
    // eighths, and (7 + 25) % 8 = 0.
    owner.direction = 7;
    spam(effectId, { startTick: START + delayMs });
    for (const [ms, direction] of moments) {
        frameAt(ms);
        expect([ms, owner.direction]).toEqual([ms, direction]);
    }
});

test('a body shrinks from the size that it has, and stays small', () => {
    // A size of 4 differs from the normal 5, so a shrink that began at the normal size would fail.
    // Halfway from 4 to 2.5 is 3.25.
    owner.xSize = owner.ySize = 4;
    spam(EffectIds.EF_BABYBODY);
    frameAt(150);
    expect(owner.xSize).toBe(3.25);
    frameAt(2000);
    expect([owner.xSize, owner.ySize]).toEqual([2.5, 2.5]);
});

test('a blur ends without any frame', () => {
    // The fake clock must be in place before the request, or the timer that ends the blur would
    // run on the real one. No frameAt follows, so only that timer can end it.
    vi.useFakeTimers();
    spam(EffectIds.EF_MAKEBLUR, { duration: 5000 });
    vi.advanceTimersByTime(4999);
    expect(owner.drawing.trailStyle).toBe(TrailStyles.ORDINARY);
    vi.advanceTimersByTime(1);
    expect(owner.drawing.trailStyle).toBe(0);
});

test('a joke is told only by the client of the player who used the skill, and only if the list of jokes is loaded', () => {
    const said: string[] = [];
    EffectLinks.sayAloud = (line) => said.push(line);
    Session.Entity = owner;
    // Comes before the list is loaded, so it must stay silent. Of the two requests after it, only
    // that of entity 1 matches the session's player.
    spam(EffectIds.EF_TALK_FROSTJOKE);
    LoadedTables.JokeList = ['Brr'];
    for (const ownerAID of [1, 2]) spam(EffectIds.EF_TALK_FROSTJOKE, { ownerAID });
    expect(said).toEqual(['Brr']);
});

test('the delay of a quake counts from the start of its part, and a quake needs an owner', () => {
    spam(EffectIds.EF_NPC_EARTHQUAKE, { startTick: START + 100 });
    // No entity has the id 99, so this adds no quake even though it has a position.
    spam('quake', { ownerAID: 99, position: [1, 1, 0] });
    expect(Camera.quakes.map(({ startTick }) => startTick - START)).toEqual([100, 135, 170]);
});

test('a field of stones follows the ground, and is removed together with its effect', () => {
    // A height of x + y gives each cell a value that can be checked: the corner (8, 18) lies at 26
    // and the corner (12, 22) at 34.
    vi.spyOn(WalkGrid, 'getCellHeight').mockImplementation((x, y) => x + y);
    const added = vi.spyOn(EffectManager, 'add');
    spam(EffectIds.EF_HEAVENSDRIVE, { position: [10, 20, 0] });
    // Positions become strings because a Set compares arrays by identity and would count equal
    // places as different.
    const places = added.mock.calls.map(([, { Inst }]) => String(Inst.position));
    expect([new Set(places).size, places[0], places[24]]).toEqual([25, '8,18,26', '12,22,34']);
    EffectManager.remove(null, 1, EffectIds.EF_HEAVENSDRIVE);
    expect(active()).toBe(0);
});

test("summoned spheres replace their owner's earlier ones, and nobody else's", () => {
    owner.Summon1 = other.Summon1 = 68;
    // Entity 1 asks three times and entity 2 once. One set for each of them must remain.
    for (const ownerAID of [1, 2, 1, 1]) spam('temporary_warlock_sphere', { ownerAID });
    expect(active()).toBe(2);
});

test.each([
    [JOBID.INQUISITOR, 510],
    [JOBID.MONK, 328],
])('the great fist of job %i shows %i', (job, effectId) => {
    // The last argument of `spamSkill` below is entity 2, so it is the job of this entity that
    // decides which fist is shown.
    other.view.setClassOnly(job);
    const asked = vi.spyOn(EffectManager, 'spam');
    EffectManager.spamSkill(SKID.MO_EXTREMITYFIST, 1, null, null, 2);
    expect(asked.mock.calls.map(([request]) => request?.effectId)).toEqual([effectId, 'quake']);
});

test('an attack of which the game shows only the cast flies from the caster to the target', () => {
    const added = vi.spyOn(EffectManager, 'add');
    const listMissiles = () =>
        added.mock.calls
            .filter(([, { effect }]) => 'homing' in effect)
            .map(([, { Inst }]) => [Inst.position, Inst.otherPosition]);
    // Both ids are 1 here: something is still shown, but nothing flies, as there is no way to
    // cover.
    EffectManager.spamSkill(SKID.NC_ARMSCANNON, 1, null, null, 1);
    expect([added.mock.calls.length > 0, listMissiles()]).toEqual([true, []]);
    EffectManager.spamSkill(SKID.NC_ARMSCANNON, 1, null, null, 2);
    expect(listMissiles()[0]).toEqual([owner.position, other.position]);
    // `toEqual` would also accept a copy. The missile must hold the entity's own position array.
    expect(listMissiles()[0][0]).toBe(owner.position);
});

test('unknown effects, skills and items show nothing, and a unit without an effect gets no entity', () => {
    // 'constructor' is a name that ordinary objects inherit, so a plain lookup would find
    // something for it.
    for (const effectId of [-1, 99_999, 'constructor']) spam(effectId);
    EffectManager.spamSkill(99_999, 1, null, null, 2);
    EffectManager.spamItem(524, 1);
    expect(active()).toBe(0);
    // The unit type also serves as the entity id, so the next line can look up which units got an
    // entity.
    for (const unitType of [138, 176, 187, 145]) EffectManager.spamSkillZone(unitType, 1, 1, unitType);
    expect([138, 176, 187, 145].filter((id) => EntityManager.get(id))).toEqual([187, 145]);
    // These two ids are not covered by the cleanup after each test.
    for (const unitType of [187, 145]) EffectManager.remove(null, unitType);
});
