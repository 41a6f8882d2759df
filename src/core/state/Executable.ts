import { BinaryReader } from '../bytes/BinaryReader';

const MIN_BYTES = 3_145_728;
const MAX_BYTES = 7_340_032;
/** The offset at which an executable says where its header lies. */
const HEADER_POINTER = 60;
const PE_SIGNATURE = 0x00004550;
/** The size of the header's first fields: signature, machine type, section count and link time. */
const HEADER_BYTES = 12;

function readLinkDate(bytes: ArrayBuffer): number {
    const invalid = new Error('Executable::getDate() - Invalid executable specified.');
    if (bytes.byteLength < HEADER_POINTER + 4) throw invalid;
    const reader = new BinaryReader(bytes);
    reader.seek(HEADER_POINTER);
    const header = reader.readUInt();
    if (header + HEADER_BYTES > reader.length) throw invalid;
    reader.seek(header);
    if (reader.readUInt() !== PE_SIGNATURE) throw invalid;
    reader.seek(header + 8);
    const date = new Date(reader.readUInt() * 1000);
    return date.getFullYear() * 10_000 + (date.getMonth() + 1) * 100 + date.getDate();
}

/** Reads the client date from a game executable. */
export const Executable = {
    isWOExec(file: File): boolean {
        return /\.exe$/i.test(file.name) && file.size >= MIN_BYTES && file.size <= MAX_BYTES;
    },

    /** Passes on the day on which the executable was linked, as yyyymmdd. Rejects when the file is no executable. */
    async getDate(file: File | undefined, callback: (date: number) => void): Promise<void> {
        if (!file) throw new Error('Executable::getDate() - Executable is not loaded yet, or not specified');
        callback(readLinkDate(await file.arrayBuffer()));
    },
};
