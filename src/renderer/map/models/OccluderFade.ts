import { mat4, type ReadonlyMat4, vec3 } from 'gl-matrix';
import type { ShaderProgram } from '../../../core/gl/ShaderProgram';
import { GraphicsPreferences } from '../../../preferences/GraphicsPreferences';
import { Camera } from '../../camera/Camera';
import { SpriteRenderer } from '../../sprites/SpriteRenderer';
import { FADE_MODE } from './OccluderFade.glsl';

/** How near to the line of sight a model hides the player. */
const SIGHT_RADIUS = 0.7;
const FADE_IN_MS = 150;
const FADE_OUT_MS = 300;
const LONGEST_STEP_MS = 100;
const LEAST_STRENGTH = 0.001;

type Uniforms = ShaderProgram['uniform'];
type FadeMode = (typeof FADE_MODE)[keyof typeof FADE_MODE];

/** Asks the GPU whether anything of one renderer's models hides the player; the answer comes some frames later. */
interface SightQuery {
    query: WebGLQuery | null;
    isPending: boolean;
    isCovered: boolean;
}

const createSightQuery = (): SightQuery => ({ query: null, isPending: false, isCovered: false });

/** By the numbers of `OccluderFade.QUERY`. */
const queries: readonly SightQuery[] = [createSightQuery(), createSightQuery()];
const eye = vec3.create();
const viewToWorld = mat4.create();
let strength = 0;
let previousTick = 0;

/** Makes map models see-through where they stand between the camera and the player. */
export const OccluderFade = {
    MODE: FADE_MODE,
    /** The values of the graphics setting `occluderFade`. */
    SETTING: { OFF: 'off', DITHER: 'dither', ALPHA: 'alpha' },
    /** Each model renderer has its own query. */
    QUERY: { MODELS: 0, ANIMATED: 1 },

    isActive: (): boolean =>
        GraphicsPreferences.occluderFade !== OccluderFade.SETTING.OFF && Camera.state !== Camera.states.first_person,

    useAlpha: (): boolean => GraphicsPreferences.occluderFade === OccluderFade.SETTING.ALPHA,

    /** From 0 for solid models to 1. */
    getStrength: (): number => strength,

    isFading: (): boolean => OccluderFade.isActive() && strength > LEAST_STRENGTH,

    needsBlendPass: (): boolean => OccluderFade.isFading() && OccluderFade.useAlpha(),

    opaqueMode(): FadeMode {
        if (!OccluderFade.isFading()) return FADE_MODE.OFF;
        return OccluderFade.useAlpha() ? FADE_MODE.ALPHA_OPAQUE : FADE_MODE.DITHER;
    },

    /** To be called before the models of a frame are drawn. */
    beginFrame(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, tick: number): void {
        mat4.invert(viewToWorld, modelView);
        mat4.getTranslation(eye, viewToWorld);
        const elapsedMs = previousTick === 0 ? 0 : Math.min(tick - previousTick, LONGEST_STEP_MS);
        previousTick = tick;
        if (!OccluderFade.isActive()) {
            strength = 0;
            return;
        }
        OccluderFade.pollQuery(gl, OccluderFade.QUERY.MODELS);
        OccluderFade.pollQuery(gl, OccluderFade.QUERY.ANIMATED);
        strength = queries.some((slot) => slot.isCovered)
            ? Math.min(1, strength + elapsedMs / FADE_IN_MS)
            : Math.max(0, strength - elapsedMs / FADE_OUT_MS);
    },

    /** Takes the answer if it has come. */
    pollQuery(gl: WebGL2RenderingContext, slot: number): void {
        const sight = queries[slot];
        if (!sight.query || !sight.isPending) return;
        if (!gl.getQueryParameter(sight.query, gl.QUERY_RESULT_AVAILABLE)) return;
        sight.isCovered = Boolean(gl.getQueryParameter(sight.query, gl.QUERY_RESULT));
        sight.isPending = false;
    },

    setUniforms(gl: WebGL2RenderingContext, uniforms: Uniforms, mode: FadeMode): void {
        gl.uniform1i(uniforms.uOccluderFadeMode, mode);
        if (mode === FADE_MODE.OFF) return;
        const radius = mode === FADE_MODE.QUERY ? SIGHT_RADIUS : GraphicsPreferences.occluderFadeRadius;
        gl.uniform3fv(uniforms.uOccluderFadeEye, eye);
        gl.uniform3fv(uniforms.uOccluderFadeFocus, Camera.focus);
        gl.uniform1f(uniforms.uOccluderFadeRadius, radius);
        gl.uniform1f(uniforms.uOccluderFadeOpacity, GraphicsPreferences.occluderFadeOpacity);
        gl.uniform1f(uniforms.uOccluderFadeStrength, strength);
    },

    /** Draws the models with the program in use, apart from what `renderBlend` adds later in the frame. */
    renderOpaque(gl: WebGL2RenderingContext, uniforms: Uniforms, draw: () => void): void {
        OccluderFade.setUniforms(gl, uniforms, OccluderFade.opaqueMode());
        SpriteRenderer.runWithDepth(true, true, false, draw);
    },

    /** Draws the models unseen, to find out whether they hide the player. */
    renderQuery(gl: WebGL2RenderingContext, uniforms: Uniforms, draw: () => void, slot: number): void {
        const sight = queries[slot];
        if (!OccluderFade.isActive() || sight.isPending) return;
        sight.query ??= gl.createQuery();
        OccluderFade.setUniforms(gl, uniforms, FADE_MODE.QUERY);
        gl.colorMask(false, false, false, false);
        gl.beginQuery(gl.ANY_SAMPLES_PASSED_CONSERVATIVE, sight.query);
        SpriteRenderer.runWithDepth(false, false, false, draw);
        gl.endQuery(gl.ANY_SAMPLES_PASSED_CONSERVATIVE);
        gl.colorMask(true, true, true, true);
        sight.isPending = true;
    },

    /** Draws the see-through parts of the models over what stands behind them. */
    renderBlend(gl: WebGL2RenderingContext, uniforms: Uniforms, draw: () => void): void {
        OccluderFade.setUniforms(gl, uniforms, FADE_MODE.ALPHA_BLEND);
        gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
        SpriteRenderer.runWithDepth(true, false, false, draw);
    },

    free(gl: WebGL2RenderingContext): void {
        for (const sight of queries) {
            gl.deleteQuery(sight.query);
            Object.assign(sight, createSightQuery());
        }
        strength = previousTick = 0;
    },
};
