import { clock } from '../src/core/clock';
import { Client } from '../src/core/files/Client';
import { WebGL } from '../src/core/gl/WebGL';
import { getBodyPath, getHeadPath } from '../src/db/lookups/looks/bodyPaths';
import { Entity } from '../src/entities/Entity';
import { EntityManager } from '../src/entities/EntityManager';
import { GR2ModelRenderer } from '../src/entities/gr2/GR2ModelRenderer';
import type { ModelLight } from '../src/entities/gr2/ModelPainter';
import { ACT } from '../src/Loaders/sprites/ACT';
import { SPR } from '../src/Loaders/sprites/SPR';
import { Camera } from '../src/renderer/camera/Camera';
import { perspective } from '../src/renderer/camera/sceneMath';
import { createSpriteTextures } from '../src/renderer/files/createSpriteTextures';
import { Renderer } from '../src/renderer/frame/Renderer';
import { WalkGrid } from '../src/renderer/map/grid/WalkGrid';
import { SpriteRenderer } from '../src/renderer/sprites/SpriteRenderer';
import { drawNoviceBody, drawNoviceHead } from '../tools/sample-game/art/figures/drawNovice';
import { drawThistleback } from '../tools/sample-game/art/figures/drawThistleback';
import { findHairStyle } from '../tools/sample-game/art/figures/noviceHead';
import type { SpriteFiles } from '../tools/sample-game/art/figures/SpriteBook';
import { paintShadow } from '../tools/sample-game/art/paintInterface';
import { gr2Files } from '../tools/sample-game/gr2/gr2Files';
import { writeAct } from '../tools/sample-game/writers/writeAct';
import { writeSpr } from '../tools/sample-game/writers/writeSpr';

// Measures the script time and the memory that the entities take in a frame, without the map and the GPU, while a crowd
// of players walks about with names and life bars. Both should grow no faster than the crowd. Then compares treasure
// boxes, which are 3D models, with as many monsters that are sprites.

const SIDE = 60;
/**
 * Cells are chosen from 20 to 39 in both directions, around the camera's target at 30, 30.
 */
const MARGIN = 20;
const CROWDS = [50, 100, 200];
const FRAME_MS = 1000 / 60;
const BLOCKS = 10;
const FRAMES_PER_BLOCK = 30;
/** The browser updates its memory figure only this often. */
const MEMORY_INTERVAL_MS = 60;
const SCREEN = { width: 960, height: 640 };
const FOG = { use: false, exist: false, near: 0, far: 1, color: [0, 0, 0] };
const NOVICE = 0;
const MALE = 1;
const HAIR = 1;
const MONSTER = 1002;
const TREASURE_BOX = 1324;
const MONSTERS = 100;
const LIGHT: ModelLight = { direction: [0, -1, 0] };

let now = clock.now();
// Walking and animation now follow the number of frames drawn, not the real time, so a slow
// machine goes through the same steps of time as a fast one.
clock.now = () => now;

const gl = WebGL.getContext(Object.assign(document.createElement('canvas'), SCREEN));
gl.enable(gl.BLEND);
gl.enable(gl.DEPTH_TEST);
gl.depthFunc(gl.LEQUAL);
// Drawing is left out, because software drawing would slow down the script.
gl.drawArraysInstanced = gl.drawElements = () => {};
SpriteRenderer.init(gl);
Object.assign(Renderer, SCREEN);
perspective(15, SCREEN.width / SCREEN.height, 1, 1000, Camera.projection);
Camera.setTarget({ position: [SIDE / 2, SIDE / 2, 0] });
Camera.init();

const files = new Map<string, unknown>();
/**
 * Compiles the sprite and its actions in advance and stores them under the path with each ending,
 * as `Client.loadFile` looks them up below. No loading or parsing falls into the measured frames.
 */
function addSprite(path: string | null, { spr, act }: SpriteFiles): void {
    const sprite = new SPR(spr).compile();
    createSpriteTextures(gl, sprite);
    files.set(`${path}.spr`, sprite);
    files.set(`${path}.act`, new ACT(act).compile());
}
addSprite(getBodyPath(NOVICE, MALE), drawNoviceBody());
addSprite(getHeadPath(HAIR, NOVICE, MALE, false), drawNoviceHead(findHairStyle(2, MALE)));
addSprite(getBodyPath(MONSTER, MALE), drawThistleback());
addSprite('data/sprite/shadow', {
    spr: writeSpr({ indexed: [], trueColour: [paintShadow()], palette: new Uint8Array(1024) }),
    act: writeAct({ actions: [{ frames: [{ layers: [{ x: 0, y: 0, frame: 0, trueColour: true }] }] }] }),
});
// Answers at once, through the callback as well as the return value. For an unknown name it
// returns undefined and doesn't call `onload`.
Client.loadFile = (name, onload) => {
    const file = files.get(name) as never;
    if (file) onload?.(file);
    return file;
};

/**
 * The keys get forward slashes, and the lookup puts the requested name in lower case. The copy
 * made by `slice` has a buffer of its own that holds just this file's bytes. A name that isn't
 * found yields an empty buffer.
 */
const models = new Map(gr2Files().map(([name, bytes]) => [name.replaceAll('\\', '/'), bytes.slice().buffer]));
Client.getFile = (name, onload) => void onload?.(models.get(name.toLowerCase()) ?? new ArrayBuffer(0));

/**
 * Each cell takes five numbers, and the fifth is its type, hence the indices 4, 9, 14 and so on.
 * The other four stay 0, which makes the ground flat.
 */
const cells = new Float32Array(SIDE * SIDE * 5);
for (let i = 4; i < cells.length; i += 5) cells[i] = WalkGrid.TYPE.WALKABLE;
WalkGrid.init({ width: SIDE, height: SIDE, cells });

