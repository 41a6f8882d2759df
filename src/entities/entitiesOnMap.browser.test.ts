/*
 * Runs the real map scene in a browser and judges entities by the pixels they add to the picture.
 * The setup loads a map, takes over the clock, and places a novice and a monster before a camera
 * aimed between them. The tests then move time themselves, draw frames and compare figures
 * measured by findFigure. They share both entities and the clock, so their order counts: the
 * novice stays where its walk ended, and the last test removes the monster.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { clock } from '../core/clock';
import { Client } from '../core/files/Client';
import { MemoryManager } from '../core/files/MemoryManager';
import { Thread } from '../core/files/Thread';
import { MouseState } from '../core/input/MouseState';
import { ConfigStore } from '../core/state/ConfigStore';
import type { CompiledSprite } from '../Loaders/sprites/SPR';
import { MapPreferences } from '../preferences/MapPreferences';
import { Camera } from '../renderer/camera/Camera';
import { Renderer } from '../renderer/frame/Renderer';
import { WalkGrid } from '../renderer/map/grid/WalkGrid';
import { LoadingScreen } from '../renderer/screens/LoadingScreen';
import { MapScene } from '../scene/MapScene';
import { Entity } from './Entity';
import { EntityManager } from './EntityManager';
import type { SpriteFileRecord } from './entityTypes';

const SCREEN = { width: 400, height: 300 };
/** Time for loading before the tests, enough for a slow machine. */
const PATIENCE = { timeout: 30_000 };
const FRAME_MS = 50;
const ZOOM = 90;
/** The cells on flat ground at which the novice starts and ends a walk. The monster stands behind the last one. */
const START = [45, 47] as const;
const END = [48, 50] as const;
const LAIR = [50, 50] as const;
const [WEST, EAST] = [2, 6];

/**
 * Game time in milliseconds. Once the setup has replaced clock.now, time stands still until play
 * or a test changes this number.
 */
let now = 0;
let novice: Entity;
let monster: Entity;

/** The pixels that an entity adds to the picture. */
interface Figure {
    /** Number of pixels, and their mean position. */
    readonly size: number;
    readonly x: number;
    readonly y: number;
    /** Mean difference in colour between the pixels and the background. */
    readonly strength: number;
}

/**
 * Draws one frame at the current time and reads it back at once, in the same task, because a
 * browser may clear the drawing buffer after showing it.
 */
