/*
 * Runs the file worker in a real browser against a small archive built in memory, and checks what
 * reaches the page: map events, textures, search results, files and errors. One worker serves all
 * tests. Each test opens its archives through `open`, then sends requests and awaits the replies,
 * while a hook gathers the worker's errors in a shared list.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { sampleArchiveFiles } from '../../tools/sample-game/sampleArchiveFiles';
import { writeDpk } from '../../tools/sample-game/writers/writeDpk';
import { writeSpr } from '../../tools/sample-game/writers/writeSpr';
import { Client } from '../core/files/Client';
import { MemoryManager } from '../core/files/MemoryManager';
import { Thread } from '../core/files/Thread';
import type { MapEvents } from '../core/files/ThreadMessages';
import { GraphicsDevice } from '../core/gl/GraphicsDevice';
import { WebGL } from '../core/gl/WebGL';
import type { CompiledSprite } from '../Loaders/sprites/SPR';
import { addTextures } from '../renderer/files/addTextures';

const sprite = writeSpr({
    indexed: [{ width: 2, height: 1, data: Uint8Array.of(0, 7) }],
    palette: new Uint8Array(1024).fill(9),
});
// The JPEG encoder needs the class `Buffer` of Node.js, which browsers don't have.
vi.stubGlobal('Buffer', Uint8Array);
const archive = writeDpk(sampleArchiveFiles().set('data\\sprite\\knight.spr', sprite));
vi.unstubAllGlobals();

const errors: string[] = [];

// Both hooks are set before `Thread.init`, so that no early error or ready message is missed.
beforeAll(async () => {
    Thread.hook('THREAD_ERROR', (parts) => errors.push(parts.join(' ')));
    const ready = new Promise<void>((resolve) => Thread.hook('THREAD_READY', () => resolve()));
    Thread.init();
    await ready;
});
beforeEach(() => {
    // Emptied in place, because the hook set in `beforeAll` keeps adding to this same array.
    errors.length = 0;
    vi.spyOn(console, 'log').mockImplementation(() => {});
});
afterEach(() => {
    MemoryManager.forceClean(GraphicsDevice.gl);
    vi.restoreAllMocks();
});

/** Opens archives with these contents and returns how many the worker could open. */
async function open(...contents: Uint8Array<ArrayBuffer>[]): Promise<number | null | undefined> {
    // The callback is set before `Client.init` starts, since the count may be reported before
    // `init` has finished.
    const opened = new Promise<number | null | undefined>((resolve) => {
        Client.onFilesLoaded = (count) => resolve(count);
    });
    // The names come from the position, so the first archive is always `0.dpk`, which the test of
    // broken archives relies on.
    await Client.init(contents.map((content, i) => new File([content], `${i}.dpk`)));
    return opened;
}

const loadFile = <Content>(name: string) =>
    new Promise<Content>((resolve, reject) => Client.loadFile<Content>(name, resolve, reject));

const loadMap = () => new Promise((resolve) => Thread.send('LOAD_MAP', 'new_zone02.rsw', (...reply) => resolve(reply)));

test('the map of the sample game arrives in order, with textures that the page can show', async () => {
    expect(await open(archive)).toBe(1);
    const order: string[] = [];
    // Notes when an event arrives as well as its data. All four hooks must be in place before
    // `loadMap` is called, or an event could be lost and its promise would never settle.
    const hook = <Type extends keyof MapEvents>(type: Type) =>
        new Promise<MapEvents[Type]>((resolve) =>
            Thread.hook(type, (data) => {
                order.push(type);
                resolve(data);
            }),
        );
    const altitude = hook('MAP_ALTITUDE');
    const world = hook('MAP_WORLD');
    const ground = hook('MAP_GROUND');
    const models = hook('MAP_MODELS');
    expect(await loadMap()).toEqual([true, undefined, 'new_zone02.rsw']);
    expect(order).toEqual(['MAP_ALTITUDE', 'MAP_WORLD', 'MAP_GROUND', 'MAP_MODELS']);

    const { width, height, mesh, textures } = await ground;
    expect(await altitude).toMatchObject({ width: width * 2, height: height * 2 });
    expect((await world).water.images).toEqual([]);
    expect(mesh.length).toBeGreaterThanOrEqual(width * height * 6 * 12);
    const { buffer, infos } = await models;
    // The runs together must account for the whole buffer, at nine values per vertex.
    expect(infos.reduce((count, run) => count + run.vertCount, 0) * 9).toBe(buffer.length);
    const pictures = [...textures, ...infos.map((run) => run.texture)];
    expect(pictures).not.toContain(null);
    // Models and ground may share an address. The set makes sure that each is loaded once, because
    // it no longer works after `revokeObjectURL`. `decode` rejects if the browser can't show the
    // picture, which fails the test.
    for (const address of new Set(pictures.filter((picture) => typeof picture === 'string'))) {
        const image = new Image();
        image.src = address;
        await image.decode();
        URL.revokeObjectURL(address);
    }
    expect(errors).toEqual([]);
});

// Inverting the first 46 bytes spoils just the header and keeps the length, while the other two
// cases fail on reading out of bounds.
test.each([
    ['corrupt', archive.map((byte, i) => (i < 46 ? 255 - byte : byte)), 'Unsupported DPK header'],
    ['truncated', archive.slice(0, -20), 'Invalid DPK read bounds'],
    ['empty', new Uint8Array(0), 'Invalid DPK read bounds'],
])('a %s archive is reported by name with its error, and the others can be used', async (_, broken, error) => {
    // The broken archive goes first, so a count of 1 shows that opening continues after a failure.
    expect(await open(broken, archive)).toBe(1);
    expect(errors).toEqual([`Error loading DPK file "0.dpk" : ${error}`]);
    expect(await loadMap()).toEqual([true, undefined, 'new_zone02.rsw']);
});

test('files are found, searched and read, and the error for a missing one contains its name', async () => {
    await open(archive);
    // Names are separated by NUL, so `[^\0]+` keeps a match within one name. Without the `g` flag,
    // each archive would give only its first match.
    const names = await new Promise((resolve) => Client.search(/[^\0]+\.spr/g, resolve));
    expect(names).toEqual(['data\\sprite\\knight.spr']);

    const gl = WebGL.getContext(document.createElement('canvas'));
    GraphicsDevice.gl = gl;
    Client.addTextures = addTextures;
    const { frames, palette } = await loadFile<CompiledSprite>('data\\sprite\\knight.spr');
    expect([...frames[0].data]).toEqual([0, 7]);
    expect(palette).toHaveLength(1024);
    // `isTexture` is true only for a texture of this same context, so the upload must have used
    // the `gl` set above.
    expect(gl.isTexture(frames[0].texture!)).toBe(true);

    // A missing file is reported twice: the caller's promise rejects with a plain string, and the
    // error hook receives the message with the name added.
    await expect(loadFile('data\\gone.txt')).rejects.toBe('Missing game asset: data\\gone.txt');
    expect(errors).toEqual(['[Thread] Missing game asset: data\\gone.txt (data\\gone.txt)']);
});
