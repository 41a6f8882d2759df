import { INTERFACE_PICTURES } from '../archiveFolders';
import { Canvas } from '../art/Canvas';
import type { Picture } from '../Picture';
import { writeBmp } from '../writers/writeBmp';
import { writeJpeg } from '../writers/writeJpeg';
import { writePng } from '../writers/writePng';
import { writeTga } from '../writers/writeTga';
import type { Painter } from './painters/Painter';

/**
 * A picture below the interface folder, or by its whole path from "data/". Braces make a row of pictures, which the
 * painter gets as its states: "btn_ok{,_a,_b}.bmp".
 */
export type SkinRow = readonly [name: string, width: number, height: number, painter: Painter];
export type SkinTable = readonly SkinRow[];

const WRITERS: Readonly<Record<string, (picture: Picture) => Uint8Array>> = {
    tga: writeTga,
    jpg: writeJpeg,
    png: writePng,
};

/** The names of a row's pictures in the game's data tree, in the order of their states. */
export function listPictures(name: string): string[] {
    const [, start, choices = '', end = ''] = /^([^{]*)(?:\{([^}]*)\}(.*))?$/.exec(name)!;
    const folder = start.startsWith('data/') ? '' : `${INTERFACE_PICTURES}/`;
    return choices.split(',').map((choice) => `${folder}${start}${choice}${end}`.replaceAll('/', '\\'));
}

export function paintPicture(width: number, height: number, painter: Painter, state = 0): Canvas {
    const canvas = new Canvas(width, height);
    painter(canvas, state);
    return canvas;
}

/** Paints all pictures of a table. If two rows have the same name, the first one counts. */
export function skinFiles(table: SkinTable): Map<string, Uint8Array> {
    const files = new Map<string, Uint8Array>();
    for (const [name, width, height, painter] of table)
        for (const [state, path] of listPictures(name).entries()) {
            const write = WRITERS[path.slice(-3)] ?? writeBmp;
            if (!files.has(path)) files.set(path, write(paintPicture(width, height, painter, state)));
        }
    return files;
}
