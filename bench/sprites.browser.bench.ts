/*
 * Draws coloured squares through SpriteRenderer and logs how their frame times compare with two
 * yardsticks. The movers come first: one list of positions feeds both renderers, and the two
 * pictures must match before any time is taken. Then the canvas is enlarged and the walkers are
 * drawn, once gathered by EntityComposite and once layer by layer. Both parts go through drawPass,
 * which resets the shared draw call counter, and through measure, which separates script time from
 * the time until the picture is finished.
 */
import { mat4 } from 'gl-matrix';
import { Container, Rectangle, Sprite, Texture, WebGLRenderer } from 'pixi.js';
import { WebGL } from '../src/core/gl/WebGL';
import { EntityComposite } from '../src/entities/drawing/EntityComposite';
import { Entity } from '../src/entities/Entity';
import type { CompiledSprite } from '../src/Loaders/sprites/SPR';
import { createSpriteTextures } from '../src/renderer/files/createSpriteTextures';
import { countDrawCalls } from '../src/renderer/probes/countDrawCalls';
import { SpriteRenderer } from '../src/renderer/sprites/SpriteRenderer';

// Frames full of sprites. Moving sprites are measured beside the same picture drawn by a library for 2D scenes, and
// players beside the same players with their layers drawn one by one.

const WIDTH = 480;
const HEIGHT = 320;
const PIXELS_PER_CELL = 35;
const FRAMES = 400;
const LAYERS = 5;
/** Number of layers with palettes: body and head. Equipment has none. */
const INDEXED_LAYERS = 2;
const STEPS = 8;

const MOVERS = 500;
const KINDS = 30;
const MOVER_SIDE = 16;
const WALKERS = 50;
const WALKER_SIDE = 64;
const DIRECTIONS = 8;
/** Screen pixels along the side of a sprite pixel. */
const PHONE_PIXELS = 2;

const FOG = { use: false, exist: false, near: 0, far: 1, color: [0, 0, 0] };
const VIEW = mat4.create();
const PROJECTION = mat4.create();
// One unit of the projection is 35 picture pixels, so positions in pixels are divided by
// PIXELS_PER_CELL before drawing.
mat4.ortho(PROJECTION, 0, WIDTH / PIXELS_PER_CELL, 0, HEIGHT / PIXELS_PER_CELL, -100, 100);

const canvas = Object.assign(document.createElement('canvas'), { width: WIDTH, height: HEIGHT });
const gl = WebGL.getContext(canvas, { alpha: false, antialias: false });
gl.enable(gl.BLEND);
SpriteRenderer.init(gl);
let draws = 0;
countDrawCalls(gl, () => {
    draws++;
});

/**
 * The yardstick's sheet takes its colours from here too, or the pictures could not match. Red and
 * green stay within a byte without a remainder: the highest values are 220 for layer 4 and 243 for
 * kind 29.
 */
const getColor = (kind: number, layer: number) => [layer * 40 + 60, kind * 7 + 40, (kind * 53 + layer * 90) % 256, 255];

/**
 * Creates a sprite that shows a square. The square is smaller in each further layer, and lies lower in each further
 * frame of the animation.
 */
function createSprite(kind: number, layer: number, side: number): CompiledSprite {
    const isIndexed = layer < INDEXED_LAYERS;
    const color = getColor(kind, layer);
    // The margin grows with the side: layer 4 has a margin of 5 in a sprite of 16 pixels and of 20
    // in one of 64.
    const margin = (layer + 1) * (side / 16);
    const isInside = (at: number) => at >= margin && at < side - margin;
    const frames = Array.from({ length: STEPS }, (_, step) => {
        const data = new Uint8Array(side * side * (isIndexed ? 1 : 4));
        for (let i = 0; i < side * side; i++) {
            // Taking the step off the row moves the square down by that many rows. What would pass
            // the lower edge is cut off: in a sprite of 16 pixels, layer 0 at step 7 starts at row
            // 8 and ends at row 15.
            if (!isInside(i % side) || !isInside(Math.floor(i / side) - step)) continue;
            if (isIndexed) data[i] = 1;
            else data.set(color, i * 4);
        }
        return { type: isIndexed ? 0 : 1, width: side, height: side, originalWidth: side, originalHeight: side, data };
    });
    const palette = new Uint8Array(1024);
    // Byte 4 is where colour 1 starts, the index written into the frames above. Colour 0 stays all
    // zero, for the pixels around the square.
    palette.set(color, 4);
    const indexedCount = isIndexed ? STEPS : 0;
    const sprite = { frames, palette, rgba_index: indexedCount, old_rgba_index: indexedCount };
    createSpriteTextures(gl, sprite);
    return sprite;
}

const createFigures = (count: number, side: number) =>
    Array.from({ length: count }, (_, kind) =>
        Array.from({ length: LAYERS }, (_, layer) => createSprite(kind, layer, side)),
    );

