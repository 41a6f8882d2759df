/*
 * Adds a glow in two steps: the prefilter writes the bright parts of the scene into the bloom
 * target, then the composite filter adds them to the scene. `init` only remembers the context, and
 * the next call of `program` builds the filters and the target; until then, `render` draws
 * nothing. All state belongs to the module, and `clean` resets it so that `init` can start again.
 */
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { COMPOSITE_SHADER, PREFILTER_SHADER } from './BloomPass.glsl';
import { FullScreenFilter, type SendUniforms } from './FullScreenFilter';
import { deleteRenderTarget, getSceneScale, PostProcess, type PostProcessPass, type RenderTarget } from './PostProcess';

const THRESHOLD = 0.88;
/**
 * The shader's knee is 0.88 * 0.45 = 0.396. So a brightness up to 0.484 adds no glow, and a colour
 * at 0.88 keeps about 11% of itself.
 */
const SOFT_KNEE = 0.45;
/** The distance between the samples of the scene, in texels of the bloom picture. */
const SPREAD = 4;

let prefilter: FullScreenFilter | undefined;
let composite: FullScreenFilter | undefined;
let bloomTarget: RenderTarget | undefined;
/** The context for which the programs must still be built. */
let context: WebGL2RenderingContext | undefined;

const sendPrefilterUniforms: SendUniforms = (gl, uniform) => {
    gl.uniform1f(uniform.uThreshold, THRESHOLD);
    gl.uniform1f(uniform.uSoftKnee, SOFT_KNEE);
    // Replaces the `uTexel` that `FullScreenFilter.draw` has just set from the drawing buffer. The
    // shader halves it, so its samples lie 2 texels from the centre on each axis.
    if (bloomTarget) gl.uniform2f(uniform.uTexel, SPREAD / bloomTarget.width, SPREAD / bloomTarget.height);
};

const sendCompositeUniforms: SendUniforms = (gl, uniform) => {
    // Unit 0 holds the scene, so the bloom picture goes to unit 1. Unit 0 must be active again
    // afterwards, because `draw` binds its source to the active unit.
    gl.activeTexture(gl.TEXTURE1);
    gl.bindTexture(gl.TEXTURE_2D, bloomTarget?.texture ?? null);
    gl.activeTexture(gl.TEXTURE0);
    gl.uniform1i(uniform.uBloom, 1);
    gl.uniform1f(uniform.uIntensity, bloomTarget ? GraphicsPreferences.bloomIntensity : 0);
};

function fitTarget(gl: WebGL2RenderingContext): void {
    const scale = getSceneScale();
    const width = Math.floor(gl.drawingBufferWidth * scale);
    BloomPass.recreateFbo(gl, width, Math.floor(gl.drawingBufferHeight * scale));
}

function build(gl: WebGL2RenderingContext): void {
    try {
        composite = new FullScreenFilter(gl, COMPOSITE_SHADER);
        prefilter = new FullScreenFilter(gl, PREFILTER_SHADER);
    } catch (error) {
        console.error('Error compiling BLOOM shader.', error);
        // If only the second filter fails, the first exists already. This frees it and leaves both
        // unset.
        BloomPass.clean(gl);
        return;
    }
    fitTarget(gl);
}

/** Makes bright areas glow. */
export const BloomPass: Required<Omit<PostProcessPass, 'setActive'>> = {
    program() {
        const gl = context;
        // Cleared before building, so a failed build isn't repeated at every call.
        context = undefined;
        if (gl) build(gl);
        return prefilter?.program;
    },

    isActive: () => GraphicsPreferences.bloom,

    init(gl) {
        if (!prefilter) context = gl;
    },

    render(gl, source, target) {
        if (!prefilter || !composite || !BloomPass.isActive()) return;
        fitTarget(gl);
        if (bloomTarget) prefilter.draw(gl, source, bloomTarget, sendPrefilterUniforms);
        composite.draw(gl, source, target, sendCompositeUniforms);
    },

    recreateFbo(gl, width, height) {
        if (!prefilter) return;
        const scale = GraphicsPreferences.performanceMode ? 0.125 : 0.25;
        bloomTarget = PostProcess.createFbo(gl, width, height, bloomTarget, scale);
    },

    clean(gl) {
        prefilter?.free(gl);
        composite?.free(gl);
        deleteRenderTarget(gl, bloomTarget);
        prefilter = composite = bloomTarget = context = undefined;
    },
};
