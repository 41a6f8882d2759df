import { type AltitudeCell, TERRAIN, writeGat } from '../../writers/writeGat';
import {
    type Corners,
    type GroundLightmap,
    type GroundSurface,
    type GroundTile,
    writeGnd,
} from '../../writers/writeGnd';
import { type WorldObject, type WorldWater, writeRsw } from '../../writers/writeRsw';
import { createNoise } from '../noise';
import type { GroundPlan, PlannedModel } from './GroundPlan';
import { PATH_TILES } from './paintGround';

export const GRASS_TEXTURE = 'hearthvale\\grass.jpg';
export const PATH_TEXTURE = 'hearthvale\\path.jpg';

const CELL = 10;
const WALK_CELL = CELL / 2;
const TEXELS = 8;
/** Nobody can walk through water deeper than this. */
const WADING_DEPTH = 0.12;
/** The light comes from the south-west, so shadows reach a little to the north-east. */
const SHADOW_SHIFT = 0.7;
const CALM_WATER: WorldWater = { level: 0, type: 0, waveHeight: 0.6, waveSpeed: 1.6, wavePitch: 40, animSpeed: 4 };

const cornersOf = (x: number, y: number, size = 1) =>
    [
        [x, y],
        [x + size, y],
        [x, y + size],
        [x + size, y + size],
    ] as const;

/** Calculates the light at a place under the shadows of the models, from 0 to 1. Places are in walk cells. */
function lightAt(models: readonly PlannedModel[], x: number, y: number): number {
    let light = 1;
    for (const { x: modelX, y: modelY, shade = 0 } of models) {
        if (shade === 0) continue;
        const far = Math.hypot(x - modelX - SHADOW_SHIFT, y - modelY - SHADOW_SHIFT) / shade;
        if (far < 1) light = Math.min(light, 1 - 0.45 * Math.min(1, (1 - far) * 2.2));
    }
    return light;
}

/** The lightmaps of a map. Equal ones are kept once; most cells lie in full light. */
class LightmapList {
    readonly list: GroundLightmap[] = [];
    private readonly known = new Map<string, number>();

    private readonly models: readonly PlannedModel[];

    constructor(models: readonly PlannedModel[]) {
        this.models = models;
    }

    /** The inner 6 x 6 texels cover a cell, the others repeat its neighbours' edges. */
    add(cellX: number, cellY: number): number {
        const shadow = Uint8Array.from({ length: TEXELS * TEXELS }, (_, i) => {
            const [x, y] = [((i % TEXELS) - 1) / (TEXELS - 2), (Math.floor(i / TEXELS) - 1) / (TEXELS - 2)];
            return Math.round(lightAt(this.models, (cellX + x) * 2, (cellY + y) * 2) * 255);
        });
        const key = shadow.join();
        const index = this.known.get(key) ?? this.list.push({ shadow, colour: new Uint8Array(shadow.length * 3) }) - 1;
        this.known.set(key, index);
        return index;
    }
}

/** Chooses a cell's part of the grass texture or, if it has bare corners, the path tile that has the same ones. */
function chooseTexture(plan: GroundPlan, x: number, y: number): Pick<GroundTile, 'texture' | 'u' | 'v'> {
    const corners = cornersOf(x, y).reduce((bits, [cx, cy], i) => bits | (plan.bare(cx, cy) ? 1 << i : 0), 0);
    const parts = corners === 0 ? (plan.grassCells ?? 4) : PATH_TILES;
    const [column, row] = corners === 0 ? [x % parts, y % parts] : [corners % parts, corners >> 2];
    const inset = corners === 0 ? 0 : 0.01; // keeps the next tile's colours out of the edge
    const [left, right] = [(column + inset) / parts, (column + 1 - inset) / parts];
    const [top, bottom] = [(row + inset) / parts, (row + 1 - inset) / parts];
    return { texture: corners === 0 ? 0 : 1, u: [left, right, left, right], v: [top, top, bottom, bottom] };
}