/** Draws one figure as entities do. (x, y) is its middle in pixels from the top left corner of the picture. */
function drawFigure(layers: readonly CompiledSprite[], step: number, x: number, y: number, entity?: Entity): void {
    // These arrays belong to the renderer and are filled in place, so every value a layer depends
    // on must be set again before it is drawn.
    const { position, size, offset, color, image } = SpriteRenderer;
    // For example, x = 70 gives 1.5 and y = 250 gives -2. The comparison of the pictures below
    // would reveal a shift here.
    position[0] = x / PIXELS_PER_CELL - 0.5;
    position[2] = (y - HEIGHT) / PIXELS_PER_CELL;
    for (const sprite of layers) {
        const frame = sprite.frames[step];
        size.fill(frame.width);
        offset.fill(0);
        color.fill(1);
        SpriteRenderer.angle = 0;
        SpriteRenderer.palette = sprite.palette;
        image.texture = frame.texture!;
        image.palette = sprite.texture ?? null;
        image.size.fill(frame.width * 2);
        image.spr = sprite;
        image.frame = frame;
        // Without an entity, as for the movers, the layer is rendered at once. With one, it is
        // rendered here only if capture does not take it.
        if (!entity || !EntityComposite.capture(entity, frame, sprite.palette, offset)) SpriteRenderer.render(false);
    }
}

function drawPass(drawFigures: () => void): void {
    // After a pass, the counter holds the draw calls of that pass alone, including those made
    // while the batch and the composites end.
    draws = 0;
    gl.clear(gl.COLOR_BUFFER_BIT);
    SpriteRenderer.bind3DContext(gl, VIEW, PROJECTION, FOG);
    SpriteRenderer.beginBatch(gl);
    SpriteRenderer.runWithDepth(false, false, true, drawFigures);
    SpriteRenderer.endBatch();
    EntityComposite.endFrame(gl);
    SpriteRenderer.unbind(gl);
}

interface FrameTime {
    readonly scriptMs: number;
    /** Time until the picture is finished. */
    readonly wholeMs: number;
}

function measure(context: WebGL2RenderingContext, draw: () => void): FrameTime {
    const start = performance.now();
    draw();
    const scriptMs = performance.now() - start;
    // Reading a pixel makes the browser wait until the drawing is done. It also keeps unfinished
    // work of this frame out of the next measurement.
    context.readPixels(0, 0, 1, 1, context.RGBA, context.UNSIGNED_BYTE, new Uint8Array(4));
    return { scriptMs, wholeMs: performance.now() - start };
}

/**
 * Sorts the given array in place, so callers pass arrays of their own. Of 400 values it returns
 * the one at index 200.
 */
const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1];

/**
 * Logs the script time of the frames, and their median time as a share of the yardstick's. `compared` says which of the
 * two measured times is compared.
 */
function report(
    name: string,
    frames: readonly FrameTime[],
    others: readonly FrameTime[],
    compared: keyof FrameTime,
    yardstick: string,
): void {
    const scriptMs = frames.map((frame) => frame.scriptMs);
    const [own, other] = [frames, others].map((list) => median(list.map((frame) => frame[compared])));
    const script = `${median(scriptMs).toFixed(2)} ms of script a frame, at most ${Math.max(...scriptMs).toFixed(1)}`;
    console.log(`${name}: ${script}; ${(own / other).toFixed(2)} of ${yardstick}`);
}

const kinds = createFigures(KINDS, MOVER_SIDE);
const movers = Array.from({ length: MOVERS }, (_, i) => ({
    kind: i % KINDS,
    x: (i * 137) % WIDTH,
    y: (i * 71) % HEIGHT,
}));
/**
 * The movers stay at animation step 0, the one step that the yardstick's sheet contains.
 */
const drawMovers = () => {
    for (const { kind, x, y } of movers) drawFigure(kinds[kind], 0, x, y);
};

/** Paints the first animation frame of all figures into one picture. */
function paintSheet(): HTMLCanvasElement {
    const sheet = document.createElement('canvas');
    sheet.width = MOVER_SIDE * LAYERS;
    sheet.height = MOVER_SIDE * KINDS;
    const context = sheet.getContext('2d')!;
    for (let kind = 0; kind < KINDS; kind++) {
        for (let layer = 0; layer < LAYERS; layer++) {
            // Equals the margin in createSprite for a side of 16 pixels, and has to change
            // together with it.
            const margin = layer + 1;
            const side = MOVER_SIDE - margin * 2;
            context.fillStyle = `rgb(${getColor(kind, layer).slice(0, 3)})`;
            context.fillRect(layer * MOVER_SIDE + margin, kind * MOVER_SIDE + margin, side, side);
        }
    }
    return sheet;
}

