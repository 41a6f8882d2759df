/*
 * Reads an effect file from front to back through one `BinaryReader`: signature, version, counts,
 * then layers, each with its texture names and keyframes. No offsets are stored, so every read
 * depends on the ones before it having taken exactly their bytes. The numbers are converted while
 * reading: angles to degrees, colour channels to fractions and texture names to full paths.
 */
import type { BinaryReader } from '../../core/bytes/BinaryReader';
import { openFile, skipBytes } from '../openFile';

const MAGIC = 'STRM';
const VERSION = 148;
const TEXTURE_FOLDER = 'data\\texture\\effect\\';
/**
 * The file's units for one turn: a stored 256 becomes 256 * 360 / 1024 = 90 degrees.
 */
const FULL_TURN = 1024;

export interface StrKeyframe {
    frame: number;
    type: number;
    pos: number[];
    /** Texture coordinates of the four corners. */
    uv: number[];
    /** The positions of the four corners. */
    xy: number[];
    /** Index of the layer's texture. */
    aniframe: number;
    anitype: number;
    delay: number;
    /** The angle in degrees. */
    angle: number;
    /** Red, green, blue and alpha from 0 to 1. */
    color: number[];
    srcalpha: number;
    destalpha: number;
    mtpreset: number;
}

export interface StrLayer {
    texcnt: number;
    texname: string[];
    anikeynum: number;
    animations: StrKeyframe[];
}

/**
 * Calls `read` once for each item, in order, and each call moves the reader on. A count of zero or
 * less gives an empty list.
 */
function readList<T>(count: number, read: () => T): T[] {
    const list: T[] = [];
    for (let i = 0; i < count; i++) list.push(read());
    return list;
}

const readFloats = (r: BinaryReader, count: number) => readList(count, () => r.readFloat());

/**
 * The properties are evaluated in the order written, so their order is the file's layout. Moving
 * one would misread the fields after it.
 */
const readKeyframe = (r: BinaryReader): StrKeyframe => ({
    frame: r.readLong(),
    type: r.readULong(),
    pos: readFloats(r, 2),
    uv: readFloats(r, 8),
    xy: readFloats(r, 8),
    aniframe: r.readFloat(),
    anitype: r.readULong(),
    delay: r.readFloat(),
    angle: (r.readFloat() * 360) / FULL_TURN,
    color: readFloats(r, 4).map((channel) => channel / 255),
    srcalpha: r.readULong(),
    destalpha: r.readULong(),
    mtpreset: r.readULong(),
});

/** The effect file: layers of textured quads that move from keyframe to keyframe. */
export class STR {
    header = '';
    version = 0;
    fps = 0;
    maxKey = 0;
    layernum = 0;
    layers: StrLayer[] = [];
    texturePath: string;

    constructor(buffer?: ArrayBuffer | Uint8Array, texturePath = '') {
        // Must be set before `load`, because `readLayer` puts it into every texture name.
        this.texturePath = texturePath;
        if (buffer) this.load(buffer);
    }

    load(buffer: ArrayBuffer | Uint8Array): void {
        const r = openFile(buffer, 'STR');
        this.header = r.readBinaryString(4);
        if (this.header !== MAGIC) {
            throw new Error(`STR::load() - Incorrect header "${this.header}", must be "${MAGIC}"`);
        }
        this.version = r.readULong();
        if (this.version !== VERSION) throw new Error(`STR - Invalid version "${this.version}", not supported`);

        this.fps = r.readULong();
        this.maxKey = r.readULong();
        this.layernum = r.readULong();
        // Without this skip the first layer's texture count would be read from these 16 bytes.
        skipBytes(r, 16);
        this.layers = readList(this.layernum, () => this.readLayer(r));
    }

    private readLayer(r: BinaryReader): StrLayer {
        // No separator is added, so `texturePath` has to bring its own, as in "fire/".
        const folder = TEXTURE_FOLDER + this.texturePath;
        const texcnt = r.readLong();
        const texname = readList(texcnt, () => folder + r.readBinaryString(128));
        const anikeynum = r.readLong();
        return { texcnt, texname, anikeynum, animations: readList(anikeynum, () => readKeyframe(r)) };
    }
}
