// Feeds damaged copies of the sample game's files to their readers. For a longer or another run:
//     DAMAGED_COPIES=20000 DAMAGE_SEED=7 npx vitest run tools/damagedFiles.test.ts

import { runInNewContext } from 'node:vm';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { errorText } from '../src/core/errorText';
import { readGif } from '../src/core/images/readGif';
import { Targa } from '../src/core/images/Targa';
import { LuaVM } from '../src/db/lua/machine/LuaVM';
import { rewriteLuaChunk } from '../src/db/lua/machine/rewriteLuaChunk';
import { poseAt } from '../src/Loaders/gr2/animation/poseAt';
import { GR2Loader } from '../src/Loaders/gr2/GR2Loader';
import { GAT } from '../src/Loaders/map/GAT';
import { GND } from '../src/Loaders/map/GND';
import { RSW } from '../src/Loaders/map/RSW';
import { RsmModel } from '../src/Loaders/models/RsmModel';
import { ACT } from '../src/Loaders/sprites/ACT';
import { SPR } from '../src/Loaders/sprites/SPR';
import { STR } from '../src/Loaders/sprites/STR';
import { ReplayParser } from '../src/replay/ReplayParser';
import { DPK } from '../src/worker/archive/DPK';
import { paintMaterials } from './sample-game/gr2/Carving';
import { buildTreasureBox } from './sample-game/gr2/gr2Files';
import { writeGr2Model } from './sample-game/gr2/writeGr2Model';
import { sampleArchiveFiles } from './sample-game/sampleArchiveFiles';
import { sampleGameFiles } from './sample-game/sampleGameFiles';
import { sampleRecording } from './sample-game/sampleRecording';
import { writeDpk } from './sample-game/writers/writeDpk';
import { createMemoryFile, installFileReaderSync } from './syncFile';
import { gifFixture } from './testing/gifFixture';

/** Number of damaged copies for each reader. */
const COPIES = Number(process.env.DAMAGED_COPIES ?? 50);
const SEED = Number(process.env.DAMAGE_SEED ?? 1);
/** Time after which a reader counts as hanging. It needs a few milliseconds for an undamaged file. */
const HANG_MS = 20_000;
const MAX_ALLOCATED_BYTES = 64 * 2 ** 20;
/** Much of the damage is done in this part of a file, because most counts and sizes stand at the start. */
const HEAD_BYTES = 64;
const TELLING_NUMBERS = [0, 1, 0xff, 0x7fff, 0xffff, 0x10000, 0xffffff, 0x7fffffff, 0x80000000, 0xffffffff];

type Bytes = Uint8Array<ArrayBuffer>;

function readSprite(bytes: Bytes): unknown {
    const sprite = new SPR(bytes);
    const indexed = sprite.compile();
    sprite.switchToRGBA();
    return [indexed, sprite.compile()];
}

function readModel(bytes: Bytes): unknown {
    const model = new RsmModel(bytes);
    model.createInstance({ position: [0, 0, 0], rotation: [0, 0, 0], scale: [1, 1, 1] }, 1, 1);
    return [model.compile(), model.compileAtFrame(1)];
}

function readAnimatedModel(bytes: Bytes): unknown {
    return poseAt(new GR2Loader(bytes).parsed, 0, 0.3);
}

function readTarga(bytes: Bytes): unknown {
    const targa = new Targa();
    targa.load(bytes);
    return targa.getImageData({ data: new Uint8ClampedArray(targa.header.width * targa.header.height * 4) });
}

function readArchive(bytes: Bytes): Promise<unknown> {
    const archive = new DPK();
    archive.load(createMemoryFile('data.dpk', bytes));
    const entries = archive.table.data.split('\0').flatMap((name) => archive.search(name) ?? []);
    return Promise.all(entries.map((entry) => archive.readEntry(entry)));
}

/** The errors that the GR2 reader may report. Its parts word them differently. */
const GR2_ERROR =
    /gr2|^section \d|^unsupported compression|^cross-endian|tables are together|inline|budget|^extractTextures|^decode(IGC|High)|^igc/i;

