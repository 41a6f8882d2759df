import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { CompiledSprite } from '../../Loaders/sprites/SPR';
import { addTextures } from '../../renderer/files/addTextures';
import { takeRawFiles } from '../../renderer/sprites/takeRawFiles';
import { GraphicsDevice } from '../gl/GraphicsDevice';
import { WebGL } from '../gl/WebGL';
import { ConfigStore } from '../state/ConfigStore';
import { PACKETVER } from '../state/PACKETVER';
import { Client } from './Client';
import { MemoryManager } from './MemoryManager';
import { Thread } from './Thread';
import type { FileRequest } from './ThreadMessages';

type Reply = (content: unknown, error: string | null, request: unknown, ...isLost: boolean[]) => void;

/** Requests that the page has sent to the worker, with a way to answer each. */
const requests: { type: string; data: unknown; reply?: Reply }[] = [];

function answer(content: unknown, error: string | null = null, ...isLost: boolean[]): void {
    const request = requests.shift();
    request?.reply?.(content, error, request.data, ...isLost);
}

const nextName = () => (requests[0]?.data as FileRequest | undefined)?.filename;

beforeEach(() => {
    requests.length = 0;
    vi.spyOn(Thread, 'send').mockImplementation((type, data, reply) =>
        requests.push({ type, data, reply: reply as Reply }),
    );
    vi.spyOn(console, 'log').mockImplementation(() => {});
});
afterEach(() => {
    vi.useRealTimers();
    for (const name of MemoryManager.search(/./)) MemoryManager.remove(GraphicsDevice.gl, name);
    GraphicsDevice.gl = undefined;
    vi.restoreAllMocks();
});

test('two calls for one file send one request, and a cached file is returned at once', () => {
    const heard: string[] = [];
    expect(Client.getFile('data\\a.txt', () => heard.push('first'))).toBeUndefined();
    Client.getFile('data\\a.txt', () => heard.push('second'));
    expect(requests).toHaveLength(1);

    const bytes = new ArrayBuffer(1);
    answer(bytes);
    expect(heard).toEqual(['first', 'second']);
    expect(Client.getFile('data\\a.txt', () => heard.push('third'))).toBe(bytes);
    expect(heard).toEqual(['first', 'second', 'third']);
    expect(requests).toHaveLength(0);
});

test('a file is requested again after a failed connection, but not when it is missing or damaged', async () => {
    vi.useFakeTimers();
    const heard: string[] = [];
    const listen = (name: string) => [
        (content: unknown) => heard.push(`${name} ${content}`),
        (error: string) => heard.push(`${name} ${error}`),
    ];
    const [onload, onerror] = listen('told');
    Client.loadFile('a.txt', onload, onerror);
    Client.loadFile('a.txt', listen('waiting')[0]);
    Client.loadFile('gone.txt', listen('gone')[0]);
    Client.loadFile('old.txt', listen('damaged')[0]);
    answer(null, 'lost', true);
    answer(null, 'Missing game asset: gone.txt');
    answer(null, 'Offset is outside the bounds of the DataView');
    await vi.advanceTimersByTimeAsync(1000);
    Client.loadFile('a.txt', ...listen('early'));
    Client.loadFile('a.txt', listen('patient')[0]);
    expect([heard, requests]).toEqual([['told lost', 'early lost'], []]);

    await vi.advanceTimersByTimeAsync(2000);
    expect(requests).toMatchObject([{ data: { filename: 'a.txt' } }]);
    answer(null, 'lost', true);
    // A sprite on the map is read from the cache in every frame.
    for (let second = 0; second < 7; second++) {
        Client.loadFile('a.txt');
        await vi.advanceTimersByTimeAsync(1000);
    }
    expect(requests).toHaveLength(1);
    answer('text');
    await vi.advanceTimersByTimeAsync(600_000);
    expect([heard.slice(2), requests]).toEqual([['waiting text', 'patient text'], []]);
});

test('files that are needed together arrive only when the last one has loaded', async () => {
    vi.useFakeTimers();
    const [used, missing] = [vi.fn(), vi.fn()];
    takeRawFiles(['a.spr', 'a.act'], used);
    takeRawFiles(['a.spr', 'a.act'], used, missing);
    answer('sprite');
    answer(null, 'lost', true);
    expect([used.mock.calls, missing.mock.calls]).toEqual([[], [[]]]);
    await vi.advanceTimersByTimeAsync(3000);
    answer('actions');
    expect(used.mock.calls).toEqual([[['sprite', 'actions']]]);
    expect(MemoryManager.search(/./)).toEqual([]);
});

test('a sprite that arrives before the renderer has started is requested again', async () => {
    vi.useFakeTimers();
    Client.addTextures = undefined;
    const shown = vi.fn();
    Client.loadFile('data\\a.spr', shown);
    answer('sprite');
    await vi.advanceTimersByTimeAsync(3000);
    Client.addTextures = (_, content) => content;
    answer('sprite');
    await vi.advanceTimersByTimeAsync(0);
    expect(shown.mock.calls).toEqual([['sprite']]);
});

test('a list of files keeps its order, with an empty place for a file that failed', async () => {
    const results: unknown[][] = [];
    Client.loadFiles(['a.txt', 'gone.txt', 'c.txt'], (...contents) => results.push(contents));
    for (const [content, error] of [
        ['A', null],
        [null, 'gone'],
        ['C', null],
    ] as const) {
        await expect.poll(() => requests).toHaveLength(1);
        answer(content, error);
    }
    await expect.poll(() => results).toEqual([['A', undefined, 'C']]);
    Client.getFiles([], (...contents) => results.push(contents));
    expect(results[1]).toEqual([]);
});

