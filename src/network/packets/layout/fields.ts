import type { BinaryWriter } from '../../../core/bytes/BinaryWriter';
import type { Item, PacketReader } from './PacketReader';
import { encodeLine, encodeName, NAME_BYTES } from './packetTexts';
import { since } from './since';

/** One field of a request: what it starts as, how many bytes a value takes, and how it is written. */
export interface Field<T> {
    /** A request with such a field has a length that varies and states it in the 16 bits after its id. */
    readonly varies?: boolean;
    /** What the log shows, and the dump writes, in place of a secret. */
    mask?(value: T): T;
    initial(): T;
    length(value: T): number;
    write(w: BinaryWriter, value: T): void;
}

/** Where the fields of a request stand: 0 leaves one out, and one without an offset follows the field before it. */
type Offsets = readonly number[];

/** The fields of a request in their order on the wire. */
export type Fields = Readonly<Record<string, Field<unknown>>>;

/** The record that a field list describes; fields without a value (`skip`, `always`) are not part of it. */
export type ValuesOf<F extends Fields> = {
    [K in keyof F as F[K] extends Field<undefined> ? never : K]: F[K] extends Field<infer T> ? T : never;
};

type FixedField<T> = Field<T> & Item<T>;

function fixed<T>(
    size: number,
    initial: () => T,
    write: (w: BinaryWriter, value: T) => void,
    read: (r: PacketReader) => T,
): FixedField<T> {
    return { size, length: () => size, initial, write, read };
}

const zero = () => 0;
const noText = () => '';

export const u8 = fixed(
    1,
    zero,
    (w, value) => w.writeUChar(value),
    (r) => r.u8(),
);
export const i8 = fixed(
    1,
    zero,
    (w, value) => w.writeChar(value),
    (r) => r.i8(),
);
export const u16 = fixed(
    2,
    zero,
    (w, value) => w.writeUShort(value),
    (r) => r.u16(),
);
export const i16 = fixed(
    2,
    zero,
    (w, value) => w.writeShort(value),
    (r) => r.i16(),
);
export const u32 = fixed(
    4,
    zero,
    (w, value) => w.writeULong(value),
    (r) => r.u32(),
);
export const i32 = fixed(
    4,
    zero,
    (w, value) => w.writeLong(value),
    (r) => r.i32(),
);
export const u64 = fixed(
    8,
    zero,
    (w, value) => w.writeUInt64(value),
    (r) => r.u64(),
);

/** A text of exactly `size` bytes. */
export const str = (size: number): FixedField<string> =>
    fixed(
        size,
        noText,
        (w, value) => w.writeString(value, size),
        (r) => r.str(size),
    );

/** A name that the server has given, in a field of `size` bytes. It goes back as it came. */
export const knownName = (size = NAME_BYTES): Field<string> => ({
    ...str(size),
    write: (w, value) => {
        const field = new Uint8Array(size);
        field.set(encodeName(value));
        w.writeBuffer(field);
    },
});

/** A byte text of exactly `size` bytes. */
export const bin = (size: number): FixedField<string> =>
    fixed(
        size,
        noText,
        (w, value) => w.writeBinaryString(value, size),
        (r) => r.bin(size),
    );

/** A cell: x and y. */
export const pos3 = fixed<readonly number[]>(
    3,
    () => [0, 0],
    (w, value) => w.writePos(value),
    (r) => r.pos3(),
);

/** A text as long as it is. The writer corrects the length when a character takes more than one byte. */
export const text: Field<string> = {
    varies: true,
    initial: noText,
    length: (value) => value.length,
    write: (w, value) => w.writeString(value),
};

/** A text as long as it is, and the zero byte that ends it. */
export const textAndZero: Field<string> = { ...text, length: (value) => value.length + 1 };

/** What a character says, after its name ("Hazel : hello"), and the zero byte that ends it. */
export const signedLine: Field<string> = {
    ...text,
    length: (value) => encodeLine(value).length + 1,
    write: (w, value) => w.writeBuffer(encodeLine(value)),
};

/** A byte text as long as it is. */
export const binToEnd: Field<string> = { ...text, write: (w, value) => w.writeBinaryString(value) };

