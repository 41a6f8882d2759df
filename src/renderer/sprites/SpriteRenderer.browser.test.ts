/*
 * Tests the sprite renderer in a real browser by drawing small sprites and reading the pixels
 * back. `indexed` and `spriteOf` build sprites with known colours, `render` copies one into the
 * static fields of SpriteRenderer, and `drawPass` wraps such calls in a complete pass and returns
 * the picture. Many tests compare sprites drawn alone with sprites drawn in a batch, which must
 * look the same. All helpers share `gl`, which is replaced before each test.
 */
import { mat4 } from 'gl-matrix';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { drawThistleback } from '../../../tools/sample-game/art/figures/drawThistleback';
import { clock } from '../../core/clock';
import { uploadTexture } from '../../core/gl/uploadTexture';
import { WebGL } from '../../core/gl/WebGL';
import { ACT } from '../../Loaders/sprites/ACT';
import type { CompiledFrame, CompiledSprite } from '../../Loaders/sprites/SPR';
import { SPR } from '../../Loaders/sprites/SPR';
import { Camera } from '../camera/Camera';
import { getTintedFrameCanvas, type TintedFrameCache } from './getTintedFrameCanvas';
import { SpriteBatch } from './SpriteBatch';
import { SpriteRenderer } from './SpriteRenderer';

/** The picture's size: two cells with 35 sprite pixels each. So one sprite pixel is one pixel. */
const SIDE = 70;
const NO_FOG = { use: false, exist: false, near: 0, far: 1, color: [0, 0, 0] };
const RED = [255, 0, 0];
const GREEN = [0, 255, 0];
const BLUE = [0, 0, 255];
/**
 * Also the colour that the picture is cleared to, so black stands for a place where no sprite is
 * visible.
 */
const BLACK = [0, 0, 0];

/** A palette in which colour 1 is red, 2 green and 3 blue. The rest are shades. */
const PALETTE = Uint8Array.from(
    Array.from(
        { length: 256 },
        (_, k) =>
            [
                [10, 20, 30, 0],
                [...RED, 0],
                [...GREEN, 0],
                [...BLUE, 0],
            ][k] ?? [k, 99, 255 - k, 0],
    ).flat(),
);

let gl: WebGL2RenderingContext;

/**
 * A restored context starts with WebGL's default states, so this is needed again after a loss as
 * well as for a new context.
 */
function startStates(): void {
    gl.clearColor(0, 0, 0, 1);
    gl.enable(gl.DEPTH_TEST);
    gl.depthFunc(gl.LEQUAL);
    gl.enable(gl.BLEND);
    gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
}

beforeEach(() => {
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = SIDE;
    // Without antialiasing the sprites' edges stay sharp, so single pixels can be compared with
    // exact colours.
    gl = WebGL.getContext(canvas, { alpha: false, antialias: false, preserveDrawingBuffer: true });
    startStates();
    SpriteRenderer.init(gl);
    // These fields are static and would otherwise carry values from one test into the next.
    Object.assign(SpriteRenderer, { shadow: 1, angle: 0, depth: 0, zIndex: 0, ignoreDepthMinCap: false });
    Camera.zoom = 125;
    SpriteRenderer.position.fill(0);
    SpriteRenderer.offset.fill(0);
    SpriteRenderer.color.fill(1);
});

// Browsers limit the number of live WebGL contexts, so each test gives its own back.
afterEach(() => gl.getExtension('WEBGL_lose_context')?.loseContext());

/**
 * A single value fills the whole frame, while several are taken pixel by pixel from the top row:
 * `indexed(8, 8, 1)` gives 64 pixels of colour 1.
 */
const indexed = (width: number, height: number, ...data: number[]): CompiledFrame => ({
    type: 0,
    width,
    height,
    originalWidth: width,
    originalHeight: height,
    data: data.length === 1 ? new Uint8Array(width * height).fill(data[0]) : Uint8Array.from(data),
});

