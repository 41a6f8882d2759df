/*
 * Runs `loadMap` on tiny maps that are written in memory, and checks the messages it sends.
 * `files` plays the archive: `AssetStore` gets a single source that reads from it and notes each
 * requested name in `asked`. A test first fills `files`, mostly through `writeMap`, then calls
 * `load`, which collects the messages up to the reply, and takes the parts it needs with `pick`.
 * All of this state is reset before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { writeGat } from '../../../tools/sample-game/writers/writeGat';
import { type GroundFile, writeGnd } from '../../../tools/sample-game/writers/writeGnd';
import { type ModelNode, writeRsm } from '../../../tools/sample-game/writers/writeRsm';
import { type WorldModel, type WorldWater, writeRsw } from '../../../tools/sample-game/writers/writeRsw';
import type { MapEvents, ThreadEvent, ThreadReply } from '../../core/files/ThreadMessages';
import { RsmModel } from '../../Loaders/models/RsmModel';
import { AssetStore } from '../store/AssetStore';
import { fileParsers } from '../store/fileParsers';
import { loadMap } from './loadMap';

/**
 * Lets the tests read the fields of events and replies without telling them apart first. Fields of
 * the other kind are undefined at run time.
 */
type Message = ThreadEvent & ThreadReply;
type Look = { readonly alpha?: number; readonly turns?: ModelNode['turns'] };

const NOT_READ = 'Could not read the map. Return to the menu and reconnect.';
const NOT_PREPARED = 'Could not prepare the map. Return to the menu and reconnect.';

const files = new Map<string, Uint8Array<ArrayBuffer>>();
let asked: string[] = [];

const place = (file: string): WorldModel => ({ kind: 'model', name: '', file, position: [0, 0, 0] });

/** A model with one triangle for each texture. */
const model = (textures: string[], { alpha = 255, turns = [] }: Look = {}): Uint8Array<ArrayBuffer> =>
    writeRsm({
        textures,
        alpha,
        nodes: [
            {
                name: 'root',
                textures: textures.map((_, i) => i),
                vertices: [
                    [0, 0, 0],
                    [5, 0, 0],
                    [0, 0, 5],
                ],
                uvs: [[0, 0]],
                faces: textures.map((_, texture) => ({ vertices: [0, 1, 2], uvs: [0, 0, 0], texture })),
                turns,
            },
        ],
    });

const tile = { u: [0, 1, 0, 1], v: [0, 0, 1, 1], texture: 0, light: 0, colour: [255, 255, 255, 255] } as const;
/** A ground of one cell, which lies 1 below the water unless the water is deeper. */
const ground: GroundFile = {
    width: 1,
    height: 1,
    textures: ['grass.bmp'],
    lightmaps: [{ shadow: new Uint8Array(64), colour: new Uint8Array(192) }],
    tiles: [tile],
    surfaces: [{ heights: [5, 5, 5, 5], top: 0, front: -1, right: -1 }],
};
/**
 * The type is part of the texture names: type 2 gives "water200.jpg" to "water231.jpg".
 */
const water = (type: number, level: number): WorldWater => ({
    type,
    level,
    waveHeight: 0,
    waveSpeed: 2,
    wavePitch: 50,
    animSpeed: 3,
});

/**
 * The world and the ground get water of different types, 2 and 4, so that a test can tell which
 * one was used. Larger heights lie deeper: at the default level of 100 the water is far below the
 * ground, and the map has none.
 */
function writeMap(objects: WorldModel[], { version = 1.7, seaLevel = 100 } = {}): void {
    files.set('data\\town.rsw', writeRsw({ gnd: 'town.gnd', gat: 'town.gat', water: water(2, seaLevel), objects }));
    files.set('data\\town.gat', writeGat({ width: 1, height: 1, cells: [{ heights: [0, 0, 0, 0], terrain: 0 }] }));
    files.set('data\\town.gnd', writeGnd({ ...ground, version, water: water(4, 0) }));
}

beforeEach(() => {
    files.clear();
    asked = [];
    AssetStore.parsers = fileParsers;
    AssetStore.filesAlias = {};
    const read = async (name: string) => {
        asked.push(name);
        // The copy has a buffer of exactly its own length, and the stored file stays intact for
        // another load. A name that isn't in `files` gives undefined.
        return files.get(name)?.slice().buffer;
    };
    AssetStore.sources = [{ read }];
});
afterEach(() => vi.restoreAllMocks());

/** Loads a map and returns all its messages; the reply is the last one. */
function load(refused?: keyof MapEvents): Promise<Message[]> {
    return new Promise((resolve) => {
        const messages: Message[] = [];
        loadMap({ type: 'LOAD_MAP', data: 'town.rsw', uid: 7 }, (message) => {
            // Takes the place of a failed transfer to the page. The message is not recorded, and
            // `loadMap` must catch the error and still send a reply.
            if ('type' in message && message.type === refused) throw new Error('cannot be cloned');
            messages.push(message as Message);
            // Only the reply has a `uid`; events name their request in `request`. Without a reply,
            // the promise stays open and the test times out.
            if ('uid' in message) resolve(messages);
        });
    });
}

