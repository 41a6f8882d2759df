import { ByteWriter } from './ByteWriter';

type Eight = readonly [number, number, number, number, number, number, number, number];

interface EffectKey {
    readonly frame: number;
    /**
     * The kind of the key frame: 0 sets the layer's state, 1 holds how much it changes with every frame from here on.
     */
    readonly type?: number;
    /** Position on a canvas of 640 x 640 pixels whose middle is (320, 320). */
    readonly position: readonly [number, number];
    readonly uv?: Eight;
    /** x of the quad's four corners, then y of the four. */
    readonly corners: Eight;
    readonly texture?: number;
    readonly textureMotion?: number;
    readonly textureDelay?: number;
    readonly degrees?: number;
    /** Red, green, blue and alpha, 0 to 255. */
    readonly colour?: readonly [number, number, number, number];
    readonly sourceBlend?: number;
    readonly targetBlend?: number;
}

export interface EffectLayer {
    readonly textures: readonly string[];
    readonly keys: readonly EffectKey[];
}

export interface EffectFile {
    readonly framesPerSecond?: number;
    readonly lastFrame: number;
    readonly layers: readonly EffectLayer[];
}

export const BLEND = { ZERO: 1, ONE: 2, SOURCE_ALPHA: 5, ONE_MINUS_SOURCE_ALPHA: 6 } as const;
const ANGLE_UNITS = 1024;
const WHOLE_TEXTURE: Eight = [0, 1, 1, 0, 0, 0, 1, 1];

function writeKey(w: ByteWriter, key: EffectKey): void {
    w.i32(key.frame)
        .u32(key.type ?? 0)
        .f32(...key.position)
        .f32(...(key.uv ?? WHOLE_TEXTURE))
        .f32(...key.corners)
        .f32(key.texture ?? 0)
        .u32(key.textureMotion ?? 0)
        .f32(key.textureDelay ?? 0)
        .f32(((key.degrees ?? 0) * ANGLE_UNITS) / 360)
        .f32(...(key.colour ?? [255, 255, 255, 255]))
        .u32(key.sourceBlend ?? BLEND.SOURCE_ALPHA)
        .u32(key.targetBlend ?? BLEND.ONE_MINUS_SOURCE_ALPHA)
        .u32(0);
}

export function writeStr({ framesPerSecond = 60, lastFrame, layers }: EffectFile): Uint8Array<ArrayBuffer> {
    const w = new ByteWriter().text('STRM').u32(148).u32(framesPerSecond).u32(lastFrame).u32(layers.length).zeros(16);
    for (const { textures, keys } of layers) {
        w.i32(textures.length);
        for (const name of textures) w.text(name, 128);
        w.i32(keys.length);
        for (const key of keys) writeKey(w, key);
    }
    return w.finish();
}
