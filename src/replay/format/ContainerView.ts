import { TextEncoding } from '../../core/bytes/TextEncoding';
import type { ReplayContainer, ReplayRecord } from './containers';
import { findRecordedCharset } from './findRecordedCharset';

const NO_BYTES = new Uint8Array();

export const viewOf = ({ buffer, byteOffset, length }: Uint8Array): DataView =>
    new DataView(buffer, byteOffset, length);

export function readText(field: Uint8Array): string {
    const end = field.indexOf(0);
    const text = end < 0 ? field : field.subarray(0, end);
    return TextEncoding.decode(text, findRecordedCharset(text));
}

/** Splits bytes into entries of equal size, and ignores an incomplete last one. */
export function cutEntries<T>(data: Uint8Array, size: number, read: (view: DataView, bytes: Uint8Array) => T): T[] {
    return Array.from({ length: Math.floor(data.length / size) }, (_, index) => {
        const bytes = data.subarray(index * size, (index + 1) * size);
        return read(viewOf(bytes), bytes);
    });
}

const u32 = (data: Uint8Array) => (data.length >= 4 ? viewOf(data).getUint32(0, true) : undefined);

/** Readers for the records of a container. Each returns undefined for a record that is too short. */
const READS = {
    u32,
    u16: (data: Uint8Array) => (data.length >= 2 ? viewOf(data).getUint16(0, true) : undefined),
    byte: (data: Uint8Array) => data.at(0),
    u32OrByte: (data: Uint8Array) => u32(data) ?? data.at(0),
    text: (data: Uint8Array) => (data.length > 0 ? readText(data) : undefined),
    flag: (data: Uint8Array) => Boolean(u32(data)),
};

type Read = keyof typeof READS;
type ValueOf<R extends Read> = NonNullable<ReturnType<(typeof READS)[R]>>;

/**
 * The layout of a record. Each field has the id of its element, a function that reads it, and a default if that isn't 0
 * or an empty text.
 */
export type FieldTable = Readonly<Record<string, readonly [id: number, read: Read, fallback?: number]>>;
export type FieldsOf<Table extends FieldTable> = { -readonly [Field in keyof Table]: ValueOf<Table[Field][1]> };

/** The first container of a kind, even one without records. Of several records with one id, the first counts. */
export class ContainerView {
    readonly exists: boolean;
    readonly records: readonly ReplayRecord[];

    constructor(containers: readonly ReplayContainer[], kind: number) {
        const container = containers.find(({ type }) => type === kind);
        this.exists = container !== undefined;
        this.records = container?.data ?? [];
    }

    /** The raw bytes of a record; empty if it is missing. */
    bytes(id: number): Uint8Array {
        return this.records.find((record) => record.id === id)?.data ?? NO_BYTES;
    }

    read<R extends Read>(id: number, read: R): ValueOf<R> | undefined {
        return READS[read](this.bytes(id)) as ValueOf<R> | undefined;
    }

    /** The fields that were recorded; the others are absent. */
    pick<Table extends FieldTable>(table: Table): Partial<FieldsOf<Table>> {
        const fields = Object.entries(table).map(([field, [id, read]]) => [field, this.read(id, read)]);
        return Object.fromEntries(fields.filter(([, value]) => value !== undefined));
    }

    /** Reads all fields of a table. A field that was not recorded gets its default. */
    fill<Table extends FieldTable>(table: Table): FieldsOf<Table> {
        const fields = Object.entries(table).map(([field, [id, read, fallback = read === 'text' ? '' : 0]]) => [
            field,
            this.read(id, read) ?? fallback,
        ]);
        return Object.fromEntries(fields);
    }
}
