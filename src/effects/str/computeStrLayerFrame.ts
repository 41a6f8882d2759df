/*
 * Works out how one layer of an STR animation looks at a given frame. A base key holds absolute
 * values, and a delta key right behind it holds the change per frame. The newest keys up to the
 * frame are found first, then base + rate * steps is written into a state that the caller passes
 * in.
 */
import type { StrKeyframe, StrLayer } from '../../Loaders/sprites/STR';

const BASE_KEY = 0;
const DELTA_KEY = 1;

/**
 * The arrays are overwritten in place, so a caller that wants to keep a result must copy it.
 */
export class StrLayerState {
    srcalpha = 0;
    destalpha = 0;
    angle = 0;
    aniframe = 0;
    readonly color = new Float32Array(4);
    readonly pos = new Float32Array(2);
    readonly xy = new Float32Array(8);
}

function findTexture({ aniframe }: StrKeyframe, delta: StrKeyframe, steps: number, count: number): number {
    switch (delta.anitype) {
        case 1:
            return aniframe + delta.aniframe * steps;
        case 2:
            return Math.min(aniframe + delta.delay * steps, count - 1);
        case 3:
            return (aniframe + delta.delay * steps) % count;
        case 4:
            // The remainder keeps the sign in JavaScript: with 4 textures, -1 % 4 is -1, and
            // adding 4 before the second remainder gives 3.
            return (((aniframe - delta.delay * steps) % count) + count) % count;
        default:
            return 0;
    }
}

function advance(target: Float32Array, start: readonly number[], rates: readonly number[], steps: number): void {
    for (let i = 0; i < target.length; i++) target[i] = start[i] + rates[i] * steps;
}

/** Fills in the layer's state at a fractional frame. False when it shows nothing then; the state is left as it is. */
export function computeStrLayerFrame(layer: StrLayer, frame: number, state: StrLayerState): boolean {
    const keys = layer.animations;
    let baseAt = -1;
    let deltaAt = -1;
    let lastFrame = 0;
    let lastBaseFrame = 0;
    for (let i = 0; i < keys.length; i++) {
        const key = keys[i];
        // Later entries overwrite earlier ones, so of several base keys that have been reached,
        // the last in the list counts.
        if (key.frame <= frame && key.type === BASE_KEY) baseAt = i;
        if (key.frame <= frame && key.type === DELTA_KEY) deltaAt = i;
        lastFrame = Math.max(lastFrame, key.frame);
        if (key.type === BASE_KEY) lastBaseFrame = Math.max(lastBaseFrame, key.frame);
    }
    // Nothing shows before the first base key. A layer that has not reached any delta key ends
    // after its last key.
    if (baseAt < 0 || (deltaAt < 0 && lastFrame < frame)) return false;

    const base = keys[baseAt];
    // A delta key belongs to a base key only if it comes directly after it and has the same frame.
    const isMoving = deltaAt === baseAt + 1 && keys[deltaAt].frame === base.frame;
    // After an earlier movement, a base key without its own delta key rests only while a later
    // base key is still to come; otherwise it ends the layer.
    if (!isMoving && deltaAt >= 0 && lastBaseFrame <= base.frame) return false;

    // At rest the base stands in for the rates, but 0 steps cancel them, so the base values come
    // out unchanged.
    const delta = isMoving ? keys[deltaAt] : base;
    const steps = isMoving ? frame - base.frame : 0;
    state.srcalpha = base.srcalpha;
    state.destalpha = base.destalpha;
    state.angle = base.angle + delta.angle * steps;
    state.aniframe = isMoving ? findTexture(base, delta, steps, layer.texcnt) : base.aniframe;
    advance(state.color, base.color, delta.color, steps);
    advance(state.pos, base.pos, delta.pos, steps);
    advance(state.xy, base.xy, delta.xy, steps);
    return true;
}
