const SIGNATURE = [0x1b, 0x4c, 0x75, 0x61];
/** The header's bytes before the size of lengths: version 5.1, official format, little-endian, integers of 4 bytes. */
const BEFORE_WORD_SIZE = [0x51, 0, 1, 4];
/** The header's bytes after the size of lengths: instructions of 4 bytes, and floating-point numbers of 8. */
const AFTER_WORD_SIZE = [4, 8, 0];
const WORD_SIZE_AT = 8;
const WORD_SIZE = 4;
const HEADER_SIZE = 12;

/** The interpreter's own limit for nested functions. */
const MAX_DEPTH = 200;
const MAX_STACK = 250;
const NEW_TABLE = 10;
const RETURN = 30;
const SET_LIST = 34;
/**
 * More table entries than one instruction can stand for: two instructions add at most 50, and the compiler rounds its
 * size hints up by an eighth.
 */
const ENTRIES_PER_INSTRUCTION = 32;
const Constant = { Nil: 0, Boolean: 1, Number: 3, String: 4 } as const;

export const isLuaChunk = (bytes: Uint8Array): boolean => SIGNATURE.every((byte, at) => bytes[at] === byte);

/** The table size that a hint stands for. It has five bits of exponent and three of fraction. */
function hintedSize(hint: number): number {
    const exponent = (hint >> 3) & 31;
    return exponent === 0 ? hint : ((hint & 7) + 8) * 2 ** (exponent - 1);
}

/** Checks a compiled chunk and copies it, with lengths of the size that the interpreter uses. */
class ChunkRewriter {
    /** The chunk's bytes. They are copied only when something has to change. */
    private bytes: Uint8Array;
    private readonly view: DataView;
    private readonly wordSize: number;
    private readonly output: Uint8Array;
    private at = HEADER_SIZE;
    private copiedUpTo = 0;
    private outputEnd = 0;

    constructor(bytes: Uint8Array, wordSize: number) {
        this.bytes = bytes;
        this.view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
        this.wordSize = wordSize;
        this.output = new Uint8Array(wordSize === WORD_SIZE ? 0 : bytes.length);
    }

    run(): Uint8Array {
        this.function(0);
        if (this.wordSize === WORD_SIZE) return this.bytes;
        this.copy(this.at);
        this.output[WORD_SIZE_AT] = WORD_SIZE;
        return this.output.subarray(0, this.outputEnd);
    }

    private function(depth: number): void {
        if (depth > MAX_DEPTH) this.fail('functions nested less deeply');
        this.string('a source name', true);
        this.skip(8, 'line numbers');
        const upvalueCount = this.u8();
        const parameterCount = this.u8();
        this.skip(1, 'the kind of the parameters');
        const stackSize = this.u8();
        if (stackSize > MAX_STACK || parameterCount > stackSize) this.fail('a stack that holds the parameters');
        const codeSize = this.count(4, 'instructions');
        this.skip(codeSize * 4, 'instructions');
        if (codeSize === 0 || (this.bytes[this.at - 4] & 0x3f) !== RETURN) this.fail('code that ends with a return');
        this.limitTableSizes(codeSize);
        for (let left = this.count(1, 'constants'); left > 0; left--) this.constant();
        for (let left = this.count(1, 'functions'); left > 0; left--) this.function(depth + 1);
        const lineCount = this.count(4, 'line numbers');
        if (lineCount !== 0 && lineCount !== codeSize) this.fail('a line number for each instruction');
        this.skip(lineCount * 4, 'line numbers');
        for (let left = this.count(1, 'local variables'); left > 0; left--) {
            this.string('the name of a local variable');
            this.skip(8, 'the reach of a local variable');
        }
        const nameCount = this.count(1, 'upvalue names');
        if (nameCount > upvalueCount) this.fail('no more names than upvalues');
        for (let left = nameCount; left > 0; left--) this.string('the name of an upvalue');
    }

