/*
 * Writes a 3D model file from a plain description of its nodes. The model's header and texture
 * names come first, then each node with its own vertices, texture coordinates, faces and turns.
 * Nodes refer to their parent by name and to textures by index. The version decides which optional
 * fields are written, so the same model gives different layouts for 1.1 and 1.4.
 */
import { ByteWriter } from './ByteWriter';
import type { Triple } from './writeRsw';

export interface ModelFace {
    readonly vertices: Triple;
    /** Indexes into the node's texture coordinates. */
    readonly uvs: Triple;
    /** Index into the node's textures. */
    readonly texture: number;
    readonly twoSided?: boolean;
    readonly smoothGroup?: number;
}

export interface ModelNode {
    readonly name: string;
    /**
     * Without a parent, an empty name is written.
     */
    readonly parent?: string;
    /** Indexes into the model's textures. */
    readonly textures: readonly number[];
    readonly offset?: Triple;
    readonly position?: Triple;
    readonly scale?: Triple;
    /** Heights grow downward; 5 units are the width of a walk cell. */
    readonly vertices: readonly Triple[];
    readonly uvs: readonly (readonly [number, number])[];
    readonly faces: readonly ModelFace[];
    /** Turns as unit quaternions x, y, z, w. */
    readonly turns?: readonly { readonly frame: number; readonly quaternion: readonly number[] }[];
}

export const SHADING = { NONE: 0, FLAT: 1, SMOOTH: 2 } as const;

export interface ModelFile {
    /** The file's version, 1.1 to 1.5. */
    readonly version?: number;
    readonly animationLength?: number;
    readonly shading?: number;
    readonly alpha?: number;
    readonly textures: readonly string[];
    /** The first node is the root. */
    readonly nodes: readonly ModelNode[];
}

const NAME_LENGTH = 40;
/**
 * A 3 x 3 matrix that changes nothing; every node gets it, so a node's placement comes from its
 * offset, position, scale and turns.
 */
const IDENTITY = [1, 0, 0, 0, 1, 0, 0, 0, 1] as const;

function writeNode(w: ByteWriter, node: ModelNode, version: number): void {
    w.text(node.name, NAME_LENGTH).text(node.parent ?? '', NAME_LENGTH);
    w.i32(node.textures.length, ...node.textures);
    w.f32(...IDENTITY, ...(node.offset ?? [0, 0, 0]), ...(node.position ?? [0, 0, 0]));
    w.f32(0, 0, 0, 0, ...(node.scale ?? [1, 1, 1]));
    w.i32(node.vertices.length);
    for (const vertex of node.vertices) w.f32(...vertex);
    w.i32(node.uvs.length);
    for (const uv of node.uvs) {
        // From 1.2 on, four bytes of 255 precede each coordinate pair, which makes an entry 12
        // bytes long instead of 8.
        if (version >= 1.2) w.bytes([255, 255, 255, 255]);
        w.f32(...uv);
    }
    w.i32(node.faces.length);
    for (const face of node.faces) {
        // Eight 16-bit numbers: three vertices, three texture coordinates, the texture and a zero.
        // The texture counts within the node's own list, whose entries in turn point into the
        // model's list.
        for (const index of [...face.vertices, ...face.uvs, face.texture, 0]) w.u16(index);
        w.i32(face.twoSided ? 1 : 0);
        if (version >= 1.2) w.i32(face.smoothGroup ?? 0);
    }
    const turns = node.turns ?? [];
    w.i32(turns.length);
    for (const { frame, quaternion } of turns) w.i32(frame).f32(...quaternion);
}

export function writeRsm(model: ModelFile): Uint8Array<ArrayBuffer> {
    const { version = 1.4, animationLength = 0, shading = SHADING.FLAT, alpha = 255, textures, nodes } = model;
    const w = new ByteWriter().text('DPSM').version(version).i32(animationLength, shading);
    if (version >= 1.4) w.u8(alpha);
    w.zeros(16).i32(textures.length);
    for (const name of textures) w.text(name, NAME_LENGTH);
    // The root is named here before the node count, so the model needs at least one node.
    w.text(nodes[0].name, NAME_LENGTH).i32(nodes.length);
    for (const node of nodes) writeNode(w, node, version);
    return w.i32(0, 0).finish(); // no keys that move the whole model, no volume boxes
}
