/*
 * Builds a scene of a flat ground and 2,000 model instances once, then times the script part of
 * drawing it. Windmills and other models part ways after parsing: models without an animation are
 * merged into one buffer, the animated ones are added one by one. Untimed frames run until the
 * number of draws shows that the ground and the textures are there, and only then are the measured
 * frames drawn and sorted. The draw counter is set back by each frame, so the closing report
 * speaks of the last one.
 */
import { mat3, mat4 } from 'gl-matrix';
import { Client } from '../src/core/files/Client';
import { GND } from '../src/Loaders/map/GND';
import { RsmModel } from '../src/Loaders/models/RsmModel';
import { GroundRenderer } from '../src/renderer/map/ground/GroundRenderer';
import { AnimatedModelRenderer } from '../src/renderer/map/models/AnimatedModelRenderer';
import { MapModelRenderer } from '../src/renderer/map/models/MapModelRenderer';
import { OccluderFade } from '../src/renderer/map/models/OccluderFade';
import { countDrawCalls } from '../src/renderer/probes/countDrawCalls';
import { describeAnimatedModel } from '../src/worker/map/describeAnimatedModel';
import { mergeStaticModels } from '../src/worker/map/mergeStaticModels';
import { buildFence, buildHut, buildTree, buildWindmill } from '../tools/sample-game/art/land/buildModels';
import { writeGnd } from '../tools/sample-game/writers/writeGnd';
import { writeRsm } from '../tools/sample-game/writers/writeRsm';
import { createColorImage, createTestView } from '../tools/testing/createTestView';

// The script time of a frame that draws the ground and the models of a large map; what the GPU does is left out.

const TILES = 200;
const MODELS = 2000;
const KINDS = 60;
const FRAMES = 400;
const FRAME_MS = 1000 / 60;
const LIMIT_MS = 4;

const BUILDERS = [buildHut, buildTree, buildFence, buildWindmill];
const image = createColorImage('#8a6');

/** Models of many kinds. Each kind has its own textures, and a quarter of the kinds is animated. */
const models = Array.from({ length: KINDS }, (_, kind) => {
    const model = BUILDERS[kind % BUILDERS.length]();
    // The kind's number keeps names apart between kinds made by the same builder: the first
    // texture of kind 0 is "0 0.bmp", that of kind 4 is "4 0.bmp".
    const textures = model.textures.map((_name, i) => `${kind} ${i}.bmp`);
    return Object.assign(new RsmModel(writeRsm({ ...model, textures })), { filename: `${kind}.rsm` });
});
for (let i = 0; i < MODELS; i++) {
    // Both coordinates stay within -200 to 199. Instance 11 gets 407 % 400 - 200 = -193 and 979 %
    // 400 - 200 = -21.
    const position = [((i * 37) % 400) - TILES, 0, ((i * 89) % 400) - TILES] as const;
    models[i % KINDS].createInstance({ position, rotation: [0, i, 0], scale: [0.2, 0.2, 0.2] }, TILES, TILES);
}

function createGround(): GND {
    const side = Array.from({ length: TILES * TILES });
    const bytes = writeGnd({
        width: TILES,
        height: TILES,
        textures: ['grass.bmp'],
        lightmaps: [{ shadow: new Uint8Array(64).fill(255), colour: new Uint8Array(192) }],
        tiles: side.map(() => ({
            u: [0, 1, 0, 1],
            v: [0, 0, 1, 1],
            texture: 0,
            light: 0,
            colour: [255, 255, 255, 255],
        })),
        surfaces: side.map((_, i) => ({ heights: [0, 0, 0, 0], top: i, front: -1, right: -1 })),
    });
    return new GND(bytes);
}

const { gl, fog, light, modelView, fromAbove } = createTestView(20);
const normalMat = mat3.create();
/**
 * Shrinks the world to a twentieth before the view from above applies, so 200 units take the room
 * of 10.
 */
const wide = mat4.scale(mat4.create(), fromAbove, [0.05, 0.05, 0.05]);
let draws = 0;
countDrawCalls(gl, () => {
    draws++;
});

function drawFrame(tick: number): number {
    draws = 0;
    const start = performance.now();
    GroundRenderer.render(gl, modelView, wide, normalMat, fog, light);
    OccluderFade.beginFrame(gl, modelView, tick);
    MapModelRenderer.render(gl, modelView, wide, normalMat, fog, light);
    AnimatedModelRenderer.render(gl, modelView, wide, normalMat, fog, light, tick);
    // Read before the wait below, which would otherwise count as script time.
    const elapsedMs = performance.now() - start;
    // Waits for the GPU, which would otherwise hold up the next frame.
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
    return elapsedMs;
}

// Answers each request at once with the same image, before the call returns, so no game files are
// needed.
Client.loadFile = (_name, onload) => {
    onload?.(image as never);
    return undefined;
};
GroundRenderer.init(gl, { ...createGround().compile(0, 0), textures: [image] });
const { buffer, runs } = mergeStaticModels(
    models.filter((model) => !model.hasAnimation()),
    () => {},
);
MapModelRenderer.init(gl, { buffer, infos: runs.map((run) => ({ ...run, texture: image })) });
for (const model of models.filter((each) => each.hasAnimation())) {
    AnimatedModelRenderer.add(gl, describeAnimatedModel(model));
}

const textureCount = models.reduce((sum, model) => sum + model.textures.length, 0);
const start = Date.now();
// One draw is expected for the ground and one for each texture. The timeout lets pending work
// finish between frames. If a renderer came to draw several textures in one call, this count would
// not be reached and the loop would not end.
for (drawFrame(start); draws < textureCount + 1; drawFrame(start)) await new Promise((resolve) => setTimeout(resolve));

const times = Array.from({ length: FRAMES }, (_, frame) => drawFrame(start + frame * FRAME_MS)).sort((a, b) => a - b);
/**
 * Index 380 of the 400 sorted times, so 19 frames took at least as long.
 */
const slowMs = times[Math.floor(FRAMES * 0.95)];
console.log(
    `map frame: ${times[FRAMES >> 1].toFixed(2)} ms of script, ${slowMs.toFixed(2)} ms in a slow one (at most ${LIMIT_MS})`,
);
console.log(`${draws - 1} draws for the ${textureCount} textures of ${KINDS} kinds of model, ${MODELS} models in all`);
