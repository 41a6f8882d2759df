import { mat4 } from 'gl-matrix';
import type { BinaryReader } from '../../core/bytes/BinaryReader';
import type { Vector3 } from '../../core/files/ThreadMessages';
import { skipBytes } from '../openFile';
import type { RsmKeyframes, RsmPositionKey, RsmRotationKey, RsmScaleKey } from './RsmKeyframes';

const NAME_BYTES = 40;
/** Floats of one texture coordinate: colour, u and v. */
const TVERTEX_FLOATS = 6;

export interface RsmFace {
    vertidx: Vector3;
    tvertidx: Vector3;
    /** Index into the node's `textures`. */
    texid: number;
    padding: number;
    twoSide: number;
    smoothGroup?: number;
    smoothGroup_1?: number;
    smoothGroup_2?: number;
}

export interface RsmTextureKey {
    frame: number;
    offset: number;
}

/** The animation of textures: its keys by texture index, then by kind of animation. */
export type RsmTextureKeys = Record<number, Record<number, RsmTextureKey[]>>;

/** A node as the file stores it. */
export interface RsmNodeData extends RsmKeyframes {
    name: string;
    parentname: string | null;
    /** Indices into the model's `textures`. */
    textures: number[];
    /** A 3 × 3 matrix, by columns. */
    mat3: number[];
    offset: Vector3;
    pos: Vector3;
    /** The rotation about `rotaxis`, in radians. */
    rotangle: number;
    rotaxis: Vector3;
    scale: Vector3;
    flip: Vector3;
    vertices: Vector3[];
    /** Texture coordinates with six floats each: colour, u and v. */
    tvertices: Float32Array<ArrayBuffer>;
    faces: RsmFace[];
    textureKeyFrameGroup: RsmTextureKeys[];
    baseMatrix?: mat4;
    /** Whether the node ignores its parent's transform. */
    absoluteTransform?: boolean;
}

export function readList<T>(r: BinaryReader, read: (r: BinaryReader) => T): T[] {
    const count = r.readLong();
    const list: T[] = [];
    for (let i = 0; i < count; i++) list.push(read(r));
    return list;
}

export const readLongString = (r: BinaryReader) => r.readBinaryString(r.readLong());
export const readShortName = (r: BinaryReader) => r.readBinaryString(NAME_BYTES);
export const readVector = (r: BinaryReader): Vector3 => [r.readFloat(), r.readFloat(), r.readFloat()];
const readIndices = (r: BinaryReader): Vector3 => [r.readUShort(), r.readUShort(), r.readUShort()];
const readMat3 = (r: BinaryReader) => Array.from({ length: 9 }, () => r.readFloat());

/** Keeps a small distance from the texture's edge, so that colours from the opposite side don't show. */
const squeeze = (coordinate: number) => coordinate * 0.98 + 0.01;

function readTextureVertices(r: BinaryReader, readColor: (target: Float32Array, at: number) => void) {
    const count = r.readLong();
    // A texture coordinate takes at least 8 bytes. Checking this stops a damaged count from filling the memory.
    if (count * 8 > r.length - r.tell()) {
        throw new RangeError(`RSM - ${count} texture coordinates at offset ${r.tell()} pass the end at ${r.length}`);
    }
    const tvertices = new Float32Array(Math.max(0, count) * TVERTEX_FLOATS);
    for (let at = 0; at < tvertices.length; at += TVERTEX_FLOATS) {
        readColor(tvertices, at);
        tvertices[at + 4] = squeeze(r.readFloat());
        tvertices[at + 5] = squeeze(r.readFloat());
    }
    return tvertices;
}

const readFaceBody = (r: BinaryReader): RsmFace => ({
    vertidx: readIndices(r),
    tvertidx: readIndices(r),
    texid: r.readUShort(),
    padding: r.readUShort(),
    twoSide: r.readLong(),
});

function readClassicFace(r: BinaryReader, version: number): RsmFace {
    const length = version >= 2.2 ? r.readLong() : 0;
    const face = readFaceBody(r);
    if (version >= 1.2) face.smoothGroup = r.readLong();
    if (length > 24) face.smoothGroup_1 = r.readLong();
    if (length > 28) face.smoothGroup_2 = r.readLong();
    if (length > 32) skipBytes(r, length - 32);
    return face;
}

