import { mat4, type ReadonlyMat4, type ReadonlyQuat, type ReadonlyVec3 } from 'gl-matrix';
import type { Vector3 } from '../../core/files/ThreadMessages';
import { rotateQuat, toMat4, transformPoints } from '../geometry';
import { Box } from './Box';
import { NodeMesh, type RsmMesh } from './NodeMesh';
import {
    getRsmPositionAtFrame,
    getRsmRotationAtFrame,
    getRsmScaleAtFrame,
    type RsmPositionKey,
    type RsmRotationKey,
    type RsmScaleKey,
} from './RsmKeyframes';
import type { RsmModel } from './RsmModel';
import type { RsmFace, RsmNodeData, RsmTextureKeys } from './readRsmNode';

/** One part of a model, with its own transform, triangles and animation. */
export class RsmNode implements RsmNodeData {
    readonly main: RsmModel;
    /** Whether `offset` is ignored, as for a model's only node and for all nodes of the second file layout. */
    readonly is_only: boolean;
    name: string;
    parentname: string | null;
    textures: number[];
    mat3: number[];
    offset: Vector3;
    pos: Vector3;
    rotangle: number;
    rotaxis: Vector3;
    scale: Vector3;
    flip: Vector3;
    vertices: Vector3[];
    tvertices: Float32Array<ArrayBuffer>;
    faces: RsmFace[];
    rotKeyframes: RsmRotationKey[];
    posKeyframes: RsmPositionKey[];
    scaleKeyFrames: RsmScaleKey[];
    textureKeyFrameGroup: RsmTextureKeys[];
    baseMatrix?: mat4;
    absoluteTransform?: boolean;

    box = new Box();
    /** The node's transform within its model. */
    matrix = mat4.create();
    #mesh?: NodeMesh;

    constructor(main: RsmModel, isOnly: boolean, data: RsmNodeData) {
        this.main = main;
        this.is_only = isOnly;
        this.name = data.name;
        this.parentname = data.parentname;
        this.textures = data.textures;
        this.mat3 = data.mat3;
        this.offset = data.offset;
        this.pos = data.pos;
        this.rotangle = data.rotangle;
        this.rotaxis = data.rotaxis;
        this.scale = data.scale;
        this.flip = data.flip;
        this.vertices = data.vertices;
        this.tvertices = data.tvertices;
        // A face that refers to missing vertices can't be drawn; the rest of the model can.
        this.faces = data.faces.filter(
            ({ vertidx, texid }) => Math.max(...vertidx) < data.vertices.length && texid < data.textures.length,
        );
        this.rotKeyframes = data.rotKeyframes;
        this.posKeyframes = data.posKeyframes;
        this.scaleKeyFrames = data.scaleKeyFrames;
        this.textureKeyFrameGroup = data.textureKeyFrameGroup;
        this.baseMatrix = data.baseMatrix;
        this.absoluteTransform = data.absoluteTransform;
    }

    hasAnimation(): boolean {
        return this.rotKeyframes.length > 0 || this.posKeyframes.length > 0 || this.scaleKeyFrames.length > 0;
    }

    /**
     * Computes the matrices and boxes of this node and its children. `done` prevents an endless loop when parents refer
     * to each other.
     */
    calcBoundingBox(parent: ReadonlyMat4, done = new Set<RsmNode>()): void {
        done.add(this);
        this.matrix = this.transform(parent, this.pos, this.rotKeyframes[0]?.q, this.scale);
        this.box = new Box();
        const points = transformPoints(this.vertices.flat(), this.toVertexMatrix(this.matrix));
        for (let i = 0; i < points.length; i += 3) this.box.include(points.subarray(i, i + 3));
        this.box.measure();

        if (this.absoluteTransform || this.name === this.parentname) return;
        for (const node of this.main.nodes) {
            if (node.parentname === this.name && !done.has(node)) node.calcBoundingBox(this.matrix, done);
        }
    }

    /** The node's triangles for one placement of the model. */
    compile(instance: ReadonlyMat4): RsmMesh {
        return this.placeMesh(instance, this.matrix);
    }

    /**
     * The node's triangles in one frame of its animation, without its parents' movement. After the last key, its pose
     * holds.
     */
    compileAtFrame(instance: ReadonlyMat4, frame: number, _animLen: number): RsmMesh {
        const matrix = this.transform(
            mat4.create(),
            getRsmPositionAtFrame(this.posKeyframes, frame) ?? this.pos,
            getRsmRotationAtFrame(this.rotKeyframes, frame) ?? undefined,
            getRsmScaleAtFrame(this.scaleKeyFrames, frame) ?? this.scale,
        );
        return this.placeMesh(instance, matrix);
    }

    /** The node's triangles, moved by a matrix. The identity leaves them as they are in the file. */
    transformMesh(matrix: ReadonlyMat4): RsmMesh {
        this.#mesh ??= new NodeMesh(this, this.main.shadeType, this.main.alpha);
        return this.#mesh.place(matrix);
    }

    private placeMesh(instance: ReadonlyMat4, node: ReadonlyMat4): RsmMesh {
        const { center, max } = this.main.box;
        // The model's lowest point stands on the placement; heights grow downwards.
        const world = mat4.translate(mat4.create(), instance, [-center[0], -max[1], -center[2]]);
        return this.transformMesh(this.toVertexMatrix(mat4.multiply(world, world, node)));
    }

    /** The node's own transform. Without a rotation key, the node is turned about its axis. */
    private transform(
        parent: ReadonlyMat4,
        pos: ReadonlyVec3,
        key: ReadonlyQuat | undefined,
        scale: ReadonlyVec3,
    ): mat4 {
        const matrix = mat4.clone(parent);
        if (this.baseMatrix) mat4.multiply(matrix, matrix, this.baseMatrix);
        mat4.translate(matrix, matrix, pos);
        if (key) rotateQuat(matrix, matrix, key);
        else mat4.rotate(matrix, matrix, this.rotangle, this.rotaxis);
        return mat4.scale(matrix, matrix, scale);
    }

    /** The matrix that moves the node's vertices from the file to their place in the model. */
    private toVertexMatrix(node: ReadonlyMat4): mat4 {
        const matrix = mat4.clone(node);
        if (!this.is_only) mat4.translate(matrix, matrix, this.offset);
        return mat4.multiply(matrix, matrix, toMat4(this.mat3));
    }
}
