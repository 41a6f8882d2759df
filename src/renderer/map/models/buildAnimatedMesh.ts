import { mat4 } from 'gl-matrix';
import type { AnimatedModelData, AnimatedModelNode, Vector3 } from '../../../core/files/ThreadMessages';
import { NodeMesh, SHADING } from '../../../Loaders/models/NodeMesh';

/**
 * The number of floats in a vertex from `NodeMesh`. In this mesh, the index of the node's first matrix follows them.
 */
const NODE_VERTEX_FLOATS = 9;
const VERTEX_FLOATS = NODE_VERTEX_FLOATS + 1;

/** The triangles of one texture. */
export interface MeshRun {
    readonly textureIdx: number;
    readonly vertOffset: number;
    readonly vertCount: number;
}

const toTriple = (values: ArrayLike<number>): Vector3 => [values[0], values[1], values[2]];

function buildNodeMesh(node: AnimatedModelNode, { shadeType, alpha }: AnimatedModelData) {
    const shape = {
        textures: node.textures,
        vertices: node.vertices.map(toTriple),
        tvertices: Float32Array.from(node.tvertices),
        faces: node.faces.map((face) => ({
            ...face,
            vertidx: toTriple(face.vertidx),
            tvertidx: toTriple(face.tvertidx),
            padding: 0,
        })),
    };
    // Moving parts always have shading, even if the model has none.
    const shading = shadeType === SHADING.SMOOTH ? SHADING.SMOOTH : SHADING.FLAT;
    return new NodeMesh(shape, shading, alpha).place(mat4.create());
}

/** Joins the triangles of all nodes, sorted by texture. Their positions are those in the file. */
export function buildAnimatedMesh(model: AnimatedModelData): { vertices: Float32Array<ArrayBuffer>; runs: MeshRun[] } {
    const parts = model.nodes
        .flatMap((node, index) =>
            Object.entries(buildNodeMesh(node, model)).map(([texture, mesh]) => ({
                textureIdx: Number(texture),
                mesh,
                matrix: index * model.instances.length,
            })),
        )
        .sort((a, b) => a.textureIdx - b.textureIdx);
    const vertexCount = parts.reduce((sum, { mesh }) => sum + mesh.length / NODE_VERTEX_FLOATS, 0);
    const vertices = new Float32Array(vertexCount * VERTEX_FLOATS);
    const runs: { textureIdx: number; vertOffset: number; vertCount: number }[] = [];
    let end = 0;
    for (const { textureIdx, mesh, matrix } of parts) {
        const vertCount = mesh.length / NODE_VERTEX_FLOATS;
        const last = runs.at(-1);
        if (last?.textureIdx === textureIdx) last.vertCount += vertCount;
        else runs.push({ textureIdx, vertOffset: end / VERTEX_FLOATS, vertCount });
        for (let at = 0; at < mesh.length; at += NODE_VERTEX_FLOATS, end += VERTEX_FLOATS) {
            vertices.set(mesh.subarray(at, at + NODE_VERTEX_FLOATS), end);
            vertices[end + NODE_VERTEX_FLOATS] = matrix;
        }
    }
    return { vertices, runs };
}
