import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clock } from '../core/clock';
import { Client } from '../core/files/Client';
import { Session } from '../core/state/Session';
import { Entity } from './Entity';
import { EntityManager } from './EntityManager';

const GOLEM = 1040;
const NOW = 1_700_000_000_000;

beforeEach(() => {
    vi.spyOn(Client, 'loadFile').mockReturnValue(undefined);
    vi.spyOn(clock, 'now').mockReturnValue(NOW);
});

afterEach(() => {
    vi.restoreAllMocks();
    Session.AdminList = [];
});

test('a unit packet places the entity, and its position stays the same record', () => {
    const entity = new Entity();
    const { position } = entity;
    entity.set({ objecttype: Entity.TYPE_MOB, GID: 7, job: GOLEM, PosDir: [12, 34, 5], state: 2, speed: 200 });
    expect(entity.position).toBe(position);
    expect([...entity.position]).toEqual([12, 34, 0]);
    expect(entity).toMatchObject({ GID: 7, direction: 7, _job: GOLEM, objecttype: Entity.TYPE_MOB });
    expect(entity.walk.speed).toBe(200);
});

test('a warp portal is recognised by its job, whatever type the server gives', () => {
    const entity = new Entity({ objecttype: Entity.TYPE_NPC, job: 45 });
    expect(entity.objecttype).toBe(Entity.TYPE_WARP);
});

test('a game master is known by the GID', () => {
    Session.AdminList = [20];
    expect(new Entity({ GID: 20, job: 0 }).isAdmin).toBe(true);
    expect(new Entity({ GID: 21, job: 0 }).isAdmin).toBe(false);
});

test('a transformation that arrives before its entity decides the body, whatever the job', () => {
    EntityManager.storePendingTransform(9, 'monster_transform', GOLEM);
    const entity = new Entity();
    entity.set({ GID: 9, objecttype: Entity.TYPE_PC, sex: 1, job: 4 });
    expect([entity.job, entity._job]).toEqual([GOLEM, 4]);
    expect(EntityManager.pendingTransformations.size).toBe(0);
});

test('a record without a job keeps the job, and fields that nobody declared are ignored', () => {
    const entity = new Entity({ objecttype: Entity.TYPE_PC, sex: 0, job: 4 });
    const packet = { level: 50, GUID: 3, font: 1 };
    entity.set(packet);
    expect(entity).toMatchObject({ job: 4, level: 50, GUID: 3 });
    expect(entity).not.toHaveProperty('font');
});

test.each([
    { name: 'not yet placed', at: [0, 0], starts: [10, 20] },
    { name: '17 cells away', at: [27, 20], starts: [10, 20] },
    { name: '16 cells away', at: [26, 20], starts: [26, 20] },
])('a walking entity that is $name begins at $starts', ({ at, starts }) => {
    const entity = new Entity();
    const walkTo = vi.spyOn(entity, 'walkTo').mockReturnValue();
    [entity.position[0], entity.position[1]] = at;
    entity.set({ MoveData: [10, 20, 12, 20], moveStartTime: 500 });
    expect([entity.position[0], entity.position[1]]).toEqual(starts);
    expect(walkTo).toHaveBeenCalledWith(10, 20, 12, 20, undefined, 500, undefined);
});

test.each([
    { direction: 0, headDir: 0, to: [4, 4], turned: [0, 1] },
    { direction: 0, headDir: 1, to: [4, 4], turned: [1, 0] },
    { direction: 0, headDir: 0, to: [6, 4], turned: [0, 2] },
    { direction: 0, headDir: 2, to: [6, 4], turned: [7, 0] },
    { direction: 3, headDir: 2, to: [5, 5], turned: [1, 2] },
    { direction: 4, headDir: 0, to: [5, 3], turned: [0, 0] },
    { direction: 4, headDir: 1, to: [5, 3], turned: [7, 1] },
    { direction: 4, headDir: 2, to: [5, 3], turned: [1, 2] },
    { direction: 6, headDir: 0, to: [5, 3], turned: [7, 1] },
    { direction: 2, headDir: 1, to: [1, 5.4], turned: [2, 0] },
])(
    'from $direction with the head at $headDir, looking to $to turns to $turned',
    ({ direction, headDir, to, turned }) => {
        const entity = new Entity();
        Object.assign(entity, { direction, headDir });
        entity.position[0] = entity.position[1] = 5;
        entity.lookTo(to[0], to[1]);
        expect([entity.direction, entity.headDir]).toEqual(turned);
    },
);

test.each([
    { name: 'a monster out of sight', type: Entity.TYPE_MOB, reason: Entity.VT.OUTOFSIGHT, leaves: 1000 },
    { name: 'a dead monster', type: Entity.TYPE_MOB, reason: Entity.VT.DEAD, leaves: 5000 },
    { name: 'a player who logs out', type: Entity.TYPE_PC, reason: Entity.VT.EXIT, leaves: 0 },
    { name: 'a dead player', type: Entity.TYPE_PC, reason: Entity.VT.DEAD, leaves: undefined },
    { name: 'a falcon whose owner died', type: Entity.TYPE_FALCON, reason: Entity.VT.DEAD, leaves: undefined },
])('the removal of $name', ({ type, reason, leaves }) => {
    const entity = new Entity();
    entity.set({ objecttype: type, GID: 5 });
    entity.remove(reason);
    const isDead = reason === Entity.VT.DEAD && type !== Entity.TYPE_FALCON;
    expect([entity.isDead(), entity.animation.repeat], 'the dead fall once').toEqual([isDead, !isDead]);
    const removal =
        leaves === undefined ? { GID: 5, remove_tick: 0 } : { GID: -1, remove_tick: NOW, remove_delay: leaves };
    expect(entity).toMatchObject(removal);
});
