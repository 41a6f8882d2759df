import { mat4 } from 'gl-matrix';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clock } from '../../core/clock';
import { uploadTexture } from '../../core/gl/uploadTexture';
import { WebGL } from '../../core/gl/WebGL';
import { ConfigStore } from '../../core/state/ConfigStore';
import type { CompiledFrame, CompiledSprite } from '../../Loaders/sprites/SPR';
import {
    attachPolishArtwork,
    polishArtworkFor,
    polishArtworkRevision,
    polishArtworkShift,
} from '../../renderer/sprites/attachPolishArtwork';
import { SpriteBatch } from '../../renderer/sprites/SpriteBatch';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import { Entity } from '../Entity';
import { EntityComposite } from './EntityComposite';

const SHIPPED = vi.hoisted(() => new Map<string, string>());
vi.mock('../../renderer/sprites/listPolishPictures', () => ({ listPolishPictures: () => Object.fromEntries(SHIPPED) }));

/** The canvas is two cells wide and high. At 35 sprite pixels a cell, one sprite pixel covers one canvas pixel. */
const SIDE = 70;
const VIEW = mat4.ortho(mat4.create(), -0.5, 1.5, -1, 1, -100, 100);
const FOG = { use: false, exist: false, near: 0, far: 1, color: [0, 0, 0] };
const HEAD = 'data/sprite/ÀÎ°£Á·/¸Ó¸®Åë/³²/2_³².spr';

let gl: WebGL2RenderingContext;
let now = 0;

function createEntity(): Entity {
    const entity = new Entity();
    entity.objecttype = Entity.TYPE_PC;
    entity.view.setClassOnly(0);
    return entity;
}

/** A frame whose left half is red and whose right half is green. */
const createFrame = (): CompiledFrame => {
    const data = new Uint8Array(16 * 8 * 4);
    for (let i = 0; i < 128; i++) data.set(i % 16 < 8 ? [255, 0, 0, 255] : [0, 255, 0, 255], i * 4);
    const frame = { type: 1, width: 16, height: 8, originalWidth: 16, originalHeight: 8, data };
    return { ...frame, texture: uploadTexture(gl, frame, { filter: gl.NEAREST }) };
};

interface LayerState {
    x: number;
    y: number;
    width?: number;
    angle?: number;
    alpha?: number;
}

/** Draws a layer as entities do: into the composite, or else on its own. */
function drawLayer(entity: Entity, frame: CompiledFrame, { x, y, width = 16, angle = 0, alpha = 1 }: LayerState) {
    const { size, color, offset, image } = SpriteRenderer;
    size.set([width, 8]);
    color.set([1, 1, 1, alpha]);
    offset.set([x, y]);
    SpriteRenderer.angle = angle;
    image.texture = frame.texture!;
    image.palette = null;
    if (!EntityComposite.capture(entity, frame, null, offset)) SpriteRenderer.render();
}

function drawPass(draw: () => void): Uint8Array {
    gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
    SpriteRenderer.bind3DContext(gl, mat4.create(), VIEW, FOG);
    SpriteRenderer.runWithDepth(false, false, true, draw);
    SpriteRenderer.unbind(gl);
    expect(gl.getError()).toBe(gl.NO_ERROR);
    const picture = new Uint8Array(SIDE * SIDE * 4);
    gl.readPixels(0, 0, SIDE, SIDE, gl.RGBA, gl.UNSIGNED_BYTE, picture);
    return picture;
}

function compose(entity: Entity, frame: CompiledFrame, ...layers: LayerState[]): void {
    EntityComposite.begin(entity);
    for (const layer of layers) drawLayer(entity, frame, layer);
    EntityComposite.end();
}

beforeEach(() => {
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = SIDE;
    gl = WebGL.getContext(canvas, { alpha: false, antialias: false, preserveDrawingBuffer: true });
    gl.clearColor(0, 0, 0, 1);
    gl.enable(gl.BLEND);
    gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
    SpriteRenderer.init(gl);
    SpriteRenderer.position.fill(0);
    SpriteRenderer.shadow = 1;
    now += 100_000;
    vi.spyOn(clock, 'now').mockImplementation(() => now);
});
afterEach(() => {
    EntityComposite.reset();
    vi.restoreAllMocks();
    ConfigStore.set('hvlSpritePolishPreview', false);
    gl.getExtension('WEBGL_lose_context')?.loseContext();
});

test.each([
    { name: 'plain and mirrored', turned: { x: 0, y: -16 } },
    { name: 'turned', turned: { x: 0, y: -16, angle: 90 } },
    { name: 'half clear', turned: { x: 0, y: -16, alpha: 0.5 } },
])('a composite looks like its layers drawn one by one: $name', ({ turned }) => {
    const frame = createFrame();
    const layers = [{ x: -6, y: 4 }, { x: 8, y: -2, width: -16 }, turned, { ...turned, x: 6, y: -13 }];
    const entity = createEntity();
    const single = drawPass(() => {
        for (const layer of layers) drawLayer(entity, frame, layer);
    });
    const composed = drawPass(() => compose(entity, frame, ...layers));
    expect(single.some((value, i) => i % 4 < 3 && value > 0)).toBe(true);
    expect(composed.every((value, i) => Math.abs(value - single[i]) <= 2)).toBe(true);
});

