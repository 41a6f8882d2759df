import type { ReadonlyMat4 } from 'gl-matrix';
import { Disposables } from '../../../core/Disposables';
import { releaseImage } from '../../../core/files/releaseImage';
import type { LoadedTexture, WaterData } from '../../../core/files/ThreadMessages';
import type { ShaderProgram } from '../../../core/gl/ShaderProgram';
import { WebGL } from '../../../core/gl/WebGL';
import type { MapFog, MapLight } from '../mapState';
import { uploadVertices } from '../uploadVertices';
import { worldUniforms } from '../worldUniforms';
import { FRAGMENT_SHADER, VERTEX_SHADER } from './WaterRenderer.glsl';

const LAYOUT = { aPosition: 3, aTextureCoord: 2 };
const FRAME_COUNT = 32;
/** Waves and pictures of the water change in steps of a sixtieth of a second. */
const STEP_MS = 1000 / 60;
const OPAQUE_TYPES = [4, 6];
const TRANSLUCENT = 0.64;

type WaterLook = Pick<WaterData, 'type' | 'waveHeight' | 'waveSpeed' | 'wavePitch' | 'animSpeed' | 'images'>;

/** The map's water with its vertices, which lie at the corners of ground tiles. */
export interface WaterSurface extends WaterLook {
    mesh: Float32Array<ArrayBuffer>;
    vertCount: number;
}

const owned = new Disposables();
/** The number of maps so far. A texture that was requested for an earlier map is ignored. */
let generation = 0;
let program: ShaderProgram | undefined;
let vertexArray: WebGLVertexArrayObject | null = null;
let water: WaterSurface | undefined;
let frames: (WebGLTexture | undefined)[] = [];
/** The last picture that was drawn. It stays while the next one hasn't loaded. */
let shownFrame: WebGLTexture | undefined;

function loadFrames(gl: WebGL2RenderingContext, images: readonly LoadedTexture[]): void {
    const loaded = generation;
    images.forEach((image, frame) => {
        owned.add(() => releaseImage(image));
        WebGL.texture(gl, image, (texture) => {
            releaseImage(image);
            if (loaded !== generation) {
                gl.deleteTexture(texture);
                return;
            }
            owned.add(() => gl.deleteTexture(texture));
            frames[frame] = texture;
        });
    });
}

function frameAt(step: number, stepsPerFrame: number): number {
    const frame = Math.trunc((step / stepsPerFrame) % FRAME_COUNT) || 0;
    return frame < 0 ? frame + FRAME_COUNT : frame;
}

/** The water surface of the current map. */
export const WaterRenderer = {
    init(gl: WebGL2RenderingContext, surface: WaterSurface): void {
        WaterRenderer.free(gl);
        if (surface.vertCount === 0) return;
        water = surface;
        const created = WebGL.createShaderProgram(gl, VERTEX_SHADER, FRAGMENT_SHADER);
        owned.add(() => gl.deleteProgram(created));
        program = created;
        vertexArray = uploadVertices(gl, created, surface.mesh, LAYOUT, owned);
        loadFrames(gl, surface.images);
    },

    free(_gl: WebGL2RenderingContext): void {
        generation++;
        owned.dispose();
        water = program = shownFrame = undefined;
        vertexArray = null;
        frames = [];
    },

    render(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: MapFog,
        _light: MapLight,
        tick: number,
    ): void {
        if (!water || !program) return;
        const step = tick / STEP_MS;
        shownFrame = frames[frameAt(step, water.animSpeed)] ?? shownFrame;
        if (!shownFrame) return;
        const { uniform } = program;
        gl.useProgram(program);
        worldUniforms.sendView(gl, program, modelView, projection);
        worldUniforms.sendFog(gl, program, fog);
        gl.uniform1f(uniform.uWaveHeight, water.waveHeight);
        gl.uniform1f(uniform.uWavePitch, water.wavePitch);
        // The game tick is too large for the precision of a uniform, so only the angle is sent.
        gl.uniform1f(uniform.uWaterOffset, ((step * water.waveSpeed) % 360) - 180);
        gl.uniform1f(uniform.uOpacity, OPAQUE_TYPES.includes(water.type) ? 1 : TRANSLUCENT);
        gl.uniform1i(uniform.uDiffuse, 0);
        gl.activeTexture(gl.TEXTURE0);
        gl.bindTexture(gl.TEXTURE_2D, shownFrame);
        gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
        gl.depthMask(false);
        gl.bindVertexArray(vertexArray);
        gl.drawArrays(gl.TRIANGLES, 0, water.vertCount);
        gl.bindVertexArray(null);
        gl.depthMask(true);
    },
};