function drawFrame(): Uint8Array {
    const gl = Renderer.gl!;
    Renderer.tick = now;
    MapScene.onRender(now, gl);
    const pixels = new Uint8Array(SCREEN.width * SCREEN.height * 4);
    gl.readPixels(0, 0, SCREEN.width, SCREEN.height, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
    return pixels;
}

/**
 * Moves time on in steps of FRAME_MS and draws each step, so play(300) draws six frames. A
 * duration that is no multiple of the step runs over its end.
 */
function play(durationMs: number): void {
    for (const end = now + durationMs; now < end; ) {
        now += FRAME_MS;
        drawFrame();
    }
}

/**
 * Draws the same moment twice, without the entity and then with it, and gathers the pixels that
 * differ. Time does not move in between, so nothing else should change. The entity is left
 * visible. If it adds no pixel, size is 0 and x and y are NaN.
 */
function findFigure(entity: Entity): Figure {
    entity.hideEntity = true;
    const without = drawFrame();
    entity.hideEntity = false;
    const pixels = drawFrame();
    const sum = { size: 0, x: 0, y: 0, strength: 0 };
    for (let i = 0; i < pixels.length; i += 4) {
        let difference = 0;
        for (let channel = i; channel < i + 3; channel++) difference += Math.abs(pixels[channel] - without[channel]);
        if (difference === 0) continue;
        sum.size++;
        sum.x += (i / 4) % SCREEN.width;
        // WebGL returns the bottom row first, while the pointer counts from the top. Row 0
        // therefore becomes y = 299 on this screen of 300 rows.
        sum.y += SCREEN.height - 1 - Math.floor(i / 4 / SCREEN.width);
        sum.strength += difference;
    }
    return { ...sum, x: sum.x / sum.size, y: sum.y / sum.size };
}

/**
 * Puts the pointer on a spot and asks directly which entity is there. The rectangles it is
 * compared with come from frames drawn earlier, so a frame must have been drawn since the last
 * change.
 */
const pickAt = ({ x, y }: Pick<Figure, 'x' | 'y'>) => {
    Object.assign(MouseState.screen, { x, y });
    return EntityManager.intersect();
};

/** Whether a sprite and its actions have loaded. The record names them only once the sprite has loaded. */
const isLoaded = ({ spr, act }: SpriteFileRecord) => Boolean(spr && act && Client.loadFile(act));

beforeAll(async () => {
    vi.spyOn(console, 'info').mockImplementation(() => {});
    await page.viewport(SCREEN.width, SCREEN.height);
    ConfigStore.set('transitionDuration', 1);
    MapPreferences.fog = false;
    // The hook is set before the thread starts, so the signal can't be missed. The same goes for
    // onLoad and setMap below.
    const ready = new Promise<void>((resolve) => Thread.hook('THREAD_READY', () => resolve()));
    Thread.init();
    await ready;
    await Client.init([]);
    Renderer.init();
    LoadingScreen.init();
    const shown = new Promise<void>((resolve) => {
        MapScene.onLoad = resolve;
    });
    MapScene.setMap('new_zone01.gat');
    await shown;
    await vi.waitFor(() => expect(MouseState.intersect).toBe(true), PATIENCE);
    Renderer.stop();

    // The real time has to be read before the spy is in place. Afterwards, clock.now would only
    // return the initial 0.
    now = clock.now();
    vi.spyOn(clock, 'now').mockImplementation(() => now);
    MouseState.intersect = false;
    // A fixed point is the target instead of the novice, so that a walk shows as movement across
    // the picture.
    Camera.setTarget({ position: [47, 48, WalkGrid.getCellHeight(47, 48)] });
    Camera.init();
    // Lets promise callbacks that are already queued run before the zoom is set.
    await Promise.resolve();
    Camera.zoom = Camera.zoomFinal = ZOOM;
    novice = new Entity({ GID: 1, objecttype: Entity.TYPE_PC, job: 0, sex: 1, head: 1, PosDir: [...START, EAST] });
    monster = new Entity({ GID: 2, objecttype: Entity.TYPE_MOB, job: 1002, PosDir: [...LAIR, WEST] });
    for (const entity of [novice, monster]) EntityManager.add(entity);
    const files = [novice.files.body, novice.files.head, novice.files.shadow, monster.files.body];
    await vi.waitFor(() => expect(files.every(isLoaded)).toBe(true), PATIENCE);
    play(FRAME_MS);
}, 60_000);

afterAll(() => {
    MapScene.free();
    vi.restoreAllMocks();
});

test('each entity is picked where it is seen, and none between them', () => {
    const [person, animal] = [novice, monster].map(findFigure);
    // Rectangles are widened to at least 60 pixels, about 30 to each side of the middle. With more
    // than 60 between the figures, the point halfway can lie outside both.
    expect(animal.x).toBeGreaterThan(person.x + 60);
    expect([pickAt(person), pickAt(animal)]).toEqual([novice, monster]);
    expect(pickAt({ x: (person.x + animal.x) / 2, y: (person.y + animal.y) / 2 })).toBeNull();
});

test('a sprite that has left the cache comes back as it was', async () => {
    const [before, path] = [findFigure(monster), monster.files.body.spr!];
    const findType = () => Client.loadFile<CompiledSprite>(path)?.frames[0].type;
    const type = findType();
    MemoryManager.remove(Renderer.gl!, path);
    // Draws once while the sprite is missing, so drawing has to cope with the gap.
    drawFrame();
    await expect.poll(findType).toBe(type);
    expect(findFigure(monster).size).toBe(before.size);
});

test('the novice walks to the monster, and they fight', () => {
    const start = findFigure(novice);
    novice.walkTo(...START, ...END);
    play(300);
    const halfway = findFigure(novice);
    play(600);
    const end = findFigure(novice);
    expect([novice.position[0], novice.position[1]]).toEqual(END);
    // A list that equals its sorted copy is in rising order: the novice moves right here, and up
    // the screen in the next check.
    expect([start.x, halfway.x, end.x]).toEqual([start.x, halfway.x, end.x].sort((a, b) => a - b));
    expect([end.y, halfway.y, start.y]).toEqual([start.y, halfway.y, end.y].sort((a, b) => a - b));

    // Strength serves as a fingerprint of the pose. Three different values mean that standing, the
    // start of the attack and its later part all look different.
    const poses = new Set([end.strength]);
    const { ATTACK, READYFIGHT } = novice.ACTION;
    novice.setAction({ action: ATTACK, next: { action: READYFIGHT, repeat: true } });
    poses.add(findFigure(novice).strength);
    play(300);
    poses.add(findFigure(novice).strength);
    expect(poses.size).toBe(3);
    play(600);
    expect(novice.action).toBe(READYFIGHT);

    const { HURT, IDLE } = monster.ACTION;
    const calm = findFigure(monster).strength;
    monster.setAction({ action: HURT, next: { action: IDLE, repeat: true } });
    // No time has passed since setAction, so the new pose must show in the very next frame.
    expect(findFigure(monster).strength).not.toBe(calm);
    play(1000);
    expect(monster.action).toBe(IDLE);
});

test('a monster that dies falls, fades and is gone', () => {
    const place = findFigure(monster);
    EntityManager.removeGID(2);
    monster.remove(Entity.VT.DEAD);
    // The dying monster can't be picked any more, although the figures measured below show that it
    // is still drawn.
    expect(pickAt(place)).not.toBe(monster);
    const start = now;
    const strengths = [1000, 2500, 4000].map((elapsedMs) => {
        // Time jumps straight to each moment instead of being played through, so the fade has to
        // follow from the elapsed time and not from the number of frames.
        now = start + elapsedMs;
        return findFigure(monster).strength;
    });
    // The monster fades for five seconds. At these moments, 4, 2.5 and 1 of them are left.
    expect(strengths[1] / strengths[0]).toBeCloseTo(2.5 / 4, 1);
    // With one digit, toBeCloseTo allows a difference of less than 0.05, so a ratio between 0.2
    // and 0.3 passes.
    expect(strengths[2] / strengths[0]).toBeCloseTo(1 / 4, 1);
    // One millisecond past the end of the fade. Measuring the figure draws frames at this time
    // before the list of entities is read.
    now = start + 5001;
    expect(findFigure(monster).size).toBe(0);
    const left: Entity[] = [];
    EntityManager.forEach((entity) => void left.push(entity));
    expect(left).toEqual([novice]);
});
