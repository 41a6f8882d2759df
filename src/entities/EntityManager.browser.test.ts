/*
 * Exercises the entity registry in a real browser page, from registration and removal to drawing
 * order, picking, culling, targeting and stored life values. The registry, session, party and
 * graphics settings are shared by the whole module graph, so a fresh WebGL context and a fixed
 * clock are set up before each test and the shared state is reset after it. Entities come mostly
 * from a helper whose stubbed render method notes the GID, and a drawing pass returns these GIDs
 * in drawing order. Time moves only when a test raises the clock's value.
 */
import { mat4 } from 'gl-matrix';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clock } from '../core/clock';
import { Client } from '../core/files/Client';
import { WebGL } from '../core/gl/WebGL';
import { KeyState } from '../core/input/KeyState';
import { MouseState } from '../core/input/MouseState';
import { Session } from '../core/state/Session';
import { party } from '../player/company/party';
import { PathFinding } from '../renderer/map/grid/PathFinding';
import { SpriteRenderer } from '../renderer/sprites/SpriteRenderer';
import { graphicsSettings } from './drawing/graphicsSettings';
import { Entity } from './Entity';
import { EntityManager } from './EntityManager';

const FOG = { use: false, exist: false, near: 0, far: 1, color: [0, 0, 0] };
/**
 * The identity matrix serves as both model view and projection, because the stubbed render methods
 * project nothing.
 */
const VIEW = mat4.create();

let gl: WebGL2RenderingContext;
let now = 0;
let drawn: unknown[] = [];

interface Placed {
    x?: number;
    y?: number;
    depth?: number;
}

/** Puts an entity on the map that notes when it is drawn. */
function addEntity(objecttype: number, GID: number | string, { x = 5, y = 5, depth = 0 }: Placed = {}): Entity {
    const entity = new Entity();
    Object.assign(entity, { objecttype, GID, depth });
    entity.position[0] = x;
    entity.position[1] = y;
    // The pointer rests at (50, 50), so each entity made here lies under it, and picking has to
    // decide by other criteria.
    Object.assign(entity.boundingRect, { x1: 0, y1: 0, x2: 100, y2: 100 });
    vi.spyOn(entity, 'render').mockImplementation(() => {
        drawn.push(GID);
    });
    // Under a GID that is already registered, this is the earlier entity and not the one just
    // built.
    return EntityManager.add(entity);
}

function drawPass(areEffectHolders = false): unknown[] {
    // A new array for each pass keeps earlier results intact, so one expectation can compare two
    // passes.
    drawn = [];
    EntityManager.render(gl, VIEW, VIEW, FOG, areEffectHolders);
    return drawn;
}

beforeEach(() => {
    // No load ever calls back, so sprites stay pending unless a test replaces this stub.
    vi.spyOn(Client, 'loadFile').mockReturnValue(undefined);
    now = 1_700_000_000_000;
    vi.spyOn(clock, 'now').mockImplementation(() => now);
    gl = WebGL.getContext(document.createElement('canvas'));
    // WebGL objects belong to the context that created them, so the renderer is set up again for
    // each new one.
    SpriteRenderer.init(gl);
    Object.assign(MouseState.screen, { x: 50, y: 50 });
});

afterEach(() => {
    // Comes first so that the entities are cleaned by their real methods and not by a test's
    // stubs.
    vi.restoreAllMocks();
    EntityManager.free();
    EntityManager.setFocusEntity(null);
    // Emptying the entity list touches neither the life cache nor the picking mode, so both need a
    // reset of their own.
    EntityManager.clearLifeCache();
    EntityManager.setSupportPicking(false);
    Session.Entity = undefined;
    party.clear();
    Object.assign(graphicsSettings, { performanceMode: false, viewArea: 14 });
    delete graphicsSettings.mobilePlayerVisibility;
    delete graphicsSettings.mobilePerformanceMode;
    // Browsers allow only a limited number of live contexts, and garbage collection may come too
    // late to free them.
    gl.getExtension('WEBGL_lose_context')?.loseContext();
});

const { TYPE_PC, TYPE_MOB, TYPE_NPC, TYPE_EFFECT } = Entity;
const countEntities = () => {
    let count = 0;
    EntityManager.forEach(() => {
        count++;
    });
    return count;
};