const pick = <Type extends keyof MapEvents>(messages: Message[], type: Type) =>
    messages.filter((message) => message.type === type).map((message) => message.data as MapEvents[Type]);

test('a map arrives in order, and each part names its request', async () => {
    writeMap([place('house.rsm'), place('mill.rsm'), place('mill.rsm')]);
    files.set('data\\model\\house.rsm', model(['wall.bmp']));
    files.set('data\\model\\mill.rsm', model(['sail.bmp'], { turns: [{ frame: 0, quaternion: [0, 0, 0, 1] }] }));
    const messages = await load();
    const order = messages.map((message) => message.type ?? 'reply').filter((type) => type !== 'MAP_PROGRESS');
    expect(order).toEqual(['MAP_ALTITUDE', 'MAP_WORLD', 'MAP_GROUND', 'MAP_MODELS', 'MAP_ANIMATED_MODEL', 'reply']);
    // An error event has neither field, so it would add undefined to the set and fail the test.
    expect(new Set(messages.map((message) => message.request ?? message.uid))).toEqual(new Set([7]));
    expect(messages.at(-1)).toEqual({ uid: 7, arguments: [true, undefined, 'town.rsw'] });

    const progress = pick(messages, 'MAP_PROGRESS');
    expect(progress.slice(0, 3)).toEqual([1, 2, 3]);
    // The last step goes past the end and is cut: with one texture, `done + 1` is 2, so the value
    // is `from` plus twice the rest, which is at least 100.
    expect(progress.at(-1)).toBe(100);
    // Sorting without duplicates changes nothing only if the progress rises with each message.
    expect(progress).toEqual([...new Set(progress)].sort((a, b) => a - b));

    expect(pick(messages, 'MAP_MODELS')[0].infos).toMatchObject([{ filename: 'data\\texture\\wall.bmp' }]);
    const [animated] = pick(messages, 'MAP_ANIMATED_MODEL');
    expect(animated).toMatchObject({ filename: 'data\\model\\mill.rsm', frameRatePerSecond: 30 });
    // The mill is placed twice but sent once, with two instances.
    expect(animated.instances).toHaveLength(2);
    // Messages are copied by structured cloning, which throws on functions, so the description
    // must hold plain data only.
    expect(structuredClone(animated)).toEqual(animated);
});

test.each([
    { name: 'the world', version: 1.7, seaLevel: 0, type: 2 },
    { name: 'the ground from version 1.8 on', version: 1.8, seaLevel: 100, type: 4 },
])('the water comes from $name', async ({ version, seaLevel, type }) => {
    // In the second case the water of the world would be too deep to show, so the frames can only
    // come from the ground's own water at level 0.
    writeMap([], { version, seaLevel });
    const [{ water }] = pick(await load(), 'MAP_WORLD');
    // No water file exists here. Each of the 32 frames keeps its place as null.
    expect(water).toMatchObject({ type, images: new Array(32).fill(null) });
    const frames = asked.filter((name) => name.includes('\u00bf\u00f6\u00c5\u00cd/water'));
    expect([frames.length, frames[0].slice(-12), frames[31].slice(-12)]).toEqual([
        32,
        `water${type}00.jpg`,
        `water${type}31.jpg`,
    ]);
});

test('a map that lies above its water loads no water textures', async () => {
    writeMap([]);
    expect(pick(await load(), 'MAP_WORLD')[0].water.images).toEqual([]);
    expect(asked.join()).not.toMatch('water');
});

test('models that cannot be read are left out, without affecting others', async () => {
    // Three kinds of bad files: "gone.rsm" doesn't exist, "broken.rsm" is cut short, and
    // "notes.txt" loads but isn't a model.
    writeMap(['gone.rsm', 'house.rsm', 'gone.rsm', 'broken.rsm', 'notes.txt', 'house.rsm', 'inn.rsm'].map(place));
    files.set('data\\model\\house.rsm', model(['wall.bmp']));
    files.set('data\\model\\inn.rsm', model(['door.bmp']));
    files.set('data\\model\\notes.txt', Uint8Array.of(1));
    files.set('data\\model\\broken.rsm', model(['wall.bmp']).slice(0, 100));
    const [{ buffer, infos }] = pick(await load(), 'MAP_MODELS');
    // The runs are sorted by texture. The inn gives one triangle with 3 vertices, so the wall
    // starts at vertex 3 and has 6, from two houses.
    expect(infos).toMatchObject([
        { filename: 'data\\texture\\door.bmp', vertOffset: 0, vertCount: 3 },
        { filename: 'data\\texture\\wall.bmp', vertOffset: 3, vertCount: 6 },
    ]);
    // Nine vertices with nine numbers each.
    expect(buffer).toHaveLength(9 * 9);
});

