import { clock } from '../src/core/clock';
import { Client } from '../src/core/files/Client';
import { Thread } from '../src/core/files/Thread';
import { ConfigStore } from '../src/core/state/ConfigStore';
import { PACKETVER } from '../src/core/state/PACKETVER';
import { DBManager } from '../src/db/DBManager';
import { Damage } from '../src/effects/damage/Damage';
import { EffectManager } from '../src/effects/EffectManager';
import { EntityHandlers } from '../src/engine/handlers/units/EntityHandlers';
import { EntityManager } from '../src/entities/EntityManager';
import type { GameSocket } from '../src/network/GameSocket';
import { NetworkManager } from '../src/network/NetworkManager';
import { PacketLengthTable } from '../src/network/PacketLengthTable';
import { Camera } from '../src/renderer/camera/Camera';
import { Renderer } from '../src/renderer/frame/Renderer';
import { TickTimers } from '../src/renderer/frame/TickTimers';
import { WalkGrid } from '../src/renderer/map/grid/WalkGrid';
import { SpriteRenderer } from '../src/renderer/sprites/SpriteRenderer';
import { UIVersionSelector } from '../src/ui/window/UIVersionSelector';
import { ByteWriter } from '../tools/sample-game/writers/ByteWriter';

// The script time of a frame in which 200 units enter, walk and fight by packets that arrive as bytes, against a frame
// that draws the same units without packets: walking and striking as much, or standing still. Each unit does something
// once a second. The sample game gives sprites and effects.

const UNITS = 200;
const SIDE = 60;
const MARGIN = 22;
const FRAMES_A_SECOND = 60;
const ROUNDS = 9;
const CLIENT_DATE = 20_250_716;
const FOG = { use: false, exist: false, near: 0, far: 1, color: [0, 0, 0] };
const PLAYER = { type: 0, job: 0 };
const MONSTER = { type: 5, job: 1002 };

type Cell = readonly [x: number, y: number];

const pause = (delayMs: number) => new Promise((resolve) => setTimeout(resolve, delayMs));
const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1];
const choose = (count: number) => Math.floor(Math.random() * count);
const chooseCell = (): Cell => [MARGIN + choose(SIDE - 2 * MARGIN), MARGIN + choose(SIDE - 2 * MARGIN)];
/** Packs bits with the highest byte first, as packets hold cells. */
const pack = (bits: number, count: number) =>
    Uint8Array.from({ length: count }, (_, i) => Math.floor(bits / 256 ** (count - 1 - i)) % 256);

function writeEntry(id: number): Uint8Array {
    const { type, job } = id % 2 ? PLAYER : MONSTER;
    const [x, y] = chooseCell();
    const w = new ByteWriter().u16(0x09ff).u16(108).u8(type).u32(id).u32(id).u16(150).zeros(8);
    w.u16(job).u16(1).zeros(34).u8(0).u8(1); // hair, then sex after the equipment
    w.bytes(pack(x * 2 ** 14 + y * 2 ** 4, 3)).zeros(18);
    return w.text(`Unit ${id}`, 24).finish();
}

function writeWalk(id: number): Uint8Array {
    const [x, y] = Array.from(EntityManager.get(id)?.position ?? [], Math.round);
    const [toX, toY] = chooseCell();
    const cells = x * 2 ** 30 + y * 2 ** 20 + toX * 2 ** 10 + toY;
    return new ByteWriter().u16(0x0086).u32(id).bytes(pack(cells, 5)).u8(0).u32(0).finish();
}

function writeAttack(id: number): Uint8Array {
    const w = new ByteWriter()
        .u16(0x08c8)
        .u32(id)
        .u32(1 + choose(UNITS));
    return w.u32(0).u32(432).u32(288).u32(choose(500)).u8(0).u16(1).u8(0).u32(0).finish();
}

/** Writes what a unit does: one action of twenty is a teleport, seven are attacks, the others are walks. */
function writeDeed(id: number): Uint8Array[] {
    const lot = choose(20);
    if (lot === 0) return [new ByteWriter().u16(0x0080).u32(id).u8(3).finish(), writeEntry(id)];
    return [lot <= 7 ? writeAttack(id) : writeWalk(id)];
}

/**
 * Moves a unit in the same way but without packets. So there are no new units, damage numbers, effects or flinching.
 */
