/*
 * Writes an action file in one pass: signature and version, then each action with its frames and
 * their layers, then the sounds and the delays. The version travels down through writeFrame and
 * writeLayer, as each level leaves out the fields that older versions lack. Fields carry no names
 * in the file, so their order must not change.
 */
import { ByteWriter } from './ByteWriter';

export interface ActionLayer {
    /** Place of the picture's centre, in pixels; y grows downward. */
    readonly x: number;
    readonly y: number;
    /** Frame number in the sprite; -1 draws nothing. */
    readonly frame: number;
    readonly mirror?: boolean;
    readonly trueColour?: boolean;
    /** Red, green, blue and alpha, 0 to 255. */
    readonly colour?: readonly [number, number, number, number];
    readonly scale?: readonly [number, number];
    readonly angle?: number;
    readonly size?: readonly [number, number];
}

export interface ActionFrame {
    readonly layers: readonly ActionLayer[];
    /** Index into the file's sounds. */
    readonly sound?: number;
    /** The points at which head and body are joined. */
    readonly anchors?: readonly (readonly [number, number])[];
}

export interface Action {
    readonly frames: readonly ActionFrame[];
    readonly delayMs?: number;
}

interface ActionFile {
    /** The file's version, 1.0 to 2.5. */
    readonly version?: number;
    readonly actions: readonly Action[];
    readonly sounds?: readonly string[];
}

const DELAY_UNIT_MS = 25;

function writeLayer(w: ByteWriter, layer: ActionLayer, version: number): void {
    const { colour = [255, 255, 255, 255], scale = [1, 1], size = [0, 0] } = layer;
    w.i32(layer.x, layer.y, layer.frame, layer.mirror ? 1 : 0);
    if (version < 2.0) return;
    w.bytes(colour).f32(scale[0]);
    // Up to 2.3 there is one scale for both directions, and the second value is dropped.
    if (version > 2.3) w.f32(scale[1]);
    w.i32(layer.angle ?? 0, layer.trueColour ? 1 : 0);
    if (version >= 2.5) w.i32(...size);
}

function writeFrame(w: ByteWriter, { layers, sound = -1, anchors = [] }: ActionFrame, version: number): void {
    w.zeros(32).u32(layers.length);
    for (const layer of layers) writeLayer(w, layer, version);
    if (version >= 2.0) w.i32(sound);
    if (version < 2.3) return;
    w.i32(anchors.length);
    for (const [x, y] of anchors) w.i32(0, x, y, 0);
}

export function writeAct({ version = 2.5, actions, sounds = [] }: ActionFile): Uint8Array<ArrayBuffer> {
    // The minor number goes first: 2.5 is stored as 5, 2.
    const w = new ByteWriter().text('AC').version(version, true).u16(actions.length).zeros(10);
    for (const { frames } of actions) {
        w.u32(frames.length);
        for (const frame of frames) writeFrame(w, frame, version);
    }
    if (version >= 2.1) {
        w.i32(sounds.length);
        // Each name fills 40 bytes; `text` throws on a longer one.
        for (const sound of sounds) w.text(sound, 40);
    }
    // Delays stand apart from their actions, one for each in the same order; the default of 150 ms
    // is written as 6.
    if (version >= 2.2) for (const { delayMs = 150 } of actions) w.f32(delayMs / DELAY_UNIT_MS);
    return w.finish();
}