test('an entity under a known GID passes its values to the registered one', () => {
    const known = addEntity(TYPE_MOB, 7);
    const { position } = known;
    expect(addEntity(TYPE_NPC, 7, { x: 30 })).toBe(known);
    expect(known).toMatchObject({ GID: 7, objecttype: TYPE_NPC });
    // The position array must stay the same object, so that whoever holds a reference to it sees
    // the new x of 30.
    expect([known.position === position, position[0], countEntities()]).toEqual([true, 30, 1]);
    expect(EntityManager.add(known)).toBe(known);
});

test('equipment whose sprite is still loading is passed on too', () => {
    const known = addEntity(TYPE_PC, 7);
    const SWORD = 2;
    const newer = new Entity({ GID: 7, objecttype: TYPE_PC, job: 0, sex: 1, weapon: SWORD });
    // Loads succeed only from here on. The newer entity was built before, so its weapon is still
    // pending when it is handed over, while the registered one can finish loading its own.
    vi.mocked(Client.loadFile).mockImplementation((_name, onload) => void onload?.({} as never));
    EntityManager.add(newer);
    expect(known.weapon).toBe(SWORD);
});

test('negative ids are never looked up, so several effect holders may have the same one', () => {
    const holders = [addEntity(TYPE_EFFECT, -1), addEntity(TYPE_EFFECT, -1)];
    // Negative numbers skip both the lookup and the index when added, so the second holder does
    // not merge into the first.
    expect([countEntities(), EntityManager.get(-1), EntityManager.getByCID(-1)]).toEqual([2, null, null]);
    expect(holders[0]).not.toBe(holders[1]);
});

test("the player's own entity is found before it is registered", () => {
    const player = Object.assign(new Entity(), { GID: 20, AID: 150 });
    Object.assign(Session, { Entity: player });
    expect([EntityManager.get(20), EntityManager.getByCID(150), countEntities()]).toEqual([player, player, 0]);
});

test('the player is listed on a new map, even if another entity took the id or a packet began a removal', () => {
    addEntity(TYPE_EFFECT, 20);
    // The removal would be due in the next pass, since now - 1 is less than now. Registering the
    // player must reset it, or the pass would drop the player.
    const player = Object.assign(new Entity(), { GID: 20, remove_tick: now - 1 });
    vi.spyOn(player, 'render').mockReturnValue();
    Object.assign(Session, { Entity: player });
    expect(EntityManager.add(player)).toBe(player);
    drawPass();
    expect([countEntities(), EntityManager.find(() => true) === player]).toEqual([1, true]);
});

test('an entity out of sight frees its GID at once and leaves the list after its delay', () => {
    const old = addEntity(TYPE_MOB, 7);
    EntityManager.removeGID(7);
    old.remove(Entity.VT.OUTOFSIGHT);
    const next = addEntity(TYPE_MOB, 7);
    expect(next).not.toBe(old);

    now += 1000;
    drawPass();
    // The removal time must be strictly less than the clock, so after exactly 1000 ms the old
    // entity is still listed.
    expect(countEntities()).toBe(2);
    now += 1;
    // The old entity would note 7 as well, so a single 7 proves that only the new one was drawn.
    // Dropping the old one deletes only index entries that point to it, which keeps the new one
    // findable.
    expect(drawPass()).toEqual([7]);
    expect([countEntities(), EntityManager.get(7)]).toEqual([1, next]);
});

test('an entity that was cleaned without telling the manager is not found, and its id can be used anew', () => {
    addEntity(TYPE_EFFECT, 7).remove();
    // The index still holds the entry, but an entity whose own GID has become -1 counts as gone.
    expect(EntityManager.get(7)).toBeNull();
    const next = addEntity(TYPE_EFFECT, 7);
    now += 1;
    // Effect holders are checked for removal only in their own pass; the other pass skips them.
    drawPass(true);
    expect([countEntities(), EntityManager.get(7)]).toEqual([1, next]);
});

test.each([
    ['dies', (target: Entity) => target.remove(Entity.VT.DEAD)],
    ['goes out of sight', (target: Entity) => target.remove(Entity.VT.OUTOFSIGHT)],
    ['is dropped', () => EntityManager.remove(7)],
    ['is left behind with its map', () => EntityManager.free()],
])('no lock stays on a target that %s', (_, go) => {
    const target = addEntity(TYPE_MOB, 7);
    EntityManager.setFocusEntity(target);
    go(target);
    expect(EntityManager.getFocusEntity()).toBeNull();
});

