/*
 * Runs the model renderer on a real WebGL context and checks the pixels, the file requests and the
 * GL objects that remain. File access and the GR2 parser are replaced: requests wait in a list
 * until a test answers or refuses them, and each parsed file yields the same small model of four
 * tiles. The usual path is to attach an entity, answer its request, wait for the loader and draw,
 * since a decoded model gets its GL objects in the next frame. The renderer keeps its state in its
 * module, so the hooks around the tests must reset it.
 */
import { mat3 } from 'gl-matrix';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { createTestView } from '../../../tools/testing/createTestView';
import { clock } from '../../core/clock';
import { Client } from '../../core/files/Client';
import type { GR2Animation } from '../../Loaders/gr2/animation/readAnimations';
import { GR2Loader, type PackedMesh } from '../../Loaders/gr2/GR2Loader';
import { IDENTITY_TRANSFORM } from '../../Loaders/gr2/objects/readValues';
import type { ParsedGR2 } from '../../Loaders/gr2/parseGR2File';
import { Renderer } from '../../renderer/frame/Renderer';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import { Entity } from '../Entity';
import { initEntityAction } from '../motion/initEntityAction';
import { GR2ModelRenderer } from './GR2ModelRenderer';

const BOX = 'data/model/3dmob/TREASUREBOX_2.gr2';
const FLAG = 'data/model/3dmob/guildflag90_1.gr2';
const [BLACK, RED] = [
    [0, 0, 0],
    [255, 0, 0],
];

/**
 * A square mesh as large as a cell, which lies on the ground some cells to the right of the model's origin. Bone 49
 * moves with bone 1.
 */
const tile = (cells: number, texFile: string, emblem = false): PackedMesh => ({
    name: texFile,
    vcount: 4,
    indices: Uint16Array.of(0, 1, 2, 0, 2, 3),
    bind: Float32Array.of(-1, -1, 0, 1, -1, 0, 1, 1, 0, -1, 1, 0).map(
        (part, i) => 2.5 * part + (i % 3 ? 0 : 5 * cells),
    ),
    nrm: Float32Array.of(0, 0, 1, 0, 0, 1, 0, 0, 1, 0, 0, 1),
    uv: new Float32Array(8).fill(0.5),
    bidx: new Float32Array(16).fill(49),
    bw: new Float32Array(16).fill(0.25),
    texFile,
    emblem,
});

const texture = (name: string, mipIdx: number, ...pixel: number[]) => ({
    name,
    mipIdx,
    width: 1,
    height: 1,
    pixels: Uint8Array.from(pixel),
});

/** The movement of a bone, which takes the model two cells down the picture in a second. */
const slide = { degree: 1, dimension: 3, knots: [0, 1], controls: [0, 0, 0, 0, 10, 0] };
/**
 * The curve belongs to bone 1, while the tiles hang on bone 49, so they move only if the movement
 * is passed on from parent to child.
 */
const track = { name: 'bone1', positionCurve: slide, orientationCurve: null, scaleShearCurve: null };
const standing = { duration: 1, trackGroups: [{ transformTracks: [track] }] } as unknown as GR2Animation;

/**
 * Fifty bones are more than the 48 matrices of the shader, and the tiles use the last one. The
 * model can be drawn properly only if its bone indices are mapped to a smaller palette.
 */
const bones = Array.from({ length: 50 }, (_, index) => ({
    index,
    name: `bone${index}`,
    parentIndex: index === 49 ? 1 : -1,
    transform: IDENTITY_TRANSFORM,
    inverseWorldTransform: [],
}));

/**
 * Three textures are called 'red'. The tests expect red pixels, so the second one must win over
 * the green one before it and the blue one with mipIdx 1. The opaque, nearly magenta pixel of
 * 'keyed' is expected to vanish.
 */
const parsed = {
    skeletons: [{ bones }],
    animations: [standing, standing],
    textures: [
        texture('red', 0, 0, 255, 0, 255),
        texture('red', 0, 255, 0, 0, 255),
        texture('red', 1, 0, 0, 255, 255),
        texture('keyed', 0, 250, 7, 248, 255),
    ],
} as unknown as ParsedGR2;

let view = createTestView(8);
let requests: { name: string; answer(): void; refuse(): void }[] = [];

beforeEach(() => {
    view = createTestView(8);
    // The painter outlives free() and still holds the program of the previous test's context,
    // which cannot be used in this one.
    GR2ModelRenderer.contextLost();
    requests = [];
    // Nothing is answered by itself, so a test decides the order and the outcome of the requests.
    // The four bytes stand for a file whose content does not matter while the parser is replaced.
    vi.spyOn(Client, 'getFile').mockImplementation((name, onload, onerror) => {
        requests.push({ name, answer: () => onload?.(new ArrayBuffer(4)), refuse: () => onerror?.('missing') });
        return undefined;
    });
    // A plain function is needed here, as an arrow function could not reach the loader through
    // `this`.
    vi.spyOn(GR2Loader.prototype, 'load').mockImplementation(function (this: GR2Loader) {
        this.parsed = parsed;
        this.meshes = [tile(0, 'red'), tile(1, 'keyed'), tile(2, 'absent'), tile(3, 'red', true)];
    });
});