/** Creates the textures of the frames and the palette, as the file client does. */
function upload(sprite: CompiledSprite): CompiledSprite {
    for (const frame of sprite.frames) {
        // Palette indices must not be interpolated: halfway between colours 1 and 3 lies index 2,
        // which is an unrelated colour. Only true colour can be filtered linearly.
        frame.texture = uploadTexture(gl, frame, { filter: frame.type === 1 ? gl.LINEAR : gl.NEAREST });
    }
    sprite.texture = uploadTexture(
        gl,
        { width: 256, height: 1, data: sprite.palette! },
        { filter: gl.NEAREST, wrap: gl.REPEAT },
    );
    return sprite;
}

/**
 * Each sprite gets its own copy of the palette, so a test can change one without affecting the
 * others.
 */
const spriteOf = (...frames: CompiledFrame[]) =>
    upload({ frames, palette: PALETTE.slice(), rgba_index: frames.length, old_rgba_index: frames.length });

function render(spr: CompiledSprite, frame: CompiledFrame, blend?: boolean): void {
    const { image, size } = SpriteRenderer;
    const isIndexed = frame.type === 0;
    image.texture = frame.texture!;
    // Without a palette texture, the program reads the frame as true colour.
    image.palette = isIndexed ? spr.texture! : null;
    image.size[0] = frame.width * 2;
    image.size[1] = frame.height * 2;
    image.spr = spr;
    image.frame = frame;
    SpriteRenderer.palette = spr.palette;
    // The size is the frame's own, so at the default scale one texel covers one pixel of the flat
    // view.
    size[0] = frame.width;
    size[1] = frame.height;
    SpriteRenderer.render(blend);
}

/** Draws sprites with a flat view and returns the picture from the top row down. */
function drawPass(
    isBatched: boolean,
    draw: () => void,
    modelView = mat4.create(),
    projection = flatView(),
): Uint8Array {
    gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
    SpriteRenderer.bind3DContext(gl, modelView, projection, NO_FOG);
    if (isBatched) SpriteRenderer.beginBatch(gl);
    // If the batch did not open, the sprites would be drawn one by one and the batched tests would
    // prove nothing.
    expect(SpriteBatch.active).toBe(isBatched);
    draw();
    SpriteRenderer.endBatch();
    SpriteRenderer.unbind(gl);
    // WebGL reports a refused draw only through its error flag, so this is where one would be
    // noticed.
    expect(gl.getError()).toBe(gl.NO_ERROR);
    const rows = new Uint8Array(SIDE * SIDE * 4);
    gl.readPixels(0, 0, SIDE, SIDE, gl.RGBA, gl.UNSIGNED_BYTE, rows);
    const picture = new Uint8Array(rows.length);
    for (let y = 0; y < SIDE; y++) {
        // `readPixels` starts with the bottom row. Row 0 is therefore copied to row 69, so that y
        // grows downwards in the tests.
        picture.set(rows.subarray(y * SIDE * 4, (y + 1) * SIDE * 4), (SIDE - 1 - y) * SIDE * 4);
    }
    return picture;
}

/** A flat view with the middle of cell (0, 0) in the middle of the picture. */
const flatView = () => mat4.ortho(mat4.create(), -0.5, 1.5, -1, 1, -100, 100);
/**
 * Each pixel has four bytes, of which the alpha is left out: pixel (35, 35) starts at (35 * 70 +
 * 35) * 4 = 9940.
 */
const pixel = (picture: Uint8Array, x: number, y: number) => [...picture.subarray((y * SIDE + x) * 4).subarray(0, 3)];
const largestDifference = (a: Uint8Array, b: Uint8Array) =>
    a.reduce((most, v, i) => Math.max(most, Math.abs(v - b[i])), 0);