test('a bitmap becomes a text with magenta made transparent, and its address is freed', async () => {
    const canvas = new OffscreenCanvas(2, 1);
    const context = canvas.getContext('2d')!;
    context.fillStyle = '#ff00ff';
    context.fillRect(0, 0, 1, 1);
    context.fillStyle = '#00ff00';
    context.fillRect(1, 0, 1, 1);
    const address = URL.createObjectURL(await canvas.convertToBlob());

    const loaded = new Promise<string>((resolve) => Client.loadFile('data\\a.bmp', resolve));
    answer(address);
    const image = new Image();
    image.src = await loaded;
    await image.decode();
    context.clearRect(0, 0, 2, 1);
    context.drawImage(image, 0, 0);
    expect([...context.getImageData(0, 0, 2, 1).data]).toEqual([0, 0, 0, 0, 0, 255, 0, 255]);
    await expect(fetch(address)).rejects.toThrow();
});

test('an image that cannot be decoded causes an error', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const failed = new Promise((resolve) => Client.loadFile('data\\a.bmp', undefined, resolve));
    answer(URL.createObjectURL(new Blob(['no image'])));
    expect(await failed).toMatch('cannot be decoded');
});

test('a sprite gets a texture for each frame and one for its palette', async () => {
    const gl = WebGL.getContext(document.createElement('canvas'));
    GraphicsDevice.gl = gl;
    Client.addTextures = addTextures;
    const side = { originalWidth: 1, originalHeight: 1 };
    const sprite: CompiledSprite = {
        // Three rows of one byte each: the upload must not expect padding between rows.
        frames: [
            { type: 0, width: 1, height: 4, data: Uint8Array.of(10, 20, 30, 40), ...side },
            { type: 1, width: 1, height: 1, data: Uint8Array.of(1, 2, 3, 255), ...side },
        ],
        palette: new Uint8Array(1024),
        rgba_index: 1,
        old_rgba_index: 1,
    };
    const loaded = new Promise<CompiledSprite>((resolve) => Client.loadFile('data\\a.spr', resolve));
    answer(sprite);
    const { frames, texture } = await loaded;
    expect([frames[0].texture, frames[1].texture, texture].every((each) => gl.isTexture(each!))).toBe(true);
    expect(gl.getError()).toBe(gl.NO_ERROR);
    expect(frames.map((frame) => magnifyingFilter(gl, frame.texture!))).toEqual([gl.NEAREST, gl.LINEAR]);
});

const magnifyingFilter = (gl: WebGL2RenderingContext, texture: WebGLTexture): number => {
    gl.bindTexture(gl.TEXTURE_2D, texture);
    return gl.getTexParameter(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER);
};

test('an effect arrives at once and its textures follow', async () => {
    const gl = WebGL.getContext(document.createElement('canvas'));
    GraphicsDevice.gl = gl;
    Client.addTextures = addTextures;
    const effect = { layers: [{ texcnt: 2, texname: ['data\\gone.tga', 'data\\b.png'], materials: [] }] };
    const loaded = new Promise((resolve) => Client.loadFile('data\\a.str', resolve));
    answer(effect);
    expect(await loaded).toBe(effect);
    expect(nextName()).toBe('data\\gone.tga');
    answer(null, 'gone');
    answer(document.createElement('canvas').toDataURL());
    await expect.poll(() => effect.layers[0].materials).toEqual([undefined, expect.any(WebGLTexture)]);
});

test('a texture that arrives after its effect has left the cache is freed', async () => {
    const gl = WebGL.getContext(document.createElement('canvas'));
    GraphicsDevice.gl = gl;
    Client.addTextures = addTextures;
    const created = vi.spyOn(gl, 'createTexture');
    const loaded = new Promise((resolve) => Client.loadFile('data\\a.str', resolve));
    answer({ layers: [{ texcnt: 1, texname: ['data\\b.png'] }] });
    await loaded;
    MemoryManager.remove(gl, 'data\\a.str');
    answer(document.createElement('canvas').toDataURL());
    await expect.poll(() => created.mock.results.map(({ value }) => gl.isTexture(value))).toEqual([false]);
});

test('the worker gets the chosen files with their paths, and the configured date is used', async () => {
    const setting = vi
        .spyOn(ConfigStore, 'get')
        .mockImplementation((key: string, fallback?: unknown) => (key === 'packetver' ? 20_180_620 : fallback));
    const dropped = Object.assign(new File(['dpk'], 'data.dpk'), { fullPath: '/client/data.dpk' });
    const onFilesLoaded = vi.fn();
    Client.onFilesLoaded = onFilesLoaded;
    await Client.init([dropped, new File(['dpk'], 'main.dpk')]);
    expect(PACKETVER.value).toBe(20_180_620);
    expect(requests).toMatchObject([
        {
            type: 'CLIENT_INIT',
            data: { files: [{ path: '/client/data.dpk' }, { path: 'main.dpk' }], dpkList: 'DATA.INI', save: false },
        },
    ]);
    answer(2);
    expect(onFilesLoaded).toHaveBeenCalledWith(2, null, expect.anything());
    setting.mockRestore();
});
