/*
 * Keeps one animated model on the GPU and draws all its copies with instanced calls. The
 * constructor merges the nodes into one vertex array, split into runs by texture, and creates a
 * float texture with one matrix for each node and copy. `update` refills that texture when the
 * animation reaches another step, and `draw` lets the vertex shader read it from texture unit 1.
 * The caller must have the program in use, with `uMatrixTexture` set to 1. Surface textures arrive
 * later, and a run stays invisible until then.
 */
import { Disposables } from '../../../core/Disposables';
import { Client } from '../../../core/files/Client';
import type { AnimatedModelData } from '../../../core/files/ThreadMessages';
import type { ShaderProgram } from '../../../core/gl/ShaderProgram';
import { resetUnpacking } from '../../../core/gl/uploadTexture';
import { WebGL } from '../../../core/gl/WebGL';
import type { ImageSource } from '../../../core/images/ImageLoader';
import { GraphicsPreferences } from '../../../preferences/GraphicsPreferences';
import { uploadVertices } from '../uploadVertices';
import { buildAnimatedMesh, type MeshRun } from './buildAnimatedMesh';
import { ModelPose } from './ModelPose';

const LAYOUT = { aPosition: 3, aNormal: 3, aTextureCoord: 2, aAlpha: 1, aMatrixIndex: 1 };
const TEXTURE_FOLDER = 'data\\texture\\';
const DEFAULT_FRAME_RATE = 30;
/**
 * How many frames of the animation share one computed pose. This saves a little time; performance mode halves the
 * number of poses.
 */
const FRAMES_PER_POSE = 1.14;
const FRAMES_PER_SPARE_POSE = 2;
/**
 * An RGBA texel holds four floats, which is one column of a 4x4 matrix.
 */
const MATRIX_TEXELS = 4;
const MATRIX_FLOATS = 4 * MATRIX_TEXELS;
/** The width of the texture with the matrices. Every GPU allows this much. */
const MATRICES_PER_ROW = 256;

/** The length of the animation: from the file, or else up to the last key. */
function measureLoop({ animLen, nodes }: AnimatedModelData): number {
    if (animLen > 0) return animLen;
    const frames = nodes.flatMap(({ rotKeyframes, posKeyframes, scaleKeyFrames }) => [
        ...[...rotKeyframes, ...posKeyframes].map((key) => key.frame),
        ...scaleKeyFrames.map((key) => key.Frame),
    ]);
    // The 1 keeps the length above zero for a model without keys, because `update` takes the
    // remainder by it. With a last key at 20, the loop lasts 21.
    return frames.reduce((last, frame) => Math.max(last, frame), 0) + 1;
}

/** An animated model with all its copies on the map. */
export class AnimatedModel {
    private readonly gl: WebGL2RenderingContext;
    private readonly owned = new Disposables();
    /**
     * Tells texture callbacks that arrive after `dispose` that nobody will free their texture any
     * more.
     */
    private isDisposed = false;
    private readonly vertexArray: WebGLVertexArrayObject;
    private readonly runs: readonly (MeshRun & { texture?: WebGLTexture })[];
    private readonly placementCount: number;

    private readonly loopMs: number;
    private readonly frameMs: number;
    /**
     * Starts at 0 because the constructor already uploads the pose for time 0.
     */
    private lastStep = 0;
    private readonly pose: ModelPose;
    private readonly matrixTexture: WebGLTexture;
    private readonly matrixColumns: number;
    private readonly matrixRows: number;

