import { type Address, type LuaLibrary, LuaType } from './LuaLibrary';

/**
 * The address where Lua 5.1 keeps a call's values. A batch is read directly from memory: one library call for each
 * value takes several times as long as running the file.
 */
const STACK_TOP_AT = 8;
const STACK_BASE_AT = 12;
const VALUE_SIZE = 16;
const TYPE_AT = 8;
const TEXT_LENGTH_AT = 12;
const TEXT_AT = 16;

type BatchValue = number | boolean | string | null;

/** A host function that takes any number of values at once. */
export class BatchFunction {
    readonly run: (batch: LuaBatch) => unknown;

    constructor(run: (batch: LuaBatch) => unknown) {
        this.run = run;
    }
}

/** The values of one call, which are read in order. */
export class LuaBatch {
    /** The values in order; undefined stands for a text. */
    private readonly values: readonly (BatchValue | undefined)[];
    /** All texts, each followed by a zero byte. No text contains one. */
    private readonly joinedTexts: Uint8Array;
    /** Whether all texts are ASCII. */
    private readonly isPlain: boolean;
    private texts: readonly string[] = [];
    private nextValue = 0;
    private nextText = 0;

    constructor({ HEAPU8, HEAP32, HEAPF64 }: LuaLibrary, state: Address) {
        const base = HEAP32[(state + STACK_BASE_AT) >> 2];
        const top = HEAP32[(state + STACK_TOP_AT) >> 2];
        const values = new Array<BatchValue | undefined>((top - base) / VALUE_SIZE);
        let size = 0;
        for (let i = 0, at = base; at < top; i++, at += VALUE_SIZE) {
            const type = HEAP32[(at + TYPE_AT) >> 2];
            if (type === LuaType.Number) values[i] = HEAPF64[at >> 3];
            else if (type === LuaType.Boolean) values[i] = HEAP32[at >> 2] !== 0;
            else if (type === LuaType.String) size += HEAP32[(HEAP32[at >> 2] + TEXT_LENGTH_AT) >> 2] + 1;
            else values[i] = null;
        }
        const joinedTexts = new Uint8Array(size);
        let end = 0;
        let bits = 0;
        for (let i = 0, at = base; at < top; i++, at += VALUE_SIZE) {
            if (values[i] !== undefined) continue;
            const text = HEAP32[at >> 2];
            const textEnd = text + TEXT_AT + HEAP32[(text + TEXT_LENGTH_AT) >> 2];
            for (let from = text + TEXT_AT; from < textEnd; from++) {
                const byte = HEAPU8[from];
                bits |= byte;
                if (byte !== 0) joinedTexts[end++] = byte;
            }
            end++;
        }
        this.values = values;
        this.joinedTexts = joinedTexts.subarray(0, end);
        this.isPlain = bits < 0x80;
    }

    get isAtEnd(): boolean {
        return this.nextValue >= this.values.length;
    }

    /** Decodes all texts at once. Must be called before reading any of them. */
    decode(split: (joinedTexts: Uint8Array, isPlain: boolean) => readonly string[]): this {
        this.texts = split(this.joinedTexts, this.isPlain);
        return this;
    }

    read(): BatchValue {
        const value = this.values[this.nextValue++];
        return value === undefined ? this.texts[this.nextText++] : value;
    }

    /** Reads the next text; a missing one is empty. */
    readText(): string {
        const value = this.read();
        return typeof value === 'string' ? value : String(value ?? '');
    }

    /** Reads a list of texts, which begins with their number. */
    readTexts(): string[] {
        const texts = new Array<string>(this.read() as number);
        for (let i = 0; i < texts.length; i++) texts[i] = this.readText();
        return texts;
    }
}