/** Raw bytes as many as there are. */
export const bytes: Field<Uint8Array> = {
    varies: true,
    initial: () => new Uint8Array(),
    length: (value) => value.length,
    write: (w, value) => w.writeBuffer(value),
};

/** Bytes that stay zero. */
export const skip = (size: number): Field<undefined> => ({
    initial: () => undefined,
    length: () => size,
    write: (w) => w.skip(size),
});

/** A field that always says the same. */
export const always = <T>(field: Field<T>, value: T): Field<undefined> => ({
    initial: () => undefined,
    length: () => field.length(value),
    write: (w) => field.write(w, value),
});

/** `later` from a client date on and `earlier` before; without `earlier` nothing is written before that date. */
export const byDate = <T>(date: number, later: Field<T>, earlier: Field<T> | undefined = undefined): Field<T> => ({
    initial: later.initial,
    length: (value) => (since(date) ? later : earlier)?.length(value) ?? 0,
    write: (w, value) => (since(date) ? later : earlier)?.write(w, value),
});

/** An item or card id, which became wider with the client of 20181121. */
export const itemId = byDate(20_181_121, u32, u16);

/** A fixed number of values; missing ones count as the value that the field starts with. */
export const array = <T>(count: number, field: Field<T>): Field<readonly T[]> => {
    const all = (values: readonly T[]) => Array.from({ length: count }, (_, i) => values[i] ?? field.initial());
    return {
        initial: () => [],
        length: (values) => all(values).reduce((sum, value) => sum + field.length(value), 0),
        write: (w, values) => {
            for (const value of all(values)) field.write(w, value);
        },
    };
};

/** As many values as there are. */
export const list = <T>(field: Field<T>): Field<readonly T[]> => ({
    varies: true,
    initial: () => [],
    length: (values) => values.reduce((sum, value) => sum + field.length(value), 0),
    write: (w, values) => {
        for (const value of values) field.write(w, value);
    },
});

/** A record inside a request, alone or as the value of a list. */
export const group = <F extends Fields>(fields: F): Field<ValuesOf<F>> => ({
    initial: () => initialValues(fields),
    length: (values) => endOf(fields, values, 0),
    write: (w, values) => writeValues(w, fields, values),
});

/** A password, PIN, code, token or key: logs and dumps show asterisks, or 0 for a number. */
export const secret = <T extends string | number>(field: Field<T>): Field<T> => ({
    ...field,
    mask: (value) => (typeof value === 'string' ? '*'.repeat(field.length(value)) : 0) as T,
});

type AnyRecord = Readonly<Record<string, unknown>>;

export function initialValues<F extends Fields>(fields: F): ValuesOf<F> {
    const values: Record<string, unknown> = {};
    for (const [name, field] of Object.entries(fields)) {
        const value = field.initial();
        if (value !== undefined) values[name] = value;
    }
    return values as ValuesOf<F>;
}

/** Where the fields end that start at an offset; a field with an offset of its own stands there. */
export function endOf<F extends Fields>(fields: F, values: ValuesOf<F>, start: number, offsets: Offsets = []): number {
    let end = start;
    let furthest = start;
    Object.entries(fields).forEach(([name, field], i) => {
        if (offsets[i] === 0) return;
        end = (offsets[i] ?? end) + field.length((values as AnyRecord)[name]);
        furthest = Math.max(furthest, end);
    });
    return furthest;
}

export function writeValues<F extends Fields>(w: BinaryWriter, fields: F, values: ValuesOf<F>, offsets: Offsets = []) {
    Object.entries(fields).forEach(([name, field], i) => {
        if (offsets[i] === 0) return;
        w.offset = offsets[i] ?? w.offset;
        field.write(w, (values as AnyRecord)[name]);
    });
}

/** The secret fields as logs may show them. */
export function maskSecrets<F extends Fields>(fields: F, values: ValuesOf<F>): Partial<ValuesOf<F>> {
    const masks = Object.entries(fields).filter(([, field]) => field.mask);
    return Object.fromEntries(
        masks.map(([name, field]) => [name, field.mask?.((values as AnyRecord)[name])]),
    ) as Partial<ValuesOf<F>>;
}