    constructor(gl: WebGL2RenderingContext, program: ShaderProgram, model: AnimatedModelData) {
        this.gl = gl;
        this.loopMs = measureLoop(model);
        // `||` also replaces a rate of 0, which would make a frame endless. A rate of 30 gives
        // 33.3 ms.
        this.frameMs = 1000 / (model.frameRatePerSecond || DEFAULT_FRAME_RATE);
        this.placementCount = model.instances.length;

        const { vertices, runs } = buildAnimatedMesh(model);
        this.runs = runs;
        this.vertexArray = uploadVertices(gl, program, vertices, LAYOUT, this.owned);

        const matrixCount = model.nodes.length * model.instances.length;
        // For 3 nodes with 100 copies, 300 matrices need 256 columns and 2 rows. The last 212
        // places stay unused, but the array includes them because the upload always covers whole
        // rows.
        this.matrixColumns = Math.min(matrixCount, MATRICES_PER_ROW);
        this.matrixRows = Math.ceil(matrixCount / MATRICES_PER_ROW);
        this.pose = new ModelPose(model, new Float32Array(this.matrixColumns * this.matrixRows * MATRIX_FLOATS));
        this.matrixTexture = this.createMatrixTexture();
        // `update` does nothing during step 0, so the first pose must be uploaded here, after the
        // texture exists.
        this.updatePose(0);
        for (const run of this.runs) this.loadTexture(run, model.textures[run.textureIdx]);
    }

    dispose(): void {
        this.isDisposed = true;
        this.owned.dispose();
    }

    update(tick: number): void {
        const time = tick % this.loopMs;
        const frames = GraphicsPreferences.performanceMode ? FRAMES_PER_SPARE_POSE : FRAMES_PER_POSE;
        // At 30 frames per second a step lasts 1.14 * 33.3 = 38 ms, or 66.7 ms in performance
        // mode. The new pose is computed for the actual time, not for the start of the step.
        const step = Math.floor(time / (frames * this.frameMs));
        if (step === this.lastStep) return;
        this.lastStep = step;
        this.updatePose(time);
    }

    /** Draws the model. Its vertex array stays bound. */
    draw(): void {
        const { gl } = this;
        gl.activeTexture(gl.TEXTURE1);
        gl.bindTexture(gl.TEXTURE_2D, this.matrixTexture);
        // Unit 0 must be active again, or the surface textures below would replace the matrices on
        // unit 1.
        gl.activeTexture(gl.TEXTURE0);
        gl.bindVertexArray(this.vertexArray);
        for (const { texture, vertOffset, vertCount } of this.runs) {
            if (!texture) continue;
            gl.bindTexture(gl.TEXTURE_2D, texture);
            // Each copy is one instance. The shader adds `gl_InstanceID` to the vertex's matrix
            // index to find the matrix of that copy.
            gl.drawArraysInstanced(gl.TRIANGLES, vertOffset, vertCount, this.placementCount);
        }
    }

    private createMatrixTexture(): WebGLTexture {
        const { gl, matrixColumns, matrixRows } = this;
        const texture = gl.createTexture();
        this.owned.add(() => gl.deleteTexture(texture));
        gl.bindTexture(gl.TEXTURE_2D, texture);
        gl.texStorage2D(gl.TEXTURE_2D, 1, gl.RGBA32F, matrixColumns * MATRIX_TEXELS, matrixRows);
        // The texture has no mipmaps, and mixing neighbouring texels would mix unrelated matrix
        // columns.
        gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.NEAREST);
        gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, gl.NEAREST);
        gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE);
        gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE);
        return texture;
    }

    private updatePose(time: number): void {
        const { gl, matrixColumns, matrixRows } = this;
        this.pose.update(time);
        gl.bindTexture(gl.TEXTURE_2D, this.matrixTexture);
        // Settings left over from an earlier image upload, such as flipped rows, would otherwise
        // apply to the matrices too.
        resetUnpacking(gl);
        const width = matrixColumns * MATRIX_TEXELS;
        gl.texSubImage2D(gl.TEXTURE_2D, 0, 0, 0, width, matrixRows, gl.RGBA, gl.FLOAT, this.pose.matrices);
    }

    private loadTexture(run: { texture?: WebGLTexture }, name: string | undefined): void {
        // A run without a texture name is never drawn.
        if (!name) return;
        Client.loadFile<ImageSource>(TEXTURE_FOLDER + name, (image) =>
            WebGL.texture(this.gl, image, (texture) => {
                // `owned` was already emptied by then, so a late texture must be deleted here.
                if (this.isDisposed) {
                    this.gl.deleteTexture(texture);
                    return;
                }
                this.owned.add(() => this.gl.deleteTexture(texture));
                run.texture = texture;
            }),
        );
    }
}