function readRsm2Face(r: BinaryReader): RsmFace {
    const length = r.readLong();
    const face = readFaceBody(r);
    face.smoothGroup = r.readLong();
    if (length > 24) skipBytes(r, length - 24);
    return face;
}

const readScaleKey = (r: BinaryReader): RsmScaleKey => ({
    Frame: r.readLong(),
    Scale: readVector(r),
    Data: r.readFloat(),
});

const readRotationKey = (r: BinaryReader): RsmRotationKey => ({
    frame: r.readLong(),
    q: [r.readFloat(), r.readFloat(), r.readFloat(), r.readFloat()],
});

const readPositionKey = (r: BinaryReader): RsmPositionKey => ({
    frame: r.readLong(),
    px: r.readFloat(),
    py: r.readFloat(),
    pz: r.readFloat(),
    Data: r.readLong(),
});

function readTextureKeys(r: BinaryReader): RsmTextureKeys {
    const texture = r.readLong();
    const kinds: Record<number, RsmTextureKey[]> = {};
    readList(r, () => {
        const kind = r.readLong();
        kinds[kind] = readList(r, () => ({ frame: r.readLong(), offset: r.readFloat() }));
    });
    return { [texture]: kinds };
}

/** Reads a node of the first layout. `toTextureIndex` finds or adds a texture of the model by its name. */
export function readClassicNode(
    r: BinaryReader,
    version: number,
    toTextureIndex: (name: string) => number,
): RsmNodeData {
    const readName = version >= 2.2 ? readLongString : readShortName;
    const isPlaced = version < 2.2;
    const readColor = (target: Float32Array, at: number) => {
        for (let channel = at; channel < at + 4; channel++) target[channel] = r.readUChar() / 255;
    };
    return {
        name: readName(r),
        parentname: readName(r),
        textures: readList(r, version >= 2.3 ? () => toTextureIndex(readLongString(r)) : () => r.readLong()),
        mat3: readMat3(r),
        offset: readVector(r),
        pos: isPlaced ? readVector(r) : [0, 0, 0],
        rotangle: isPlaced ? r.readFloat() : 0,
        rotaxis: isPlaced ? readVector(r) : [0, 0, 0],
        scale: isPlaced ? readVector(r) : [1, 1, 1],
        flip: isPlaced ? [1, 1, 1] : [1, -1, 1],
        vertices: readList(r, readVector),
        tvertices: readTextureVertices(r, version >= 1.2 ? readColor : () => {}),
        faces: readList(r, () => readClassicFace(r, version)),
        scaleKeyFrames: version >= 1.6 ? readList(r, readScaleKey) : [],
        rotKeyframes: readList(r, readRotationKey),
        posKeyframes: version >= 2.2 ? readList(r, readPositionKey) : [],
        textureKeyFrameGroup: version >= 2.3 ? readList(r, readTextureKeys) : [],
    };
}

/** Reads a matrix: rotation and scale by columns, then the translation. */
function readBaseMatrix(r: BinaryReader): mat4 {
    const [x, y, z, translation] = [readVector(r), readVector(r), readVector(r), readVector(r)];
    return mat4.fromValues(...x, 0, ...y, 0, ...z, 0, ...translation, 1);
}

export function readRsm2Node(r: BinaryReader, minor: number, readTexture: (r: BinaryReader) => number): RsmNodeData {
    const node: RsmNodeData = {
        name: readLongString(r),
        parentname: readLongString(r) || null,
        textures: readList(r, readTexture),
        baseMatrix: readBaseMatrix(r),
        absoluteTransform: true,
        mat3: [1, 0, 0, 0, 1, 0, 0, 0, 1],
        offset: [0, 0, 0],
        pos: [0, 0, 0],
        rotangle: 0,
        rotaxis: [0, 0, 0],
        scale: [1, 1, 1],
        flip: [1, -1, 1],
        vertices: readList(r, readVector),
        tvertices: readTextureVertices(r, () => skipBytes(r, 4)),
        faces: readList(r, readRsm2Face),
        scaleKeyFrames: readList(r, readScaleKey),
        rotKeyframes: readList(r, readRotationKey),
        posKeyframes: readList(r, readPositionKey),
        textureKeyFrameGroup: [],
    };
    // Only version 2.3 animates textures. The animation isn't shown, so it is skipped.
    if (minor === 3) readList(r, readTextureKeys);
    return node;
}