afterEach(() => {
    expect(view.gl.getError()).toBe(0);
    GR2ModelRenderer.free(view.gl);
    // FADE is one object shared by all tests, so a fade left on would carry over to the next.
    GR2ModelRenderer.FADE.death = false;
    vi.restoreAllMocks();
});

function draw(tick = 0): void {
    view.clear();
    GR2ModelRenderer.render(view.gl, view.modelView, view.fromAbove, mat3.create(), view.fog, view.light, tick);
}

function attach(path: string, objecttype: number = Entity.TYPE_MOB) {
    const entity = new Entity();
    Object.assign(entity, { objecttype, gr2: path });
    initEntityAction(entity);
    Object.assign(entity.position, [2, 2, 0]);
    entity.gr2Model = GR2ModelRenderer.attach(entity);
    return { entity, instance: entity.gr2Model };
}

async function show(path: string, objecttype?: number) {
    const attached = attach(path, objecttype);
    requests.shift()?.answer();
    await GR2Loader.ready();
    draw();
    return attached;
}

/**
 * Samples the centres of the four tiles: the model stands on cell (2, 2), and each tile lies one
 * cell further right.
 */
const tileColors = () => [2.5, 3.5, 4.5, 5.5].map((x) => view.colorAt(x, 2.5));

test('a model stands on its cell with its textures, and follows its entity and its animation', async () => {
    const { entity, instance } = await show(BOX);
    // The third tile names a texture that the file lacks and gets a plain grey. The fourth waits
    // for an emblem and is not drawn.
    expect(tileColors()).toEqual([RED, BLACK, [180, 180, 185], BLACK]);
    expect([...instance.model.animations]).toHaveLength(1);
    // Half a second into the slide, the model has moved 5 units, which is one cell.
    draw(500);
    expect([view.colorAt(2.5, 2.5), view.colorAt(2.5, 3.5)]).toEqual([BLACK, RED]);
    entity.position[0] = 5;
    entity.direction = 4;
    draw(500);
    // Direction 4 is a half turn: the slide now leads from row 2.5 to 1.5, and the third tile lies
    // two cells to the left of the first, at 5.5 - 2 = 3.5.
    expect([view.colorAt(5.5, 1.5), view.colorAt(3.5, 1.5)]).toEqual([RED, [180, 180, 185]]);
});

test('a model can be picked while it is drawn', async () => {
    Object.assign(Renderer, { width: 80, height: 80 });
    const { entity, instance } = await show(BOX);
    // Eight cells fill 80 pixels, so the model's centre at 2.5 cells is pixel 25, and the left
    // edge lies the square root of two cells before it, at about 10.9.
    expect(instance.screenRect?.x1).toBeCloseTo(25 - 10 * Math.SQRT2);
    entity.culled = true;
    draw();
    expect([instance.screenRect, view.colorAt(2.5, 2.5)]).toEqual([null, BLACK]);
    entity.culled = false;
    // Cell 9 is outside the view of eight cells, so the rectangle must go even though the entity
    // is not culled.
    entity.position[0] = 9;
    draw();
    expect(instance.screenRect).toBeNull();
});

test('light from the side, fog and the fade of the dead', async () => {
    const { entity } = await show(BOX);
    const red = () => {
        draw();
        return view.colorAt(2.5, 2.5)[0];
    };
    view.light.direction = [1, 0, 0];
    // The light runs along the ground and misses normals that point up, which leaves the ambient
    // grey of 127.
    expect(red()).toBe(127);
    vi.spyOn(clock, 'now').mockReturnValue(1750);
    Object.assign(entity, { action: entity.ACTION.DIE, remove_tick: 1000, remove_delay: 1000 });
    expect(red()).toBe(127);
    GR2ModelRenderer.FADE.death = true;
    // At 1750, 750 of the 1000 ms have passed, so the opacity is 0.25, and 127 * 0.25 gives 32 on
    // black.
    expect(red()).toBe(32);
    Object.assign(view.fog, { exist: true, far: 0.1 });
    expect(red()).toBe(0);
    // The painter switches blending off for its pass and must give the caller's setting back.
    expect(view.gl.isEnabled(view.gl.BLEND)).toBe(true);
});

