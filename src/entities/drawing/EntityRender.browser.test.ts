/*
 * Draws entities with real WebGL on a canvas of 140 × 140 pixels, and compares single pixels and
 * screen rectangles with values worked out by hand. Sprites are plain squares that `addSprite`
 * puts into a map, from which the mocked `Client.loadFile` answers. A test adds its sprites and an
 * entity, then calls `draw`, which renders one frame and copies the canvas into `picture` for
 * `colorAt`. Time stands still unless a test changes `now`, so fading gives exact colours.
 */
import { mat4 } from 'gl-matrix';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clock } from '../../core/clock';
import { Client } from '../../core/files/Client';
import { WebGL } from '../../core/gl/WebGL';
import type { ActLayer, CompiledActions } from '../../Loaders/sprites/ACT';
import type { CompiledFrame } from '../../Loaders/sprites/SPR';
import { createSpriteTextures } from '../../renderer/files/createSpriteTextures';
import { Renderer } from '../../renderer/frame/Renderer';
import { VerticalFlip } from '../../renderer/postprocess/VerticalFlip';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import { Entity } from '../Entity';
import { EntityManager } from '../EntityManager';
import { StateConsts } from '../look/StateConsts';
import { initEntityAction } from '../motion/initEntityAction';
import { EntityComposite } from './EntityComposite';
import { TrailStyles } from './MotionTrail';

/** The canvas is four cells wide and high. At 35 sprite pixels a cell, one sprite pixel covers one canvas pixel. */
const SIDE = 140;
/**
 * The row of height 0, counted from the canvas's lower edge: the projection begins one cell below
 * the ground.
 */
const GROUND = 35;
/** The camera looks along the ground: x to the right, heights up, and greater y farther away. */
const MODEL_VIEW = mat4.fromXRotation(mat4.create(), Math.PI);
const PROJECTION = mat4.ortho(mat4.create(), 0, 4, -1, 3, -100, 100);
const FOG = { use: false, exist: false, near: 0, far: 1, color: [0, 0, 0] };
/** Sprites are drawn this many pixels above the ground. */
const LIFT = 7;

const RED = [255, 0, 0];
const YELLOW = [255, 255, 0];
const NOTHING = [0, 0, 0];

let gl: WebGL2RenderingContext;
let now = 0;
let picture = new Uint8Array();
const files = new Map<string, unknown>();

/** A sprite of one square, 16 × 16 pixels, whose layers have these centres, y down. */
function addSprite(name: string, color: readonly number[], ...layers: Partial<ActLayer>[]) {
    const data = new Uint8Array(16 * 16 * 4);
    for (let i = 0; i < data.length; i += 4) data.set([...color, 255], i);
    const frame: CompiledFrame = { type: 1, width: 16, height: 16, originalWidth: 16, originalHeight: 16, data };
    const sprite = { frames: [frame], palette: null, rgba_index: 0, old_rgba_index: 0 };
    createSpriteTextures(gl, sprite);
    const layer = { index: 0, is_mirror: 0, scale: [1, 1], color: [1, 1, 1, 1], angle: 0, spr_type: 1, pos: [0, 0] };
    // `pos` is a new, empty list for each sprite, so anchors that a test pushes into it don't
    // reach other sprites.
    const animation = { layers: layers.map((own) => ({ ...layer, ...own })), sound: -1, pos: [] };
    files.set(`${name}.spr`, sprite);
    files.set(`${name}.act`, { actions: [{ animations: [animation], delay: 150 }], sounds: [] });
}

/**
 * Shadows stay hidden unless a test sets `hideShadow` to false afterwards. The file names are set
 * even if the test adds no such file; loading then gives undefined.
 */
function addEntity(objecttype: number): Entity {
    const entity = new Entity();
    Object.assign(entity, { objecttype, GID: 7, hideShadow: true });
    entity.view.setClassOnly(1002);
    initEntityAction(entity);
    entity.position[0] = 1.5;
    Object.assign(entity.files.body, { spr: 'body.spr', act: 'body.act' });
    Object.assign(entity.files.shadow, { spr: 'shadow.spr', act: 'shadow.act', size: 1 });
    return EntityManager.add(entity);
}

function draw(): void {
    gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
    EntityManager.render(gl, MODEL_VIEW, PROJECTION, FOG, false);
    expect(gl.getError()).toBe(gl.NO_ERROR);
    picture = new Uint8Array(SIDE * SIDE * 4);
    gl.readPixels(0, 0, SIDE, SIDE, gl.RGBA, gl.UNSIGNED_BYTE, picture);
}