/** Chooses the x or y of a random cell on the screen. */
const chooseCell = () => MARGIN + Math.floor(Math.random() * (SIDE - 2 * MARGIN));

/**
 * Starts from where the player stands now. Together with `onWalkEnd` this forms an endless chain:
 * the end of one walk starts the next, so the crowd keeps moving however many frames are drawn.
 */
function walkOn(player: Entity): void {
    const [x, y] = player.position;
    player.walkTo(x, y, chooseCell(), chooseCell());
}

function addPlayer(GID: number): void {
    const place = [chooseCell(), chooseCell(), 0];
    const player = new Entity({ GID, job: NOVICE, sex: MALE, head: HAIR, name: `Player ${GID}`, PosDir: place });
    // Life runs from 30 to 49 out of 50, so no bar is full or empty: player 37 has 30 + 17 = 47.
    Object.assign(player.life, { hp: 30 + (GID % 20), hp_max: 50 });
    player.life.update();
    player.display.add();
    player.onWalkEnd = () => walkOn(player);
    EntityManager.add(player);
    walkOn(player);
}

/**
 * Takes the job first and returns a function of the GID alone, the form that `measureCrowd`
 * expects. Unlike the players, these monsters are given no walk.
 */
const addMonster = (job: number) => (GID: number) =>
    EntityManager.add(new Entity({ GID, job, objecttype: Entity.TYPE_MOB, PosDir: [chooseCell(), chooseCell(), 0] }));

/**
 * Moves the clock on and clears the canvas before the timing starts. The entities are culled
 * first, then the 3D models are rendered, then `EntityManager.render` runs twice, with its last
 * argument false and then true.
 */
function drawFrame(): number {
    now += FRAME_MS;
    gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
    const start = performance.now();
    EntityManager.cull();
    GR2ModelRenderer.render(gl, Camera.modelView, Camera.projection, Camera.normalMat, FOG, LIGHT, now);
    EntityManager.render(gl, Camera.modelView, Camera.projection, FOG, false);
    EntityManager.render(gl, Camera.modelView, Camera.projection, FOG, true);
    EntityManager.intersect();
    return performance.now() - start;
}

const pause = (delayMs: number) => new Promise((resolve) => setTimeout(resolve, delayMs));
/**
 * Sorts the given array in place, so its order in time is lost afterwards.
 */
const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1];

async function readUsedBytes(): Promise<number> {
    // Without this wait, the figure could date from before the frames that have just been drawn.
    await pause(MEMORY_INTERVAL_MS);
    return (performance as unknown as { memory: { usedJSHeapSize: number } }).memory.usedJSHeapSize;
}

/** Measures the script time in milliseconds and the memory in bytes for a frame with this many players. */
async function measureCrowd(size: number, add: (GID: number) => void = addPlayer) {
    // Empties the world first, so that the crowds don't add up. The GIDs then run from 1 to `size`
    // again.
    EntityManager.free();
    for (let GID = 1; GID <= size; GID++) add(GID);
    const times: number[] = [];
    const bytes: number[] = [];
    for (let block = 0; block < BLOCKS; block++) {
        const before = await readUsedBytes();
        for (let frame = 0; frame < FRAMES_PER_BLOCK; frame++) times.push(drawFrame());
        // A garbage collection within a block makes this difference too small or even negative.
        // The median of the ten blocks keeps a few such blocks from spoiling the result.
        bytes.push(((await readUsedBytes()) - before) / FRAMES_PER_BLOCK);
    }
    // Uses the last 150 of the 300 frames, when the script has warmed up. This must come before
    // `median(times)`, which sorts the array: afterwards, the slice would hold the slowest frames
    // instead of the latest.
    const meanMs = times.slice(-FRAMES_PER_BLOCK * 5).reduce((sum, time) => sum + time) / (FRAMES_PER_BLOCK * 5);
    return { meanMs, frameMs: median(times), frameBytes: median(bytes) };
}

await pause(0);
Camera.zoom = Camera.zoomFinal = 125;
Camera.update(now);
// A first run that doesn't count, while the browser still compiles the script.
await measureCrowd(CROWDS[0]);
let yardstickMs = 0;
for (const size of CROWDS) {
    const { frameMs, frameBytes } = await measureCrowd(size);
    const playerMs = frameMs / size;
    // Only the first crowd sets the yardstick, so its own factor is 1.00. If 50 players took 2 ms
    // and 100 took 5 ms, each would cost 0.04 and then 0.05 ms, and the second factor would be
    // 1.25.
    yardstickMs ||= playerMs;
    console.log(
        `${size} players: ${frameMs.toFixed(1)} ms of script a frame, for each ${(playerMs / yardstickMs).toFixed(2)} ×`,
        `what it is among ${CROWDS[0]}; ${(frameBytes / 1024).toFixed(0)} KB allocated`,
    );
}

// A frame with these monsters takes less time than a step of the browser's clock, so the mean of many is compared.
const sprites = await measureCrowd(MONSTERS, addMonster(MONSTER));
const boxes = await measureCrowd(MONSTERS, addMonster(TREASURE_BOX));
// Looks at the last box added, whose GID equals the size of the crowd. Boxes whose model didn't
// load would cost almost nothing and give a misleadingly good ratio, so the run fails instead.
if (!EntityManager.get(MONSTERS)?.gr2Model?.screenRect) throw new Error('The boxes were not drawn');
console.log(
    `${MONSTERS} boxes in step: ${(boxes.meanMs / sprites.meanMs).toFixed(2)} × the script of as many monster sprites`,
    `(${boxes.meanMs.toFixed(2)} ms); ${(boxes.frameBytes / 1024).toFixed(0)} KB allocated against ${(sprites.frameBytes / 1024).toFixed(0)}`,
);
