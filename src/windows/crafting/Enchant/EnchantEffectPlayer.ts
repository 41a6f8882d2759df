import { after } from '../../../core/after';
import { clock } from '../../../core/clock';
import { Client } from '../../../core/files/Client';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { EffectStore, type StaticMesh } from '../../../effects/drawing/EffectStore';
import type { EffectPosition } from '../../../effects/effectTypes';
import { StrAnimationEffect } from '../../../effects/str/StrAnimationEffect';
import { EffectTable } from '../../../effects/table/EffectTable';
import { getPlayer } from '../../../entities/getPlayer';
import { Camera } from '../../../renderer/camera/Camera';
import type { LoadedEffect } from '../../../renderer/files/addTextures';
import { Renderer } from '../../../renderer/frame/Renderer';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import styles from './EnchantEffectPlayer.css?raw';
import { DIMMING_SHADER } from './EnchantEffectPlayer.glsl';
import type { EnchantAction } from './enchantRules';

type EffectSet = Readonly<Record<'intro' | 'success' | 'failure', keyof typeof EffectIds>>;

const ENCHANTING: EffectSet = {
    intro: 'EF_UI_ENCHANT_INTRO_YELLOW',
    success: 'EF_UI_ENCHANT_SUCCESS',
    failure: 'EF_UI_ENCHANT_FAIL',
};
const EFFECTS: Readonly<Record<EnchantAction, EffectSet>> = {
    random: ENCHANTING,
    perfect: ENCHANTING,
    upgrade: {
        intro: 'EF_UI_ENCHANT_INTRO_BLUE',
        success: 'EF_UI_ENCHANT_UP_SUCCESS',
        failure: 'EF_UI_ENCHANT_UP_FAIL',
    },
    reset: {
        intro: 'EF_UI_ENCHANT_INTRO_GREEN',
        success: 'EF_UI_ENCHANT_RESET_SUCCESS',
        failure: 'EF_UI_ENCHANT_RESET_FAIL',
    },
};

const DEFAULT_DURATION_MS = 2000;
/** How long after the intro the dimming ends if the server doesn't answer. */
const PATIENCE_MS = 2000;
const DIMMING_ALPHA = 0.5;
const BODY_CLASS = 'enchant-effect-active';
/** These events are kept from the map, which listens for them on the whole page. */
const KEPT_EVENTS = ['mousedown', 'pointerdown', 'touchstart', 'wheel'];
const NO_FOG = { use: false, exist: true, far: 30, near: 180, factor: 1, color: [1, 1, 1] };
const FALLBACK_POSITION = [0, 0, 0];
const WHOLE_SCREEN: StaticMesh = {
    layout: { aPosition: 2 },
    vertices: Float32Array.of(-1, -1, 1, -1, -1, 1, -1, 1, 1, -1, 1, 1),
    vertexCount: 6,
};

const durations = new Map<number, number>();
const activeEffects: StrAnimationEffect[] = [];
let overlayNode: HTMLElement | undefined;
let overlayActive = false;
let introEndAt = 0;
let cancelResult: (() => void) | undefined;
let cancelEnd: (() => void) | undefined;

const toPath = (file: string) => `data/texture/effect/${file}.str`;
const getPosition = (): EffectPosition => Camera.target?.position ?? getPlayer()?.position ?? FALLBACK_POSITION;

/** The duration of an effect, as far as it is known. Until then, each call asks for the effect's file. */
function probeDuration(effectId: number): number {
    const part = EffectTable[effectId]?.[0];
    if (!durations.has(effectId) && part?.type === 'STR' && part.file) {
        const onLoad = ({ fps, maxKey }: LoadedEffect) =>
            durations.set(effectId, fps > 0 ? Math.ceil((maxKey / fps) * 1000) : DEFAULT_DURATION_MS);
        const onMissing = () => durations.set(effectId, DEFAULT_DURATION_MS);
        Client.loadFile(toPath(part.file), onLoad, onMissing, { texturePath: part.texturePath ?? '' });
    }
    return durations.get(effectId) ?? DEFAULT_DURATION_MS;
}

function spawn(effectId: number): void {
    for (const part of EffectTable[effectId] ?? []) {
        if (part.type !== 'STR' || !part.file) continue;
        const startTick = Renderer.tick || clock.now();
        activeEffects.push(new StrAnimationEffect(toPath(part.file), getPosition(), startTick, part.texturePath));
    }
    Renderer.render(renderFrame);
}

