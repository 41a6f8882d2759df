// Draws pictures of effects on a page of its own: on flat ground, with one character and one monster.
import { clock } from '../../src/core/clock';
import { Client } from '../../src/core/files/Client';
import { MemoryManager } from '../../src/core/files/MemoryManager';
import { GraphicsDevice } from '../../src/core/gl/GraphicsDevice';
import { uploadTexture } from '../../src/core/gl/uploadTexture';
import { WebGL } from '../../src/core/gl/WebGL';
import { EffectPainter } from '../../src/effects/drawing/EffectPainter';
import { FRAGMENT_HEAD, VERTEX_HEAD } from '../../src/effects/drawing/effectShading.glsl';
import { SQUARE } from '../../src/effects/drawing/meshes';
import { prepareDrawing } from '../../src/effects/drawing/prepareDrawing';
import { EffectManager } from '../../src/effects/EffectManager';
import { Entity } from '../../src/entities/Entity';
import { EntityManager } from '../../src/entities/EntityManager';
import { Camera } from '../../src/renderer/camera/Camera';
import { perspective } from '../../src/renderer/camera/sceneMath';
import { addTextures } from '../../src/renderer/files/addTextures';
import { Renderer } from '../../src/renderer/frame/Renderer';
import { WalkGrid } from '../../src/renderer/map/grid/WalkGrid';
import { SpriteRenderer } from '../../src/renderer/sprites/SpriteRenderer';
import { openSampleFiles } from '../testing/createEffectStage';

/** Red, green and blue, 0 to 1. */
const GROUNDS = {
    grass: [0.42, 0.56, 0.27],
    sand: [0.82, 0.71, 0.5],
    stone: [0.5, 0.5, 0.5],
    snow: [0.9, 0.94, 0.98],
    night: [0.08, 0.12, 0.2],
} as const;
export type GroundName = keyof typeof GROUNDS;

const CELLS = 24;
const MIDDLE = 12;
/** The height in pixels of a phone held sideways. The studio's pictures show the middle of its screen. */
const PHONE_HEIGHT = 390;
const FIELD_OF_VIEW = 15;
/**
 * The angle is in degrees. It is given to the camera both as its present and as its final state.
 */
const VIEW = { angle: [230, 0], zoom: 125 };
const DEGREE = Math.PI / 180;
const FOG = { use: false, exist: false, near: 0, far: 1, color: [0, 0, 0] };
/**
 * A scene is filmed in 1500 / 50 = 30 frames. With 5 moments, each picture is chosen from 6 of
 * them.
 */
const STEP_MS = 50;
const LENGTH_MS = 1500;
const NOVICE = 0;
const MONSTER = 1002;
/**
 * The ids of the two figures. Effects are tied to them as owners, and are removed by them after
 * each scene.
 */
export const CASTER = 1;
export const TARGET = 2;

/**
 * Draws the whole ground as one square. The noise gives 0 to 1, which varies the colour between
 * 0.8 and 1.2 times its value, so that effects that distort or tint the ground have something to
 * show against.
 */
const groundPainter = new EffectPainter({
    vertex: `${VERTEX_HEAD}
in vec2 aPosition;
in vec2 aTextureCoord;
void main() {
    gl_Position = project(cellCentre() + vec3(aPosition.x * ${CELLS}.0, 0.0, aPosition.y * ${CELLS}.0), 0.0);
    vTextureCoord = aTextureCoord * ${CELLS / 2}.0;
}`,
    fragment: `${FRAGMENT_HEAD}
void main() { fragColor = vec4(uColor.rgb * (0.8 + 0.4 * texture(uDiffuse, vTextureCoord).r), 1.0); }`,
});

/**
 * The studio's own time in milliseconds. Only rehearse and film move it on, so slow loading or
 * reading of pictures does not use up the time of an effect.
 */
let now = clock.now();
let gl: WebGL2RenderingContext;
let noise: WebGLTexture;
let ground: GroundName = 'grass';

/**
 * Made once and then kept. New noise for each frame would count as a change and hide which pixels
 * belong to the effect.
 */
function createNoise(): WebGLTexture {
    const side = 64;
    const data = Uint8Array.from({ length: side * side * 4 }, () => Math.random() * 255);
    return uploadTexture(gl, { width: side, height: side, data }, { filter: gl.LINEAR, wrap: gl.REPEAT });
}

