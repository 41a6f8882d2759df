import type { BinaryReader } from '../../core/bytes/BinaryReader';
import { toPowerOfTwo } from '../../core/gl/toPowerOfTwo';
import { openFile, viewBytes } from '../openFile';

/** A frame whose pixels are indices into the sprite's palette; index 0 is transparent. */
const TYPE_PAL = 0;
/** A frame of true-colour pixels. */
const TYPE_RGBA = 1;

const SIGNATURE = 'SP';
const PALETTE_BYTES = 1024;
const PLACEHOLDER_SIDE = 30;
/** The most pixels for each byte: a run of zeros takes two bytes for up to 255 pixels. */
const MAX_PIXELS_PER_BYTE = 128;
/** Frames may end long before their last row. A file in which more pixels than this are missing is refused. */
const MAX_LEFT_OUT_PIXELS = 2 ** 24;

interface SprFrame {
    type: number;
    width: number;
    height: number;
    /** Palette indexes from the top row down, or true colour from the bottom row up: alpha, blue, green, red. */
    data: Uint8Array;
}

/** The place of a compiled frame in the shared sprite textures. */
export interface AtlasEntry {
    readonly rgba: boolean;
    readonly layer: number;
    readonly u0: number;
    readonly v0: number;
    readonly u1: number;
    readonly v1: number;
}

export interface CompiledFrame {
    type: number;
    /** The width of `data`, like its height a power of two. The picture lies in its centre. */
    width: number;
    height: number;
    originalWidth: number;
    originalHeight: number;
    /** Palette indexes, or red, green, blue, alpha; from the top row down. */
    data: Uint8Array<ArrayBuffer>;
    /** The frame's texture, which the page adds, like `_atlas`. */
    texture?: WebGLTexture | null;
    _atlas?: AtlasEntry | undefined;
}

export interface CompiledSprite {
    frames: CompiledFrame[];
    palette: Uint8Array<ArrayBuffer> | null;
    /** The index of the first true-colour frame. 0 means that no frame uses the palette. */
    rgba_index: number;
    /** The number to add to a layer's `index` to find a true-colour frame. */
    old_rgba_index: number;
    /** The texture of the palette, which the page adds, like the atlas fields. */
    texture?: WebGLTexture | null;
    _atlasGeneration?: number;
    _atlasRelease?: (() => void) | undefined;
}

const padSide = (side: number) => (side > 0 ? toPowerOfTwo(side) : 0);

/** Copies true-colour pixels from the file's layout to red, green, blue, alpha from the top row down. */
function copyRgba(frame: SprFrame, out: Uint8Array | Uint8ClampedArray, outWidth: number, left: number, top: number) {
    const { width, height, data } = frame;
    for (let y = 0; y < height; y++) {
        let from = (height - 1 - y) * width * 4;
        let to = ((y + top) * outWidth + left) * 4;
        for (let x = 0; x < width; x++, from += 4, to += 4) {
            out[to] = data[from + 3];
            out[to + 1] = data[from + 2];
            out[to + 2] = data[from + 1];
            out[to + 3] = data[from];
        }
    }
}

/** Sets invisible pixels to black. Otherwise their colours would show at the edges when the picture is smoothed. */
function clearTransparent(pixels: Uint8Array) {
    for (let i = 0; i < pixels.length; i += 4) {
        if (pixels[i + 3] === 0) {
            pixels[i] = pixels[i + 1] = pixels[i + 2] = 0;
        }
    }
}

/** Maps each palette index to itself, or to 0 if its colour is pure magenta. */
function keyOutMagenta(canvasColors: Uint32Array): Uint8Array {
    const [magenta] = new Uint32Array(Uint8Array.of(255, 0, 255, 255).buffer);
    return Uint8Array.from(canvasColors, (color, index) => (color === magenta ? 0 : index));
}

function drawPlaceholder(canvas: HTMLCanvasElement): HTMLCanvasElement {
    canvas.width = canvas.height = PLACEHOLDER_SIDE;
    const context = canvas.getContext('2d')!;
    context.font = '24px sans-serif';
    context.fillStyle = 'red';
    context.textAlign = 'center';
    context.textBaseline = 'middle';
    context.fillText('X', PLACEHOLDER_SIDE / 2, PLACEHOLDER_SIDE / 2);
    return canvas;
}

