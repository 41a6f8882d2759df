/*
 * Drives real entities over a small walkable grid and checks where they stand, what they play and
 * when they arrive. Time is the shared variable `now`, which the mocked clock returns and which
 * moves on in `run`, so durations can be checked to the millisecond. Each test starts from a new
 * grid and the same time, gives an entity an order, lets frames pass and then compares its state.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clock } from '../../core/clock';
import { Client } from '../../core/files/Client';
import { Session } from '../../core/state/Session';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import { Entity } from '../Entity';

const SIDE = 60;
/**
 * Must not be 0, because a walk reads a `tick` or `prevTick` of 0 as no time at all. It also lies
 * far enough after the initial `lastWalkTick` of 0 for a companion to be called at once.
 */
const START = 1_700_000_000_000;
const BLOCKED = 1;
const SPEED = 150;

let now = START;

beforeEach(() => {
    now = START;
    vi.spyOn(clock, 'now').mockImplementation(() => now);
    vi.spyOn(Client, 'loadFile').mockReturnValue(undefined);
    const { WALKABLE, SNIPABLE } = WalkGrid.TYPE;
    const cells = new Float32Array(SIDE * SIDE * 5);
    // A cell takes five numbers, the last of which is its type. The others stay 0.
    for (let i = 4; i < cells.length; i += 5) cells[i] = WALKABLE | SNIPABLE;
    WalkGrid.init({ width: SIDE, height: SIDE, cells });
    TickTimers.process(now);
});

afterEach(() => {
    vi.restoreAllMocks();
    TickTimers.free();
    // Restoring the mocks doesn't undo a plain assignment, so the tick would leak into the next
    // test.
    Session.serverTick = 0;
});

/**
 * Positions must differ from 0, 0, which a walk takes for an entity that has no place yet.
 */
function createEntity(objecttype: number, x: number, y: number): Entity {
    const entity = new Entity({ objecttype, GID: 5, position: [x, y, 0] });
    entity.walk.speed = SPEED;
    return entity;
}

const cellOf = ({ position }: Entity) => [position[0], position[1]];

/** Draws frames until the time has passed. */
function run(entity: Entity, durationMs: number): void {
    const end = now + durationMs;
    while (now < end) {
        // The last step is cut short, so that a run ends exactly at its time: 40 ms pass as 16, 16
        // and 8.
        now = Math.min(now + 16, end);
        // Timers come before the walk, so a return flight that falls due starts moving in the same
        // frame.
        TickTimers.process(now);
        entity.walkProcess();
        entity.entitiesWalkProcess();
    }
}

test.each([
    { offset: 16, first: [26, 10] },
    { offset: 17, first: [10, 10] },
])('an entity $offset cells from its walk begins it at $first', ({ offset, first }) => {
    const entity = createEntity(Entity.TYPE_MOB, 10 + offset, 10);
    const { position } = entity;
    entity.walkTo(10, 10, 10, 12);
    expect(cellOf(entity)).toEqual(first);
    // The array is changed in place, so references to it stay valid.
    expect(entity.position).toBe(position);
});

// Two straight steps of 150 ms and a diagonal one of about 212 ms make 512 ms. The server's 8000
// ms would add far more than 2500 ms, so that walk ends at 512 + 2500 = 3012 ms.
test.each([
    { name: 'its own speed', end: undefined, arrivesAfter: 512 },
    { name: 'the time that the server gives', end: 2000, arrivesAfter: 1000 },
    { name: 'at most 2.5 seconds more', end: 9000, arrivesAfter: 3012 },
])('a walk takes $name', ({ end, arrivesAfter }) => {
    const entity = createEntity(Entity.TYPE_PC, 10, 10);
    entity.walkTo(10, 10, 13, 11, undefined, 1000, end);
    run(entity, arrivesAfter - 5);
    expect(entity.action).toBe(entity.ACTION.WALK);
    expect(entity.direction).toBe(6);
    expect(entity.position[0]).toBeGreaterThan(12.8);
    run(entity, 10);
    expect(entity.action).toBe(entity.ACTION.IDLE);
    expect(cellOf(entity)).toEqual([13, 11]);
});