/** The game's usual view of cell (0, 0) from above. */
function gameCamera(distance: number): [modelView: mat4, projection: mat4] {
    // The last call affects a point first: the middle of the cell moves to the origin, is then
    // tilted, and is finally pushed away from the camera by the distance.
    const modelView = mat4.create();
    mat4.translate(modelView, modelView, [0, 0, -distance]);
    mat4.rotateX(modelView, modelView, (230 * Math.PI) / 180);
    mat4.translate(modelView, modelView, [-0.5, 0, -0.5]);
    return [modelView, mat4.perspective(mat4.create(), (15 * Math.PI) / 180, 1, 1, 1000)];
}

// Each test in this loop runs twice, so both ways of drawing have to meet the same expectations.
for (const isBatched of [false, true]) {
    const way = isBatched ? 'in a batch' : 'alone';

    test(`a sprite drawn ${way} has the right place, size and colours`, () => {
        // Read in rows of four, the data gives red and green quarters above, and blue and index
        // 255 below.
        const quarters = indexed(4, 4, 1, 1, 2, 2, 1, 1, 2, 2, 3, 3, 255, 255, 3, 3, 255, 255);
        const spr = spriteOf(quarters);
        const picture = drawPass(isBatched, () => {
            SpriteRenderer.offset.set([10, -5]);
            render(spr, quarters);
        });
        // The sprite covers 4 x 4 pixels around (35 + 10, 35 - 5). The last palette index shows the first colour.
        expect(pixel(picture, 43, 28)).toEqual(RED);
        expect(pixel(picture, 46, 28)).toEqual(GREEN);
        expect(pixel(picture, 43, 31)).toEqual(BLUE);
        expect(pixel(picture, 46, 31)).toEqual([10, 20, 30]);
        // Counts the lit channels to show that nothing else was drawn: three quarters of 4 pixels
        // with one channel each, and one quarter of 4 pixels with three.
        expect(picture.filter((value, i) => i % 4 < 3 && value > 0)).toHaveLength(4 * 3 + 4 * 3);
        // One point just outside each side of the sprite, which covers x 43 to 46 and y 28 to 31.
        for (const [x, y] of [
            [42, 30],
            [47, 30],
            [44, 27],
            [44, 32],
        ]) {
            expect(pixel(picture, x, y)).toEqual(BLACK);
        }
    });

    test(`later sprites ${way} lie in front of earlier ones, and invisible ones do not count`, () => {
        const frames = [indexed(8, 8, 1), indexed(8, 8, 2)];
        const spr = spriteOf(...frames);
        const picture = drawPass(isBatched, () => {
            SpriteRenderer.zIndex = 150;
            render(spr, frames[0]);
            SpriteRenderer.color[3] = 0;
            render(spr, frames[1]);
            // The invisible sprite is skipped before it can raise the index, so 150 has gone up
            // just once.
            expect(SpriteRenderer.zIndex).toBe(151);
            SpriteRenderer.color[3] = 1;
            // 149 is lower than the red sprite's 150, so the green one must lose the depth test
            // although it is drawn last.
            SpriteRenderer.zIndex = 149;
            render(spr, frames[1]);
        });
        expect(pixel(picture, 35, 35)).toEqual(RED);
    });

    test(`a sprite ${way} can be drawn into a texture that is still bound`, () => {
        // 8 * 8 pixels of 4 bytes each make 256 bytes, all opaque white.
        const spr = spriteOf({ ...indexed(8, 8, 0), type: 1, data: new Uint8Array(256).fill(255) });
        const target = uploadTexture(
            gl,
            { width: SIDE, height: SIDE, data: new Uint8Array(SIDE * SIDE * 4) },
            { filter: gl.NEAREST },
        );
        gl.bindFramebuffer(gl.FRAMEBUFFER, gl.createFramebuffer());
        gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, target, 0);
        // Leaves the drawing target bound to both units that the sprites use. WebGL refuses to
        // draw while a sampler reads the texture being drawn into, so the renderer has to replace
        // both.
        for (const unit of [gl.TEXTURE1, gl.TEXTURE0]) {
            gl.activeTexture(unit);
            gl.bindTexture(gl.TEXTURE_2D, target);
        }
        const picture = drawPass(isBatched, () => render(spr, spr.frames[0]));
        expect(pixel(picture, 35, 35)).toEqual([255, 255, 255]);
    });

    test(`a tall sprite ${way} stands upright in front of the one behind it`, () => {
        const frames = [indexed(64, 128, 1), indexed(64, 128, 2)];
        const spr = spriteOf(...frames);
        const drawTwo = (isFlat: boolean) => () => {
            // Half of the height of 128, so the picture's lower edge lies where its middle would
            // be without an offset.
            SpriteRenderer.offset[1] = -64;
            // The function runs for two pictures, and the first run leaves the second sprite's
            // position behind.
            SpriteRenderer.position.fill(0);
            SpriteRenderer.runWithDepth(true, true, isFlat, () => render(spr, frames[0]));
            SpriteRenderer.position[1] = 1;
            render(spr, frames[1]);
        };
        const upright = drawPass(isBatched, drawTwo(false), ...gameCamera(30));
        // Near its top and just above its feet the front sprite is visible, and below its feet
        // there is nothing.
        expect([pixel(upright, 35, 6), pixel(upright, 35, 33), pixel(upright, 35, 36)]).toEqual([RED, RED, BLACK]);
        // Without the depth correction, the upper part of the front sprite lies behind the other one.
        const flat = drawPass(isBatched, drawTwo(true), ...gameCamera(30));
        expect([pixel(flat, 35, 6), pixel(flat, 35, 33)]).toEqual([GREEN, RED]);
    });
}

