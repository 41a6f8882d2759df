/*
 * Checks how an entity switches actions: which number an attack gets, when a delayed action
 * starts, when a walk ends, and which frames and sounds follow. The mocked clock reads `now`,
 * which a test moves by hand, while `frameAt` gets its elapsed time as an argument, so frames can
 * be asked for with the clock standing still. Drawing an attack's last frame also changes the
 * entity: it saves the action that follows, and `startWaitingAction` then starts it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clock } from '../../core/clock';
import { Client } from '../../core/files/Client';
import { JOBID } from '../../db/tables/jobs/JOBID';
import type { ActAction } from '../../Loaders/sprites/ACT';
import { Sound } from '../../renderer/audio/Sound';
import { frameIndex } from '../drawing/frameIndex';
import { Entity } from '../Entity';
import type { ActionRecord, LayerKind } from '../entityTypes';

/**
 * Lies above `FIRST_ABSOLUTE_TIME`, so `NOW + 500` is taken as a point in time, while 500 counts
 * from now.
 */
const NOW = 1_700_000_000_000;
const MACE = 8;
const DAGGER = 1;
let now = NOW;

const act = (frames: number, delay = 100): ActAction => ({
    delay,
    animations: Array.from({ length: frames }, () => ({ layers: [], sound: -1, pos: [] })),
});

beforeEach(() => {
    now = NOW;
    vi.spyOn(clock, 'now').mockImplementation(() => now);
    vi.spyOn(Client, 'loadFile').mockImplementation((_name, onload) => {
        onload?.({} as never);
        return undefined;
    });
});

afterEach(() => {
    vi.restoreAllMocks();
});

/** Starts the saved action once it is due, as drawing the next frame does. */
function startWaitingAction(entity: Entity): void {
    const { save, delay } = entity.animation;
    // An action that is due at once leaves `delay` at 0 and starts here, while one saved for `NOW
    // + 800` has to wait.
    if (save && delay < now) entity.setAction(save);
}

const create = (objecttype: number, job = 0) => new Entity({ objecttype, job, sex: 1 });
const frameAt = (entity: Entity, action: ActAction, elapsedMs: number, kind: LayerKind = 'body') =>
    frameIndex(entity, action, kind, elapsedMs);

// A player's `ATTACK` is -2, which the weapon turns into 10 or 11, the numbers of `ATTACK2` and
// `ATTACK3`. The disguised one moves like its monster body and gets 2. The monster in a person's
// shape has -2 as well but is no player, so it falls back to `ATTACK1`, 5. A warp has no attack at
// all: -1 becomes `IDLE`, 0.
test.each([
    { name: 'a swordman with a mace', type: Entity.TYPE_PC, job: JOBID.SWORDMAN, weapon: MACE, action: 10 },
    { name: 'an archer with a dagger', type: Entity.TYPE_PC, job: JOBID.ARCHER, weapon: DAGGER, action: 11 },
    { name: 'someone disguised', type: Entity.TYPE_DISGUISED, job: 1002, weapon: 0, action: 2 },
    { name: 'a monster that looks like a swordman', type: Entity.TYPE_MOB, job: JOBID.SWORDMAN, weapon: 0, action: 5 },
    { name: 'a monster', type: Entity.TYPE_MOB, job: 1002, weapon: 0, action: 2 },
    { name: 'a warp', type: Entity.TYPE_WARP, job: 45, weapon: 0, action: 0 },
])('$name attacks with action $action', ({ type, job, weapon, action }) => {
    const entity = create(type, job);
    entity.weapon = weapon;
    entity.setAction({ action: entity.ACTION.ATTACK });
    expect(entity.action).toBe(action);
});

test.each([500, NOW + 500])('an action with a delay of %d waits, and its record can be used again', (delay) => {
    const entity = create(Entity.TYPE_MOB, 1002);
    const record: ActionRecord = { action: entity.ACTION.HURT, delay };
    entity.setAction(record);
    expect([entity.action, entity.animation.delay, record.delay]).toEqual([0, NOW + 500, delay]);
    now += 500;
    // The saved copy has a delay of 0, so it starts now and is not put off a second time.
    if (entity.animation.save) entity.setAction(entity.animation.save);
    expect([entity.action, entity.animation.tick, entity.animation.save]).toEqual([3, now, false]);
});

test('another action ends a walk, except that of a falcon', () => {
    const isReset = [Entity.TYPE_PC, Entity.TYPE_FALCON].map((type) => {
        const entity = create(type);
        const resetRoute = vi.spyOn(entity, 'resetRoute').mockReturnValue();
        entity.setAction({ action: entity.ACTION.WALK });
        // A walk counts as running only while `total` is above 0. The second `WALK` must not end
        // it, so the player's one reset comes from `IDLE`.
        entity.walk.total = 4;
        entity.setAction({ action: entity.ACTION.WALK });
        entity.setAction({ action: entity.ACTION.IDLE });
        return resetRoute.mock.calls.length;
    });
    expect(isReset).toEqual([1, 0]);
});