test('an entity that is behind the server hurries, and a detour does not make it faster', () => {
    const late = createEntity(Entity.TYPE_PC, 8, 10);
    late.walkTo(10, 10, 14, 10);
    // Its own way has six cells, or 900 ms, but the server's has four, so it must arrive after 600
    // ms.
    run(late, 4 * SPEED);
    expect(cellOf(late)).toEqual([14, 10]);

    // The wall leaves a way round at y = 15. That takes at least ten steps, or 1500 ms, so the
    // walker is still on its way after 1200 ms.
    for (let y = 0; y < 15; y++) WalkGrid.setCellType(12, y, BLOCKED);
    const walker = createEntity(Entity.TYPE_PC, 10, 10);
    walker.walkTo(10, 10, 14, 10);
    run(walker, 8 * SPEED);
    expect(walker.walk.total).toBeGreaterThan(0);
    run(walker, 8 * SPEED);
    expect(cellOf(walker)).toEqual([14, 10]);
});

// At 150 ms a cell, 600 ms are four cells. A player catches up with them all, a monster with one.
test.each([
    { name: 'monster', objecttype: Entity.TYPE_MOB, x: 11 },
    { name: 'player', objecttype: Entity.TYPE_PC, x: 14 },
])('a $name whose move is 600 ms old is shown at $x', ({ objecttype, x }) => {
    const entity = createEntity(objecttype, 10, 10);
    Session.serverTick = 1600;
    entity.walkTo(10, 10, 20, 10, undefined, 1000);
    entity.walkProcess();
    expect(entity.position[0]).toBeCloseTo(x);
});

test('a new target during a walk keeps the walking step, and a target that cannot be reached ends the walk', () => {
    const entity = createEntity(Entity.TYPE_MOB, 10, 10);
    entity.walkTo(10, 10, 20, 10);
    run(entity, 2.5 * SPEED);
    expect(entity.walk.dist).toBeCloseTo(2.5);
    entity.walkTo(12, 10, 12, 20);
    expect(entity.position[0]).toBeCloseTo(12.5);
    // The walking animation follows `dist`, so a reset to 0 here would make the legs jump.
    expect(entity.walk.dist).toBeCloseTo(2.5);

    WalkGrid.setCellType(40, 40, BLOCKED);
    // The fast move has already set the speed to 20 when the search fails, so giving up must
    // restore it.
    entity.walkTo(12, 10, 40, 40, 0, undefined, undefined, true, 20);
    expect(entity).toMatchObject({ action: entity.ACTION.IDLE, walk: { isFastMoving: false } });
    expect(entity.walk).toMatchObject({ total: 0, speed: SPEED });
});

test('a glide keeps the pose and the direction, then calls back once and gives the speed back', () => {
    const entity = createEntity(Entity.TYPE_PC, 10, 10);
    // Starts a second glide from within the end of the first. The first must have given its speed
    // back by then, or the second would save 20 as the normal speed.
    const onEnd = vi.fn(() => entity.fastMoveTo(10, 10));
    entity.setAction({ action: entity.ACTION.HURT, repeat: true });
    expect(entity.fastMoveTo(10, 14, 20, onEnd, true)).toBe(true);
    run(entity, 40);
    expect(cellOf(entity)).toEqual([10, 12]);
    expect(entity).toMatchObject({ direction: 4, action: entity.ACTION.HURT });
    run(entity, 40);
    expect(cellOf(entity)).toEqual([10, 14]);
    // This is already the glide back, which takes 4 × 15 = 60 ms.
    expect(entity.walk.isFastMoving).toBe(true);
    run(entity, 100);
    expect(onEnd).toHaveBeenCalledOnce();
    expect(cellOf(entity)).toEqual([10, 10]);
    expect(entity).toMatchObject({ walk: { isFastMoving: false }, action: entity.ACTION.IDLE });
    expect(entity.walk.speed).toBe(SPEED);
});