/**
 * Five sprites with eight frames each, every second one in true colour. They differ in every value that a sprite can
 * have.
 */
function createCrowd(): CompiledSprite[] {
    // A fixed seed gives the same pixels in every run, so a failure can be repeated. The products
    // stay far below 2 ** 53 and are therefore exact. The first byte is 48271 & 255 = 143.
    let seed = 1;
    const next = () => {
        seed = (seed * 48271) % 0x7fffffff;
        return seed & 255;
    };
    return Array.from({ length: 5 }, (_, n) => {
        const frames = Array.from({ length: 8 }, (_, i) => {
            // The width alternates between 8 and 16, so neighbouring frames differ in size too.
            const frame = indexed(8 << (i & 1), 16, 0);
            // True colour needs four bytes per pixel: the second frame of the second sprite has 16
            // * 16 * 4 = 1024.
            const data = Uint8Array.from({ length: frame.data.length * (n % 2 ? 4 : 1) }, next);
            return { ...frame, type: n % 2, data };
        });
        return spriteOf(...frames);
    });
}

function drawCrowd(crowd: readonly CompiledSprite[]): void {
    for (const [n, spr] of crowd.entries()) {
        for (const [i, frame] of spr.frames.entries()) {
            SpriteRenderer.position.set([n * 0.35 - 0.8, i * 0.25 - 1, n * 0.1]);
            SpriteRenderer.angle = n * 30;
            SpriteRenderer.shadow = 1 - i * 0.05;
            SpriteRenderer.ignoreDepthMinCap = i % 2 === 0;
            // The fourth sprite is half transparent, so its colours also depend on what has been
            // drawn beneath it.
            SpriteRenderer.color.set([1, 0.9, 0.8, n === 3 ? 0.5 : 1]);
            render(spr, frame);
        }
    }
}

