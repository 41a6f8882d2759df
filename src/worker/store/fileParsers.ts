import { GAT } from '../../Loaders/map/GAT';
import { GND } from '../../Loaders/map/GND';
import { RSW } from '../../Loaders/map/RSW';
import { RsmModel } from '../../Loaders/models/RsmModel';
import { ACT } from '../../Loaders/sprites/ACT';
import { SPR } from '../../Loaders/sprites/SPR';
import { STR } from '../../Loaders/sprites/STR';
import type { FileParser } from './AssetStore';
import { decodeTarga, decodeTexture, keyOutBitmap } from './readPicture';

/** Makes a "blob:" address of the file. The receiver frees it. */
const addressOf =
    (mediaType: string): FileParser =>
    (bytes) =>
        URL.createObjectURL(new Blob([bytes], { type: mediaType }));

const canDraw = () => 'OffscreenCanvas' in globalThis;

const pictureOf =
    (mediaType: string): FileParser =>
    (bytes, options) =>
        options?.isTexture && canDraw() ? decodeTexture(bytes, mediaType) : addressOf(mediaType)(bytes, options);

const bitmapOf: FileParser = (bytes, options) =>
    options?.keyOut && canDraw() ? keyOutBitmap(bytes) : pictureOf('image/bmp')(bytes, options);

/** Decodes a TGA for a texture. For other uses, the page decodes it. */
const targaOf: FileParser = (bytes, options) => (options?.isTexture && canDraw() ? decodeTarga(bytes) : bytes);

const bytesOf: FileParser = (bytes) => new Uint8Array(bytes);

const spriteOf: FileParser = (bytes, options) => {
    const sprite = new SPR(bytes);
    if (options?.to_rgba) sprite.switchToRGBA();
    return sprite.compile();
};

const modelOf: FileParser = (bytes) => new RsmModel(bytes);

/** The parser of each kind of game file. */
export const fileParsers: Readonly<Record<string, FileParser>> = {
    jpg: pictureOf('image/jpg'),
    jpeg: pictureOf('image/jpeg'),
    bmp: bitmapOf,
    tga: targaOf,
    gif: addressOf('image/gif'),
    png: pictureOf('image/png'),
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