/** The red, green and blue of a canvas pixel. Its place is counted from the middle of the first cell's ground, y up. */
function colorAt(x: number, y: number): number[] {
    // `readPixels` begins with the lowest row, so y is simply added. Column 70 is two cells from
    // the left, half a cell beyond the entity's x of 1.5. For (0, 27) the result is (62 × 140 +
    // 70) × 4 = 35000.
    const at = ((GROUND + y) * SIDE + SIDE / 2 + x) * 4;
    return [...picture.subarray(at, at + 3)];
}

beforeEach(() => {
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = SIDE;
    gl = WebGL.getContext(canvas, { alpha: false, antialias: false, preserveDrawingBuffer: true });
    gl.clearColor(0, 0, 0, 1);
    gl.enable(gl.DEPTH_TEST);
    gl.depthFunc(gl.LEQUAL);
    gl.enable(gl.BLEND);
    gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
    SpriteRenderer.init(gl);
    Renderer.width = Renderer.height = SIDE;
    // Has to be far above 0: a `remove_tick` of 0 would count as not removed, and a trail's first
    // snapshot is due because its `lastTick` starts at 0.
    now = 1_700_000_000_000;
    vi.spyOn(clock, 'now').mockImplementation(() => now);
    vi.spyOn(Client, 'loadFile').mockImplementation((name) => files.get(name) as never);
});
// The composites are module state and would outlive the test. They are forgotten before their
// context is lost, which also keeps the number of live contexts low.
afterEach(() => {
    vi.restoreAllMocks();
    EntityManager.free();
    EntityComposite.reset();
    files.clear();
    gl.getExtension('WEBGL_lose_context')?.loseContext();
});

test.each([Entity.TYPE_MOB, Entity.TYPE_PC])('an entity of type %i that is removed fades over its delay', (type) => {
    addSprite('body', RED, { pos: [0, -20] });
    const entity = addEntity(type);
    draw();
    expect(colorAt(0, LIFT + 20)).toEqual(RED);
    Object.assign(entity, { remove_tick: now, remove_delay: 1000 });
    now += 600;
    draw();
    // After 600 of 1000 ms, 0.4 of the red is left over black: 255 × 0.4 = 102.
    expect(colorAt(0, LIFT + 20)).toEqual([102, 0, 0]);
    entity.remove_delay = 0;
    // The elapsed time and the delay are now both 0, an edge case in which the entity must already
    // be invisible.
    now = entity.remove_tick;
    draw();
    expect(colorAt(0, LIFT + 20)).toEqual(NOTHING);
});

test('the head is drawn at the point that the body names for it', () => {
    addSprite('body', RED, { pos: [0, -20] });
    addSprite('head', YELLOW, { pos: [0, -10] });
    const setAnchor = (name: string, x: number, y: number) =>
        (files.get(`${name}.act`) as CompiledActions).actions[0].animations[0].pos.push({ x, y });
    setAnchor('body', 5, -40);
    setAnchor('head', 0, -8);
    const player = addEntity(Entity.TYPE_PC);
    Object.assign(player.files.head, { spr: 'head.spr', act: 'head.act' });
    draw();
    // The head moves by the body's anchor minus its own: x is 0 + 5 - 0 = 5, and y is -10 - 40 + 8
    // = -42, so 42 pixels up. Its square reaches 8 pixels to each side, so 7 to the left is inside
    // and 10 is outside.
    const middle = LIFT + 10 + 32;
    expect([colorAt(5, middle), colorAt(5 - 7, middle), colorAt(5 - 10, middle)]).toEqual([YELLOW, YELLOW, NOTHING]);
});

test('a frame that the sprite lacks is reported once, and the other layers are drawn', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    // Index 9 is beyond the single frame and is reported, while -1 is skipped silently. The last
    // layer proves that drawing goes on after both.
    addSprite('body', RED, { index: 9 }, { index: -1 }, { pos: [0, -20] });
    addEntity(Entity.TYPE_MOB);
    draw();
    draw();
    expect(colorAt(0, LIFT + 20)).toEqual(RED);
    expect(warn.mock.calls).toEqual([['[renderLayer] - Frame index 9 not found in sprite']]);
});