function buildGround(plan: GroundPlan): Uint8Array {
    const lightmaps = new LightmapList(plan.models);
    const meadow = createNoise(51, 16);
    const tiles: GroundTile[] = [];
    const surfaces: GroundSurface[] = [];
    for (let y = 0; y < plan.side; y++)
        for (let x = 0; x < plan.side; x++) {
            const edge = Math.min(x, y, plan.side - 1 - x, plan.side - 1 - y) + 1 - plan.border;
            const bright = (205 + 50 * meadow(x / 3, y / 3)) * Math.max(0, Math.min(1, 0.62 + edge * 0.11)); // dim under the wood
            const colour = [...plan.tint.map((part) => Math.min(255, bright * part)), 255] as unknown as Corners;
            const top = tiles.push({ ...chooseTexture(plan, x, y), light: lightmaps.add(x, y), colour }) - 1;
            const heights = cornersOf(x, y).map(([cx, cy]) => -CELL * plan.height(cx, cy)) as unknown as Corners;
            surfaces.push({ heights, top, front: -1, right: -1 });
        }
    const textures = [GRASS_TEXTURE, PATH_TEXTURE];
    return writeGnd({ width: plan.side, height: plan.side, textures, lightmaps: lightmaps.list, tiles, surfaces });
}

/** The height of the drawn ground, whose cells are two flat triangles that meet from the first corner to the last. */
function heightOn(plan: GroundPlan, x: number, y: number): number {
    const [cx, cy] = [Math.min(Math.floor(x), plan.side - 1), Math.min(Math.floor(y), plan.side - 1)];
    const [a, b, c, d] = cornersOf(cx, cy).map(([px, py]) => plan.height(px, py));
    const [right, up] = [x - cx, y - cy];
    return right > up ? a + (b - a) * right + (d - b) * up : a + (c - a) * up + (d - c) * right;
}

function chooseTerrain(plan: GroundPlan, x: number, y: number, middle: number): number {
    const { water = -Infinity, models, side, border } = plan;
    const blocked = models.some(
        ({ x: modelX, y: modelY, blocks }) =>
            blocks && Math.abs(x + 0.5 - modelX) < blocks[0] && Math.abs(y + 0.5 - modelY) < blocks[1],
    );
    const atEdge = Math.min(x, y, side * 2 - 1 - x, side * 2 - 1 - y) < border * 2;
    if (blocked || atEdge) return TERRAIN.BLOCKED;
    if (middle < water - WADING_DEPTH) return TERRAIN.CLIFF;
    return middle < water ? TERRAIN.WATER : TERRAIN.WALKABLE;
}

export function buildAltitude(plan: GroundPlan): Uint8Array {
    const cells: AltitudeCell[] = [];
    for (let y = 0; y < plan.side * 2; y++)
        for (let x = 0; x < plan.side * 2; x++) {
            const corners = cornersOf(x / 2, y / 2, 0.5).map(([cx, cy]) => heightOn(plan, cx, cy));
            const middle = corners.reduce((sum, height) => sum + height, 0) / corners.length;
            const heights = corners.map((height) => -CELL * height) as unknown as Corners;
            cells.push({ heights, terrain: chooseTerrain(plan, x, y, middle) });
        }
    return writeGat({ width: plan.side * 2, height: plan.side * 2, cells });
}

function buildWorld(plan: GroundPlan): Uint8Array {
    const placeAt = (x: number, y: number) =>
        [(x - plan.side) * WALK_CELL, -CELL * heightOn(plan, x / 2, y / 2), (y - plan.side) * WALK_CELL] as const;
    const objects = plan.models.map(({ file, x, y, turn = 0, scale = 1 }, i): WorldObject => {
        const position = placeAt(x, y);
        return {
            kind: 'model',
            name: `model ${i}`,
            file,
            position,
            rotation: [0, turn, 0],
            scale: [scale, scale, scale],
        };
    });
    for (const [i, { id, x, y }] of (plan.effects ?? []).entries()) {
        objects.push({ kind: 'effect', name: `effect ${i}`, position: placeAt(x, y), id, delay: 0 });
    }
    const water = { ...CALM_WATER, level: plan.water === undefined ? 500 : -CELL * plan.water };
    return writeRsw({ gnd: `${plan.name}.gnd`, gat: `${plan.name}.gat`, water, objects });
}

/** The three files of a map, by their names in the game's data folder. */
export function buildMap(plan: GroundPlan): [string, Uint8Array][] {
    return [
        [`data\\${plan.name}.rsw`, buildWorld(plan)],
        [`data\\${plan.name}.gnd`, buildGround(plan)],
        [`data\\${plan.name}.gat`, buildAltitude(plan)],
    ];
}
