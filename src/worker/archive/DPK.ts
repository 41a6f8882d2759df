import { unzlibSync } from 'fflate';
import { BinaryReader } from '../../core/bytes/BinaryReader';
import { TextEncoding } from '../../core/bytes/TextEncoding';
import { errorText } from '../../core/errorText';
import {
    DirectoryIndex,
    FILELIST_TYPE_FILE,
    type FoundRecord,
    HEADER_BYTES,
    VERSION_200,
    VERSION_300,
} from './DirectoryIndex';
import { EntryCipher } from './EntryCipher';
import { readBlobSync } from './readBlobSync';

const TABLE_HEAD_BYTES = 8;
const MAX_DIRECTORY_BYTES = 256 * 1024 * 1024;
/** In version 0x200, the stored record count is too high by this number. */
const COUNT_SURPLUS = 7;
/** The smallest zlib stream: two bytes of header, at least two of data, and four of checksum. */
const MIN_ZLIB_BYTES = 8;
/** The best possible compression: two bits stand for 258 bytes. A stream that promises more is damaged. */
const MAX_ZLIB_RATIO = 1032;
/** The size of the checksum at the end of a zlib stream. */
const CHECKSUM_BYTES = 4;
const ZLIB_HEADER = 0x78;
const ZLIB_LEVELS = [0x01, 0x5e, 0x9c, 0xda];
/** Files of these kinds are encrypted only at their start, whatever their flags say. */
const HEADER_ONLY = /\.(gnd|gat|act|str)$/;

const SIG_MAGIC = 'Master of Magic';
const SIG_EH3 = 'Event Horizon';
const FILELIST_TYPE_ENCRYPT_MIXED = 2;
const FILELIST_TYPE_ENCRYPT_HEADER = 4;

interface DpkHeader {
    readonly signature: string;
    readonly version: number;
    readonly filecount: number;
    readonly realfilecount: number;
    /** The position of the file table, counted from the end of the header. */
    readonly file_table_offset: number;
}

interface DpkTable {
    readonly pack_size: number;
    readonly real_size: number;
    /** The checksum that the archive gives for its directory. */
    readonly checksum: number;
    /** All names of the archive, each followed by a NUL. The text is made anew for each read. */
    readonly data: string;
}

const readHeader = (r: BinaryReader) => ({
    signature: r.readBinaryString(15),
    key: r.readBinaryString(15),
    file_table_offset: r.readULong(),
    skip: r.readULong(),
    filecount: r.readULong(),
    version: r.readULong(),
});

/** Reads part of an archive, which is too large to read as a whole. */
function readSlice(file: Blob, position: number, length: number): Uint8Array<ArrayBuffer> {
    const isNumber = Number.isSafeInteger(position) && Number.isSafeInteger(length) && position >= 0 && length >= 0;
    if (!isNumber || position + length > file.size) throw new Error('Invalid DPK read bounds');
    const bytes = readBlobSync(file.slice(position, position + length));
    if (bytes.byteLength !== length) throw new Error('Incomplete DPK read');
    return new Uint8Array(bytes);
}

/**
 * Unpacks a zlib stream into a buffer of `size` bytes and returns the filled part. Throws when the stream is cut short.
 */
function inflate(packed: Uint8Array, size: number): Uint8Array<ArrayBuffer> {
    if (packed.length < MIN_ZLIB_BYTES) throw new Error('DPK - unexpected end of the zlib stream');
    if (size > packed.length * MAX_ZLIB_RATIO) throw new Error(`DPK - ${packed.length} bytes cannot hold ${size}`);
    try {
        return unzlibSync(packed, { out: new Uint8Array(size) });
    } catch (error) {
        throw new Error(`DPK - ${errorText(error)}`, { cause: error });
    }
}

const decodeName = (name: Uint8Array) => TextEncoding.decode(name, 'utf-8');

/** One open archive of game files. */
export class DPK {
    static readonly VERSION_200 = VERSION_200;
    static readonly VERSION_300 = VERSION_300;
    static readonly SIG_MAGIC = SIG_MAGIC;
    static readonly SIG_EH3 = SIG_EH3;
    static readonly FILELIST_TYPE_FILE = FILELIST_TYPE_FILE;
    static readonly FILELIST_TYPE_ENCRYPT_MIXED = FILELIST_TYPE_ENCRYPT_MIXED;
    static readonly FILELIST_TYPE_ENCRYPT_HEADER = FILELIST_TYPE_ENCRYPT_HEADER;