/**
 * The sprite file: frames with palette pixels and with true-colour pixels, and one palette. Used by the page and by the
 * file worker.
 */
export class SPR {
    static readonly TYPE_PAL = TYPE_PAL;
    static readonly TYPE_RGBA = TYPE_RGBA;

    fp!: BinaryReader;
    header = '';
    version = 0;
    indexed_count = 0;
    _indexed_count = 0;
    rgba_count = 0;
    rgba_index = 0;
    palette: Uint8Array<ArrayBuffer> | null = null;
    _pal32Canvas: Uint32Array | null = null;
    frames: SprFrame[] = [];

    constructor(bytes?: ArrayBuffer | Uint8Array) {
        if (bytes) {
            this.load(bytes);
        }
    }

    load(bytes: ArrayBuffer | Uint8Array): void {
        const fp = openFile(bytes, 'SPR');
        this.fp = fp;
        this._pal32Canvas = null;

        this.header = fp.readBinaryString(2);
        const minor = fp.readUByte();
        this.version = fp.readUByte() + minor / 10;
        if (this.header !== SIGNATURE) {
            throw new Error(`SPR::load() - Incorrect header "${this.header}", must be "${SIGNATURE}"`);
        }

        this.indexed_count = this._indexed_count = fp.readUShort();
        this.rgba_count = this.version > 1.1 ? fp.readUShort() : 0;
        this.rgba_index = this.indexed_count;
        this.frames = new Array(this.indexed_count + this.rgba_count);

        if (this.version < 2.1) {
            this.readIndexedImage();
        } else {
            this.readIndexedImageRLE();
        }
        this.readRgbaImage();
        this.palette = this.version > 1.0 ? this.readPalette() : null;
    }

    readIndexedImage(): void {
        const { fp } = this;
        for (let i = 0; i < this.indexed_count; i++) {
            const width = fp.readUShort();
            const height = fp.readUShort();
            this.frames[i] = { type: TYPE_PAL, width, height, data: viewBytes(fp, width * height) };
        }
    }

    /** Unpacks frames in which a 0 is followed by the number of transparent pixels that it stands for. */
    readIndexedImageRLE(): void {
        const { fp } = this;
        let leftOut = 0;
        for (let i = 0; i < this.indexed_count; i++) {
            const width = fp.readUShort();
            const height = fp.readUShort();
            const encoded = viewBytes(fp, fp.readUShort());
            leftOut += Math.max(width * height - encoded.length * MAX_PIXELS_PER_BYTE, 0);
            if (leftOut > MAX_LEFT_OUT_PIXELS) {
                throw new RangeError(`SPR::load() - ${encoded.length} bytes are no frame of ${width} x ${height}`);
            }
            const data = new Uint8Array(width * height);
            let to = 0;
            for (let from = 0; from < encoded.length && to < data.length; from++) {
                const index = encoded[from];
                if (index === 0) {
                    to += encoded[++from] || 2;
                } else {
                    data[to++] = index;
                }
            }
            this.frames[i] = { type: TYPE_PAL, width, height, data };
        }
    }

    readRgbaImage(): void {
        const { fp } = this;
        for (let i = 0; i < this.rgba_count; i++) {
            const at = fp.tell();
            const width = fp.readShort();
            const height = fp.readShort();
            if (width < 0 || height < 0) {
                throw new RangeError(`SPR::readRgbaImage() - Negative size ${width} x ${height} at offset ${at}`);
            }
            this.frames[this.rgba_index + i] = {
                type: TYPE_RGBA,
                width,
                height,
                data: viewBytes(fp, width * height * 4),
            };
        }
    }

    /** Copies the palette, so that a compiled sprite doesn't keep the whole file in memory. */
    private readPalette(): Uint8Array<ArrayBuffer> {
        const { fp } = this;
        const at = fp.length - PALETTE_BYTES;
        if (at < fp.tell()) {
            throw new RangeError(`SPR::load() - The file ends ${fp.tell() - at} bytes short of its palette`);
        }
        fp.seek(at);
        return viewBytes(fp, PALETTE_BYTES).slice();
    }

