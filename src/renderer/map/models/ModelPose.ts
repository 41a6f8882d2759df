import { mat4 } from 'gl-matrix';
import type { AnimatedModelData, AnimatedModelNode } from '../../../core/files/ThreadMessages';
import { type KeySpan, NodeMotion } from './NodeMotion';

const MATRIX_FLOATS = 16;

interface PosedNode {
    readonly motion: NodeMotion;
    /** The index of the node's first matrix. */
    readonly offset: number;
    readonly parent?: PosedNode;
    readonly matrix: mat4;
}

/** Finds the keys around a time. Before the first key and after the last one, both are that key. */
function findHeldSpan(span: KeySpan, frames: readonly number[], time: number): void {
    let next = 0;
    while (next < frames.length && frames[next] <= time) next++;
    span.from = Math.max(next - 1, 0);
    span.to = Math.min(next, frames.length - 1);
    const length = frames[span.to] - frames[span.from];
    span.part = length > 0 ? (time - frames[span.from]) / length : 0;
}

/**
 * Sorts nodes so that parents come before their children. If nodes name each other as parents, one of them gets none.
 */
function linkNodes(nodes: readonly AnimatedModelNode[], matricesPerNode: number): PosedNode[] {
    const byName = new Map(nodes.map((node) => [node.name, node]));
    const started = new Set<AnimatedModelNode>();
    const linked = new Map<AnimatedModelNode, PosedNode>();
    const link = (node: AnimatedModelNode) => {
        if (started.has(node)) return linked.get(node);
        started.add(node);
        const isFree = node.baseMatrix || node.parentname === null || node.parentname === node.name;
        const parent = isFree ? undefined : byName.get(node.parentname);
        const posed: PosedNode = {
            motion: new NodeMotion(node, findHeldSpan),
            offset: nodes.indexOf(node) * matricesPerNode * MATRIX_FLOATS,
            parent: parent && link(parent),
            matrix: mat4.create(),
        };
        linked.set(node, posed);
        return posed;
    };
    nodes.forEach(link);
    return [...linked.values()];
}

/** The positions of an animated model's nodes, for each copy of the model on the map. */
export class ModelPose {
    /** The matrices: those of the first node for all copies, then those of the second node, and so on. */
    readonly matrices: Float32Array<ArrayBuffer>;
    private readonly nodes: readonly PosedNode[];
    private readonly placements: readonly mat4[];
    private readonly fromVertices = mat4.create();
    private readonly placed = mat4.create();

    /** `matrices` may be longer than the model needs. */
    constructor({ nodes, instances, box }: AnimatedModelData, matrices: Float32Array<ArrayBuffer>) {
        this.matrices = matrices;
        this.nodes = linkNodes(nodes, instances.length);
        // The model's lowest point stands on the position of each copy. Heights grow downwards, so this is `max`.
        const toGround = [-box.center[0], -box.max[1], -box.center[2]];
        this.placements = instances.map((instance) => mat4.translate(mat4.create(), instance, toGround));
    }

    /** Moves all nodes to where they are at a time of the animation. */
    update(time: number): void {
        const { fromVertices, placed, matrices, placements } = this;
        for (const { motion, offset, parent, matrix } of this.nodes) {
            if (parent) mat4.copy(matrix, parent.matrix);
            else mat4.identity(matrix);
            motion.applyTo(matrix, time);
            mat4.multiply(fromVertices, matrix, motion.fromVertices);
            let end = offset;
            for (const placement of placements) {
                mat4.multiply(placed, placement, fromVertices);
                matrices.set(placed as Float32Array, end);
                end += MATRIX_FLOATS;
            }
        }
    }
}
