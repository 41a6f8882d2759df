/**
 * Decodes Targa images into RGBA pixels for a canvas or a data URL. `load` checks the header and
 * leaves it on the object with the palette and the uncompressed pixels. `getImageData` reads these
 * three, so `load` or `open` has to succeed first; `getCanvas` and `getDataURL` build on it. Until
 * then the pixels keep the file's order and format, and a `CopyPixel` function chosen by depth
 * converts them one at a time.
 */
const HEADER_SIZE = 18;
/** The largest image, 8192 x 8192. A damaged header can claim four gigapixels. */
const MAX_PIXELS = 2 ** 26;
/** The number of pixels in the longest run. */
const LONGEST_RUN = 128;
/** A file that ends early is shown as far as it goes, unless more bytes than this are missing. */
const MAX_MISSING_BYTES = 2 ** 20;

const Type = {
    NO_DATA: 0,
    INDEXED: 1,
    RGB: 2,
    GREY: 3,
    RLE_INDEXED: 9,
    RLE_RGB: 10,
    RLE_GREY: 11,
} as const;

/** The corner at which the pixels start, in bits 4 and 5 of the flags. */
const Origin = { BOTTOM_LEFT: 0, BOTTOM_RIGHT: 1, TOP_LEFT: 2, TOP_RIGHT: 3, SHIFT: 4, MASK: 0x30 } as const;

const isOneOf = (type: number, ...types: number[]) => types.includes(type);

/**
 * Reads the fixed 18 bytes, with multi-byte fields in little-endian order. A shorter view makes
 * the `DataView` throw, so `load` checks the length first.
 */
function readHeader(view: DataView) {
    const imageType = view.getUint8(2);
    return {
        idLength: view.getUint8(0),
        colorMapType: view.getUint8(1),
        imageType,
        colorMapIndex: view.getUint16(3, true),
        colorMapLength: view.getUint16(5, true),
        colorMapDepth: view.getUint8(7),
        offsetX: view.getUint16(8, true),
        offsetY: view.getUint16(10, true),
        width: view.getUint16(12, true),
        height: view.getUint16(14, true),
        pixelDepth: view.getUint8(16),
        flags: view.getUint8(17),

        hasEncoding: isOneOf(imageType, Type.RLE_INDEXED, Type.RLE_RGB, Type.RLE_GREY),
        hasColorMap: isOneOf(imageType, Type.INDEXED, Type.RLE_INDEXED),
        isGreyColor: isOneOf(imageType, Type.GREY, Type.RLE_GREY),
    };
}

type TargaHeader = Readonly<ReturnType<typeof readHeader>>;

/** Pixels to write to, as in an `ImageData`. */
type PixelTarget = Pick<ImageData, 'data'>;

/** Writes pixel `index` of the file as red, green, blue and alpha at `to`. */
type CopyPixel = (target: Uint8ClampedArray, to: number, index: number) => void;

function checkHeader(header: TargaHeader): void {
    const fail = (message: string) => {
        throw new Error(`Targa::checkHeader() - ${message}`);
    };
    if (header.imageType === Type.NO_DATA) fail('No data');
    if (header.hasColorMap) {
        // `chooseCopy` steps through the palette in threes, which holds only for 24-bit entries,
        // and 256 colours are all that an 8-bit index can reach.
        const isValid = header.colorMapLength <= 256 && header.colorMapDepth === 24 && header.colorMapType === 1;
        if (!isValid) fail('Invalid colormap for indexed type');
    } else if (header.colorMapType) {
        fail('Why does the image contain a palette ?');
    }
    const pixelCount = header.width * header.height;
    if (pixelCount === 0 || pixelCount > MAX_PIXELS) fail('Invalid image size');
    if (!isOneOf(header.pixelDepth, 8, 16, 24, 32)) fail(`Invalid pixel size "${header.pixelDepth}"`);
}

/** Copies `size` bytes. Where the file ends early, the rest is 0. */
function copyBytes(bytes: Uint8Array, position: number, size: number): Uint8Array {
    const copy = new Uint8Array(size);
    // `subarray` stops at the end of the file, so `set` can't overrun: with 10 bytes, position 8
    // and size 6, two bytes are copied and four stay 0.
    copy.set(bytes.subarray(position, position + size));
    return copy;
}

