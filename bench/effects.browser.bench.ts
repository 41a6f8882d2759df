/*
 * Compares script times in two pairs, drawn on the same stage with the same pictures. Both effects
 * are entered in `EffectTable` under made-up names and started through `spam`, once their textures
 * have loaded. `compare` takes both halves of a pair in turn, averages them over a sample, and
 * prints the medians and their ratio. The sparks are started once and stay alive through their
 * whole comparison, while the spikes are removed and started again for each measurement.
 */
import { EffectStore } from '../src/effects/drawing/EffectStore';
import { ORDINARY } from '../src/effects/drawing/textureStyles';
import { EffectManager } from '../src/effects/EffectManager';
import type { Part3D, QuadHornPart } from '../src/effects/EffectPart';
import { EffectTable } from '../src/effects/table/EffectTable';
import { resetSprite } from '../src/renderer/map/weather/resetSprite';
import { SpriteRenderer } from '../src/renderer/sprites/SpriteRenderer';
import { createEffectStage, openSampleFiles, STAGE_MIDDLE, STAGE_START } from '../tools/testing/createEffectStage';

// The script time of frames full of effects. Sparks are compared with the same number of bare sprites, and the frame in
// which a field of spikes appears is compared with the next one, which only draws it.

const SPARKS = 500;
const SPIKES = 240;
const SAMPLES = 40;
const OWNER = 'bench';
/** Several frames are measured together, because the page's clock is too coarse for one. */
const FRAMES_PER_SAMPLE = 10;

/**
 * The duration must outlast the comparison: 40 samples of 10 frames, 16 ms apart, take 6400 ms of
 * the stage's time. If the sparks ended earlier, the later frames would be empty.
 */
const SPARK: Part3D = {
    type: '3D',
    file: 'effect/pok3.tga',
    duplicate: SPARKS,
    timeBetweenDupli: 0,
    duration: 20_000,
    blendMode: 2,
    posxRandDiff: 4,
    posyRandDiff: 4,
    poszEnd: 3,
    sizeStart: 10,
    sizeEnd: 4,
    sizeSmooth: true,
    fadeIn: true,
    fadeOut: true,
};
/**
 * With no time between the duplicates, all spikes appear in the same frame. They live for 670 ms,
 * so they are still there in both measured frames, at 100 and 116 ms.
 */
const SPIKE: QuadHornPart = {
    type: 'QuadHorn',
    textureFile: 'effect/ice.tga',
    duplicate: SPIKES,
    timeBetweenDupli: 0,
    duration: 670,
    height: [0.2, 0.4],
    bottomSize: [0.06, 0.1],
    offsetX: [-4, 4],
    offsetY: [-4, 4],
    rotateX: [-15, 15],
    rotateY: [0, 360],
    animation: 4,
    blendMode: 8,
};

await openSampleFiles();
const stage = createEffectStage();
const { gl } = stage;
const pictures = [SPARK.file, SPIKE.textureFile].map((file) =>
    EffectStore.texture(gl, `data/texture/${file}`, ORDINARY),
);
// A failed picture ends the waiting too. Otherwise a missing file would keep this loop running
// forever.
while (pictures.some(({ texture, hasFailed }) => !texture && !hasFailed)) await new Promise(requestAnimationFrame);
if (pictures.some(({ hasFailed }) => hasFailed)) throw new Error('The sample game has not been built');
Object.assign(EffectTable, { sparks: [SPARK], spikes: [SPIKE] });

const spam = (effectId: string) =>
    EffectManager.spam({ effectId, ownerAID: OWNER, position: STAGE_MIDDLE, startTick: STAGE_START });
const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1];

/** Measures drawing, then waits until the picture is finished, so that the next frame isn't slowed down. */
function measure(draw: () => void): number {
    const start = performance.now();
    draw();
    const scriptMs = performance.now() - start;
    stage.colorAt(0, 0);
    return scriptMs;
}

/** Compares an effect with a yardstick. `measureBoth` returns the time of each. */
function compare(name: string, yardstick: string, measureBoth: () => [number, number]): void {
    // Takes the mean within each sample first, which evens out the coarse clock, and then the
    // median of the samples, which drops outliers such as a garbage collection.
    const samples = Array.from({ length: SAMPLES }, () => {
        const frames = Array.from({ length: FRAMES_PER_SAMPLE }, measureBoth);
        return [0, 1].map((i) => frames.reduce((sum, frame) => sum + frame[i], 0) / FRAMES_PER_SAMPLE);
    });
    const [own, other] = [0, 1].map((i) => median(samples.map((sample) => sample[i])));
    console.log(`${name}: ${own.toFixed(2)} ms of script a frame; ${(own / other).toFixed(2)} of ${yardstick}`);
}

/**
 * Spreads the sprites by remainders, so each run draws the same picture. Sprite 100 stands at x =
 * 4 + 8 / 3, y = 4 + 5 / 3 and height 1. The fields of `SpriteRenderer` are shared, so they are
 * filled in again before each `render`.
 */
function drawBareSprites(): void {
    const { position, size, color, image } = SpriteRenderer;
    for (let i = 0; i < SPARKS; i++) {
        position[0] = 4 + (i % 23) / 3;
        position[1] = 4 + (i % 19) / 3;
        position[2] = i % 3;
        size[0] = size[1] = 7;
        color[3] = 0.8;
        image.texture = pictures[0].texture;
        SpriteRenderer.zIndex = 0;
        SpriteRenderer.render(true);
    }
}

function drawBareFrame(): void {
    stage.clear();
    SpriteRenderer.bind3DContext(gl, stage.modelView, stage.projection, stage.fog);
    resetSprite();
    SpriteRenderer.beginBatch(gl);
    SpriteRenderer.runWithDepth(true, false, false, drawBareSprites);
    SpriteRenderer.endBatch();
    SpriteRenderer.unbind(gl);
}

spam('sparks');
let now = 0;
compare(`${SPARKS} live 3D parts`, 'as many plain sprites', () => {
    // Each call moves the time on by one frame, so the sparks move and fade as in the game,
    // instead of being drawn in the same state again.
    now += 16;
    return [measure(() => stage.frameAt(now)), measure(drawBareFrame)];
});

compare(`the start of ${SPIKES} spikes`, 'a frame that only draws them', () => {
    // The spikes of the previous call must go first, or they would pile up and slow both frames.
    // The removal names only the owner, which the sparks of the first comparison share.
    EffectManager.remove(null, OWNER);
    const startMs = measure(() => {
        spam('spikes');
        stage.frameAt(100);
    });
    // The start has to be measured before this frame, which draws the same spikes 16 ms later
    // without creating them.
    return [startMs, measure(() => stage.frameAt(116))];
});
