import type { BinaryReader } from '../../core/bytes/BinaryReader';
import { openFile } from '../openFile';

const SIGNATURE = 'AC';
const DEFAULT_DELAY_MS = 150;
const DELAY_UNIT_MS = 25;
const SOUND_NAME_BYTES = 40;

export interface ActLayer {
    /** The centre of the sprite's frame in pixels; y grows downwards. */
    pos: [number, number];
    /** The frame's number in the sprite; -1 draws nothing. */
    index: number;
    is_mirror: number;
    scale: [number, number];
    /** Multipliers from 0 to 1: red, green, blue, alpha. */
    color: [number, number, number, number];
    /** The angle in degrees. */
    angle: number;
    /** 0: `index` counts the sprite's frames with a palette. 1: it counts the true-colour frames. */
    spr_type: number;
    width: number;
    height: number;
}

/** A point at which another sprite is aligned, such as a head on a body. */
export interface ActAnchor {
    x: number;
    y: number;
}

export interface ActAnimation {
    layers: ActLayer[];
    /** The index of the frame's sound, or -1. */
    sound: number;
    pos: ActAnchor[];
}

export interface ActAction {
    animations: ActAnimation[];
    /** How long each frame is shown, in milliseconds. */
    delay: number;
}

export interface CompiledActions {
    actions: ActAction[];
    sounds: string[];
}

/** Reads a list. Refuses a negative count. */
function readList<T>(count: number, what: string, read: () => T): T[] {
    if (count < 0) {
        throw new RangeError(`ACT::load() - Negative ${what} count ${count}`);
    }
    const list: T[] = [];
    for (let i = 0; i < count; i++) {
        list.push(read());
    }
    return list;
}

/** The action file: how a sprite's frames are combined and animated. Used by the page and by the file worker. */
export class ACT {
    fp!: BinaryReader;
    header = '';
    version = 0;
    actions: ActAction[] = [];
    sounds: string[] = [];

    constructor(bytes?: ArrayBuffer | Uint8Array) {
        if (bytes) {
            this.load(bytes);
        }
    }

    load(bytes: ArrayBuffer | Uint8Array): void {
        const fp = openFile(bytes, 'ACT');
        this.fp = fp;

        this.header = fp.readBinaryString(2);
        const minor = fp.readUByte();
        this.version = fp.readUByte() + minor / 10;
        if (this.header !== SIGNATURE) {
            throw new Error(`ACT::load() - Incorrect header "${this.header}", must be "${SIGNATURE}"`);
        }

        this.actions = this.readActions();
        this.sounds =
            this.version >= 2.1 ? readList(fp.readLong(), 'sound', () => fp.readBinaryString(SOUND_NAME_BYTES)) : [];
        if (this.version >= 2.2) {
            for (const action of this.actions) {
                action.delay = fp.readFloat() * DELAY_UNIT_MS;
            }
        }
    }

    readActions(): ActAction[] {
        const count = this.fp.readUShort();
        this.skip(10);
        return readList(count, 'action', () => ({ animations: this.readAnimations(), delay: DEFAULT_DELAY_MS }));
    }

    readAnimations(): ActAnimation[] {
        const { fp, version } = this;
        const readAnchor = () => {
            this.skip(4);
            const anchor = { x: fp.readLong(), y: fp.readLong() };
            this.skip(4);
            return anchor;
        };
        return readList(fp.readULong(), 'frame', () => {
            this.skip(32);
            return {
                layers: this.readLayers(),
                sound: version >= 2.0 ? fp.readLong() : -1,
                pos: version >= 2.3 ? readList(fp.readLong(), 'anchor', readAnchor) : [],
            };
        });
    }

    readLayers(): ActLayer[] {
        const { fp, version } = this;
        return readList(fp.readULong(), 'layer', () => {
            const layer: ActLayer = {
                pos: [fp.readLong(), fp.readLong()],
                index: fp.readLong(),
                is_mirror: fp.readLong(),
                scale: [1, 1],
                color: [1, 1, 1, 1],
                angle: 0,
                spr_type: 0,
                width: 0,
                height: 0,
            };
            if (version >= 2.0) {
                layer.color = [fp.readUByte() / 255, fp.readUByte() / 255, fp.readUByte() / 255, fp.readUByte() / 255];
                const scaleX = fp.readFloat();
                layer.scale = [scaleX, version > 2.3 ? fp.readFloat() : scaleX];
                layer.angle = fp.readLong();
                layer.spr_type = fp.readLong();
            }
            if (version >= 2.5) {
                layer.width = fp.readLong();
                layer.height = fp.readLong();
            }
            return layer;
        });
    }

    /** The record that the file worker hands to the page. */
    compile(): CompiledActions {
        return { actions: this.actions, sounds: this.sounds };
    }

    private skip(count: number): void {
        this.fp.seek(this.fp.tell() + count);
    }
}