test.each([
    { name: 'no state', virtue: 0, body: RED, shadow: RED },
    { name: 'berserk', virtue: StateConsts.OPT3.BERSERK, body: YELLOW, shadow: RED },
    { name: 'marionette control', virtue: StateConsts.OPT3.MARIONETTE, body: [128, 255, 0], shadow: YELLOW },
])('a red player on green ground, with $name', ({ virtue, body, shadow }) => {
    // On green, added light can be told from covering paint: red added to the ground gives yellow,
    // while opaque red hides it. The 128 in the marionette case is half of the red, added to
    // undimmed green.
    gl.clearColor(0, 1, 0, 1);
    addSprite('body', RED, { pos: [0, -30] });
    addSprite('shadow', RED, { pos: [0, 20] });
    Object.assign(addEntity(Entity.TYPE_PC), { hideShadow: false, virtue });
    draw();
    // The shadow is lifted by 0.05 cells, which is 1.75 or about 2 pixels, and its layer lies 20
    // pixels lower. So it doesn't overlap the body.
    expect([colorAt(0, LIFT + 30), colorAt(0, 2 - 20)]).toEqual([body, shadow]);
});

test.each([
    { action: 'IDLE', job: 1002, isShown: true },
    { action: 'SIT', job: 1002, isShown: false },
    { action: 'DIE', job: 1002, isShown: false },
    { action: 'IDLE', job: 45, isShown: false },
] as const)('the shadow of class $job while its action is $action', ({ action, job, isShown }) => {
    // No body is added, so a red pixel can only come from the shadow.
    addSprite('shadow', RED, {});
    const player = addEntity(Entity.TYPE_PC);
    Object.assign(player, { hideShadow: false, action: player.ACTION[action] });
    player.view.setClassOnly(job);
    draw();
    expect(colorAt(0, 2)).toEqual(isShown ? RED : NOTHING);
});

test('the rectangle to point at follows the body, also upside down, and is never too small for a finger', () => {
    const player = addEntity(Entity.TYPE_PC);
    const measure = () => {
        draw();
        const { x1, x2, y1, y2 } = player.boundingRect;
        return [x1, x2, y1, y2].map((side) => Math.round(side * 10) / 10);
    };
    // While the files load, the player's rectangle is 50 × 45 pixels above the feet, widened to 60 × 60.
    expect(measure()).toEqual([40, 100, 45.5, 105.5]);
    addSprite('body', RED, { pos: [-30, -20], scale: [-4, 4] }, { pos: [10, 0] });
    // The feet are 98 pixels below the upper edge. The rectangle expected above follows from this:
    // 53 to 98 has its middle at 75.5, and 30 pixels to each side give 45.5 to 105.5.
    const feet = SIDE - GROUND - LIFT;
    // The first layer is 64 pixels wide and high despite its negative scale: x from -62 to 2, y
    // from -52 to 12. The second extends x to 18. At 80 × 64, nothing is widened.
    expect(measure()).toEqual([70 - 62, 70 + 18, feet - 52, feet + 12]);
    VerticalFlip.setActive(true);
    // Upside down, the rows 46 to 110 become 140 - 110 = 30 to 140 - 46 = 94, still with the
    // smaller one first.
    expect(measure()).toEqual([70 - 62, 70 + 18, SIDE - feet - 12, SIDE - feet + 52]);
    VerticalFlip.setActive(false);
    // With no opacity, `render` skips the drawing after it has emptied the rectangle, so no area
    // is left to point at.
    player.effectColor[3] = 0;
    const [x1, x2] = measure();
    expect(x1 < x2).toBe(false);
});

test('a walking entity with a trail leaves fading pictures of itself, and a later trail begins anew', () => {
    addSprite('body', RED, { pos: [0, -20] });
    const monster = addEntity(Entity.TYPE_MOB);
    monster.action = monster.ACTION.WALK;
    monster.drawing.trailStyle = TrailStyles.ORDINARY;
    // Keeps the walk from moving the monster, so that only the test changes its position.
    vi.spyOn(monster, 'walkProcess').mockReturnValue();
    draw();
    monster.position[0] += 1;
    now += 200;
    draw();
    // The first snapshot is 200 ms old, half of its 400 ms: 0.4 × 0.5 = 0.2, and 255 × 0.2 = 51.
    // One cell to the right, the monster itself is drawn.
    expect([colorAt(0, LIFT + 20), colorAt(35, LIFT + 20)]).toEqual([[51, 0, 0], RED]);
    monster.drawing.trailStyle = 0;
    draw();
    expect(colorAt(0, LIFT + 20)).toEqual(NOTHING);
    // The clock has not moved on, so a snapshot kept from the first trail would show up again here
    // with 51.
    monster.drawing.trailStyle = TrailStyles.ORDINARY;
    draw();
    expect(colorAt(0, LIFT + 20)).toEqual(NOTHING);
});
