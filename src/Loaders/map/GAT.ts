import type { AltitudeData } from '../../core/files/ThreadMessages';
import { checkGridSize, copyBytes, openFile, readVersion } from '../openFile';

const MAGIC = 'DPAT';
const NUMBERS_PER_CELL = 5;
const HEIGHT_SCALE = 0.2;

const NONE = 1;
const WALKABLE = 2;
const WATER = 4;
const SNIPABLE = 8;

const HIGH_BIT = 2 ** 31;
const TYPE_TABLE: Readonly<Record<number, number>> = {
    0: WALKABLE | SNIPABLE,
    1: NONE,
    2: WALKABLE | SNIPABLE,
    3: WALKABLE | SNIPABLE | WATER,
    4: WALKABLE | SNIPABLE,
    5: SNIPABLE,
    6: WALKABLE | SNIPABLE,
    [HIGH_BIT]: WALKABLE | SNIPABLE,
    [HIGH_BIT + 1]: NONE,
    [HIGH_BIT + 2]: WALKABLE | SNIPABLE,
    [HIGH_BIT + 3]: WALKABLE | SNIPABLE | WATER,
    [HIGH_BIT + 4]: NONE,
    [HIGH_BIT + 5]: WALKABLE | SNIPABLE,
    [HIGH_BIT + 6]: WALKABLE | SNIPABLE,
    [HIGH_BIT + 7]: NONE,
    [HIGH_BIT + 8]: NONE,
    [HIGH_BIT + 9]: NONE,
};

// The flags by terrain type in a short array, which is faster to read than `TYPE_TABLE`, whose keys lie far apart. The
// high bit of a type becomes bit 4 of the index.
const FLAGS = Uint8Array.from({ length: 32 }, (_, i) => TYPE_TABLE[(i >> 4) * HIGH_BIT + (i & 15)] ?? 0);
const UNUSED_BITS = 0x7ffffff0;

/** The altitude file: the corner heights and the terrain type of every walk cell. */
export class GAT {
    static readonly TYPE = { NONE, WALKABLE, WATER, SNIPABLE } as const;
    /** The flags of each terrain type in the file; a type that is missing has no flags. */
    static readonly TYPE_TABLE = TYPE_TABLE;

    version = 0;
    width = 0;
    height = 0;
    /** Five numbers a cell: four corner heights and the flags. */
    cells = new Float32Array(0);

    constructor(buffer?: ArrayBuffer | Uint8Array) {
        if (buffer) this.load(buffer);
    }

    load(buffer: ArrayBuffer | Uint8Array): void {
        const r = openFile(buffer, 'GAT');
        const magic = r.readBinaryString(4);
        if (magic !== MAGIC) throw new Error(`GAT::load() - Invalid header "${magic}", must be "${MAGIC}"`);

        this.version = readVersion(r);
        this.width = r.readULong();
        this.height = r.readULong();
        checkGridSize('GAT', this.width, this.height);

        // A cell has the same size in the file and in the result, so the copy is converted in place.
        const bytes = copyBytes(r, this.width * this.height * NUMBERS_PER_CELL * 4);
        const cells = new Float32Array(bytes);
        const types = new Uint32Array(bytes);
        for (let i = 0; i < cells.length; i += NUMBERS_PER_CELL) {
            cells[i] *= HEIGHT_SCALE;
            cells[i + 1] *= HEIGHT_SCALE;
            cells[i + 2] *= HEIGHT_SCALE;
            cells[i + 3] *= HEIGHT_SCALE;
            const type = types[i + 4];
            cells[i + 4] = type & UNUSED_BITS ? 0 : FLAGS[((type >>> 31) << 4) | (type & 15)];
        }
        this.cells = cells;
    }

    compile(): AltitudeData {
        return { cells: this.cells, width: this.width, height: this.height };
    }
}
