/*
 * Turns an RSM file into one vertex array and a list of meshes, each with matrices for placing it.
 * The constructor parses the file, joins the triangles of all nodes and poses them for frame 0.
 * After that, update works out the frame for a time and pose rewrites the matrices in place, so
 * whoever holds a mesh sees the change. The vertices themselves never change.
 */
import { mat3, mat4 } from 'gl-matrix';
import { extractRotation } from '../../Loaders/geometry';
import { SHADING } from '../../Loaders/models/NodeMesh';
import { RsmModel } from '../../Loaders/models/RsmModel';
import type { RsmNode } from '../../Loaders/models/RsmNode';
import { type FindSpan, NodeMotion } from '../../renderer/map/models/NodeMotion';

const VERTEX_FLOATS = 9;
const DEFAULT_FRAME_RATE = 30;
/** Converts a model's coordinates for effects. Heights grow downward in the model's file, but upward here. */
const PLACEMENT = { position: [0, 0, 0], rotation: [0, 0, 0], scale: [-0.075, -0.075, 0.075] } as const;

/**
 * The two matrices are created once and then shared with the node's meshes. They must be written
 * to, never replaced.
 */
interface EffectNode {
    readonly node: RsmNode;
    readonly motion: NodeMotion;
    readonly parentMatrix?: mat4;
    readonly modelMat: mat4;
    readonly normalMat: mat3;
}

/** The triangles of one node that show one texture. */
export interface EffectMesh {
    readonly textureName: string;
    readonly vertOffset: number;
    readonly vertCount: number;
    readonly modelMat: mat4;
    readonly normalMat: mat3;
}

/** Finds the animation keys around a time. After the last key, a node moves back to its first one. */
export const createLoopedSpan =
    (length: number): FindSpan =>
    (span, frames, time) => {
        let next = 0;
        // Stops at the first key at or after the time, which needs the keys in ascending order.
        while (next < frames.length && frames[next] < time) next++;
        // True before, on and after the ends of the key list, except on a last key that isn't also
        // the first. The span then leads from the last key to the first.
        const isAround = next === 0 || next === frames.length;
        span.to = isAround ? 0 : next;
        span.from = isAround ? frames.length - 1 : frames[next] === time ? next : next - 1;
        const start = frames[span.from];
        // Moves the end into the next round. With keys 0 and 40, length 60 and time 50, the span
        // runs from 40 to 60 and the part is 10 / 20 = 0.5.
        const end = frames[span.to] < start ? frames[span.to] + length : frames[span.to];
        // A time before the first key belongs to the end of the round: with keys 10 and 40, time 5
        // counts as 65, which gives 25 / 30.
        const now = time < start ? time + length : time;
        // A time on a key, or a list with one key, gives a span without length. The part is then 0
        // instead of a division by zero.
        span.part = end > start ? Math.min(Math.max((now - start) / (end - start), 0), 1) : 0;
    };

/**
 * Gives nothing for a root, for a node that names itself as its parent, for an unknown name and
 * for a parent with an absolute transform. Among nodes of the same name, the first one counts.
 */
function findParent({ nodes }: RsmModel, { name, parentname }: RsmNode): RsmNode | undefined {
    if (!parentname || parentname === name) return undefined;
    const parent = nodes.find((node) => node.name === parentname);
    return parent?.absoluteTransform ? undefined : parent;
}

function joinMeshes({ textures }: RsmModel, nodes: readonly EffectNode[]): Pick<RsmEffectModel, 'vertices' | 'meshes'> {
    // The identity matrix leaves placing to the node's matrices, so the vertices can stay as they
    // are while the node moves. A node gives one part for each texture it uses.
    const parts = nodes.flatMap(({ node, modelMat, normalMat }) =>
        Object.entries(node.transformMesh(mat4.create())).map(([texture, vertices]) => ({
            textureName: textures[Number(texture)],
            vertices,
            modelMat,
            normalMat,
        })),
    );
    const joined = new Float32Array(parts.reduce((sum, { vertices }) => sum + vertices.length, 0));
    let end = 0;
    const meshes = parts.map(({ vertices, ...mesh }) => {
        // Offsets count vertices, not floats: after a first mesh of two triangles, 54 floats, the
        // next one starts at vertex 6.
        const vertOffset = end / VERTEX_FLOATS;
        joined.set(vertices, end);
        end += vertices.length;
        return { ...mesh, vertOffset, vertCount: vertices.length / VERTEX_FLOATS };
    });
    return { vertices: joined, meshes };
}

