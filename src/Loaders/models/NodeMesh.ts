import { mat4, type ReadonlyMat4 } from 'gl-matrix';
import { calcNormal, extractRotation, normalizeAll, transformPoints } from '../geometry';
import type { RsmNodeData } from './readRsmNode';

export const SHADING = { NONE: 0, FLAT: 1, SMOOTH: 2 } as const;

/** Floats in one vertex: position, normal, texture coordinates and opacity. */
const VERTEX_FLOATS = 9;
const TVERTEX_FLOATS = 6;
const SMOOTH_GROUPS = 32;
/** The direction upwards; heights grow downwards. */
const UP = [0, -1, 0];

/** The triangles of each texture, by its index in the model, with nine floats for each vertex. */
export type RsmMesh = Record<number, Float32Array<ArrayBuffer>>;

type Shape = Pick<RsmNodeData, 'vertices' | 'tvertices' | 'faces' | 'textures'>;

/** The corners of the triangles with one texture, in the order of the faces. */
interface Corners {
    readonly vertices: number[];
    readonly normals: number[];
    readonly coordinates: number[];
}

function calcFlatNormals({ vertices, faces }: Shape): Float32Array {
    const normals = new Float32Array(faces.length * 3);
    faces.forEach(({ vertidx: [a, b, c] }, i) => {
        calcNormal(vertices[a], vertices[b], vertices[c], normals.subarray(i * 3, i * 3 + 3));
    });
    return normals;
}

/** Sums up the normals at each vertex, separately for each smoothing group. */
function sumGroupNormals({ vertices, faces }: Shape, flat: Float32Array): Float32Array[] {
    const groups: Float32Array[] = [];
    faces.forEach(({ vertidx, smoothGroup = -1 }, i) => {
        if (smoothGroup < 0 || smoothGroup >= SMOOTH_GROUPS) return;
        groups[smoothGroup] ??= new Float32Array(vertices.length * 3);
        for (const vertex of vertidx) {
            for (let axis = 0; axis < 3; axis++) groups[smoothGroup][vertex * 3 + axis] += flat[i * 3 + axis];
        }
    });
    return groups;
}

/** The triangles of one model node. They are sorted once and can then be placed any number of times. */
export class NodeMesh {
    private readonly textures = new Map<number, Corners>();
    private readonly vertices: Float32Array;
    private readonly shadeType: number;
    private readonly alpha: number;

    constructor(shape: Shape, shadeType: number, alpha: number) {
        this.vertices = Float32Array.from(shape.vertices.flat());
        this.shadeType = shadeType;
        this.alpha = alpha;

        const isLit = shadeType === SHADING.FLAT || shadeType === SHADING.SMOOTH;
        const flat = isLit ? calcFlatNormals(shape) : new Float32Array(0);
        const groups = shadeType === SHADING.SMOOTH ? sumGroupNormals(shape, flat) : [];
        // A face without a smoothing group keeps its flat normal.
        const pickNormal = (face: number, vertex: number, group: number): [ArrayLike<number>, number] => {
            if (!isLit) return [UP, 0];
            return groups[group] ? [groups[group], vertex * 3] : [flat, face * 3];
        };
        shape.faces.forEach(({ vertidx, tvertidx, texid, smoothGroup = -1 }, i) => {
            const corners = this.cornersOf(shape.textures[texid]);
            for (let corner = 0; corner < 3; corner++) {
                const vertex = vertidx[corner];
                const coordinates = tvertidx[corner] * TVERTEX_FLOATS;
                corners.vertices.push(vertex);
                corners.coordinates.push(shape.tvertices[coordinates + 4] ?? 0, shape.tvertices[coordinates + 5] ?? 0);
                const [normals, at] = pickNormal(i, vertex, smoothGroup);
                corners.normals.push(normals[at], normals[at + 1], normals[at + 2]);
            }
        });
    }

    private cornersOf(texture: number): Corners {
        const corners = this.textures.get(texture) ?? { vertices: [], normals: [], coordinates: [] };
        this.textures.set(texture, corners);
        return corners;
    }

    /** The node's triangles with `matrix` applied to positions and, without its scale, to normals. */
    place(matrix: ReadonlyMat4): RsmMesh {
        const positions = transformPoints(this.vertices, matrix);
        const rotation = mat4.create();
        if (this.shadeType === SHADING.FLAT || this.shadeType === SHADING.SMOOTH) extractRotation(rotation, matrix);
        const meshes: RsmMesh = {};
        for (const [texture, { vertices, normals, coordinates }] of this.textures) {
            const mesh = new Float32Array(vertices.length * VERTEX_FLOATS);
            const turned = transformPoints(normals, rotation);
            if (this.shadeType === SHADING.SMOOTH) normalizeAll(turned);
            for (let i = 0, at = 0; i < vertices.length; i++, at += VERTEX_FLOATS) {
                const position = vertices[i] * 3;
                mesh[at] = positions[position];
                mesh[at + 1] = positions[position + 1];
                mesh[at + 2] = positions[position + 2];
                mesh[at + 3] = turned[i * 3];
                mesh[at + 4] = turned[i * 3 + 1];
                mesh[at + 5] = turned[i * 3 + 2];
                mesh[at + 6] = coordinates[i * 2];
                mesh[at + 7] = coordinates[i * 2 + 1];
                mesh[at + 8] = this.alpha;
            }
            meshes[texture] = mesh;
        }
        return meshes;
    }
}
