// Effects that colour their owner's body or give it a halo.
import { vec4 } from 'gl-matrix';
import type { Entity } from '../../../entities/Entity';
import type { FuncPart } from '../../EffectPart';

type Color = readonly [red: number, green: number, blue: number, alpha: number];
type Paint = (color: Float32Array, elapsedMs: number) => void;

interface Flash {
    /** When the flash ends. Without this, it lasts as long as the casting bar. */
    readonly endMs?: number;
    /** Milliseconds before the flash starts. */
    readonly delayMs?: number;
    /** Colour that is set at once, before the next frame. */
    readonly firstColor?: Color;
    /** Sets the colour in each frame. The time that it gets begins after the delay. */
    readonly paint?: Paint;
    readonly hasHalo?: (elapsedMs: number) => boolean;
}

const WHITE: Color = [1, 1, 1, 1];
const FALL_MS = 200;

function setColor(entity: Entity, color: Color): void {
    entity.state.flashColor.set(color);
    entity.recalculateBlendingColor();
}

function runFlash(entity: Entity, { endMs, delayMs = 0, firstColor, paint, hasHalo }: Flash): void {
    if (firstColor) setColor(entity, firstColor);
    entity.animations.add((elapsedMs) => {
        if (elapsedMs < delayMs) return false;
        const isOver = endMs === undefined ? !entity.cast.display : elapsedMs >= endMs;
        if (hasHalo) entity.drawing.hasHalo = !isOver && hasHalo(elapsedMs);
        if (paint) {
            if (isOver) entity.state.flashColor.set(WHITE);
            else paint(entity.state.flashColor, elapsedMs - delayMs);
            entity.recalculateBlendingColor();
        }
        return isOver;
    });
}

export const flash = (look: Flash, party: 'ownerEntity' | 'otherEntity' = 'ownerEntity'): FuncPart => ({
    type: 'FUNC',
    attachedEntity: true,
    func({ Init }) {
        const entity = Init[party];
        if (entity) runFlash(entity, look);
    },
});

/** Calculates a colour channel that falls to almost 0 and rises again. */
const dipAt = (elapsedMs: number, riseMs: number) =>
    (elapsedMs < FALL_MS ? 205 - elapsedMs : 5 + (250 * (elapsedMs - FALL_MS)) / riseMs) / 255;

export const blueDip = (delayMs = 0): Flash => ({
    delayMs,
    endMs: delayMs + 400,
    paint: (color, elapsedMs) => vec4.set(color, dipAt(elapsedMs, 200), dipAt(elapsedMs, 200), 1, 1),
});

export const yellowDip = (): Flash => ({
    endMs: 500,
    paint: (color, elapsedMs) => vec4.set(color, 1, 1, dipAt(elapsedMs, 300), 1),
});

export const withHalo = (look: Flash): Flash => ({ ...look, hasHalo: () => true });

/**
 * Creates a flash with a halo between two times, and with a colour if one is given. `lastMs` is the last moment of the
 * flash.
 */
export function haloWindow(fromMs: number, toMs: number, lastMs: number, tint?: Color): Flash {
    const hasHalo = (elapsedMs: number) => elapsedMs >= fromMs && elapsedMs <= toMs;
    const paint: Paint | undefined = tint && ((color, elapsedMs) => color.set(hasHalo(elapsedMs) ? tint : WHITE));
    return { endMs: lastMs + 1, hasHalo, paint };
}

/** Gives the body a random colour in every frame. */
export const shimmer =
    (drawAlpha?: () => number): Paint =>
    (color) =>
        vec4.set(color, Math.random(), Math.random(), Math.random(), drawAlpha ? drawAlpha() : color[3]);

/** Flickers irregularly: the colour depends on whether a frame falls on an even or an odd millisecond. */
export const flicker = (dim: Color): Flash => ({
    endMs: 500,
    paint: (color, elapsedMs) => color.set(elapsedMs % 2 === 0 ? dim : WHITE),
});

export const redPulse = (): Flash => ({
    firstColor: WHITE,
    paint: (color, elapsedMs) => color.fill(Math.sin(elapsedMs / (6 * Math.PI)), 1, 3),
});

export const redFadeIn = (): Flash => ({
    firstColor: [1, 0, 0, 0],
    endMs: 301,
    paint: (color, elapsedMs) => color.fill(Math.min(elapsedMs / 100, 1), 3),
});

export const yellowFadeIn = (): Flash => ({
    endMs: 800,
    paint(color, elapsedMs) {
        const share = Math.max(elapsedMs - 200, 0) / 600;
        vec4.set(color, 1, 1, share, 0.1 + 0.9 * share);
    },
});