test('a flag keeps still and shows its emblem, also in a new context, and leaves nothing behind', async () => {
    const { entity } = await show(FLAG, Entity.TYPE_NPC);
    const image = new OffscreenCanvas(24, 24);
    const context = image.getContext('2d')!;
    context.fillStyle = '#2f8000';
    context.fillRect(0, 0, 24, 24);
    entity.emblem.emblem = image;
    // The emblem's colour 2f8000 is 47, 128, 0 and is reduced to 34, 136, 0. The first tile stays
    // red at tick 500 because the model of an NPC rests.
    const colors = [RED, BLACK, [180, 180, 185], [34, 136, 0]];
    draw(500);
    expect(tileColors()).toEqual(colors);

    view = createTestView(8);
    GR2ModelRenderer.contextLost();
    draw(500);
    // The parsed model survives the lost context, so the picture returns without another request.
    expect([tileColors(), requests]).toEqual([colors, []]);
    GR2ModelRenderer.free(view.gl);
    // The shader program stays for the next map.
    expect([view.countObjects(), entity.gr2Model]).toEqual([1, null]);
});

test('twenty maps with a crowd of models on marked cells leave only the program behind', async () => {
    // spawn() asks for the height of the ground, and no map is loaded here.
    vi.spyOn(WalkGrid, 'getCellHeight').mockReturnValue(0);
    GR2ModelRenderer.debugCell = true;
    onTestFinished(() => {
        GR2ModelRenderer.debugCell = false;
    });
    for (let map = 0; map < 20; map++) {
        GR2ModelRenderer.spawnMany(BOX, 3, { pos: [4, 4], decorrelate: true });
        const { instance } = await show(BOX);
        // The three spawned models and the attached one share a single model, so one answered
        // request serves all four.
        expect([instance.model.glReady, instance.model.refcount]).toEqual([true, 4]);
        GR2ModelRenderer.free(view.gl);
        requests = [];
    }
    expect(view.countObjects()).toBe(1);
});

test('a context that is lost between two maps leaves the next one a program of its own', async () => {
    await show(BOX);
    GR2ModelRenderer.free(view.gl);
    // No model is left at this point, yet the program of the lost context must be dropped all the
    // same.
    GR2ModelRenderer.contextLost();
    view = createTestView(8);
    requests = [];
    await show(BOX);
    expect(view.colorAt(2.5, 2.5)).toEqual(RED);
});

test('files with animations load one at a time, the wanted one first, and a broken file affects only its own animation', async () => {
    const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
    const { entity } = await show('data/model/3dmob/Kguardian90_7.gr2');
    entity.action = entity.ACTION.DIE;
    draw();
    // 'attack' was already on its way when the entity died. Once it fails, 'dead' is asked for
    // ahead of 'damage'.
    requests[0].refuse();
    requests[1].answer();
    // The animation whose request was lost is still expected.
    expect(requests.map(({ name }) => name)).toEqual(
        ['attack', 'dead', 'attack', 'damage'].map((name) => `data/model/3dmob_bone/7_${name}.gr2`),
    );
    // The picture dates from before the answers. 'dead' had not loaded then, so the model was
    // drawn in its rest pose.
    expect([logged.mock.calls.length, view.colorAt(2.5, 2.5)]).toEqual([1, RED]);
});

test('a model without a usable file counts as missing until the file arrives, but not if the player has left the map', async () => {
    // With the real parser back, the four bytes are an unreadable file.
    vi.mocked(GR2Loader.prototype.load).mockRestore();
    const logs = (['warn', 'error'] as const).map((level) => vi.spyOn(console, level).mockImplementation(() => {}));
    const paths = ['late.gr2', 'absent.gr2', 'broken.gr2'];
    attach(paths[0]);
    // The map is left while 'late.gr2' is still on its way, so its bad answer must not count as
    // missing.
    GR2ModelRenderer.free(view.gl);
    for (const path of [paths[1], paths[2], paths[2]]) attach(path);
    requests[0].answer();
    requests[1].refuse();
    requests[2].answer();
    await GR2Loader.ready();
    expect(paths.map(GR2ModelRenderer.isMissing)).toEqual([false, true, true]);
    // The two entities with 'broken.gr2' share one request. The fourth request is a second try for
    // 'absent.gr2', whose answer below takes it off the missing list.
    expect([requests.length, ...logs.map((log) => log.mock.calls.length)]).toEqual([4, 1, 1]);
    requests[3].answer();
    expect(paths.map(GR2ModelRenderer.isMissing)).toEqual([false, false, true]);
});

test.each([
    ['data\\model\\3dmob\\Empelium90_0.GR2', true],
    ['data/model/3dmob/dragon_5.gr2', false],
    ['treasurebox_2/other.gr2', false],
])('%s is supported: %s', (path, isSupported) => {
    // Upper case and backslashes make no difference, and a known name counts as the file's name
    // but not as a folder's.
    expect(GR2ModelRenderer.isSupported(path)).toBe(isSupported);
});