test('entities are drawn from far to near, and effect holders in a pass of their own', () => {
    addEntity(TYPE_MOB, 1, { depth: 10 });
    addEntity(TYPE_PC, 2, { depth: 30 });
    addEntity(TYPE_EFFECT, 3, { depth: 50 });
    addEntity(TYPE_MOB, '2_FALCON', { depth: 20 });
    // Greater depth means further away, so 30, 20, 10 gives 2, '2_FALCON', 1. The effect holder at
    // 50 would lead the first pass if it were not kept for the second.
    expect([drawPass(), drawPass(true)]).toEqual([[2, '2_FALCON', 1], [3]]);
});

test('an error while drawing reaches the caller with the batch closed', () => {
    vi.spyOn(addEntity(TYPE_MOB, 1), 'render').mockImplementation(() => {
        throw new Error('no sprite');
    });
    const endBatch = vi.spyOn(SpriteRenderer, 'endBatch');
    expect(() => drawPass()).toThrow('no sprite');
    // The batch is ended in a finally block, so a failing entity cannot leave it open for the next
    // pass.
    expect(endBatch).toHaveBeenCalledOnce();
});

test('under the pointer a monster comes first, and a player while a skill for friends is aimed', () => {
    const monster = addEntity(TYPE_MOB, 1, { depth: 20 });
    const player = addEntity(TYPE_PC, 2, { depth: 10 });
    // The monster wins although it is further away, at 20 against 10: type outranks depth.
    expect(EntityManager.intersect()).toBe(monster);
    EntityManager.setSupportPicking(true);
    expect(EntityManager.intersect()).toBe(player);
    EntityManager.setSupportPicking(false);

    // Sets the same death action on both, whatever number their types use. Among the dead the
    // monster loses its precedence, even with support picking off.
    monster.ACTION.DIE = player.ACTION.DIE = monster.action = player.action = 8;
    expect(EntityManager.intersect()).toBe(player);
    // The rectangle ends at x2 = 100, and a pointer exactly there no longer hits it.
    MouseState.screen.x = 100;
    expect(EntityManager.intersect()).toBeNull();
});

test('pressing or releasing Shift runs the hover handlers again', () => {
    const entity = addEntity(TYPE_MOB, 1);
    const calls: string[] = [];
    vi.spyOn(entity, 'onMouseOver').mockImplementation(() => void calls.push('over'));
    vi.spyOn(entity, 'onMouseOut').mockImplementation(() => void calls.push('out'));
    EntityManager.setOverEntity(entity);
    EntityManager.setOverEntity(entity);
    KeyState.SHIFT = true;
    // The entity is the same but Shift has changed, which gives 'out' and then 'over'. The
    // repeated call before it changed neither and gives nothing.
    EntityManager.setOverEntity(entity);
    KeyState.SHIFT = false;
    EntityManager.setOverEntity(null);
    expect(calls).toEqual(['over', 'out', 'over', 'out']);
});

/** Culls the entities, and returns the sorted ids of those that are still drawn. */
const cullPass = () => {
    EntityManager.cull();
    // Culling tests ask who is drawn, not in which order. The comparison is numeric because a
    // default sort would put 10 before 2.
    return drawPass().sort((a, b) => Number(a) - Number(b));
};

test("in the phone's performance mode the nine nearest players in view are drawn, the smaller GID first", () => {
    Object.assign(graphicsSettings, { performanceMode: true, mobilePerformanceMode: true, viewArea: 14 });
    Object.assign(Session, { Entity: addEntity(TYPE_PC, 1, { x: 50, y: 50 }) });
    // These eight stand 1 to 8 cells away and leave one of the nine places free; the player's own
    // entity does not use one up.
    for (let i = 0; i < 8; i++) addEntity(TYPE_PC, 10 + i, { x: 51 + i, y: 50 });
    // Both this player and the next are 10 cells away. The larger GID is registered first, so the
    // order of registration cannot settle the tie in favour of 30.
    addEntity(TYPE_PC, 31, { x: 60, y: 50 });
    addEntity(TYPE_PC, 30, { x: 40, y: 50 });
    // Monsters take none of the nine places, but the view area applies to them: 14 cells away is
    // still drawn, 15 is not.
    addEntity(TYPE_MOB, 40, { x: 64, y: 50 });
    addEntity(TYPE_MOB, 41, { x: 65, y: 50 });
    expect(cullPass()).toEqual([1, 10, 11, 12, 13, 14, 15, 16, 17, 30, 40]);
});

