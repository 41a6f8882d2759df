import { BinaryReader } from '../src/core/bytes/BinaryReader';
import { GAT } from '../src/Loaders/map/GAT';
import { GND } from '../src/Loaders/map/GND';

// Reads and compiles the altitude and ground files of generated maps, against reading the same bytes field by field.
// For 400 x 400 cells this should take at most three times as long; on larger maps the memory for the mesh weighs more.

/** Walk cells along a map's side; a ground tile is two cells wide. */
const MAP_SIZES = [400, 800];
const TILES_PER_LIGHTMAP = 2.5;
const ROUNDS = 31;

function header(magic: string, size: number, length: number): { bytes: Uint8Array<ArrayBuffer>; view: DataView } {
    const bytes = new Uint8Array(length);
    bytes.set([...magic].map((character) => character.charCodeAt(0)));
    bytes.set([1, 7], 4);
    const view = new DataView(bytes.buffer);
    view.setUint32(6, size, true);
    view.setUint32(10, size, true);
    return { bytes, view };
}

const heightAt = (x: number, y: number) => Math.sin(x / 9) * 40 + Math.cos(y / 7) * 30;

function writeHeights(view: DataView, at: number, x: number, y: number): void {
    [heightAt(x, y), heightAt(x + 1, y), heightAt(x, y + 1), heightAt(x + 1, y + 1)].forEach((height, corner) => {
        view.setFloat32(at + corner * 4, height, true);
    });
}

function writeAltitudes(size: number): Uint8Array<ArrayBuffer> {
    const { bytes, view } = header('DPAT', size, 14 + size * size * 20);
    for (let cell = 0; cell < size * size; cell++) {
        writeHeights(view, 14 + cell * 20, cell % size, Math.floor(cell / size));
        view.setUint32(30 + cell * 20, cell % 7, true);
    }
    return bytes;
}

/** Writes a ground file in which each cell has its own tile. */
function writeGround(size: number): { ground: Uint8Array<ArrayBuffer>; lightmapEnd: number } {
    const cells = size * size;
    const lightmaps = Math.floor(cells / TILES_PER_LIGHTMAP);
    const lightmapEnd = 26 + 4 + 16 + lightmaps * 256;
    const surfaces = lightmapEnd + 4 + cells * 40;
    const { bytes, view } = header('DPGN', size, surfaces + cells * 28);
    view.setUint32(18, 1, true);
    view.setUint32(22, 4, true);
    [lightmaps, 8, 8, 1].forEach((value, i) => {
        view.setInt32(30 + i * 4, value, true);
    });
    view.setUint32(lightmapEnd, cells, true);
    for (let cell = 0; cell < cells; cell++) {
        view.setUint16(lightmapEnd + 4 + cell * 40 + 34, cell % lightmaps, true);
        writeHeights(view, surfaces + cell * 28, cell % size, Math.floor(cell / size));
        [cell, -1, -1].forEach((tile, side) => {
            view.setInt32(surfaces + cell * 28 + 16 + side * 4, tile, true);
        });
    }
    return { ground: bytes, lightmapEnd };
}

/** The yardstick: reads every number of the file once. */
function readFields(bytes: Uint8Array, start: number, end: number, bytesPerField: 1 | 4): number {
    const r = new BinaryReader(bytes);
    r.seek(start);
    let sum = 0;
    while (r.tell() < end) sum += bytesPerField === 4 ? r.readFloat() : r.readUChar();
    return sum;
}

function fastestMs(run: () => unknown): number {
    const times = Array.from({ length: ROUNDS }, () => {
        const start = performance.now();
        run();
        return performance.now() - start;
    });
    return times.sort((a, b) => a - b)[0];
}

function compareLoading(size: number): void {
    const altitudes = writeAltitudes(size);
    const { ground, lightmapEnd } = writeGround(size / 2);
    const fields = fastestMs(
        () =>
            readFields(altitudes, 14, altitudes.length, 4) +
            readFields(ground, 46, lightmapEnd, 1) +
            readFields(ground, lightmapEnd, ground.length, 4),
    );
    const load = fastestMs(() => [new GAT(altitudes).compile(), new GND(ground).compile(0, 1)]);
    console.log(`map files of ${size} x ${size} cells: ${(load / fields).toFixed(2)} times reading the fields`);
}

for (const size of MAP_SIZES) compareLoading(size);
