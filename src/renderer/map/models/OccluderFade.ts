import { mat4, type ReadonlyMat4, vec3 } from 'gl-matrix';
import type { ShaderProgram } from '../../../core/gl/ShaderProgram';
import { GraphicsPreferences } from '../../../preferences/GraphicsPreferences';
import { Camera } from '../../camera/Camera';
import { SpriteRenderer } from '../../sprites/SpriteRenderer';
import { FADE_MODE } from './OccluderFade.glsl';

/** A model hides the player if it comes this close to the line of sight. */
const SIGHT_RADIUS = 0.7;
const FADE_IN_MS = 150;
const FADE_OUT_MS = 300;
const LONGEST_STEP_MS = 100;
const LEAST_STRENGTH = 0.001;

type Uniforms = ShaderProgram['uniform'];
type FadeMode = (typeof FADE_MODE)[keyof typeof FADE_MODE];

/** A question to the GPU: do the models of one renderer hide the player? The answer comes some frames later. */
interface SightQuery {
    query: WebGLQuery | null;
    isPending: boolean;
    isCovered: boolean;
}

const createSightQuery = (): SightQuery => ({ query: null, isPending: false, isCovered: false });

/** The queries, in the order of the numbers in `OccluderFade.QUERY`. */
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
    /** The numbers of the queries; each model renderer has its own. */
    QUERY: { MODELS: 0, ANIMATED: 1 },

    isActive: (): boolean =>
        GraphicsPreferences.occluderFade !== OccluderFade.SETTING.OFF && Camera.state !== Camera.states.first_person,

    useAlpha: (): boolean => GraphicsPreferences.occluderFade === OccluderFade.SETTING.ALPHA,

    /** The strength of the fading, from 0 (solid models) to 1. */
    getStrength: (): number => strength,

    isFading: (): boolean => OccluderFade.isActive() && strength > LEAST_STRENGTH,

    needsBlendPass: (): boolean => OccluderFade.isFading() && OccluderFade.useAlpha(),

    opaqueMode(): FadeMode {
        if (!OccluderFade.isFading()) return FADE_MODE.OFF;
        return OccluderFade.useAlpha() ? FADE_MODE.ALPHA_OPAQUE : FADE_MODE.DITHER;
    },

    /** Must be called before the models of a frame are drawn. */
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

    /** Reads the answer to a query if it has arrived. */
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

    /** Draws the models with the current program, without the parts that `renderBlend` adds later. */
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

    /** Draws the transparent parts of the models over everything behind them. */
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
