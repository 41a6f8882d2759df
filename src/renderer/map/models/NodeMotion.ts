import { mat4, quat, type ReadonlyMat4, type ReadonlyVec3, vec3 } from 'gl-matrix';
import type { AnimatedModelNode } from '../../../core/files/ThreadMessages';
import { rotateQuat, toMat4 } from '../../../Loaders/geometry';

type MovedNode = Omit<AnimatedModelNode, 'textures' | 'vertices' | 'tvertices' | 'faces' | 'baseMatrix'> & {
    readonly baseMatrix?: ReadonlyMat4;
};

/** The two keys around a time, as indexes in the list. */
export interface KeySpan {
    from: number;
    to: number;
    /** How far the time lies between the two keys, 0 to 1. */
    part: number;
}

/** Finds the keys around a time. The frames are ascending, and there is at least one. */
export type FindSpan = (span: KeySpan, frames: readonly number[], time: number) => void;

interface Track<Value> {
    readonly frames: readonly number[];
    readonly values: readonly Value[];
}

const span: KeySpan = { from: 0, to: 0, part: 0 };
const turn = quat.create();
const vector = vec3.create();

const createTrack = <Key, Value>(
    keys: readonly Key[],
    frameOf: (key: Key) => number,
    readValue: (key: Key) => Value,
): Track<Value> => ({ frames: keys.map(frameOf), values: keys.map(readValue) });

/** The movement of one node of a model. */
export class NodeMotion {
    /** The matrix that moves the node's vertices from the file to their place in the node. */
    readonly fromVertices = mat4.create();
    private readonly node: MovedNode;
    private readonly findSpan: FindSpan;
    private readonly turns: Track<quat>;
    private readonly positions: Track<vec3>;
    private readonly scales: Track<vec3>;

    constructor(node: MovedNode, findSpan: FindSpan) {
        this.node = node;
        this.findSpan = findSpan;
        this.turns = createTrack(
            node.rotKeyframes,
            (key) => key.frame,
            ({ q }) => quat.normalize(quat.create(), quat.fromValues(q[0], q[1], q[2], q[3])),
        );
        this.positions = createTrack(
            node.posKeyframes,
            (key) => key.frame,
            ({ px, py, pz }) => vec3.fromValues(px, py, pz),
        );
        this.scales = createTrack(
            node.scaleKeyFrames,
            (key) => key.Frame,
            ({ Scale }) => vec3.fromValues(Scale[0], Scale[1], Scale[2]),
        );
        if (!node.is_only) mat4.fromTranslation(this.fromVertices, node.offset);
        mat4.multiply(this.fromVertices, this.fromVertices, toMat4(node.mat3));
    }

    /** Multiplies `matrix` by the node's own transform at this time. */
    applyTo(matrix: mat4, time: number): void {
        const { node, turns } = this;
        if (node.baseMatrix) mat4.multiply(matrix, matrix, node.baseMatrix);
        mat4.translate(matrix, matrix, this.vectorAt(this.positions, time) ?? node.pos);
        if (turns.frames.length > 0) {
            this.findSpan(span, turns.frames, time);
            quat.slerp(turn, turns.values[span.from], turns.values[span.to], span.part);
            rotateQuat(matrix, matrix, turn);
        } else {
            mat4.rotate(matrix, matrix, node.rotangle, node.rotaxis);
        }
        mat4.scale(matrix, matrix, this.vectorAt(this.scales, time) ?? node.scale);
    }

    private vectorAt({ frames, values }: Track<vec3>, time: number): ReadonlyVec3 | undefined {
        if (frames.length === 0) return undefined;
        this.findSpan(span, frames, time);
        return vec3.lerp(vector, values[span.from], values[span.to], span.part);
    }
}