test('with the default camera, a monster stands exactly on its cell', () => {
    // The picture is large enough for 35 pixels in each cell.
    const side = 576;
    gl.canvas.width = gl.canvas.height = side;
    // Resizing a canvas does not change the viewport, which would still be 70 pixels wide.
    gl.viewport(0, 0, side, side);
    const files = drawThistleback();
    const spr = upload(new SPR(files.spr).compile());
    const [layer] = new ACT(files.act).actions[0].animations[0].layers;
    const frame = spr.frames[layer.index];
    const position = [150, 90, 3];
    Camera.setTarget({ position });
    Camera.init();
    Camera.update(clock.now());
    const projection = mat4.perspective(mat4.create(), (15 * Math.PI) / 180, 1, 1, 1000);

    gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
    SpriteRenderer.bind3DContext(gl, Camera.modelView, projection, NO_FOG);
    SpriteRenderer.position.set(position);
    SpriteRenderer.offset.set(layer.pos);
    render(spr, frame);
    const { width, height, data } = frame;
    const picture = new Uint8Array(data.length * 4);
    // The layer's position gives the picture's centre, so half of its size leads to the corner.
    // `readPixels` counts y from the bottom while the layer counts downwards, hence the minus
    // below.
    const left = side / 2 + layer.pos[0] - width / 2;
    gl.readPixels(left, side / 2 - layer.pos[1] - height / 2, width, height, gl.RGBA, gl.UNSIGNED_BYTE, picture);

    // Colour 0 is transparent in the sprite, so the black background must show there.
    const expected = Array.from(data, (index) =>
        index ? [...spr.palette!.subarray(index * 4, index * 4 + 3)] : BLACK,
    );
    // Looks up the frame's pixel in the rows read from the bottom: index 0, at the top left, is
    // found in the last row. Each channel may differ by up to 7.
    const isShown = (color: number[], i: number) => {
        const at = ((height - 1 - Math.floor(i / width)) * width + (i % width)) * 4;
        return color.every((value, channel) => Math.abs(value - picture[at + channel]) < 8);
    };
    // An empty frame would match the black background even if nothing had been drawn.
    expect(data.some((index) => index > 0)).toBe(true);
    expect(expected.filter(isShown).length / expected.length).toBeGreaterThan(0.99);
});

test('a batch draws 40 frames of five sprites in one call, and they look the same', () => {
    const crowd = createCrowd();
    // The spies still call the real methods, so they count the draw calls without changing the
    // picture.
    const single = vi.spyOn(gl, 'drawArrays');
    const instanced = vi.spyOn(gl, 'drawArraysInstanced');
    const alone = drawPass(false, () => drawCrowd(crowd), ...gameCamera(10));
    expect([single.mock.calls.length, instanced.mock.calls.length]).toEqual([40, 0]);
    const batched = drawPass(true, () => drawCrowd(crowd), ...gameCamera(10));
    // The counts add up over both passes: the 40 single calls come from the first, and the batch
    // adds just one instanced call.
    expect([single.mock.calls.length, instanced.mock.calls.length]).toEqual([40, 1]);
    // Two empty pictures would also be equal, so more than 4900 of the 14700 colour channels must
    // be lit.
    expect(alone.filter((value, i) => i % 4 < 3 && value > 0).length).toBeGreaterThan(SIDE * SIDE);
    // The two ways use different draw calls, so a rounding difference of one step per channel is
    // accepted.
    expect(largestDifference(alone, batched)).toBeLessThanOrEqual(1);
});

test('after a lost context is restored, the picture is the same', async () => {
    const crowd = createCrowd();
    const before = drawPass(true, () => drawCrowd(crowd), ...gameCamera(10));
    const extension = gl.getExtension('WEBGL_lose_context')!;
    const event = (name: string) => new Promise((done) => gl.canvas.addEventListener(name, done, { once: true }));

    // A browser restores a lost context only if the default action of this event was prevented.
    gl.canvas.addEventListener('webglcontextlost', (lost) => lost.preventDefault());
    const lost = event('webglcontextlost');
    extension.loseContext();
    await lost;
    // The browser can restore the context only after all listeners for its loss have run.
    await new Promise((done) => setTimeout(done));
    // The listener is added before the restore is requested, so the event cannot be missed.
    const restored = event('webglcontextrestored');
    extension.restoreContext();
    await restored;

    startStates();
    SpriteBatch.contextRestored();
    // The textures were lost with the context. Uploading replaces them on the same frames and
    // sprites, whose pixels are still in memory.
    crowd.forEach(upload);
    expect(drawPass(true, () => drawCrowd(crowd), ...gameCamera(10))).toEqual(before);
    expect(
        largestDifference(
            drawPass(false, () => drawCrowd(crowd), ...gameCamera(10)),
            before,
        ),
    ).toBeLessThanOrEqual(1);
});