test('an attack plays to its last frame, holds it and passes on to what follows', () => {
    const entity = create(Entity.TYPE_MOB, 1002);
    const { ATTACK, IDLE } = entity.ACTION;
    const attack = act(6);
    entity.setAction({ action: ATTACK });
    // At 100 ms a frame, 499 gives frame 4 and 500 gives 5; 900 stays at 5 because the attack does
    // not repeat.
    expect([0, 99, 100, 499, 500, 900].map((elapsed) => frameAt(entity, attack, elapsed))).toEqual([0, 0, 1, 4, 5, 5]);

    entity.setAction({ action: ATTACK, next: { action: IDLE, repeat: true } });
    expect([frameAt(entity, attack, 500), frameAt(entity, attack, 500, 'head'), entity.action]).toEqual([5, 5, ATTACK]);
    startWaitingAction(entity);
    expect(entity.action).toBe(IDLE);

    entity.setAction({ action: ATTACK, next: { action: IDLE, delay: 800 } });
    frameAt(entity, attack, 500);
    startWaitingAction(entity);
    expect([frameAt(entity, attack, 700), entity.action]).toEqual([5, ATTACK]);
    expect(entity.animation.delay).toBe(NOW + 800);
});

test('an action without frames still ends', () => {
    const entity = create(Entity.TYPE_MOB, 1002);
    entity.setAction({ action: entity.ACTION.ATTACK, next: { action: entity.ACTION.IDLE } });
    expect(frameAt(entity, act(0), 0)).toBe(0);
    startWaitingAction(entity);
    expect(entity.action).toBe(entity.ACTION.IDLE);
});

test('a standing player turns the head by showing other frames', () => {
    const entity = create(Entity.TYPE_PC);
    entity.headDir = 1;
    entity.setAction({ action: entity.ACTION.IDLE, repeat: true });
    expect(frameAt(entity, act(3), 1000)).toBe(1);
    // Nine frames make three for each head direction, so direction 1 loops through 3 to 5 and is
    // back at 3 after 300 ms.
    expect([0, 100, 200, 300].map((elapsed) => frameAt(entity, act(9), elapsed, 'head'))).toEqual([3, 4, 5, 3]);
    expect([frameAt(entity, act(1), 100, 'head'), frameAt(entity, act(4), 100, 'cart')]).toEqual([0, 0]);
});

test('steps follow the cells walked, and the head those of the body', () => {
    const entity = create(Entity.TYPE_PC);
    entity.setAction({ action: entity.ACTION.WALK, repeat: true });
    entity.walk.dist = 3;
    // By time, 10 ms would still show frame 0, so frame 5 comes from the distance.
    expect([frameAt(entity, act(8), 10), frameAt(entity, act(8, 50), 10, 'head')]).toEqual([5, 5]);
    entity.walk.dist = 5;
    expect([frameAt(entity, act(8), 20), frameAt(entity, act(8), 5000)]).toEqual([0, 0]);
});

test('a loop plays the sounds of its frames once, a pet none', () => {
    const playPosition = vi.spyOn(Sound, 'playPosition').mockReturnValue();
    const drawLoops = (entity: Entity) => {
        playPosition.mockClear();
        entity.setAction({ action: entity.ACTION.WALK, repeat: true });
        // Walking frames follow the distance, which does not change here. Setting the field
        // directly lets time choose the frame and keeps `repeat`.
        entity.action = entity.ACTION.HURT;
        // Four frames of 100 ms run twice in 800 ms. Frame 3 is drawn ten times in each round, yet
        // its sounds may play just once per round.
        for (let elapsed = 0; elapsed < 800; elapsed += 10) {
            const frame = frameAt(entity, act(4), elapsed);
            if (frame !== 3) continue;
            entity.sound.play('step.wav', entity.action, frame);
            entity.sound.play('atk', entity.action, frame);
        }
        return playPosition.mock.calls.map(([file]) => file);
    };
    const fighter = create(Entity.TYPE_PC, JOBID.SWORDMAN);
    fighter.weapon = MACE;
    expect(drawLoops(fighter)).toEqual(['step.wav', 'attack_mace.wav', 'step.wav', 'attack_mace.wav']);
    expect(drawLoops(create(Entity.TYPE_MOB, 1002))).toEqual(['step.wav', 'step.wav']);
    expect(drawLoops(create(Entity.TYPE_PET, 1002))).toEqual([]);
});
