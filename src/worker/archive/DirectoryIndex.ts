import { lowerAscii } from '../../core/bytes/lowerAscii';

/** The size of the archive's header. Offsets in the records count from its end. */
export const HEADER_BYTES = 46;
export const VERSION_200 = 0x200;
export const VERSION_300 = 0x300;
/** The size of a record after its name and the NUL. */
const RECORD_BYTES_200 = 17;
const RECORD_BYTES_300 = 21;
export const FILELIST_TYPE_FILE = 1;
const MAX_RECORDS = 5_000_000;
const NAMES_PER_PIECE = 1024;
const FNV_OFFSET = 2166136261 | 0;
const FNV_PRIME = 16777619;

interface DirectoryRecord {
    readonly pack_size: number;
    readonly length_aligned: number;
    readonly real_size: number;
    readonly type: number;
    readonly offset: number;
}

export interface FoundRecord extends DirectoryRecord {
    /** The name that was searched for, in lower case. */
    readonly filename: string;
    /**
     * Whether the names differ at most in the case of ASCII letters. Otherwise they may be two different Korean words.
     */
    readonly isExact: boolean;
}

const lowerAsciiByte = (byte: number) => (byte >= 0x41 && byte <= 0x5a ? byte + 0x20 : byte);

/** The number of bytes that follow the first byte of a UTF-8 character; 0 for a byte that can't be the first. */
function countFollowers(byte: number): number {
    if (byte >= 0xf0) return 3;
    if (byte >= 0xe0) return 2;
    return byte >= 0xc2 ? 1 : 0;
}

/** Whether the character belongs to an East Asian script without upper and lower case. */
const isCaseless = (code: number) => (code >= 0x3000 && code < 0xa640) || (code >= 0xac00 && code < 0xd800);

/**
 * Finds records in an archive's unpacked directory by name. A directory can have millions of records, so the index
 * keeps only a hash table of their positions.
 */
export class DirectoryIndex {
    readonly bytes: Uint8Array<ArrayBuffer>;
    readonly count: number;
    readonly decode: (name: Uint8Array) => string;
    readonly recordBytes: number;
    /** The hash table: the position of a record's name plus 1, or 0 for an empty slot. */
    readonly slots: Uint32Array<ArrayBuffer>;
    readonly mask: number;
    readonly usedBytes: number;
    private readonly view: DataView;
    /** The lower-case character for each byte of the user's code page. */
    private readonly lowered: Uint16Array;

    constructor(
        bytes: Uint8Array<ArrayBuffer>,
        count: number,
        version: number,
        decode: (name: Uint8Array) => string,
        archiveSize: number,
    ) {
        const isCount = Number.isInteger(count) && count >= 0 && count <= MAX_RECORDS;
        if (!(bytes instanceof Uint8Array) || !isCount || (version !== VERSION_200 && version !== VERSION_300)) {
            throw new Error('Invalid DPK directory');
        }
        this.bytes = bytes;
        this.count = count;
        this.decode = decode;
        this.recordBytes = version === VERSION_300 ? RECORD_BYTES_300 : RECORD_BYTES_200;
        if (count * (this.recordBytes + 1) > bytes.length) throw new Error('Truncated DPK directory');
        this.view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
        this.lowered = Uint16Array.from({ length: 256 }, (_, byte) =>
            decode(Uint8Array.of(byte)).toLowerCase().charCodeAt(0),
        );
        this.slots = new Uint32Array(2 ** Math.ceil(Math.log2(Math.max(1, count * 2))));
        this.mask = this.slots.length - 1;
        const { positions, hashes, usedBytes } = this.readNames(archiveSize);
        this.usedBytes = usedBytes;
        this.fillSlots(positions, hashes);
    }

    get byteLength(): number {
        return this.bytes.byteLength + this.slots.byteLength;
    }

    /**
     * Finds the record of a name: one that differs at most in the case of ASCII letters, or else one that differs in
     * the case of any letters.
     */
    search(name: string): FoundRecord | null {
        const filename = name.toLowerCase();
        let similar = -1;
        for (let slot = this.hash(filename) & this.mask; this.slots[slot] !== 0; slot = (slot + 1) & this.mask) {
            const position = this.slots[slot]! - 1;
            const found = this.nameAt(position);
            if (found === name || lowerAscii(found) === lowerAscii(name)) {
                return { ...this.readRecord(position), filename, isExact: true };
            }
            if (found.toLowerCase() === filename) similar = Math.max(similar, position);
        }
        return similar < 0 ? null : { ...this.readRecord(similar), filename, isExact: false };
    }

    /** The record whose name starts at a position. */
    readRecord(position: number): DirectoryRecord {
        const at = this.nameEnd(position) + 1;
        const { view } = this;
        return {
            pack_size: view.getUint32(at, true),
            length_aligned: view.getUint32(at + 4, true),
            real_size: view.getUint32(at + 8, true),
            type: view.getUint8(at + 12),
            offset: this.readOffset(at),
        };
    }

    nameAt(position: number): string {
        return this.decode(this.bytes.subarray(position, this.nameEnd(position)));
    }

    /** The position of the NUL after a name, or the directory's end when there is none. */
    nameEnd(position: number): number {
        const { bytes } = this;
        let end = position;
        while (bytes[end]) end++;
        return end;
    }