    file!: File;
    index!: DirectoryIndex;
    header!: DpkHeader;
    table!: DpkTable;
    private readonly cipher = new EntryCipher();

    load(file: File): void {
        const raw = readHeader(new BinaryReader(readSlice(file, 0, HEADER_BYTES)));
        const { signature, version, skip } = raw;
        const isKnown = signature === SIG_MAGIC || signature === SIG_EH3;
        if (!isKnown || (version !== VERSION_200 && version !== VERSION_300)) {
            throw new Error('Unsupported DPK header');
        }
        const isVersion300 = version === VERSION_300;
        const count = isVersion300 ? raw.filecount : raw.filecount - skip - COUNT_SURPLUS;
        const tablePosition = raw.file_table_offset + (isVersion300 ? skip * 2 ** 32 : 0);

        const tableStart = HEADER_BYTES + tablePosition + (isVersion300 ? 4 : 0);
        const [pack_size, real_size] = new Uint32Array(readSlice(file, tableStart, TABLE_HEAD_BYTES).buffer);
        if (pack_size! > MAX_DIRECTORY_BYTES || real_size! > MAX_DIRECTORY_BYTES) {
            throw new Error('DPK directory is too large');
        }
        const packed = readSlice(file, tableStart + TABLE_HEAD_BYTES, pack_size!);
        const directory = inflate(packed, real_size!);
        const index = new DirectoryIndex(directory, count, version, decodeName, file.size);

        this.file = file;
        this.index = index;
        this.header = { signature, version, filecount: count, realfilecount: count, file_table_offset: tablePosition };
        this.table = {
            pack_size: pack_size!,
            real_size: real_size!,
            checksum: new DataView(packed.buffer).getUint32(packed.length - CHECKSUM_BYTES),
            get data() {
                return index.namesText();
            },
        };
    }

    search(name: string): FoundRecord | null {
        return this.index.search(name);
    }

    /** Reads an entry's content and checks that it is as long as the directory says. */
    async readEntry(entry: FoundRecord): Promise<ArrayBuffer> {
        const start = HEADER_BYTES + entry.offset;
        const end = start + entry.length_aligned;
        if (!Number.isSafeInteger(start) || start < HEADER_BYTES || end > this.file.size) {
            throw new Error('Archive entry is outside the file');
        }
        const stored = await this.file.slice(start, end).arrayBuffer();
        if (stored.byteLength !== entry.length_aligned) throw new Error('Incomplete archive read');
        let content: ArrayBuffer | undefined;
        this.decodeEntry(new Uint8Array(stored), entry, (decoded) => {
            content = decoded;
        });
        if (content?.byteLength !== entry.real_size) throw new Error('Archive entry could not be decoded');
        return content;
    }

    /**
     * Decrypts the stored bytes in place and unpacks them. If that is impossible, the reason is logged and `callback`
     * isn't called.
     */
    decodeEntry(stored: Uint8Array, entry: FoundRecord, callback: (content: ArrayBuffer) => void): void {
        const { filename, type, real_size } = entry;
        let content: Uint8Array<ArrayBuffer>;
        try {
            if (!this.decipher(stored, entry) && type !== FILELIST_TYPE_FILE) {
                console.warn(
                    `Unsupported encryption flag (${type}) for file ${filename}. ` +
                        'This usually requires a custom decryption key.',
                );
                return;
            }
            if (stored[0] !== 0 && !(stored[0] === ZLIB_HEADER && ZLIB_LEVELS.includes(stored[1]!))) {
                console.warn(`DPK: file "${filename}" is using a new encryption method which is not supported.`);
                return;
            }
            content = inflate(stored, real_size);
        } catch (error) {
            console.error('Failed to decode entry', filename, 'due to', error);
            return;
        }
        callback(content.buffer);
    }

    /** Decrypts an entry. Returns false if its kind of encryption isn't known. */
    private decipher(stored: Uint8Array, entry: FoundRecord): boolean {
        const { filename, length_aligned, pack_size, type } = entry;
        const isMixed = (type & FILELIST_TYPE_ENCRYPT_MIXED) !== 0;
        if (isMixed && !HEADER_ONLY.test(filename)) {
            this.cipher.decodeFull(stored, length_aligned, pack_size);
            return true;
        }
        if (!isMixed && (type & FILELIST_TYPE_ENCRYPT_HEADER) === 0) return false;
        this.cipher.decodeHeader(stored, length_aligned);
        return true;
    }
}