test('players whom the player does not want to see are hidden with their labels', () => {
    Object.assign(Session, { Entity: addEntity(TYPE_PC, 1) });
    const friend = addEntity(TYPE_PC, 2);
    friend.display.name = 'Ann';
    friend.display.overlay.place(7, 9);
    addEntity(TYPE_PC, 3);
    addEntity(TYPE_NPC, 4);
    graphicsSettings.mobilePlayerVisibility = 'party';
    expect(cullPass()).toEqual([1, 4]);
    expect(friend.display.overlay.isShown).toBe(false);
    party.addPartyMember({ AID: 2, characterName: 'Ann', mapName: '', role: 1, state: 0 });
    expect(cullPass()).toEqual([1, 2, 4]);
    // The label returns with the friend, without being placed again.
    expect(friend.display.overlay.isShown).toBe(true);
});

test('hidden players and monsters walk on', () => {
    Object.assign(graphicsSettings, { performanceMode: true, viewArea: 5 });
    Object.assign(Session, { Entity: addEntity(TYPE_PC, 1) });
    const monster = addEntity(TYPE_MOB, 2, { x: 20 });
    vi.spyOn(monster, 'walkProcess').mockImplementation(() => {
        monster.position[0] = 6;
    });
    monster.walk.total = 4;
    expect(cullPass()).toEqual([1]);
    // At first the monster is 15 cells away with a view area of 5. Its walk step runs although it
    // is hidden and takes it to x = 6, one cell from the player; otherwise it could never come
    // back into view.
    expect(cullPass()).toEqual([1, 2]);
});

test('automatic targeting finds the nearest by its path and the weakest by its life', () => {
    const player = addEntity(TYPE_PC, 1, { x: 10, y: 10 });
    const behindWall = addEntity(TYPE_MOB, 2, { x: 12, y: 10 });
    const near = addEntity(TYPE_MOB, 3, { x: 10, y: 14 });
    const unreachable = addEntity(TYPE_MOB, 4, { x: 11, y: 10 });
    // Path lengths by the target's x. The straight distances are 2, 4 and 1, but the paths are 9,
    // 4 and 0, where 0 means that no path exists, so the entity at x = 10 is nearest.
    const lengths = new Map([
        [12, 9],
        [10, 4],
        [11, 0],
    ]);
    vi.spyOn(PathFinding, 'search').mockImplementation((_x0, _y0, x1) => lengths.get(x1) ?? 0);
    expect(EntityManager.getClosestEntity(player, TYPE_MOB)).toBe(near);
    expect(EntityManager.getClosestEntity(player, TYPE_NPC)).toBe(false);

    expect(EntityManager.getLowestHpEntity(player, TYPE_MOB)).toBeNull();
    Object.assign(behindWall.life, { hp: 30 });
    Object.assign(near.life, { hp: 0 });
    Object.assign(unreachable.life, { hp: 40 });
    // Zero HP does not count as weakest, and 30 is less than 40.
    expect(EntityManager.getLowestHpEntity(player, TYPE_MOB)).toBe(behindWall);
});

test('the life of a unit out of view is collected from several packets', () => {
    EntityManager.storeLife(7, { hp: 10, hp_max: 20 });
    EntityManager.storeLife(7, { hp: 0, sp: 5 });
    // Only undefined values are skipped, so hp 0 replaces 10, while hp_max keeps its 20 from the
    // first packet.
    expect(EntityManager.getLife(7)).toEqual({ hp: 0, hp_max: 20, sp: 5 });
    EntityManager.removeLife(7);
    expect(EntityManager.getLife(7)).toBeNull();
});

test('the cast of someone who is not drawn ends on time', () => {
    const caster = Object.assign(addEntity(Entity.TYPE_PC, 1), { culled: true });
    const onComplete = vi.fn();
    caster.cast.set(1000);
    caster.cast.onComplete = onComplete;
    now += 1000;
    drawn = [];
    EntityManager.render(gl, VIEW, VIEW, FOG, false);
    // Casts are finished before the pass looks at the culled flag, so the callback runs once
    // although nothing is drawn. Unlike a removal, a cast is due at exactly its 1000 ms.
    expect([drawn, onComplete.mock.calls.length]).toEqual([[], 1]);
});