    /** Every name followed by a NUL, in directory order. */
    namesText(): string {
        const pieces: string[] = [];
        let names: string[] = [];
        let position = 0;
        for (let i = 0; i < this.count; i++) {
            const end = this.nameEnd(position);
            names.push(this.decode(this.bytes.subarray(position, end)), '\0');
            position = end + 1 + this.recordBytes;
            if ((i + 1) % NAMES_PER_PIECE === 0) {
                pieces.push(names.join(''));
                names = [];
            }
        }
        return pieces.join('') + names.join('');
    }

    /** The hash of a lower-case text (FNV-1a). */
    hash(text: string): number {
        let hash = FNV_OFFSET;
        for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), FNV_PRIME);
        return hash;
    }

    /** Whether the bytes may be UTF-8. True for all valid UTF-8, and for a few texts that the decoder then refuses. */
    private looksLikeUtf8(position: number, end: number): boolean {
        const { bytes } = this;
        for (let i = position; i < end; i++) {
            if (bytes[i]! < 0x80) continue;
            const last = i + countFollowers(bytes[i]!);
            if (last === i || last >= end) return false;
            while (i < last) if ((bytes[++i]! & 0xc0) !== 0x80) return false;
        }
        return true;
    }

    /** The hash of a name in UTF-8, which is decoded only when one of its letters might have a lower case. */
    private hashUtf8(position: number, end: number): number {
        const { bytes, lowered } = this;
        let hash = FNV_OFFSET;
        for (let i = position; i < end; i++) {
            let code = lowered[bytes[i]!]!;
            if (bytes[i]! >= 0x80) {
                code = ((bytes[i]! & 0x0f) << 12) | ((bytes[i + 1]! & 0x3f) << 6) | (bytes[i + 2]! & 0x3f);
                const hasThreeBytes = (bytes[i]! & 0xf0) === 0xe0;
                if (!hasThreeBytes || !isCaseless(code)) {
                    return this.hash(this.decode(bytes.subarray(position, end)).toLowerCase());
                }
                i += 2;
            }
            hash = Math.imul(hash ^ code, FNV_PRIME);
        }
        return hash;
    }

    /** Checks every record, and returns where its name starts and the name's hash. */
    private readNames(archiveSize: number): { positions: Uint32Array; hashes: Int32Array; usedBytes: number } {
        const { bytes, count, lowered, recordBytes } = this;
        const positions = new Uint32Array(count);
        const hashes = new Int32Array(count);
        let position = 0;
        for (let i = 0; i < count; i++) {
            let hash = FNV_OFFSET;
            let allBits = 0;
            let end = position;
            for (let byte = bytes[end]!; byte; byte = bytes[++end]!) {
                allBits |= byte;
                hash = Math.imul(hash ^ lowered[byte]!, FNV_PRIME);
            }
            if (end + 1 + recordBytes > bytes.length) throw new Error('Truncated DPK entry');
            this.checkRecord(end + 1, archiveSize);
            const isUtf8 = allBits >= 0x80 && this.looksLikeUtf8(position, end);
            hashes[i] = isUtf8 ? this.hashUtf8(position, end) : hash;
            positions[i] = position;
            position = end + 1 + recordBytes;
        }
        return { positions, hashes, usedBytes: position };
    }

    /** Puts all records into the hash table. A later record replaces an earlier one with the same name. */
    private fillSlots(positions: Uint32Array, hashes: Int32Array): void {
        const { count, mask, slots } = this;
        // The top bits of each hash. Comparing these first avoids most comparisons of names, which are slow because the
        // names lie far apart.
        const fingerprints = new Uint8Array(slots.length);
        for (let i = 0; i < count; i++) {
            const position = positions[i]!;
            const fingerprint = hashes[i]! >>> 24;
            let slot = hashes[i]! & mask;
            while (slots[slot] !== 0) {
                if (fingerprints[slot] === fingerprint && this.isSameName(slots[slot]! - 1, position)) break;
                slot = (slot + 1) & mask;
            }
            slots[slot] = position + 1;
            fingerprints[slot] = fingerprint;
        }
    }

    private checkRecord(at: number, archiveSize: number): void {
        const { view } = this;
        if ((view.getUint8(at + 12) & FILELIST_TYPE_FILE) === 0) return;
        const storedBytes = view.getUint32(at + 4, true);
        const offset = this.readOffset(at);
        const isInside = Number.isSafeInteger(offset) && HEADER_BYTES + offset + storedBytes <= archiveSize;
        if (!isInside || view.getUint32(at, true) > storedBytes) throw new Error('DPK entry lies outside its archive');
    }

    /** Compares the bytes of two names. Korean names may be the same in lower case and still differ. */
    private isSameName(position: number, other: number): boolean {
        const { bytes } = this;
        for (let i = 0; ; i++) {
            const byte = bytes[position + i]!;
            const otherByte = bytes[other + i]!;
            if (byte !== otherByte && lowerAsciiByte(byte) !== lowerAsciiByte(otherByte)) return false;
            if (byte === 0) return true;
        }
    }

    private readOffset(at: number): number {
        const low = this.view.getUint32(at + 13, true);
        const high = this.recordBytes === RECORD_BYTES_300 ? this.view.getUint32(at + 17, true) : 0;
        return high === 0 ? low : low + high * 2 ** 32;
    }
}