const READERS: readonly { kind: string; name: RegExp; read(bytes: Bytes): unknown }[] = [
    { kind: 'spr', name: /^SPR/, read: readSprite },
    { kind: 'act', name: /^ACT/, read: (bytes) => new ACT(bytes).compile() },
    { kind: 'str', name: /^STR/, read: (bytes) => new STR(bytes) },
    { kind: 'rsw', name: /^RSW/, read: (bytes) => new RSW(bytes).compile() },
    { kind: 'gnd', name: /^GND/, read: (bytes) => new GND(bytes).compile(0, 0) },
    { kind: 'gat', name: /^GAT/, read: (bytes) => new GAT(bytes).compile() },
    { kind: 'rsm', name: /^RSM/, read: readModel },
    { kind: 'gr2', name: GR2_ERROR, read: readAnimatedModel },
    { kind: 'unpacked-gr2', name: GR2_ERROR, read: readAnimatedModel },
    { kind: 'tga', name: /^Targa/, read: readTarga },
    { kind: 'gif', name: /^GIF/, read: readGif },
    { kind: 'luac', name: /^Compiled Lua file/, read: rewriteLuaChunk },
    { kind: 'dpk', name: /DPK|^Archive entry/, read: readArchive },
    { kind: 'wrf', name: /^Replay .* is truncated/, read: (bytes) => new ReplayParser(bytes.buffer).parse() },
];

let files: Map<string, Uint8Array>;

beforeAll(async () => {
    installFileReaderSync();
    files = new Map([...sampleGameFiles(), ...sampleArchiveFiles()]);
    const tables = [...files].filter(([name]) => /\.lu[ab]$/.test(name));
    const lua = await LuaVM.create();
    for (const [name, bytes] of tables) {
        lua.mountFile('table.lua', bytes);
        files.set(`${name}.luac`, lua.doStringSync('return string.dump(loadfile("table.lua"))') as Uint8Array);
    }
    files.set('tables.dpk', writeDpk(new Map(tables.slice(0, 3))));
    files.set('emblem.gif', gifFixture(24, 24, Array(3).fill({ size: [24, 24], codes: [4, 1, 6, 7] })));
    files.set('meadow.wrf', sampleRecording());
    // These copies are unpacked. In a packed section, most damage already stops the decompressor, so types and objects
    // would not be tested.
    const { model } = buildTreasureBox(paintMaterials());
    for (const pointerBytes of [4, 8] as const)
        files.set(`box${pointerBytes}.unpacked-gr2`, writeGr2Model(model, { pointerBytes, isPacked: false }));
    // The archive logs each entry that it cannot decode.
    vi.spyOn(console, 'error').mockReturnValue();
    vi.spyOn(console, 'warn').mockReturnValue();
});
afterAll(() => vi.restoreAllMocks());

/** Creates a source of random whole numbers below a limit. The same seed gives the same numbers. */
function createDice(seed: number): (limit: number) => number {
    let state = Math.imul(seed, 0x9e3779b1);
    return (limit) => {
        state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
        return Math.floor((state / 2 ** 32) * limit);
    };
}

function damage(file: Uint8Array, roll: (limit: number) => number): Bytes {
    const copy = new Uint8Array(file);
    if (roll(5) === 0) return copy.slice(0, roll(copy.length));
    for (let left = 1 + roll(4); left > 0; left--) {
        const reach = Math.min([HEAD_BYTES, HEAD_BYTES * 8, copy.length][roll(3)], copy.length);
        const at = roll(reach - 3);
        if (roll(2) === 0) copy[at] = roll(256);
        else new DataView(copy.buffer).setUint32(at, TELLING_NUMBERS[roll(TELLING_NUMBERS.length)], true);
    }
    return copy;
}

/** Returns an unexpected error of a reader, or undefined. */
async function findFault(read: () => unknown, name: RegExp): Promise<string | undefined> {
    const before = process.memoryUsage().arrayBuffers;
    try {
        // Only code in a context of its own can be stopped if it never returns.
        await runInNewContext('read()', { read }, { timeout: HANG_MS });
    } catch (error) {
        if (!name.test(errorText(error))) return errorText(error);
    }
    const allocated = process.memoryUsage().arrayBuffers - before;
    return allocated > MAX_ALLOCATED_BYTES ? `${allocated} bytes allocated` : undefined;
}

test.each(READERS)(
    'a damaged $kind file gives a result or an error that names its reader',
    async ({ kind, name, read }) => {
        const samples = [...files].filter(([path]) => path.endsWith(`.${kind}`));
        await read(new Uint8Array(samples[0][1]));
        const roll = createDice(SEED);
        const faults: string[] = [];
        for (let copy = 0; copy < COPIES; copy++) {
            const [path, file] = samples[roll(samples.length)];
            const damaged = damage(file, roll);
            const fault = await findFault(() => read(damaged), name);
            if (fault) faults.push(`copy ${copy}, of ${path}: ${fault}`);
        }
        expect(faults).toEqual([]);
    },
    HANG_MS * 3 + COPIES * 100,
);