function drawGround(): void {
    groundPainter.begin(gl, Camera.modelView, Camera.projection, FOG);
    groundPainter.place(gl, [MIDDLE, MIDDLE, 0]);
    const [red, green, blue] = GROUNDS[ground];
    gl.uniform4f(groundPainter.uniform.uColor, red, green, blue, 1);
    gl.bindTexture(gl.TEXTURE_2D, noise);
    groundPainter.draw(gl, SQUARE);
    EffectPainter.end(gl);
}

function drawFrame(): void {
    const { modelView, projection } = Camera;
    // Scenes read this tick to set the start of their effects, so it has to follow the studio's
    // time.
    Renderer.tick = now;
    gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
    drawGround();
    EntityManager.cull();
    // Effects and figures are each drawn in two passes, told apart by the last argument. The order
    // matters because blending mixes a colour with what is already there.
    EffectManager.render(gl, modelView, projection, FOG, now, true);
    EntityManager.render(gl, modelView, projection, FOG, false);
    EffectManager.render(gl, modelView, projection, FOG, now, false);
    EntityManager.render(gl, modelView, projection, FOG, true);
}

function addFigure(GID: number, x: number, fields: object): void {
    EntityManager.add(new Entity({ GID, PosDir: [x, MIDDLE, 6], ...fields }));
}

/**
 * `side` is the width and height of each picture in pixels. With a `sharpness` of 2, everything is drawn twice as large
 * as on the phone.
 */
export async function openStudio(side: number, sharpness: number): Promise<void> {
    // Set before anything is loaded or created, so that the code of the game reads the studio's
    // time from the start.
    clock.now = () => now;
    await openSampleFiles();
    const canvas = Object.assign(document.createElement('canvas'), { width: side, height: side });
    // The buffer is preserved so that a frame can still be read after the browser has shown it.
    gl = WebGL.getContext(canvas, { alpha: false, antialias: true, preserveDrawingBuffer: true });
    gl.enable(gl.BLEND);
    gl.enable(gl.DEPTH_TEST);
    gl.depthFunc(gl.LEQUAL);
    gl.clearColor(0, 0, 0, 1);
    GraphicsDevice.gl = gl;
    Client.addTextures = addTextures;
    Object.assign(Renderer, { width: side, height: side });
    SpriteRenderer.init(gl);
    noise = createNoise();
    const cells = new Float32Array(CELLS * CELLS * 5);
    // Each cell takes five numbers. The first four stay 0, and the fifth, at 4, 9, 14 and so on,
    // holds its type.
    for (let i = 4; i < cells.length; i += 5) cells[i] = WalkGrid.TYPE.WALKABLE;
    WalkGrid.init({ width: CELLS, height: CELLS, cells });

    // The picture is a cutting from the middle of the phone's screen, so its angle has to be
    // narrower. Sizes on the screen go with the tangent, not with the angle itself. A side of 150
    // with sharpness 1 is 0.385 of the height, which turns 15 degrees into about 5.8. Sharpness 2
    // gives about 2.9, and everything looks twice as large.
    const share = side / sharpness / PHONE_HEIGHT;
    const seen = 2 * Math.atan(Math.tan((FIELD_OF_VIEW / 2) * DEGREE) * share);
    perspective(seen / DEGREE, 1, 1, 1000, Camera.projection);
    Camera.setTarget({ position: [MIDDLE, MIDDLE + 1, 0] });
    // Present and final values are equal, so the camera has no movement left that would change the
    // picture between frames.
    Object.assign(Camera, VIEW, { angleFinal: VIEW.angle, zoomFinal: VIEW.zoom, lastTick: 0 });
    Camera.update(now);
    addFigure(CASTER, MIDDLE - 1.5, { job: NOVICE, sex: 1, head: 1 });
    addFigure(TARGET, MIDDLE + 1.5, { job: MONSTER, objecttype: Entity.TYPE_MOB });
    EffectManager.init(gl);
    prepareDrawing(gl);
    await settle();
}