async function createYardstick() {
    const renderer = new WebGLRenderer();
    await renderer.init({ width: WIDTH, height: HEIGHT, antialias: false });
    const { source } = Texture.from(paintSheet());
    const stage = new Container();
    const containers = movers.map(({ kind }) => {
        // The layers are added from the largest square to the smallest, so that the smaller ones
        // lie on top. Moving the container then moves all five.
        const container = stage.addChild(new Container());
        for (let layer = 0; layer < LAYERS; layer++) {
            const frame = new Rectangle(layer * MOVER_SIDE, kind * MOVER_SIDE, MOVER_SIDE, MOVER_SIDE);
            // The anchor puts the sprite's middle at the container's position, as drawFigure does
            // with (x, y).
            container.addChild(new Sprite({ texture: new Texture({ source, frame }), anchor: 0.5 }));
        }
        return container;
    });
    const draw = () => {
        movers.forEach(({ x, y }, i) => {
            containers[i].position.set(x, y);
        });
        renderer.render(stage);
    };
    return { gl: renderer.gl, draw };
}

function readPicture(context: WebGL2RenderingContext): Uint8Array {
    const pixels = new Uint8Array(WIDTH * HEIGHT * 4);
    context.readPixels(0, 0, WIDTH, HEIGHT, context.RGBA, context.UNSIGNED_BYTE, pixels);
    return pixels;
}

const yardstick = await createYardstick();
// A WebGL picture may be gone once the browser has presented it, so nothing is awaited between a
// drawing and the reading of its pixels.
drawPass(drawMovers);
const picture = readPicture(gl);
yardstick.draw();
/**
 * Counts colour values, not pixels, so one wrong pixel can count up to four times. Differences of
 * up to 3 pass as rounding.
 */
const different = readPicture(yardstick.gl).filter((value, i) => Math.abs(value - picture[i]) > 3).length;
if (different > 0) throw new Error(`The pictures differ in ${different} places`);

function compareMovers(): void {
    const frames: FrameTime[] = [];
    const others: FrameTime[] = [];
    for (let frame = 0; frame < FRAMES; frame++) {
        for (const mover of movers) {
            // Movers of odd kinds go two pixels to the right, the others one. Whole steps keep the
            // sprites on the pixel grid, and both renderers then draw the same positions.
            mover.x = (mover.x + 1 + (mover.kind & 1)) % WIDTH;
            mover.y = (mover.y + 1) % HEIGHT;
        }
        frames.push(measure(gl, () => drawPass(drawMovers)));
        others.push(measure(yardstick.gl, yardstick.draw));
    }
    report(`${MOVERS} moving sprites in ${draws} draw call`, frames, others, 'scriptMs', 'the yardstick');
}

/**
 * Measures players whose animation frames change at different times, and who all turn at once after every
 * `framesPerTurn` frames.
 */
function compareWalkers(name: string, framesPerStep: number, framesPerTurn: number): void {
    const frames: FrameTime[] = [];
    const others: FrameTime[] = [];
    for (let frame = 0; frame < FRAMES; frame++) {
        const turn = Math.floor(frame / framesPerTurn);
        const draw = (isComposed: boolean) => {
            walkers.forEach((entity, i) => {
                // Adding the player's number spreads the changes: with 5 frames a step, 10 of the
                // 50 players change in each frame. Player 4 in frame 7 shows step 2.
                const step = Math.floor((frame + i) / framesPerStep) % STEPS;
                // The yardstick passes the same entity to drawFigure without this call, and relies
                // on capture to decline its layers then.
                if (isComposed) EntityComposite.begin(entity);
                // Ten players stand in a row, 48 pixels apart. Their sprites are 64 pixels wide,
                // so neighbours overlap.
                drawFigure(figures[(i + turn) % DIRECTIONS], step, (i % 10) * 48, Math.floor(i / 10) * 64, entity);
                if (isComposed) EntityComposite.end();
            });
        };
        frames.push(measure(gl, () => drawPass(() => draw(true))));
        others.push(measure(gl, () => drawPass(() => draw(false))));
    }
    report(name, frames, others, 'wholeMs', 'the time for their layers one by one, with the drawing');
}

compareMovers();
// Must follow compareMovers, whose yardstick keeps the smaller size. The projection still spans
// 480 by 320, so the sprites grow with the canvas.
canvas.width = WIDTH * PHONE_PIXELS;
canvas.height = HEIGHT * PHONE_PIXELS;
// The viewport does not follow a canvas that changes its size.
gl.viewport(0, 0, canvas.width, canvas.height);
/**
 * compareWalkers reads these two constants, so it cannot be called before they are set.
 */
const figures = createFigures(DIRECTIONS, WALKER_SIDE);
const walkers = Array.from({ length: WALKERS }, () => new Entity());
// Dividing by infinity gives 0, so the players keep step 0 and never turn.
compareWalkers(`${WALKERS} standing players`, Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY);
compareWalkers(`${WALKERS} walking players`, 5, 60);