test('a picture is uploaded only when its entity has not shown it lately', () => {
    const frame = createFrame();
    const entity = createEntity();
    const uploads = vi.spyOn(gl, 'texImage2D');
    const draw = (layer: LayerState) => {
        drawPass(() => compose(entity, frame, layer));
        return uploads.mock.calls.length;
    };
    expect(
        [
            { x: 0, y: 0 },
            { x: 0, y: 0 },
            { x: 0, y: 0, alpha: 0.5 },
            { x: 1, y: 0, alpha: 0.5 },
            { x: 0, y: 0 },
        ].map(draw),
    ).toEqual([1, 1, 2, 3, 3]);
});

test('a crowd that changes at once does so over a few frames', () => {
    const frame = createFrame();
    const crowd = Array.from({ length: 70 }, createEntity);
    const drawCrowd = (x: number) => {
        const uploads = vi.spyOn(gl, 'texImage2D').mockClear();
        const picture = drawPass(() => {
            for (const [i, entity] of crowd.entries()) compose(entity, frame, { x, y: i - 35 });
        });
        EntityComposite.endFrame(gl);
        return { picture, count: uploads.mock.calls.length };
    };
    const before = drawCrowd(0);
    expect(before.count).toBe(70);
    const after = Array.from({ length: 6 }, () => drawCrowd(10));
    expect(after[0].count).toBeLessThan(20);
    expect(after[5].count).toBe(0);
    EntityComposite.reset();
    expect(after[5].picture).toEqual(drawCrowd(10).picture);
});

test('sprites are drawn one by one while a composite is suspended, and in windows', () => {
    const frame = createFrame();
    const entity = createEntity();
    drawPass(() => {
        EntityComposite.begin(entity);
        expect(() =>
            EntityComposite.suspend(() => {
                expect(EntityComposite.capture(entity, frame, null, [0, 0])).toBe(false);
                throw new Error('damaged');
            }),
        ).toThrow('damaged');
        expect(EntityComposite.active).toBe(true);
        EntityComposite.end();
    });
    SpriteRenderer.bind2DContext(document.createElement('canvas').getContext('2d')!, 0, 0);
    EntityComposite.begin(entity);
    expect(EntityComposite.active).toBe(false);
});

test('textures are freed after the batch that may need them, when idle, and beyond 512', () => {
    const frame = createFrame();
    const deleted = vi.spyOn(gl, 'deleteTexture');
    const entities = Array.from({ length: 514 }, createEntity);
    drawPass(() => {
        for (const entity of entities) {
            now++;
            compose(entity, frame, { x: 0, y: 0 });
        }
    });
    SpriteRenderer.beginBatch(gl);
    expect(SpriteBatch.active).toBe(true);
    EntityComposite.remove(entities[513]);
    expect(deleted).not.toHaveBeenCalled();
    SpriteRenderer.endBatch();
    EntityComposite.endFrame(gl);
    // The freed textures are that of the removed entity and the oldest of the other 513.
    expect(deleted).toHaveBeenCalledTimes(2);
    now += 1990;
    EntityComposite.endFrame(gl);
    const left = 514 - deleted.mock.calls.length;
    expect(left).toBeGreaterThan(0);
    expect(left).toBeLessThan(15);
    now += 2000;
    EntityComposite.endFrame(gl);
    expect(deleted).toHaveBeenCalledTimes(514);
});

test('a polished picture takes the place of its frame once it has loaded', async () => {
    const blue = document.createElement('canvas');
    blue.width = blue.height = 4;
    const context = blue.getContext('2d')!;
    context.fillStyle = 'rgb(0, 0, 255)';
    context.fillRect(0, 0, 4, 4);
    SHIPPED.set('./Artwork/head-0.png', blue.toDataURL());

    const frame = createFrame();
    const sprite: CompiledSprite = { frames: [frame], palette: null, rgba_index: 0, old_rgba_index: 0 };
    attachPolishArtwork(sprite, HEAD);
    ConfigStore.set('hvlSpritePolishPreview', true);
    const entity = Object.assign(createEntity(), { action: 1 });
    const countBlue = (alpha = 1) =>
        drawPass(() => compose(entity, frame, { x: 0, y: 0, alpha })).filter((value, i) => i % 4 === 2 && value > 200)
            .length;

    const revision = polishArtworkRevision();
    expect(countBlue()).toBe(0);
    await expect.poll(() => polishArtworkRevision()).toBe(revision + 1);
    expect(countBlue()).toBe(16 * 8);
    // Tinted frames have no polished picture.
    expect(countBlue(0.99)).toBe(0);
    expect(polishArtworkFor(createFrame(), [1, 1, 1, 1])).toBeUndefined();
    expect([0, 1, 2].map((action) => polishArtworkShift(frame, action))).toEqual([
        [-2.5, 1.5],
        [0, 0],
        [0, -1.5],
    ]);
});