test('a speed that the server changes during a glide stays', () => {
    const entity = createEntity(Entity.TYPE_PC, 10, 10);
    entity.fastMoveTo(12, 10);
    // No longer equals the glide's speed of 15, which tells the walk not to restore the old one.
    entity.walk.speed = 200;
    run(entity, 100);
    expect(entity.walk.speed).toBe(200);
});

test('a glide to the own cell leaves an attack alone', () => {
    const entity = createEntity(Entity.TYPE_PC, 10, 10);
    const onEnd = vi.fn();
    entity.setAction({ action: entity.ACTION.ATTACK2 });
    expect(entity.fastMoveTo(10, 10, 15, onEnd)).toBe(false);
    expect(onEnd).toHaveBeenCalledOnce();
    expect(entity.action).toBe(entity.ACTION.ATTACK2);
});

test('a walk that another action holds goes on where it stopped', () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    vi.spyOn(console, 'trace').mockReturnValue();
    const entity = createEntity(Entity.TYPE_MOB, 10, 10);
    entity.walkTo(10, 10, 20, 10);
    run(entity, 2 * SPEED);
    entity.action = entity.ACTION.HURT;
    // The held time is added to the start of the segment, so these 5 seconds don't count as
    // walked. The warning comes once, not in every frame.
    run(entity, 5000);
    expect(entity.position[0]).toBeCloseTo(12);
    expect(warn).toHaveBeenCalledExactlyOnceWith(
        expect.any(String),
        expect.objectContaining({ GID: 5, actionName: 'HURT' }),
    );
    entity.action = entity.ACTION.WALK;
    run(entity, SPEED);
    expect(entity.position[0]).toBeCloseTo(13);
});

test('a falcon flies beyond its prey, then back to where its owner was', () => {
    const falcon = createEntity(Entity.TYPE_FALCON, 10, 10);
    falcon.walk.speed = 50;
    // The fraction checks that the falcon returns to the rounded cell, 10.
    falcon.walk.followTargetX = 10.4;
    falcon.walk.followTargetY = 10;
    falcon.walkToNonWalkableGround(10, 10, 13, 10, 0, true, true);
    // Three cells to the prey and five beyond it take 8 × 50 = 400 ms, just before the return
    // timer fires at 432 ms.
    run(falcon, 400);
    expect(cellOf(falcon)).toEqual([18, 10]);
    expect(falcon.position[2]).toBe(5);
    run(falcon, 1000);
    expect(cellOf(falcon)).toEqual([10, 10]);
    expect(falcon.walk.isAttacking).toBe(false);
});

test('a wolf bites where it arrives, and an attack on its own cell does not keep it from following', () => {
    const wolf = createEntity(Entity.TYPE_WUG, 10, 10);
    wolf.walkToNonWalkableGround(10, 10, 10, 10, 0, false, true);
    // If the flag stayed set, `callCompanions` would pass over the wolf for good.
    expect(wolf.walk.isAttacking).toBe(false);
    wolf.walkToNonWalkableGround(10, 10, 12, 10, 0, false, true);
    // The bite starts on arrival after 300 ms. The extra frame is needed because 300 is no
    // multiple of 16.
    run(wolf, 2 * SPEED + 16);
    expect(wolf).toMatchObject({ action: wolf.ACTION.ATTACK, walk: { isAttacking: false } });
    expect(wolf.animation.next).toMatchObject({ action: wolf.ACTION.IDLE });
});

// The distance is rounded down before it is compared with 2, so at 1.5 cells the falcon isn't
// called. At 2 it comes to within one cell.
test.each([
    { distance: 1.5, comesTo: 11.5 },
    { distance: 2, comesTo: 11 },
])('a falcon $distance cells away comes to $comesTo', ({ distance, comesTo }) => {
    const owner = createEntity(Entity.TYPE_PC, 10, 10);
    const falcon = createEntity(Entity.TYPE_FALCON, 10 + distance, 10);
    owner.falcon = falcon;
    owner.entitiesWalkProcess();
    run(falcon, 1000);
    expect(cellOf(falcon)).toEqual([comesTo, 10]);
});
