/*
 * Packs sample models and a painted picture, then times how long the decoders take to unpack them.
 * The same content is also deflated, and the time to inflate it serves as the unit, which makes
 * the ratio less dependent on the machine. Packing and deflating happen before the clock starts.
 */
import { deflateSync, inflateSync } from 'fflate';
import { decompressGr2Lz } from '../src/Loaders/gr2/codes/decompressGr2Lz';
import { decodeIGCTexture } from '../src/Loaders/gr2/textures/decodeIGCTexture';
import { buildHut, buildTree, buildWindmill } from '../tools/sample-game/art/land/buildModels';
import { paintHomestead } from '../tools/sample-game/art/land/paintHomestead';
import { packGr2Lz } from '../tools/sample-game/gr2/packGr2Lz';
import { packTexture } from '../tools/sample-game/gr2/packTexture';
import { writeRsm } from '../tools/sample-game/writers/writeRsm';

// The time to decompress the model data and the textures in the files of 3D monsters, against inflating the same
// content. The page decompresses each file once on every map.

const ROUNDS = 31;
const QUANTISER = 4;

function fastestMs(run: () => unknown): number {
    // Starts above any real time, so the first round always replaces it.
    let fastest = Infinity;
    for (let round = 0; round < ROUNDS; round++) {
        const start = performance.now();
        run();
        fastest = Math.min(fastest, performance.now() - start);
    }
    return fastest;
}

function compare(title: string, content: Uint8Array, decode: () => unknown): void {
    const deflated = deflateSync(content);
    // The order of the pair matters: the first time belongs to the decoder, the second to
    // inflating, and the ratio divides one by the other.
    const [decodeMs, inflateMs] = [decode, () => inflateSync(deflated)].map(fastestMs);
    console.log(`${title}: ${(decodeMs / inflateMs).toFixed(1)} times inflating it (${decodeMs.toFixed(1)} ms)`);
}

const geometry = Buffer.concat([buildHut(), buildTree(), buildWindmill()].map((model) => writeRsm(model)));
/**
 * The length before packing, which the packed bytes are handed over without.
 */
const section = { expanded_size: geometry.length, first_16bit: 0, first_8bit: 0 };
const stored = packGr2Lz(geometry);
compare(`a model's section of ${geometry.length >> 10} KiB`, geometry, () => decompressGr2Lz(section, stored));

const picture = paintHomestead();
const image = {
    Width: picture.width,
    Height: picture.height,
    Alpha: 1,
    ImageData: packTexture(picture, true, QUANTISER),
};
compare(`a model's texture of ${image.Width} x ${image.Height}`, picture.data, () => decodeIGCTexture(image));
