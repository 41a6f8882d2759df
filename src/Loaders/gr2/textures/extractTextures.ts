/*
 * Collects the textures of a loaded file, with one result for each mip level of each image. All
 * levels are first listed with their stored bytes, then their total size is checked, and only then
 * are they decoded, so an oversized file is refused before the pixel arrays are made. A level that
 * can't be decoded makes the whole call throw.
 */
import { fits, type GR2LoadedFile } from '../container/loadGR2Sections';
import { type GR2Options, limitsOf } from '../gr2Limits';
import { numberOf, readElements, readReferenced, readRoot, textOf } from '../objects/followFields';
import type { GR2Field } from '../objects/readObject';
import { decodeIGCTexture, MAX_PIXELS } from './decodeIGCTexture';

/**
 * Four bytes a pixel, in the order blue, green, red, alpha.
 */
const RAW = 1;
/**
 * Known only so that it gets an error message of its own.
 */
const S3TC = 2;
const IGC = 3;
const MAX_TEXTURE_REFS = 64;
/**
 * A layout with this number gives alpha 0. Any other number gives 1, and the IGC decoder then
 * reads a fourth plane.
 */
const BYTES_WITHOUT_ALPHA = 3;

/** One mip level of one image of a texture. */
interface TextureLevel {
    readonly texIdx: number;
    /**
     * Starts again at 0 for each texture, as the mip index does for each image.
     */
    readonly imgIdx: number;
    readonly mipIdx: number;
    /** The size of the whole texture, not of this level. */
    readonly width: number;
    readonly height: number;
    readonly encoding: number;
    readonly subFormat: number;
    /**
     * Matters only for IGC; raw pixels keep their stored fourth byte whatever it says.
     */
    readonly alpha: 0 | 1;
    readonly fromFileName: string;
}

interface TextureEntry extends TextureLevel {
    /** The level's pixels; empty when they can't be found. */
    readonly pixelBytes: Uint8Array;
}

export interface GR2Texture extends TextureLevel {
    /** The name by which materials refer to the texture. */
    readonly name: string;
    /** The pixels as RGBA bytes. */
    readonly pixels: Uint8Array;
}

function findBytes(loaded: GR2LoadedFile, field: GR2Field | undefined): Uint8Array {
    // A missing field, a count of 0 or a range that doesn't fit gives no bytes instead of an
    // error. Decoding then fails, unless the texture has an area of 0.
    if (!field?.target || !field.count || !fits(loaded, field.target, field.count)) return new Uint8Array(0);
    const { section, offset } = field.target;
    // A view into the section, not a copy, so decoders must not write to it.
    return loaded.sectionsOriginal[section].subarray(offset, offset + field.count);
}

function listEntries(loaded: GR2LoadedFile, options: GR2Options): TextureEntry[] {
    const { maxTextures, maxImages, maxMips } = limitsOf(options);
    const textures = readReferenced(loaded, readRoot(loaded, maxTextures).Textures, maxTextures, MAX_TEXTURE_REFS);
    return textures.flatMap(({ fields }, texIdx) =>
        readElements(loaded, fields.Images, maxImages).flatMap((image, imgIdx) =>
            readElements(loaded, image.fields.MIPLevels, maxMips).map(
                (level, mipIdx): TextureEntry => ({
                    texIdx,
                    imgIdx,
                    mipIdx,
                    width: numberOf(fields.Width),
                    height: numberOf(fields.Height),
                    encoding: numberOf(fields.Encoding),
                    subFormat: numberOf(fields.SubFormat),
                    alpha: numberOf(fields.Layout?.inline?.BytesPerPixel) === BYTES_WITHOUT_ALPHA ? 0 : 1,
                    fromFileName: textOf(fields.FromFileName),
                    pixelBytes: findBytes(loaded, level.fields.Pixels ?? level.fields.PixelBytes),
                }),
            ),
        ),
    );
}

/**
 * Refuses files that would fill the memory: many levels may use the same stored bytes. A single level that is too large
 * has its own error.
 */
function checkTotalSize(entries: readonly TextureEntry[]): void {
    // Every level counts with the area of the whole texture: 16 levels of 1024 × 1024 just reach
    // the cap and a 17th exceeds it. Areas of 0 or less are left out, so a negative one can't
    // lower the sum. Raw levels count at any size, because decodeRaw has no cap of its own.
    const total = entries
        .map(({ width, height, encoding }) => ({ area: width * height, encoding }))
        .filter(({ area, encoding }) => area > 0 && (area <= MAX_PIXELS || encoding === RAW))
        .reduce((sum, { area }) => sum + area, 0);
    if (total > MAX_PIXELS) throw new Error(`extractTextures: ${total} px in all exceeds cap (${MAX_PIXELS} px)`);
}

function decodeRaw({ width, height, pixelBytes: bgra }: TextureEntry): Uint8Array {
    // With the exact length ensured, the loop below finds four bytes for every pixel.
    if (bgra.length !== width * height * 4) {
        throw new Error(`extractTextures: Raw texture byte count ${bgra.length} != W*H*4 (${width * height * 4})`);
    }
    // The copy keeps the file's bytes unchanged and already holds green and alpha. Reading from
    // the original lets red and blue be swapped without a temporary: 10, 20, 30, 40 becomes 30,
    // 20, 10, 40.
    const rgba = bgra.slice();
    for (let i = 0; i < rgba.length; i += 4) {
        rgba[i] = bgra[i + 2];
        rgba[i + 2] = bgra[i];
    }
    return rgba;
}

/**
 * The encoding alone picks the decoder. The label names texture, image and level, as a file may
 * hold many.
 */
function decodeEntry(entry: TextureEntry): Uint8Array {
    const { encoding, width, height, alpha, pixelBytes } = entry;
    if (encoding === RAW) return decodeRaw(entry);
    if (encoding === IGC)
        return decodeIGCTexture({ Width: width, Height: height, Alpha: alpha, ImageData: pixelBytes });
    const label = `tex${entry.texIdx}-img${entry.imgIdx}-mip${entry.mipIdx}`;
    if (encoding === S3TC) {
        throw new Error(`extractTextures: S3TC textures (encoding=2) not yet supported. Texture: ${label}`);
    }
    throw new Error(`extractTextures: unknown encoding=${encoding} for ${label}`);
}

export function extractTextures(loaded: GR2LoadedFile, options: GR2Options = {}): GR2Texture[] {
    const entries = listEntries(loaded, options);
    checkTotalSize(entries);
    return entries.map((entry) => {
        // Takes the stored bytes out, so that results don't carry a view of the file's data.
        const { pixelBytes, ...level } = entry;
        // Without a file name, the first texture is called tex0. All images and levels of a
        // texture share its name, so names are not unique.
        return { ...level, name: level.fromFileName || `tex${level.texIdx}`, pixels: decodeEntry(entry) };
    });
}