test('a batch draws shadows first, and each sprite with its own blending and depth settings', () => {
    const frames = [indexed(8, 8, 1), indexed(8, 8, 2), indexed(8, 8, 3)];
    const spr = spriteOf(...frames);
    const picture = drawPass(true, () => {
        // The depth test is off, so only the drawing order and the blending decide the colour.
        SpriteRenderer.runWithDepth(false, false, true, () => {
            render(spr, frames[0], false);
            // This sprite is recorded second but has to be drawn first. It names no blending, so
            // the normal one from the call before still applies.
            SpriteRenderer.shadowQueue = true;
            render(spr, frames[1]);
            SpriteRenderer.shadowQueue = false;
            render(spr, frames[2], true);
        });
    });
    // Green comes first and is covered by opaque red, then blue is added: (255, 0, 0) + (0, 0,
    // 255) = (255, 0, 255). Without the shadow queue, green would have covered the red.
    expect(pixel(picture, 35, 35)).toEqual([255, 0, 255]);
    // The settings from before `runWithDepth` must also be in force in the context once the batch
    // has ended.
    expect([gl.getParameter(gl.DEPTH_TEST), gl.getParameter(gl.DEPTH_WRITEMASK)]).toEqual([true, true]);
});

test('frames keep their pictures when the atlas grows, is full or reuses its layers', () => {
    // The atlas has at most 16 layers, and each of the first 18 frames fills one. The last frame is too wide for any.
    const frames = Array.from({ length: 18 }, (_, i) => indexed(1024, 1024, i + 1));
    frames.push(indexed(2048, 1, 19));
    const spr = spriteOf(...frames);
    const drawRow = (sprite: CompiledSprite) => () => {
        for (const [i, frame] of sprite.frames.entries()) {
            // Cancels the frame's own size: 1024 / 175 * (10 / 1024) is 2 / 35 of a cell, or 2
            // pixels, for frames of any size.
            SpriteRenderer.xSize = (5 * 2) / frame.width;
            SpriteRenderer.ySize = (5 * 2) / frame.height;
            // The sprites stand 3 pixels apart: the first is centred at x = 35 - 30 = 5 and the
            // last, with i = 18, at 59. These are the places that `colors` reads.
            SpriteRenderer.position[0] = (i * 3 - 30) / 35;
            render(sprite, frame);
        }
    };
    const colors = (picture: Uint8Array) => frames.map((_, i) => pixel(picture, i * 3 + 5, 35));
    const expected = frames.map((_, i) => [...PALETTE.subarray((i + 1) * 4).subarray(0, 3)]);
    expect(colors(drawPass(true, drawRow(spr)))).toEqual(expected);
    // The other three of the 19 frames have no place in the atlas, yet their colours above must be
    // right as well.
    expect(frames.filter((frame) => frame._atlas)).toHaveLength(16);

    spr._atlasRelease!();
    // The order is reversed so that a layer still holding its earlier picture would show a wrong
    // colour.
    const successor = spriteOf(...frames.slice(0, 16).reverse());
    // `colors` reads 19 places, but the new sprite has only 16 frames.
    expect(colors(drawPass(true, drawRow(successor))).slice(0, 16)).toEqual(expected.slice(0, 16).reverse());
    expect(successor.frames.every((frame) => frame._atlas)).toBe(true);
});

