/*
 * Turns a model of bones, meshes and animations into the object tree of a GR2 file and hands it to
 * writeGr2 with the types that describe it. The constants in capitals are those types, and the
 * describe functions build objects whose keys must match the member names. Objects used in several
 * places, such as a skeleton or a material, are passed on as the same object, because writeGr2
 * stores by identity and so writes them once. Bones are tied to meshes and tracks by name.
 */
import type { Picture } from '../Picture';
import type { Triple } from '../writers/writeRsw';
import { CURVE, LEGACY_CURVE } from './packCurves';
import { packTexture } from './packTexture';
import {
    type Gr2Format,
    type Gr2Object,
    type Gr2Type,
    type Member,
    SECTION,
    type Transform,
    writeGr2,
} from './writeGr2';

const ENCODING = { raw: 1, wavelet: 3 } as const;
const HAS_POSITION = 1;

export interface Bone {
    readonly name: string;
    /**
     * Must be the same object as in the model's bone list. A parent that is not in the list gets
     * index -1, just like no parent.
     */
    readonly parent?: Bone;
    /** Position of the bone's joint in the model at rest. */
    readonly at: Triple;
}

export interface Vertex {
    readonly position: Triple;
    readonly normal: Triple;
    readonly uv: readonly [number, number];
    /**
     * The vertex follows this one bone with full weight.
     */
    readonly bone: Bone;
}

export interface Texture {
    readonly name: string;
    readonly picture: Picture;
    /** Compresses the texture. Without a quantiser, the pixels are stored raw. */
    readonly quantiser?: number;
}

export interface Mesh {
    readonly name: string;
    readonly texture: Texture;
    readonly vertices: readonly Vertex[];
    /**
     * Three per triangle. They are stored as 16-bit numbers, so none may exceed 65535.
     */
    readonly indices: readonly number[];
}

/** The animation of a bone. `packCurves.ts` creates its curves. */
export interface Track {
    /**
     * A curve that is left out is stored as zeros.
     */
    readonly bone: Bone;
    readonly orientation?: Gr2Object;
    readonly position?: Gr2Object;
    readonly scaleShear?: Gr2Object;
}

export interface Animation {
    readonly name: string;
    readonly seconds: number;
    readonly tracks: readonly Track[];
}

/** A 3D model for the game. A file with only animations, which belongs to another model, has no meshes. */
export interface Gr2Model {
    /**
     * Needs at least one bone, because the first gives its name to the skeleton and the model.
     */
    readonly bones: readonly Bone[];
    readonly meshes?: readonly Mesh[];
    readonly animations?: readonly Animation[];
    /**
     * Chooses the curve type for the whole file, so one file can't mix legacy curves with the
     * others.
     */
    readonly hasLegacyCurves?: boolean;
}

const member = (name: string, kind: Member['kind'], type?: Gr2Type, section?: number) => ({
    name,
    kind,
    type,
    section,
});
/**
 * Numbers side by side inside the object, not behind a pointer as with an array.
 */
const row = (name: string, kind: Member['kind'], width: number): Member => ({ name, kind, width });
const integers = (...names: string[]) => names.map((name) => member(name, 'int32'));

const NAME = member('Name', 'string');
const MIP_LEVEL = [member('Pixels', 'array', [member('UInt8', 'uint8')], SECTION.textures)];
/**
 * The order of members fixes the layout. SubFormat gets no value in describeTexture and so stays
 * zero.
 */
const TEXTURE = [
    member('FromFileName', 'string'),
    ...integers('Width', 'Height', 'Encoding', 'SubFormat'),
    member('Layout', 'inline', integers('BytesPerPixel')),
    member('Images', 'array', [member('MIPLevels', 'array', MIP_LEVEL)]),
];
const MATERIAL = [NAME, member('Texture', 'reference', TEXTURE)];
const BONE = [
    NAME,
    ...integers('ParentIndex'),
    member('Transform', 'transform'),
    row('InverseWorldTransform', 'real32', 16),
];
const SKELETON = [NAME, member('Bones', 'array', BONE), ...integers('LODType')];
/**
 * One vertex takes 12 + 4 + 4 + 12 + 8 = 40 bytes.
 */
const VERTEX = [
    row('Position', 'real32', 3),
    row('BoneWeights', 'normalUint8', 4),
    row('BoneIndices', 'uint8', 4),
    row('Normal', 'real32', 3),
    row('TextureCoordinates0', 'real32', 2),
];
/**
 * describeMesh fills Indices16, while Indices stays an empty list.
 */
const TOPOLOGY = [
    member('Groups', 'array', integers('MaterialIndex', 'TriFirst', 'TriCount')),
    member('Indices', 'array', integers('Int32'), SECTION.indices),
    member('Indices16', 'array', [member('UInt16', 'uint16')], SECTION.indices),
];
const MESH = [
    NAME,
    member('PrimaryVertexData', 'reference', [member('Vertices', 'variantArray', undefined, SECTION.vertices)]),
    member('PrimaryTopology', 'reference', TOPOLOGY),
    member('MaterialBindings', 'array', [member('Material', 'reference', MATERIAL)]),
    member('BoneBindings', 'array', [member('BoneName', 'string')]),
];
const MODEL = [
    NAME,
    member('Skeleton', 'reference', SKELETON),
    member('InitialPlacement', 'transform'),
    member('MeshBindings', 'array', [member('Mesh', 'reference', MESH)]),
];

/**
 * Builds the type of the whole file around one curve type, which is placed inline three times in
 * each track. The same group type serves the root's list and the animations, so it is stored once.
 */