function setPixel(target: Uint8ClampedArray, to: number, red: number, green: number, blue: number, alpha: number) {
    target[to] = red;
    target[to + 1] = green;
    target[to + 2] = blue;
    target[to + 3] = alpha;
}

/** A TGA image: palette, grey or true colour, plain or run-length encoded. */
export class Targa {
    static readonly Type = Type;
    static readonly Origin = Origin;

    header!: TargaHeader;
    /** The palette's colours, each as blue, green and red. */
    palette: Uint8Array | undefined;
    /** The uncompressed pixels in the file's order. */
    imageData!: Uint8Array;

    /** Loads an image and calls back with this object as `this`. If the image doesn't exist, there is no call. */
    async open(address: string, callback: (this: Targa) => void): Promise<void> {
        const response = await fetch(address);
        if (response.status !== 200) return;
        this.load(await response.arrayBuffer());
        callback.call(this);
    }

    load(source: Uint8Array | ArrayBuffer): void {
        const bytes = source instanceof Uint8Array ? source : new Uint8Array(source);
        if (bytes.length < HEADER_SIZE) throw new Error('Targa::load() - Not enough data to contain header');
        // The bytes may be a view into a larger buffer; without `byteOffset` the header would be
        // read from that buffer's start.
        const header = readHeader(new DataView(bytes.buffer, bytes.byteOffset, HEADER_SIZE));
        checkHeader(header);

        let position = HEADER_SIZE + header.idLength;
        if (position >= bytes.length) throw new Error('Targa::load() - No data');
        this.header = header;
        this.palette = undefined;
        if (header.hasColorMap) {
            const paletteSize = header.colorMapLength * (header.colorMapDepth / 8);
            this.palette = copyBytes(bytes, position, paletteSize);
            position += paletteSize;
        }

        const pixelSize = header.pixelDepth / 8;
        const size = header.width * header.height * pixelSize;
        // A palette cut off by the end of the file leaves `position` beyond it, and the difference
        // would be negative.
        const stored = Math.max(bytes.length - position, 0);
        // Checked before the pixels are allocated. A run packet of 1 + `pixelSize` bytes yields at
        // most 128 x `pixelSize` bytes, so 128 per stored byte is an upper bound. A plain file
        // with 1,000 stored bytes may claim up to 1,049,576.
        if (size > stored * (header.hasEncoding ? LONGEST_RUN : 1) + MAX_MISSING_BYTES) {
            throw new RangeError(`Targa::load() - ${stored} bytes are no image of ${header.width} x ${header.height}`);
        }
        this.imageData = header.hasEncoding
            ? this.decodeRLEData(bytes, position, pixelSize, size)
            : copyBytes(bytes, position, size);
    }

    /** Unpacks run-length encoded pixels. Where the data ends early, the rest is 0. */
    decodeRLEData(bytes: Uint8Array, position: number, pixelSize: number, size: number): Uint8Array {
        const output = new Uint8Array(size);
        let from = position;
        let to = 0;
        while (to < size && from < bytes.length) {
            const packet = bytes[from++];
            // The low seven bits hold the pixel count less one: 0x83 with 3-byte pixels means 4
            // pixels, so `end` is `to` + 12.
            const end = to + ((packet & 0x7f) + 1) * pixelSize;
            if (packet & 0x80) {
                if (end > size) throw new RangeError('Targa: RLE packet exceeds image size');
                const pixel = copyBytes(bytes, from, pixelSize);
                from += pixelSize;
                for (; to < end; to += pixelSize) output.set(pixel, to);
            } else {
                // Unlike a run, a raw packet may reach beyond the image. With `size` 10, `to` 8
                // and `end` 14 only two bytes are copied, as `set` throws when the source doesn't
                // fit. `to` then becomes 14, which ends the loop.
                output.set(bytes.subarray(from, from + Math.min(end, size) - to), to);
                from += end - to;
                to = end;
            }
        }
        return output;
    }