test('a batch with more palettes than the atlas can hold draws the others from their own textures', () => {
    const sprites = Array.from({ length: 514 }, (_, i) => {
        const sprite = spriteOf(indexed(1, 1, 1));
        // Byte 4 is where colour 1 begins. Splitting the number over red and green keeps all 514
        // colours distinct: sprite 513 gets (1, 2, 77).
        sprite.palette!.set([i & 255, i >> 8, 77], 4);
        // The palette's texture was created with the old colour, so it has to be uploaded again.
        return upload(sprite);
    });
    const draw = () => {
        for (const [i, spr] of sprites.entries()) {
            // Rows of 64 sprites, one pixel each. The half pixels put them on pixel centres:
            // sprite 0 lies at (35 - 31.5, 35 - 3.5) = (3.5, 31.5), which is pixel (3, 31).
            SpriteRenderer.offset.set([(i % 64) - 31.5, Math.floor(i / 64) - 3.5]);
            render(spr, spr.frames[0]);
        }
    };
    // The second pass must look the same although the first has already used the atlas.
    for (let pass = 0; pass < 2; pass++) {
        const picture = drawPass(true, draw);
        const shown = sprites.map((_, i) => pixel(picture, (i % 64) + 3, Math.floor(i / 64) + 31));
        expect(shown).toEqual(sprites.map((_, i) => [i & 255, i >> 8, 77]));
    }
});

test('a canvas shows the sprite mirrored and tinted around its own point', () => {
    const context = document.createElement('canvas').getContext('2d')!;
    const sprite = indexed(4, 2, 1, 1, 2, 2, 0, 1, 2, 2);
    SpriteRenderer.bind2DContext(context, 10, 27);
    expect(SpriteRenderer.is2D).toBe(true);
    Object.assign(SpriteRenderer, { sprite, palette: PALETTE });
    // The negative width mirrors the frame, so its green right half appears on the left.
    SpriteRenderer.size.set([-4, 2]);
    SpriteRenderer.color.set([0.5, 1, 1, 1]);
    SpriteRenderer.render();

    const at = (x: number, y: number) => [...context.getImageData(x, y, 1, 1).data];
    // The point on the canvas is 17.5 pixels above the origin, so the box begins at (8, 8).
    expect([at(8, 8), at(11, 8), at(11, 9)]).toEqual([
        [0, 255, 0, 255],
        [127, 0, 0, 255],
        [0, 0, 0, 0],
    ]);
    expect([at(7, 8), at(12, 8), at(8, 7), at(8, 10)].map(([, , , alpha]) => alpha)).toEqual([0, 0, 0, 0]);

    const picture = document.createElement('canvas');
    expect(SpriteRenderer.renderCanvas(picture)).toBe(true);
    // Binding a scene switches `render` back to it, so a finished picture is then left to the
    // caller.
    SpriteRenderer.bind3DContext(gl, mat4.create(), flatView(), NO_FOG);
    expect(SpriteRenderer.renderCanvas(picture)).toBe(false);
});

test('the ninth colour of a frame replaces the oldest one', () => {
    const cache: TintedFrameCache = new WeakMap();
    const frame = indexed(1, 1, 1);
    const tint = (red: number) => getTintedFrameCanvas(cache, frame, PALETTE, [red, 1, 1, 1]);
    // All eight colours are drawn here, although only the first two canvases are kept for
    // comparison.
    const [first, second] = [tint(1), tint(0.9), ...[0.8, 0.7, 0.6, 0.5, 0.4, 0.3].map(tint)];
    // Finding a colour again does not make it newer, as it is still the one that is replaced next.
    expect(tint(1)).toBe(first);
    tint(0.2);
    expect(tint(0.9)).toBe(second);
    // This check comes last because it draws the first colour again, which in turn replaces
    // another one.
    expect(tint(1)).not.toBe(first);
});