/** Dims the page. After a lost context, `EffectStore` creates the program and the vertices again. */
function renderDimming(gl: WebGL2RenderingContext): void {
    const program = EffectStore.program(gl, DIMMING_SHADER);
    gl.useProgram(program);
    gl.uniform4f(program.uniform.uColor, 0, 0, 0, DIMMING_ALPHA);
    gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
    gl.bindVertexArray(EffectStore.vertexArray(gl, DIMMING_SHADER, WHOLE_SCREEN));
    gl.drawArrays(gl.TRIANGLES, 0, WHOLE_SCREEN.vertexCount);
    gl.bindVertexArray(null);
}

function renderEffects(gl: WebGL2RenderingContext, tick: number): void {
    StrAnimationEffect.beforeRender(gl, Camera.modelView, Camera.projection, NO_FOG, tick);
    let kept = 0;
    for (const effect of activeEffects) {
        if (!effect.ready) effect.init(gl);
        effect.position = getPosition();
        effect.render(gl, tick);
        if (!effect.needCleanUp) activeEffects[kept++] = effect;
    }
    activeEffects.length = kept;
    StrAnimationEffect.afterRender(gl);
}

function renderFrame(tick: number, gl: WebGL2RenderingContext): void {
    gl.bindFramebuffer(gl.FRAMEBUFFER, null);
    gl.viewport(0, 0, gl.drawingBufferWidth, gl.drawingBufferHeight);
    gl.disable(gl.DEPTH_TEST);
    gl.enable(gl.BLEND);
    if (overlayActive) renderDimming(gl);
    if (activeEffects.length > 0) renderEffects(gl, tick);
    gl.enable(gl.DEPTH_TEST);
    stopWhenIdle();
}

function stopWhenIdle(): void {
    if (!overlayActive && activeEffects.length === 0) Renderer.stop(renderFrame);
}

function createOverlay(): HTMLElement {
    const overlay = document.createElement('div');
    overlay.id = 'EnchantEffectOverlay';
    for (const type of KEPT_EVENTS) {
        overlay.addEventListener(type, (event) => event.stopPropagation(), { passive: true });
    }
    GUIComponent.reloadCSS(overlay.id, styles);
    Renderer.onStopped(abort);
    return document.body.appendChild(overlay);
}

function setDimming(isOn: boolean): void {
    overlayActive = isOn;
    overlayNode ??= createOverlay();
    overlayNode.hidden = !isOn;
    document.body.classList.toggle(BODY_CLASS, isOn);
}

function endDimmingAfter(delayMs: number): void {
    cancelEnd?.();
    cancelEnd = after(delayMs, () => {
        setDimming(false);
        stopWhenIdle();
    });
}

/** Stops everything when the scene has gone. A late result would start the frames again over the loading screen. */
function abort(): void {
    cancelResult?.();
    cancelEnd?.();
    activeEffects.length = introEndAt = 0;
    setDimming(false);
}

/** Dims the page while an enchant is decided, and plays its animations over the scene. */
export const EnchantEffectPlayer = {
    probeEffectDurations(): void {
        for (const name of Object.values(EFFECTS).flatMap((set) => Object.values(set))) probeDuration(EffectIds[name]);
    },

    playIntro(action: EnchantAction): void {
        const effectId = EffectIds[EFFECTS[action].intro];
        const durationMs = probeDuration(effectId);
        cancelResult?.();
        setDimming(true);
        spawn(effectId);
        introEndAt = clock.now() + durationMs;
        endDimmingAfter(durationMs + PATIENCE_MS);
    },

    /** Plays the animation of a result. If the intro is still playing, it follows the intro. */
    playResult(action: EnchantAction, isSuccess: boolean): void {
        const effectId = EffectIds[EFFECTS[action][isSuccess ? 'success' : 'failure']];
        const waitMs = Math.max(introEndAt - clock.now(), 0);
        cancelResult?.();
        if (waitMs > 0) cancelResult = after(waitMs, () => spawn(effectId));
        else spawn(effectId);
        endDimmingAfter(waitMs + probeDuration(effectId));
        introEndAt = 0;
    },
};