    /**
     * The palette as 256 packed colours. For a canvas their bytes are red, green, blue, alpha, otherwise alpha, blue,
     * green, red as in the file's true-colour frames. Colour 0 is transparent.
     */
    convert32bPal(palette: Uint8Array | null, forCanvas: boolean): Uint32Array {
        if (!palette) {
            throw new Error('SPR::convert32bPal() - The sprite has no palette');
        }
        const colors = new Uint32Array(256);
        const bytes = new Uint8Array(colors.buffer);
        for (let i = 0; i < bytes.length; i += 4) {
            const alpha = i === 0 ? 0 : 255;
            const [red, green, blue] = [palette[i], palette[i + 1], palette[i + 2]];
            bytes.set(forCanvas ? [red, green, blue, alpha] : [alpha, blue, green, red], i);
        }
        return colors;
    }

    /** Turns the indexed frames into true-colour ones, for a sprite that is never drawn with another palette. */
    switchToRGBA(): void {
        if (this.indexed_count > 0) {
            const colors = this.convert32bPal(this.palette, false);
            for (let i = 0; i < this.indexed_count; i++) {
                const frame = this.frames[i];
                if (frame.type === TYPE_PAL) {
                    const { width, height, data } = frame;
                    const pixels = new Uint32Array(width * height);
                    for (let y = 0, from = 0; y < height; y++) {
                        let to = (height - 1 - y) * width;
                        for (let x = 0; x < width; x++) {
                            pixels[to++] = colors[data[from++]];
                        }
                    }
                    frame.data = new Uint8Array(pixels.buffer);
                    frame.type = TYPE_RGBA;
                }
            }
        }
        this.indexed_count = 0;
        this.rgba_count = this.frames.length;
        this.rgba_index = 0;
    }

    /** Draws one frame on a new canvas, or a red "X" when there is nothing to draw. Works on the page only. */
    getCanvasFromFrame(index: number): HTMLCanvasElement {
        const canvas = document.createElement('canvas');
        const frame = this.frames[index];
        if (!frame || frame.width <= 0 || frame.height <= 0) {
            return drawPlaceholder(canvas);
        }

        const { width, height } = frame;
        canvas.width = width;
        canvas.height = height;
        const context = canvas.getContext('2d')!;
        const image = context.createImageData(width, height);
        if (frame.type === TYPE_RGBA) {
            copyRgba(frame, image.data, width, 0, 0);
        } else {
            this._pal32Canvas ??= this.convert32bPal(this.palette, true);
            const pixels = new Uint32Array(image.data.buffer);
            for (let i = 0; i < pixels.length; i++) {
                pixels[i] = this._pal32Canvas[frame.data[i]];
            }
        }
        context.putImageData(image, 0, 0);
        return canvas;
    }

    /** Prepares every frame to become a texture. */
    compile(): CompiledSprite {
        let keyed: Uint8Array | undefined;
        const frames = this.frames.map((frame): CompiledFrame => {
            const { type, width: originalWidth, height: originalHeight } = frame;
            const width = padSide(originalWidth);
            const height = padSide(originalHeight);
            const left = (width - originalWidth) >> 1;
            const top = (height - originalHeight) >> 1;
            const data = new Uint8Array(width * height * (type === TYPE_RGBA ? 4 : 1));
            if (type === TYPE_RGBA) {
                copyRgba(frame, data, width, left, top);
                clearTransparent(data);
            } else {
                keyed ??= keyOutMagenta(this.convert32bPal(this.palette, true));
                for (let y = 0, from = 0; y < originalHeight; y++) {
                    let to = (y + top) * width + left;
                    for (let x = 0; x < originalWidth; x++) {
                        data[to++] = keyed[frame.data[from++]];
                    }
                }
            }
            return { type, width, height, originalWidth, originalHeight, data };
        });
        return {
            frames,
            palette: this.palette,
            rgba_index: this.rgba_index,
            old_rgba_index: this._indexed_count,
        };
    }
}
