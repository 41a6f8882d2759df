import { vec3 } from 'gl-matrix';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Session } from '../../core/state/Session';
import { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { pet } from '../../player/company/companions';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import { findFreeCellNear } from './findFreeCellNear';

const SIDE = 9;

function stand(objecttype: number, x: number, y: number): Entity {
    const entity = Object.assign(new Entity(), { GID: x * 100 + y + 1, objecttype });
    vec3.set(entity.position, x, y, 0);
    return EntityManager.add(entity);
}

beforeEach(() => {
    const cells = new Float32Array(SIDE * SIDE * 5).fill(WalkGrid.TYPE.WALKABLE);
    WalkGrid.init({ width: SIDE, height: SIDE, cells });
    Session.Entity = stand(Entity.TYPE_PC, 1, 8);
});
afterEach(() => {
    EntityManager.free();
    Session.Entity = undefined;
});

function find(x: number, y: number, range: number) {
    const cell: [number, number] = [0, 0];
    return findFreeCellNear(x, y, range, cell) && cell;
}

test('of the free cells around the wanted one, the one on its far side is taken first', () => {
    expect(find(4, 4, 1)).toEqual([4, 4]);
    stand(Entity.TYPE_UNIT, 4, 4);
    stand(Entity.TYPE_FALCON, 4.1, 4);
    stand(Entity.TYPE_WUG, 4.2, 4);
    expect(find(4, 4, 1)).toEqual([4, 4]);
    stand(Entity.TYPE_MOB, 4.4, 3.6);
    expect(find(4, 4, 0)).toBe(false);
    // The player stands north-west of the wanted cell, so the search begins south-east of it.
    expect(find(4, 4, 1)).toEqual([5, 3]);
    WalkGrid.setCellType(5, 3, 1);
    expect(find(4, 4, 1)).toEqual([5, 4]);
});

const { TYPE_ITEM, TYPE_WARP, TYPE_MOB, TYPE_NPC, TYPE_PC, TYPE_PET } = Entity;

test.each([
    { name: 'an item', type: TYPE_ITEM, isFree: true },
    { name: 'a portal', type: TYPE_WARP, isFree: true },
    { name: 'a monster', type: TYPE_MOB, isFree: false },
    { name: "a monster's body", type: TYPE_MOB, isDead: true, isFree: true },
    { name: 'a fallen player', type: TYPE_PC, isDead: true, isFree: true },
    { name: 'an NPC who fades', type: TYPE_NPC, remove_tick: 1, isFree: true },
    { name: "the player's pet", type: TYPE_PET, isOwn: true, isFree: true },
    { name: "another player's pet", type: TYPE_PET, isFree: false },
])('whether a cell is free: $name', ({ type, isDead, isOwn, remove_tick = 0, isFree }) => {
    const entity = Object.assign(stand(type, 4, 4), { remove_tick });
    if (isDead) entity.action = entity.ACTION.DIE;
    pet.id = isOwn ? Number(entity.GID) : 0;
    expect(find(4, 4, 0)).toEqual(isFree && [4, 4]);
    pet.id = 0;
});

test("there is no free cell outside the map, and the player's own cell is not free", () => {
    expect(find(-2, 4, 1)).toBe(false);
    expect(find(-2, 4, 2)).toEqual([0, 2]);
    expect(find(1, 8, 0)).toBe(false);
});