function describeRoot(curve: Gr2Type): Gr2Type {
    const curves = ['OrientationCurve', 'PositionCurve', 'ScaleShearCurve'].map((name) =>
        member(name, 'inline', curve),
    );
    const group = [NAME, member('TransformTracks', 'array', [NAME, ...integers('Flags'), ...curves])];
    const animation = [NAME, member('Duration', 'real32'), member('TrackGroups', 'references', group)];
    return [
        member('Textures', 'references', TEXTURE),
        member('Materials', 'references', MATERIAL),
        member('Skeletons', 'references', SKELETON),
        member('Meshes', 'references', MESH),
        member('Models', 'references', MODEL),
        member('TrackGroups', 'references', group),
        member('Animations', 'references', animation),
    ];
}

/** The offset of a bone's joint from its parent's. */
export const restOffset = ({ at, parent }: Bone): number[] => at.map((value, axis) => value - (parent?.at[axis] ?? 0));

/**
 * A transform that only shifts: 3 numbers of position, 4 for a quaternion without a turn and 9 for
 * an identity matrix, 16 in all.
 */
const moveBy = (offset: readonly number[]): Transform => ({
    flags: HAS_POSITION,
    numbers: [...offset, 0, 0, 0, 1, 1, 0, 0, 0, 1, 0, 0, 0, 1],
});

function describeTexture({ name, picture, quantiser }: Texture): Gr2Object {
    const { width, height, data } = picture;
    // Raw pixels always take four bytes. A compressed picture keeps its alpha only if some pixel
    // is not fully opaque.
    const hasAlpha = !quantiser || data.some((value, i) => i % 4 === 3 && value < 255);
    // Swaps the first and third channel and leaves the others: for even i, i ^ 2 turns 0 into 2
    // and 2 into 0. The pixel 10, 20, 30, 255 becomes 30, 20, 10, 255.
    const blueFirst = () => data.map((_, i) => data[i % 2 === 0 ? i ^ 2 : i]);
    return {
        FromFileName: name,
        Width: width,
        Height: height,
        Encoding: quantiser ? ENCODING.wavelet : ENCODING.raw,
        Layout: { BytesPerPixel: hasAlpha ? 4 : 3 },
        Images: [{ MIPLevels: [{ Pixels: quantiser ? packTexture(picture, hasAlpha, quantiser) : blueFirst() }] }],
    };
}

function describeMesh({ name, vertices, indices }: Mesh, material: Gr2Object): Gr2Object {
    // The mesh numbers its own bones in the order of first use. Vertices on the lid, the lid and
    // the base give the list lid, base and the indices 0, 0, 1. BoneBindings must keep this order,
    // and an index has to fit in one byte.
    const bound = [...new Set(vertices.map((vertex) => vertex.bone))];
    const value = vertices.map(({ position, normal, uv, bone }) => ({
        Position: position,
        BoneWeights: [255, 0, 0, 0],
        BoneIndices: [bound.indexOf(bone), 0, 0, 0],
        Normal: normal,
        TextureCoordinates0: uv,
    }));
    return {
        Name: name,
        PrimaryVertexData: { Vertices: { type: VERTEX, value } },
        PrimaryTopology: { Groups: [{ TriCount: indices.length / 3 }], Indices16: Uint16Array.from(indices) },
        MaterialBindings: [{ Material: material }],
        BoneBindings: bound.map((bone) => ({ BoneName: bone.name })),
    };
}

/**
 * A bone's transform is relative to its parent, but the inverse is relative to the model. Bones
 * have no turn at rest, so negating the position inverts it: a bone at [0, 2, 4] under a parent at
 * [0, 0, 1] gets the offset [0, 2, 3] and an inverse that ends in 0, -2, -4, 1.
 */
const describeSkeleton = (bones: readonly Bone[]): Gr2Object => ({
    Name: bones[0].name,
    Bones: bones.map((bone) => ({
        Name: bone.name,
        ParentIndex: bone.parent ? bones.indexOf(bone.parent) : -1,
        Transform: moveBy(restOffset(bone)),
        InverseWorldTransform: [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, ...bone.at.map((value) => -value), 1],
    })),
});

const describeTracks = ({ name, tracks }: Animation): Gr2Object => ({
    Name: name,
    TransformTracks: tracks.map(({ bone, orientation, position, scaleShear }) => ({
        Name: bone.name,
        OrientationCurve: orientation,
        PositionCurve: position,
        ScaleShearCurve: scaleShear,
    })),
});

export function writeGr2Model(model: Gr2Model, format?: Gr2Format): Uint8Array<ArrayBuffer> {
    const { bones, meshes = [], animations = [] } = model;
    // Textures are told apart by identity, so meshes that share a texture object also share its
    // material and its pixels.
    const textures = [...new Set(meshes.map((mesh) => mesh.texture))];
    const Materials = textures.map((texture) => ({ Name: texture.name, Texture: describeTexture(texture) }));
    const Meshes = meshes.map((mesh) => describeMesh(mesh, Materials[textures.indexOf(mesh.texture)]));
    const Skeleton = describeSkeleton(bones);
    const TrackGroups = animations.map(describeTracks);
    const MeshBindings = Meshes.map((mesh) => ({ Mesh: mesh }));
    // The lists at the top reuse the objects that models and animations refer to. Building them
    // anew here would store them twice.
    const root = {
        Textures: Materials.map((material) => material.Texture),
        Materials,
        Skeletons: [Skeleton],
        Meshes,
        Models: [{ Name: bones[0].name, Skeleton, InitialPlacement: moveBy([0, 0, 0]), MeshBindings }],
        TrackGroups,
        Animations: animations.map(({ name, seconds }, i) => ({
            Name: name,
            Duration: seconds,
            TrackGroups: [TrackGroups[i]],
        })),
    };
    return writeGr2(describeRoot(model.hasLegacyCurves ? LEGACY_CURVE : CURVE), root, format);
}
