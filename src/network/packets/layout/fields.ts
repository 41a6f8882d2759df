import type { BinaryWriter } from '../../../core/bytes/BinaryWriter';
import type { Item, PacketReader } from './PacketReader';
import { encodeLine, encodeName, NAME_BYTES } from './packetTexts';
import { since } from './since';

/** A field of a request: its default value, the number of bytes for a value, and how to write it. */
export interface Field<T> {
    /** Whether the length varies. A request with such a field writes its whole length into the 16 bits after its id. */
    readonly varies?: boolean;
    /** Hides a secret, for logs and dumps. */
    mask?(value: T): T;
    initial(): T;
    length(value: T): number;
    write(w: BinaryWriter, value: T): void;
}

/** The offsets of a request's fields. 0 leaves a field out; a field without an offset follows the one before it. */
type Offsets = readonly number[];

/** The fields of a request in the order in which they are sent. */
export type Fields = Readonly<Record<string, Field<unknown>>>;

/** The values of a list of fields. Fields without a value (`skip`, `always`) are not part of it. */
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

/** A text field of exactly `size` bytes. */
export const str = (size: number): FixedField<string> =>
    fixed(
        size,
        noText,
        (w, value) => w.writeString(value, size),
        (r) => r.str(size),
    );

/** A name that came from the server, in a field of `size` bytes. It is sent back with the same bytes. */
export const knownName = (size = NAME_BYTES): Field<string> => ({
    ...str(size),
    write: (w, value) => {
        const field = new Uint8Array(size);
        field.set(encodeName(value));
        w.writeBuffer(field);
    },
});

/** A text field of exactly `size` bytes, with one character for each byte. */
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

/** A text field as long as its text. The writer corrects the length when characters take more than one byte. */
export const text: Field<string> = {
    varies: true,
    initial: noText,
    length: (value) => value.length,
    write: (w, value) => w.writeString(value),
};

/** A text field as long as its text, and a zero byte at the end. */
export const textAndZero: Field<string> = { ...text, length: (value) => value.length + 1 };

/** A chat line that starts with the speaker's name ("Hazel : hello"), and a zero byte at the end. */
export const signedLine: Field<string> = {
    ...text,
    length: (value) => encodeLine(value).length + 1,
    write: (w, value) => w.writeBuffer(encodeLine(value)),
};

/** A text field as long as its text, with one character for each byte. */
export const binToEnd: Field<string> = { ...text, write: (w, value) => w.writeBinaryString(value) };

/** Raw bytes of any length. */
export const bytes: Field<Uint8Array> = {
    varies: true,
    initial: () => new Uint8Array(),
    length: (value) => value.length,
    write: (w, value) => w.writeBuffer(value),
};

/** Unused bytes, which are sent as zeros. */
export const skip = (size: number): Field<undefined> => ({
    initial: () => undefined,
    length: () => size,
    write: (w) => w.skip(size),
});

/** A field that always has the same value. */
export const always = <T>(field: Field<T>, value: T): Field<undefined> => ({
    initial: () => undefined,
    length: () => field.length(value),
    write: (w) => field.write(w, value),
});

/**
 * A field that is `later` since a client date, and `earlier` before it. Without `earlier`, it is missing before that
 * date.
 */
export const byDate = <T>(date: number, later: Field<T>, earlier: Field<T> | undefined = undefined): Field<T> => ({
    initial: later.initial,
    length: (value) => (since(date) ? later : earlier)?.length(value) ?? 0,
    write: (w, value) => (since(date) ? later : earlier)?.write(w, value),
});

/** The id of an item or card, which is wider since the client of 20181121. */
export const itemId = byDate(20_181_121, u32, u16);

/** A fixed number of values. Missing ones get the field's default value. */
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

/** A list of any number of values. */
export const list = <T>(field: Field<T>): Field<readonly T[]> => ({
    varies: true,
    initial: () => [],
    length: (values) => values.reduce((sum, value) => sum + field.length(value), 0),
    write: (w, values) => {
        for (const value of values) field.write(w, value);
    },
});

/** A record of several fields, to be used alone or in a list. */
export const group = <F extends Fields>(fields: F): Field<ValuesOf<F>> => ({
    initial: () => initialValues(fields),
    length: (values) => endOf(fields, values, 0),
    write: (w, values) => writeValues(w, fields, values),
});

/** A field with a password, PIN, code, token or key. Logs and dumps show asterisks instead, or 0 for a number. */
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

/** The offset after the last field, when the first one begins at `start`. Fields with their own offset stay there. */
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

/** The values of the secret fields as logs may show them. */
export function maskSecrets<F extends Fields>(fields: F, values: ValuesOf<F>): Partial<ValuesOf<F>> {
    const masks = Object.entries(fields).filter(([, field]) => field.mask);
    return Object.fromEntries(
        masks.map(([name, field]) => [name, field.mask?.((values as AnyRecord)[name])]),
    ) as Partial<ValuesOf<F>>;
}