    /** Removes size hints that are too large for the instructions after them. Lua would reserve all that memory. */
    private limitTableSizes(codeSize: number): void {
        let entriesLeft = codeSize * ENTRIES_PER_INSTRUCTION;
        for (let at = this.at - codeSize * 4; at < this.at; at += 4) {
            const instruction = this.view.getUint32(at, true);
            const operation = instruction & 0x3f;
            const c = (instruction >>> 14) & 0x1ff;
            // In a very long list, the next word is a number instead of an instruction, so it is skipped.
            if (operation === SET_LIST && c === 0) at += 4;
            if (operation !== NEW_TABLE) continue;
            const entries = hintedSize(instruction >>> 23) + hintedSize(c);
            if (entries <= entriesLeft) {
                entriesLeft -= entries;
                continue;
            }
            if (this.bytes.buffer === this.view.buffer) this.bytes = new Uint8Array(this.bytes);
            new DataView(this.bytes.buffer).setUint32(at, instruction & 0x3fff, true);
        }
    }

    private constant(): void {
        const type = this.u8();
        switch (type) {
            case Constant.Nil:
                break;
            case Constant.Boolean:
                this.skip(1, 'a truth value');
                break;
            case Constant.Number:
                this.skip(8, 'a number');
                break;
            case Constant.String:
                this.string('a text');
                break;
            default:
                this.fail(`a constant, found one of type ${type}`);
        }
    }

    /**
     * Reads a text. Its length counts a zero byte at the end. Without that, the interpreter would read outside its
     * memory.
     */
    private string(expected: string, mayBeAbsent = false): void {
        const lengthAt = this.at;
        this.skip(this.wordSize, expected);
        const length = this.view.getUint32(lengthAt, true);
        if (this.wordSize > WORD_SIZE) {
            if (this.view.getUint32(lengthAt + WORD_SIZE, true) !== 0) this.fail(expected);
            this.copy(lengthAt + WORD_SIZE);
            this.copiedUpTo = this.at;
        }
        if (length === 0 && mayBeAbsent) return;
        this.skip(length, expected);
        if (length === 0 || this.bytes[this.at - 1] !== 0) this.fail(`${expected} that ends with a zero`);
    }

    private copy(end: number): void {
        this.output.set(this.bytes.subarray(this.copiedUpTo, end), this.outputEnd);
        this.outputEnd += end - this.copiedUpTo;
        this.copiedUpTo = end;
    }

    private u8(): number {
        this.skip(1, 'a byte');
        return this.bytes[this.at - 1];
    }

    private count(itemSize: number, expected: string): number {
        this.skip(4, `the number of ${expected}`);
        const count = this.view.getInt32(this.at - 4, true);
        if (count < 0 || count * itemSize > this.bytes.length - this.at) this.fail(expected);
        return count;
    }

    private skip(size: number, expected: string): void {
        if (size > this.bytes.length - this.at) this.fail(expected);
        this.at += size;
    }

    private fail(expected: string): never {
        throw new Error(`Compiled Lua file: expected ${expected} at offset ${this.at}`);
    }
}

/**
 * Changes a compiled file to the interpreter's form. The interpreter reads lengths of one size only, but the game's
 * files come from 32-bit and 64-bit machines. Damaged files are refused, because Lua 5.1 doesn't check them.
 */
export function rewriteLuaChunk(bytes: Uint8Array): Uint8Array {
    const wordSize = bytes[WORD_SIZE_AT];
    const expected = [...SIGNATURE, ...BEFORE_WORD_SIZE, wordSize, ...AFTER_WORD_SIZE];
    const wrongAt = expected.findIndex((byte, at) => bytes[at] !== byte);
    if (wrongAt >= 0 || (wordSize !== 4 && wordSize !== 8)) {
        const at = wrongAt >= 0 ? wrongAt : WORD_SIZE_AT;
        throw new Error(`Compiled Lua file: unknown format, found ${bytes[at]} at offset ${at}`);
    }
    return new ChunkRewriter(bytes, wordSize).run();
}
