const TYPES = {
    bool: { size: 1, signed: 'getInt8', unsigned: 'getUint8' },
    char: { size: 1, signed: 'getInt8', unsigned: 'getUint8' },
    short: { size: 2, signed: 'getInt16', unsigned: 'getUint16' },
    int: { size: 4, signed: 'getInt32', unsigned: 'getUint32' },
    long: { size: 4, signed: 'getInt32', unsigned: 'getUint32' },
    float: { size: 4, signed: 'getFloat32', unsigned: 'getFloat32' },
    double: { size: 8, signed: 'getFloat64', unsigned: 'getFloat64' },
} as const;

const DECLARATION = /^(unsigned\s)?(\w+)\s([\w-]+)(?:\[(\d+)\])?;?$/;

type TypeWord = keyof typeof TYPES;
type ReadName = (typeof TYPES)[TypeWord]['signed' | 'unsigned'];

interface StructField {
    /** The method of the reader that reads one element. */
    readonly func: ReadName;
    readonly count: number;
}

type Named<D extends string> = D extends `unsigned ${string} ${infer N}`
    ? N
    : D extends `${string} ${infer N}`
      ? N
      : never;
type WithoutEnd<N extends string> = N extends `${infer M};` ? M : N;
type FieldName<N extends string> = N extends `${infer M}[${string}]` ? M : N;
type FieldValue<N extends string> = N extends `${string}[1]`
    ? number
    : N extends `${string}[${string}]`
      ? number[]
      : number;

/** The type of the record that declarations describe: `short index` gives a number, `char name[4]` a list. */
export type StructRecord<D extends string> = {
    [N in WithoutEnd<Named<D>> as FieldName<N>]: FieldValue<N>;
};

/** A fixed record layout in the manner of `unsigned long offset` or `char signature[15]`, one declaration a field. */
export class Struct<const D extends string = string> {
    readonly _list: Record<string, StructField> = {};
    readonly size: number;

    constructor(...declarations: D[]) {
        let size = 0;
        for (const declaration of declarations) {
            const match = DECLARATION.exec(declaration);
            if (!match) throw new Error(`Struct() - Invalid declaration '${declaration}'.`);
            const [, unsigned, word, name, count] = match;
            if (!Object.hasOwn(TYPES, word)) throw new Error(`Struct() - Undefined type '${word}'.`);
            const type = TYPES[word as TypeWord];
            const field = { func: unsigned ? type.unsigned : type.signed, count: count ? Number(count) : 1 };
            this._list[name] = field;
            size += type.size * field.count;
        }
        this.size = size;
    }
}
