export const fromHex = (text: string) =>
    Uint8Array.from(text.match(/\w\w/g) ?? [], (pair) => Number.parseInt(pair, 16));

/** A 32-bit number, a float, a pointer to a text, or a pointer to an offset of the section. */
export type Word = number | { float: number } | string | { to: number };
/** Kind, name, the offset of the type that it refers to, and width. */
export type Member = readonly [kind: number, name: string, type?: number, width?: number];

export const SECTION_RECORD = 104;
const SECTION_START = SECTION_RECORD + 44;

export const floats = (...values: number[]): Word[] => values.map((float) => ({ float }));

/** For tests: a little-endian 32-bit GR2 file of one stored section, laid out by hand. */
export class Gr2Fixture {
    private readonly bytes: number[] = [];
    private readonly fixups: number[] = [];

    /** The offset at which the next bytes will be written. */
    get end(): number {
        return this.bytes.length;
    }

    /** Writes bytes. This and the next functions return the offset of their data. */
    raw(bytes: Iterable<number>): number {
        const start = this.end;
        for (const byte of bytes) this.bytes.push(byte);
        return start;
    }

    words(...words: Word[]): number {
        const texts = words.map((word) => typeof word === 'string' && this.raw(new TextEncoder().encode(`${word}\0`)));
        const start = this.end;
        for (const [i, word] of words.entries()) {
            if (typeof word === 'number') this.raw(new Uint8Array(Int32Array.of(word).buffer));
            else if (typeof word === 'string') this.fixups.push(this.raw([0, 0, 0, 0]), 0, Number(texts[i]));
            else if ('to' in word) this.fixups.push(this.raw([0, 0, 0, 0]), 0, word.to);
            else this.raw(new Uint8Array(Float32Array.of(word.float).buffer));
        }
        return start;
    }

    type(...members: Member[]): number {
        const records = members.flatMap(([kind, name, type, width = 0]) => {
            return [kind, name || 0, type === undefined ? 0 : { to: type }, width, 0, 0, 0, 0];
        });
        return this.words(...records, 0, 0, 0, 0, 0, 0, 0, 0);
    }

    toFile(rootType = 0, rootObject = 0): Uint8Array {
        const { end, fixups } = this;
        const file = new Uint8Array(SECTION_START + end + 4 * fixups.length);
        const put = (at: number, words: number[]) => file.set(new Uint8Array(Uint32Array.from(words).buffer), at);
        file.set(fromHex('B8 67 B0 CA F8 6D B1 0F 84 72 8C 7E 5E 19 00 1E'));
        put(32, [7, 0, 0, SECTION_RECORD - 32, 1, 0, rootType, 0, rootObject]);
        put(SECTION_RECORD, [0, SECTION_START, end, end, 4, 0, 0, SECTION_START + end, fixups.length / 3]);
        file.set(this.bytes, SECTION_START);
        put(SECTION_START + end, fixups);
        return file;
    }
}