test('transparent parts are drawn last, and each texture is loaded once', async () => {
    writeMap(['ghost.rsm', 'house.rsm', 'tree.rsm'].map(place));
    files.set('data\\model\\ghost.rsm', model(['wall.bmp', 'veil.bmp'], { alpha: 51 }));
    files.set('data\\model\\house.rsm', model(['wall.bmp', 'roof.bmp']));
    files.set('data\\model\\tree.rsm', model(['leaf.TGA', 'zinc.bmp']));
    files.set('data\\texture\\wall.bmp', Uint8Array.of(1));
    const [{ buffer, infos }] = pick(await load(), 'MAP_MODELS');
    // The opacity is the last of the nine numbers of a vertex, from 0 to 1. A value of 51 is
    // stored as 0.2, and rounding removes the error of the fraction.
    const alphaAt = (vertex: number) => Math.round(buffer[vertex * 9 + 8] * 255);
    // `slice(13)` cuts off the texture folder. "wall.bmp" has two runs, one solid and one
    // transparent, and "leaf.TGA" comes with the transparent parts although its opacity is 255.
    expect(infos.map((run) => [run.filename.slice(13), alphaAt(run.vertOffset)])).toEqual([
        ['roof.bmp', 255],
        ['wall.bmp', 255],
        ['zinc.bmp', 255],
        ['veil.bmp', 51],
        ['wall.bmp', 51],
        ['leaf.TGA', 255],
    ]);
    expect(infos[1].texture).toMatch(/^blob:/);
    // Both runs share one address, because the names are made unique before loading.
    expect(infos[4].texture).toBe(infos[1].texture);
    expect(asked.filter((name) => name === 'data\\texture\\wall.bmp')).toHaveLength(1);
});

test.each([
    { file: 'town.rsw', error: 'Can\'t find file "town.rsw" ! ' },
    { file: 'town.gat', error: 'Can\'t find file "town.gat" !' },
    { file: 'town.gnd', error: 'Can\'t find file "town.gnd" !' },
])('a map with a damaged $file reports that', async ({ file, error }) => {
    writeMap([]);
    // The first 20 bytes are too few to read the file, and the error is the same as for a missing
    // one.
    files.set(`data\\${file}`, files.get(`data\\${file}`)!.slice(0, 20));
    expect((await load()).at(-1)?.arguments).toEqual([false, error, 'town.rsw']);
});

test('an alias is loaded in place of the file that the world names', async () => {
    writeMap([]);
    // The alias has no folder in its name. "town.gnd" still exists with its grass texture, so only
    // the snow texture proves that the other file was read.
    AssetStore.filesAlias = { 'town.gnd': 'winter.gnd' };
    files.set('data\\winter.gnd', writeGnd({ ...ground, textures: ['snow.bmp'] }));
    await load();
    expect(asked).toContain('data\\texture\\snow.bmp');
});

test('a part that cannot be sent, or a model that cannot be placed, ends the loading with a reply', async () => {
    writeMap([place('house.rsm')]);
    files.set('data\\model\\house.rsm', model(['wall.bmp']));
    // The error comes from sending, so the reply says that the map could not be prepared. The
    // error below comes from the loader itself and gives the other text.
    expect((await load('MAP_GROUND')).at(-1)?.arguments).toEqual([false, NOT_PREPARED, 'town.rsw']);

    vi.spyOn(RsmModel.prototype, 'createInstance').mockImplementation(() => {
        throw new Error('no place');
    });
    const messages = await load();
    expect(messages.at(-1)?.arguments).toEqual([false, NOT_READ, 'town.rsw']);
    // The error event is sent just before the reply.
    expect(messages.at(-2)?.data).toEqual(['[Thread] no place (town.rsw)']);
});

test.each<{ refused?: keyof MapEvents; released: string[] }>([
    { released: [] },
    { refused: 'MAP_GROUND', released: ['grass'] },
    { refused: 'MAP_MODELS', released: ['wall'] },
])(
    'when a load ends at $refused, the textures that were not sent to the page are freed',
    async ({ refused, released }) => {
        writeMap([place('house.rsm')]);
        files.set('data\\model\\house.rsm', model(['wall.bmp']));
        // Each texture holds its own name as text, so that a freed address can be traced back to
        // its file.
        for (const name of ['grass', 'wall']) files.set(`data\\texture\\${name}.bmp`, new TextEncoder().encode(name));
        const names = new Map<string, string>();
        const create = URL.createObjectURL;
        vi.spyOn(URL, 'createObjectURL').mockImplementation((blob) => {
            const address = create(blob);
            void (blob as Blob).text().then((name) => names.set(address, name));
            return address;
        });
        const revoke = vi.spyOn(URL, 'revokeObjectURL');
        await load(refused);
        // The reply is sent before the loader frees its textures, and the names are read from the
        // blobs asynchronously. One turn of the event loop lets both finish.
        await new Promise((resolve) => setTimeout(resolve));
        expect(revoke.mock.calls.map(([address]) => names.get(address))).toEqual(released);
    },
);
