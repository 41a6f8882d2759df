import { quat, vec3 } from 'gl-matrix';

export interface RsmRotationKey {
    frame: number;
    /** A quaternion: x, y, z, w. */
    q: [number, number, number, number];
}

export interface RsmPositionKey {
    frame: number;
    px: number;
    py: number;
    pz: number;
    Data: number;
}

export interface RsmScaleKey {
    Frame: number;
    Scale: [number, number, number];
    Data: number;
}

/** The animation of one node; a channel without keys is an empty list. */
export interface RsmKeyframes {
    rotKeyframes: RsmRotationKey[];
    posKeyframes: RsmPositionKey[];
    scaleKeyFrames: RsmScaleKey[];
}

/**
 * The value of `keys` at `frame`, mixed from the keys before and after it. Before the first key and after the last one,
 * that key holds. Null without keys.
 */
function sample<Key, Value>(
    keys: readonly Key[],
    frame: number,
    frameOf: (key: Key) => number,
    readValue: (key: Key) => Value,
    mix: (from: Value, to: Value, part: number) => Value,
): Value | null {
    if (keys.length === 0) return null;
    const next = keys.findIndex((key) => frameOf(key) > frame);
    if (next === 0) return readValue(keys[0]);
    if (next < 0) return readValue(keys[keys.length - 1]);
    const from = frameOf(keys[next - 1]);
    const part = (frame - from) / (frameOf(keys[next]) - from);
    return mix(readValue(keys[next - 1]), readValue(keys[next]), part);
}

const mixVectors = (from: vec3, to: vec3, part: number) => vec3.lerp(vec3.create(), from, to, part);

export function getRsmRotationAtFrame(keys: readonly RsmRotationKey[], frame: number): quat | null {
    return sample<RsmRotationKey, quat>(
        keys,
        frame,
        (key) => key.frame,
        (key) => key.q,
        (from, to, part) => quat.slerp(quat.create(), from, to, part),
    );
}

export function getRsmPositionAtFrame(keys: readonly RsmPositionKey[], frame: number): vec3 | null {
    return sample<RsmPositionKey, vec3>(
        keys,
        frame,
        (key) => key.frame,
        (key) => [key.px, key.py, key.pz],
        mixVectors,
    );
}

export function getRsmScaleAtFrame(keys: readonly RsmScaleKey[], frame: number): vec3 | null {
    return sample<RsmScaleKey, vec3>(
        keys,
        frame,
        (key) => key.Frame,
        (key) => key.Scale,
        mixVectors,
    );
}