/** Draws until all files have loaded. */
async function settle(): Promise<void> {
    // Drawing may ask for new files, and these for more. Each round notes the number of files,
    // draws, and waits. If 10 files become 14, another round follows, and the loop ends once the
    // number stays the same. Starting at -1 makes sure of one round.
    for (let known = -1; known < MemoryManager.search(/./).length; ) {
        known = MemoryManager.search(/./).length;
        drawFrame();
        // The same function is passed for both callbacks, so that a file that fails does not hold
        // up the studio.
        const files = MemoryManager.search(/./).map((name) => new Promise((end) => MemoryManager.get(name, end, end)));
        await Promise.allSettled(files);
        // A short pause, so that work which follows a loaded file can ask for others before they
        // are counted again.
        await new Promise((resolve) => setTimeout(resolve, 40));
    }
}

function readPicture(): Uint8Array {
    const { width, height } = gl.canvas;
    const pixels = new Uint8Array(width * height * 4);
    gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
    return pixels;
}

/**
 * Both pictures must have the same size. Alpha is not compared.
 */
function countChanges(picture: Uint8Array, empty: Uint8Array): number {
    let changes = 0;
    for (let i = 0; i < picture.length; i += 4) {
        const distance =
            Math.abs(picture[i] - empty[i]) +
            Math.abs(picture[i + 1] - empty[i + 1]) +
            Math.abs(picture[i + 2] - empty[i + 2]);
        // The differences of the three colours are added up. Changes of 15, 20 and 20 make 55 and
        // are ignored, while 30, 20 and 20 make 70 and count.
        if (distance > 60) changes++;
    }
    return changes;
}

/**
 * The picture stays open, and belongs to whoever called film.
 */
export interface Shot {
    readonly picture: ImageBitmap;
    readonly changes: number;
    /** The number of effect objects that drew the picture. */
    readonly parts: number;
}

/** A scene to film. Its effects belong to the two figures, or to the owners in `units`. */
export interface Scene {
    readonly act: () => void;
    readonly units?: readonly number[];
}

function clear({ units = [] }: Scene): void {
    // Effects of an owner that the scene does not name would remain, and show up in the next
    // scene.
    for (const id of [CASTER, TARGET, ...units]) EffectManager.remove(null, id);
}

/** Plays all scenes once, so that their pictures have loaded when they are filmed. */
export async function rehearse(scenes: readonly Scene[]): Promise<void> {
    for (const scene of scenes) {
        scene.act();
        // Six coarse steps are enough here, as the frames serve only to make the effects ask for
        // their files.
        for (let ms = 0; ms < LENGTH_MS; ms += 250) {
            now += 250;
            drawFrame();
        }
        clear(scene);
    }
    // Waits once for the files of all scenes together, instead of after each of them.
    await settle();
}

/** Films a scene in `count` parts. For each, returns the picture on which the effect covers the most pixels. */
export async function film(scene: Scene, on: GroundName, count: number): Promise<Shot[]> {
    ground = on;
    // Gives leftovers of earlier scenes time to run out before the empty picture is taken.
    now += 5000;
    drawFrame();
    // Taken on the new ground and before the scene begins, since each later frame is compared with
    // it.
    const empty = readPicture();
    const start = now;
    scene.act();
    const shots: Shot[] = [];
    for (let i = 0; i < count; i++) {
        let best: Shot | undefined;
        // The ends are reckoned from the start of the scene, so rounding does not add up. With 4
        // parts they lie at 375, 750, 1125 and 1500 ms, and the parts get 8, 7, 8 and 7 frames.
        while (now - start < (LENGTH_MS * (i + 1)) / count) {
            now += STEP_MS;
            drawFrame();
            const changes = countChanges(readPicture(), empty);
            // The first frame of a part is taken even without a change, so an effect that shows
            // nothing still gets its picture. Of equal frames the earlier one stays.
            if (best && changes <= best.changes) continue;
            // Frees the picture that is replaced, instead of leaving its memory to the garbage
            // collector.
            best?.picture.close();
            best = { picture: await createImageBitmap(gl.canvas), changes, parts: EffectManager.mobileStats().active };
        }
        // With more than 30 parts, some are shorter than a step and get no frame. They are left
        // out, so the result can be shorter than the count.
        if (best) shots.push(best);
    }
    clear(scene);
    return shots;
}
