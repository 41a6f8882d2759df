import { Gr2LzBitReader } from './Gr2LzBitReader';

const CODE_BITS = 31;
const CODE_MASK = 0x7fffffff;
const BIT_30 = 0x40000000;
const BIT_29 = 0x20000000;

/** A range decoder of 31 bits. Its products need up to 52 bits, so `|0` and `>>` would damage them. */
export class ArithDecoder {
    private readonly vbits: Gr2LzBitReader;
    private high = CODE_MASK;
    private low = 0;
    private code = 0;

    constructor(data: Uint8Array, offset: number) {
        this.vbits = new Gr2LzBitReader(data, offset);
        for (let i = 0; i < CODE_BITS; i++) this.code = (this.code << 1) | this.vbits.get1();
    }

    /** Divides the range into `total` equal parts and returns the one in which the code lies. */
    getCount(total: number): number {
        if (total <= 0) return 0;
        return Math.floor(((this.code - this.low + 1) * total - 1) / (this.high - this.low + 1));
    }

    /** Like `getCount`, but never returns more than the last part. */
    getCountBelow(total: number): number {
        return Math.min(this.getCount(total), total - 1);
    }

    /** Decodes one of `range` equally likely values; -1 when there are none. */
    getValue(range: number): number {
        const value = this.getCountBelow(range);
        this.remove(value, 1, range);
        return value;
    }

    /** Narrows the range to `size` of its `total` parts, then reads bits until it is wide again. */
    remove(start: number, size: number, total: number): void {
        if (total <= 0) return;
        const { vbits } = this;
        const range = this.high - this.low + 1;
        let high = this.low + Math.floor((range * (start + size)) / total) - 1;
        let low = this.low + Math.floor((range * start) / total);
        let { code } = this;
        while (((high ^ low) & BIT_30) === 0) {
            high = (high << 1) | 1;
            low <<= 1;
            code = (code << 1) | vbits.get1();
        }
        // The range lies narrowly around the middle, so its top bit is still undecided. The second bit is cut out
        // instead.
        while ((low & BIT_29) !== 0 && (high & BIT_29) === 0) {
            high = (high << 1) | BIT_30 | 1;
            low = (low & (BIT_29 - 1)) << 1;
            code = ((code ^ BIT_29) << 1) | vbits.get1();
        }
        this.high = high & CODE_MASK;
        this.low = low & CODE_MASK;
        this.code = code & CODE_MASK;
    }
}
