/** Reads part of a file into a buffer of its own. */
type Read = (start: number, end: number) => Uint8Array<ArrayBuffer>;

const sliceReader = Symbol('read');

class SyncSlice {
    readonly size: number;
    readonly name: string;
    private readonly start: number;
    private readonly read: Read;

    constructor(name: string, start: number, end: number, read: Read) {
        this.name = name;
        this.size = end - start;
        this.start = start;
        this.read = read;
    }

    slice(start = 0, end = this.size): SyncSlice {
        return new SyncSlice('', this.start + start, this.start + Math.min(end, this.size), this.read);
    }

    [sliceReader](): ArrayBuffer {
        return this.read(this.start, this.start + this.size).buffer;
    }

    async arrayBuffer(): Promise<ArrayBuffer> {
        return this[sliceReader]();
    }
}

/** A file that `FileReaderSync` can read outside workers too, once `installFileReaderSync` has run. */
export function createSyncFile(name: string, size: number, read: Read): File {
    return new SyncSlice(name, 0, size, read) as unknown as File;
}

/** The same kind of file, made from bytes in memory. */
export function createMemoryFile(name: string, bytes: Uint8Array): File {
    return createSyncFile(name, bytes.length, (start, end) => new Uint8Array(bytes.subarray(start, end)));
}

export function installFileReaderSync(): void {
    const FileReaderSync = class {
        readAsArrayBuffer(slice: SyncSlice): ArrayBuffer {
            return slice[sliceReader]();
        }
    };
    Object.assign(globalThis, { FileReaderSync });
}