    /**
     * Converts the loaded pixels to RGBA with the top row first. A given `target` is filled and
     * returned; its `data` needs room for width x height x 4 bytes, as writes beyond a typed
     * array's end are dropped silently.
     */
    getImageData<Target extends PixelTarget = ImageData>(target?: Target): Target {
        const { width, height, flags } = this.header;
        const image = target ?? (new ImageData(width, height) as PixelTarget as Target);
        const corner = (flags & Origin.MASK) >> Origin.SHIFT;
        const isTop = corner === Origin.TOP_LEFT || corner === Origin.TOP_RIGHT;
        const isLeft = corner === Origin.TOP_LEFT || corner === Origin.BOTTOM_LEFT;
        const copyPixel = this.chooseCopy();
        let index = 0;
        for (let row = 0; row < height; row++) {
            // `index` follows the file while x and y follow the corner. In a 2 x 2 image that
            // starts at the bottom left, pixel 0 lands at y 1, x 0, which is byte 8.
            const y = isTop ? row : height - 1 - row;
            for (let column = 0; column < width; column++) {
                const x = isLeft ? column : width - 1 - column;
                copyPixel(image.data, (y * width + x) * 4, index++);
            }
        }
        return image;
    }

    getCanvas(): HTMLCanvasElement {
        const canvas = document.createElement('canvas');
        canvas.width = this.header.width;
        canvas.height = this.header.height;
        canvas.getContext('2d')?.putImageData(this.getImageData(), 0, 0);
        return canvas;
    }

    getDataURL(type = 'image/png'): string {
        return this.getCanvas().toDataURL(type);
    }

    /**
     * Picks the conversion once per image, so the pixel loop doesn't test the depth again. The
     * returned function keeps the palette and pixels of this moment.
     */
    private chooseCopy(): CopyPixel {
        const { header, palette, imageData: source } = this;
        switch (header.pixelDepth) {
            case 8:
                if (palette) {
                    return (target, to, index) => {
                        // Entries are stored blue first, hence the reversed offsets. An index
                        // beyond a short palette reads `undefined`, which a clamped array stores
                        // as 0, so the pixel is opaque black.
                        const entry = source[index] * 3;
                        setPixel(target, to, palette[entry + 2], palette[entry + 1], palette[entry], 255);
                    };
                }
                return (target, to, index) => setPixel(target, to, source[index], source[index], source[index], 255);
            case 16:
                return header.isGreyColor ? copyGreyAlpha(source) : copy16Bit(source);
            case 24:
                return (target, to, index) => {
                    const from = index * 3;
                    setPixel(target, to, source[from + 2], source[from + 1], source[from], 255);
                };
            default:
                return copy32Bit(source);
        }
    }
}

function copyGreyAlpha(source: Uint8Array): CopyPixel {
    return (target, to, index) => {
        const value = source[index * 2];
        setPixel(target, to, value, value, value, source[index * 2 + 1]);
    };
}

function copy16Bit(source: Uint8Array): CopyPixel {
    return (target, to, index) => {
        const pixel = source[index * 2] | (source[index * 2 + 1] << 8);
        // The top bit is alpha, followed by five bits each of red, green and blue. 0xFC00 gives
        // alpha 255 and red 31 x 8 = 248, the highest value a colour reaches here.
        const alpha = pixel & 0x8000 ? 255 : 0;
        setPixel(target, to, ((pixel >> 10) & 31) * 8, ((pixel >> 5) & 31) * 8, (pixel & 31) * 8, alpha);
    };
}

function copy32Bit(source: Uint8Array): CopyPixel {
    return (target, to, index) => {
        const from = index * 4;
        const [blue, green, red] = [source[from], source[from + 1], source[from + 2]];
        // Pure magenta becomes fully transparent whatever its alpha byte says. One step off, such
        // as red 254, keeps its own colour and alpha.
        const isMagenta = red === 255 && green === 0 && blue === 255;
        if (isMagenta) setPixel(target, to, 0, 0, 0, 0);
        else setPixel(target, to, red, green, blue, source[from + 3]);
    };
}