/** An RSM model as effects show it, with the matrices of its nodes for one frame. */
export class RsmEffectModel {
    /** Nine floats each: position as the file holds it, normal, texture coordinates and opacity. */
    readonly vertices: Float32Array<ArrayBuffer>;
    readonly meshes: readonly EffectMesh[];
    /** Whether the nodes turn the normals, too. */
    readonly isShaded: boolean;
    private readonly animLen: number;
    private readonly fps: number;
    private readonly isAnimated: boolean;
    private readonly nodes: readonly EffectNode[];
    private readonly toGround: mat4;
    private readonly turn = mat4.create();
    /**
     * Matches the pose that the constructor makes, so update can skip frame 0 at the start.
     */
    private lastFrame = 0;

    constructor(bytes: ArrayBuffer | Uint8Array) {
        const model = new RsmModel(bytes);
        this.animLen = model.animLen;
        // A rate of 0 in the file also falls back to 30.
        this.fps = model.frameRatePerSecond || DEFAULT_FRAME_RATE;
        this.isAnimated = model.hasAnimation();
        this.isShaded = model.shadeType === SHADING.FLAT || model.shadeType === SHADING.SMOOTH;
        // Creates the instance whose matrix is read below.
        model.createInstance(PLACEMENT, 0, 0);
        const { center, max } = model.box;
        // Puts the middle of the box at the origin and its largest y at height 0. That y is the
        // lowest point, as heights grow downward in the file, so the model stands on the ground.
        this.toGround = mat4.translate(mat4.create(), model.instances[0], [-center[0], -max[1], -center[2]]);

        const findSpan = createLoopedSpan(this.animLen);
        this.nodes = model.nodes.map((node) => ({
            node,
            motion: new NodeMotion(node, findSpan),
            parentMatrix: this.animLen > 0 ? undefined : findParent(model, node)?.matrix,
            modelMat: mat4.create(),
            normalMat: mat3.create(),
        }));
        ({ vertices: this.vertices, meshes: this.meshes } = joinMeshes(model, this.nodes));
        this.pose(0);
    }

    /** Shows the model as it is some time after its effect began. */
    update(elapsedMs: number): void {
        if (!this.isAnimated || this.animLen <= 0) return;
        // At 30 frames a second and a length of 60, 1000 ms give frame 30 and 2000 ms frame 0
        // again. A time before the start gives a negative frame, which createLoopedSpan accepts.
        const frame = Math.floor(((elapsedMs * this.fps) / 1000) % this.animLen);
        if (frame === this.lastFrame) return;
        this.lastFrame = frame;
        this.pose(frame);
    }

    private pose(frame: number): void {
        for (const { node, motion, parentMatrix, modelMat, normalMat } of this.nodes) {
            mat4.copy(modelMat, this.toGround);
            if (this.isAnimated) {
                // Only set when the animation has no length. Such a model is posed once, for frame
                // 0, because update returns early.
                if (parentMatrix) mat4.multiply(modelMat, modelMat, parentMatrix);
                motion.applyTo(modelMat, frame);
            } else {
                mat4.multiply(modelMat, modelMat, node.matrix);
            }
            // The last factor acts on a vertex first: fromVertices, then the node's own transform,
            // then the way to the ground. Another order would turn the node around the wrong
            // point.
            mat4.multiply(modelMat, modelMat, motion.fromVertices);
            mat3.fromMat4(normalMat, extractRotation(this.turn, modelMat));
        }
    }
}
