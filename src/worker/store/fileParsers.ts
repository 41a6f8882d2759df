import { GAT } from '../../Loaders/map/GAT';
import { GND } from '../../Loaders/map/GND';
import { RSW } from '../../Loaders/map/RSW';
import { RsmModel } from '../../Loaders/models/RsmModel';
import { ACT } from '../../Loaders/sprites/ACT';
import { SPR } from '../../Loaders/sprites/SPR';
import { STR } from '../../Loaders/sprites/STR';
import type { FileParser } from './AssetStore';
import { keyOutBitmap } from './keyOutBitmap';

/** The receiver owns the address and revokes it. */
const addressOf =
    (mediaType: string): FileParser =>
    (bytes) =>
        URL.createObjectURL(new Blob([bytes], { type: mediaType }));

const bytesOf: FileParser = (bytes) => new Uint8Array(bytes);

const spriteOf: FileParser = (bytes, options) => {
    const sprite = new SPR(bytes);
    if (options?.to_rgba) sprite.switchToRGBA();
    return sprite.compile();
};

const modelOf: FileParser = (bytes) => new RsmModel(bytes);

/** What each kind of game file becomes. A TGA is decoded on the page, so it has no row. */
export const fileParsers: Readonly<Record<string, FileParser>> = {
    jpg: addressOf('image/jpg'),
    jpeg: addressOf('image/jpeg'),
    bmp: (bytes, options) =>
        options?.keyOut && 'OffscreenCanvas' in globalThis
            ? keyOutBitmap(bytes)
            : addressOf('image/bmp')(bytes, options),
    gif: addressOf('image/gif'),
    png: addressOf('image/png'),
    wav: addressOf('audio/wav'),
    mp3: addressOf('audio/mp3'),
    ogg: addressOf('audio/ogg'),
    xml: bytesOf,
    txt: bytesOf,
    lua: bytesOf,
    lub: bytesOf,
    csv: bytesOf,
    spr: spriteOf,
    act: (bytes) => new ACT(bytes).compile(),
    rsw: (bytes) => new RSW(bytes),
    gnd: (bytes) => new GND(bytes),
    gat: (bytes) => new GAT(bytes),
    str: (bytes, options) => new STR(bytes, options?.texturePath ?? ''),
    rsm: modelOf,
    rsm2: modelOf,
};
