/*
 * Turns the bytes of a GR2 file into flat arrays for each mesh, along with the model's placement
 * and the animation's duration. Loading parses the file, then packs the textured meshes against
 * the first skeleton: each mesh has its own list of bones, and packing rewrites references to it
 * as indices into the skeleton. Parsing and packing run before a load changes any field, so an
 * error in them leaves the former model in place.
 */
import { mat3, mat4 } from 'gl-matrix';
import { composeTransform } from './animation/poseAt';
import type { GR2Bytes } from './container/readGR2Header';
import type { GR2Mesh } from './model/extractMeshes';
import { type GR2Transform, IDENTITY_TRANSFORM } from './objects/readValues';
import { type ParsedGR2, parseGR2File } from './parseGR2File';

export const BONES_PER_VERTEX = 4;
const MIN_TOTAL_WEIGHT = 1e-6;
const DEFAULT_NORMAL = [0, 0, 1];
const DEFAULT_UV = [0, 0];
const EMBLEM_NAME = /plane/i;

/**
 * Bits of a transform's flags. For a cleared bit, the placement takes that part from the identity
 * transform.
 */
const HAS_POSITION = 1;
const HAS_ORIENTATION = 2;
const HAS_SCALE_SHEAR = 4;

const READY = Promise.resolve();

export interface PackedMesh {
    readonly name: string;
    readonly vcount: number;
    readonly indices: Uint16Array<ArrayBuffer>;
    /** The vertices' positions in the bind pose. */
    readonly bind: Float32Array;
    readonly nrm: Float32Array;
    readonly uv: Float32Array;
    /** Four bones of the skeleton for each vertex. Their weights sum up to 1. */
    readonly bidx: Float32Array;
    readonly bw: Float32Array;
    readonly texFile: string;
    /** Whether this surface shows a guild's emblem. */
    readonly emblem: boolean;
}

/**
 * Needs a mesh with at least one material, which the filter in packModel ensures. A missing
 * position is an error, while missing normals and texture coordinates get defaults.
 */
function packMesh(mesh: GR2Mesh, boneIndices: ReadonlyMap<string, number>): PackedMesh {
    const { name, vertexCount: vcount, positions } = mesh;
    if (positions.length < vcount) throw new Error(`GR2Loader: vertex ${positions.length} of ${name} has no position`);
    // Weights refer to the mesh's own list of bones, so this translates them to the skeleton's
    // order. A name that the skeleton lacks falls back to bone 0.
    const bones = mesh.boneBindings.map((binding) => boneIndices.get(binding.name) ?? 0);
    const packed: PackedMesh = {
        name,
        vcount,
        indices: Uint16Array.from(mesh.indices),
        bind: new Float32Array(3 * vcount),
        nrm: new Float32Array(3 * vcount),
        uv: new Float32Array(2 * vcount),
        bidx: new Float32Array(BONES_PER_VERTEX * vcount),
        bw: new Float32Array(BONES_PER_VERTEX * vcount),
        texFile: mesh.materials[0].textureFile,
        emblem: EMBLEM_NAME.test(name),
    };
    for (let vertex = 0; vertex < vcount; vertex++) {
        packed.bind.set(positions[vertex], 3 * vertex);
        packed.nrm.set(mesh.normals[vertex] ?? DEFAULT_NORMAL, 3 * vertex);
        packed.uv.set(mesh.uvs[vertex] ?? DEFAULT_UV, 2 * vertex);
        // Keeps the first four weights as stored, not the largest, and later divides by their sum:
        // 0.5, 0.2, 0.1, 0.1, 0.1 become about 0.56, 0.22, 0.11, 0.11. Unfilled slots stay at bone
        // 0 with weight 0.
        const stored = mesh.vertexWeights[vertex]?.slice(0, BONES_PER_VERTEX) ?? [];
        const total = stored.reduce((sum, { weight }) => sum + weight, 0);
        // Dividing by a total of zero would give NaN, so such a vertex follows the mesh's first
        // bone entirely.
        const isLoose = total < MIN_TOTAL_WEIGHT;
        for (const [k, { boneIndex, weight }] of (isLoose ? [{ boneIndex: 0, weight: 1 }] : stored).entries()) {
            packed.bidx[BONES_PER_VERTEX * vertex + k] = bones[boneIndex] ?? 0;
            packed.bw[BONES_PER_VERTEX * vertex + k] = isLoose ? weight : weight / total;
        }
    }
    return packed;
}

/** Prepares a GR2 file for drawing. */
export class GR2Loader {
    parsed!: ParsedGR2;
    /** The meshes that have a texture. */
    meshes: readonly PackedMesh[] = [];
    boneCount = 0;
    animIndex = 0;
    /** The length of the first animation in seconds. */
    duration = 1;
    /** The initial placement of the file's first model. */
    ipRow: mat4 | undefined;

    constructor(bytes?: GR2Bytes) {
        if (bytes) this.load(bytes);
    }

    /** Settles when the loader is ready for files. */
    static ready(): Promise<void> {
        return READY;
    }

    static packModel(parsed: Pick<ParsedGR2, 'skeletons' | 'meshes'>): { meshes: PackedMesh[]; boneCount: number } {
        const bones = parsed.skeletons.at(0)?.bones;
        if (!bones) throw new Error('GR2Loader: model has no skeleton');
        const boneIndices = new Map(bones.map(({ name }, index) => [name, index]));
        const textured = parsed.meshes.filter(({ materials }) => materials.at(0)?.textureFile);
        return { meshes: textured.map((mesh) => packMesh(mesh, boneIndices)), boneCount: bones.length };
    }

    /**
     * The initial placement as a matrix. Unlike in a bone, the position is negated, and the scale-shear is stored by
     * columns.
     */
    static ipRowFromTransform(transform: GR2Transform | undefined): mat4 {
        if (!transform) return mat4.create();
        const { flags } = transform;
        // composeTransform ignores the flags, so unset parts have to be replaced here.
        const partsOf = (flag: number) => (flags & flag ? transform : IDENTITY_TRANSFORM);
        // Copied first, because the transpose works in place and would otherwise change the parsed
        // file or the shared identity.
        const scaleShear = [...partsOf(HAS_SCALE_SHEAR).scaleShear];
        mat3.transpose(scaleShear, scaleShear);
        return composeTransform({
            flags,
            position: partsOf(HAS_POSITION).position.map((part) => 0 - part),
            orientation: partsOf(HAS_ORIENTATION).orientation,
            scaleShear,
        });
    }

    load(bytes: GR2Bytes): void {
        const parsed = parseGR2File(bytes);
        const { meshes, boneCount } = GR2Loader.packModel(parsed);
        const model = parsed.models.at(0);
        this.parsed = parsed;
        this.meshes = meshes;
        this.boneCount = boneCount;
        this.animIndex = 0;
        this.duration = parsed.animations.at(0)?.duration ?? 1;
        // Undefined without a model, whereas a model without a placement gets the identity matrix.
        this.ipRow = model && GR2Loader.ipRowFromTransform(model.initialPlacement);
    }
}