function moveDirectly(id: number): void {
    const unit = EntityManager.get(id);
    if (!unit) return;
    const { ATTACK, READYFIGHT } = unit.ACTION;
    if (choose(20) < 7) unit.setAction({ action: ATTACK, next: { action: READYFIGHT, repeat: true } });
    else unit.walkTo(unit.position[0], unit.position[1], ...chooseCell());
}

const { log } = console;
console.log = () => {};
ConfigStore.set('loadLua', true);
PACKETVER.value = CLIENT_DATE;
Renderer.init();
await new Promise((resolve) => {
    Thread.hook('THREAD_READY', resolve);
    Thread.init();
});
await new Promise((resolve, reject) => {
    Client.onFilesLoaded = resolve;
    Client.init([]).catch(reject);
});
await new Promise<void>((resolve) => {
    DBManager.onReady = resolve;
    DBManager.init();
});
await Promise.all([DBManager.lazyInit(), PacketLengthTable.loading]);

const gl = Renderer.getContext() as WebGL2RenderingContext;
// Drawing is left out, because software drawing would slow down the script.
gl.drawArraysInstanced = gl.drawArrays = gl.drawElements = () => {};
for (const renderer of [SpriteRenderer, Damage, EffectManager]) renderer.init(gl);
const cells = new Float32Array(SIDE * SIDE * 5).map((_, i) => (i % 5 === 4 ? WalkGrid.TYPE.WALKABLE : 0));
WalkGrid.init({ width: SIDE, height: SIDE, cells });
Camera.setTarget({ position: [SIDE / 2, SIDE / 2, 0] });
Camera.init();

const socket: GameSocket = { connected: true, send() {}, close() {} };
NetworkManager.setSocketFactory(() => socket);
NetworkManager.connect('127.0.0.1', 0, () => {});
socket.onComplete?.(true);
UIVersionSelector.selectAll();
EntityHandlers.init();

let now = clock.now();
clock.now = () => now;

function runFrame(packets: readonly Uint8Array[]): number {
    const { modelView, projection } = Camera;
    now += 1000 / FRAMES_A_SECOND;
    Renderer.tick = now;
    const start = performance.now();
    for (const packet of packets) socket.onMessage?.(packet as Uint8Array<ArrayBuffer>);
    TickTimers.process(now);
    Camera.update(now);
    EntityManager.cull();
    EffectManager.render(gl, modelView, projection, FOG, now, true);
    EntityManager.render(gl, modelView, projection, FOG, false);
    EntityManager.render(gl, modelView, projection, FOG, true);
    EffectManager.render(gl, modelView, projection, FOG, now, false);
    Damage.render(gl, modelView, projection, FOG, now);
    return performance.now() - start;
}

const ids = Array.from({ length: UNITS }, (_, i) => i + 1);

/** The mean time of the frames of one second. */
async function runSecond(crowd: 'packets' | 'moving' | 'standing'): Promise<number> {
    let sumMs = 0;
    for (let frame = 0; frame < FRAMES_A_SECOND; frame++) {
        const actors = ids.filter((id) => id % FRAMES_A_SECOND === frame);
        if (crowd === 'moving') actors.forEach(moveDirectly);
        sumMs += runFrame(crowd === 'packets' ? actors.flatMap(writeDeed) : []);
        await pause(0);
    }
    return sumMs / FRAMES_A_SECOND;
}

/** Measures one second, after earlier actions have ended and an unmeasured second has filled the scene. */
async function measure(crowd: Parameters<typeof runSecond>[0]): Promise<number> {
    now += 10_000;
    await runSecond(crowd);
    return runSecond(crowd);
}

runFrame(ids.map(writeEntry));
// Waits until the files have loaded and the browser has compiled the script.
while (Damage.mobileStats().numbers === 0) await runSecond('packets');
await runSecond('packets');

const rounds: Record<'packets' | 'moving' | 'standing', number>[] = [];
while (rounds.length < ROUNDS) {
    rounds.push({
        packets: await measure('packets'),
        moving: await measure('moving'),
        standing: await measure('standing'),
    });
}
if (ids.some((id) => !EntityManager.get(id)?.files.body.spr)) throw new Error('Not all units are on the map');
const against = (crowd: 'moving' | 'standing') =>
    median(rounds.map((round) => round.packets / round[crowd])).toFixed(2);
log(
    `${UNITS} units by packets: ${median(rounds.map(({ packets }) => packets)).toFixed(1)} ms of script a frame,`,
    `${against('moving')} × drawing them moving without packets, ${against('standing')} × drawing them standing`,
);
