// The writing half of the range code. It shares nothing with the game's decoder, so that each checks the other.

const HALF = 2 ** 30;
const QUARTER = 2 ** 29;

/** Fills 32-bit words from their least significant end. */
export class BitWriter {
    private readonly bytes: number[] = [];
    private count = 0;

    /** Writes bits, the least significant one first. */
    write(value: number, bits = 1): void {
        for (let bit = 0; bit < bits; bit++, this.count++) {
            if (this.count % 32 === 0) this.bytes.push(0, 0, 0, 0);
            this.bytes[this.count >> 3] |= ((value >> bit) & 1) << (this.count & 7);
        }
    }

    finish(): Uint8Array {
        return Uint8Array.from(this.bytes);
    }
}

export class RangeEncoder {
    private readonly bits = new BitWriter();
    private low = 0;
    private high = 2 * HALF - 1;
    /** Number of bits that are not known yet, because the range still lies on both sides of the middle. */
    private pending = 0;

    /** Narrows the range to `size` of `total` parts, from part `start` on. */
    narrow(start: number, size: number, total: number): void {
        if (start < 0 || size < 1 || start + size > total)
            throw new RangeError(`${size} parts from ${start} on do not lie within ${total}`);
        const range = this.high - this.low + 1;
        this.high = this.low + Math.floor((range * (start + size)) / total) - 1;
        this.low += Math.floor((range * start) / total);
        while (this.high < HALF || this.low >= HALF) {
            const bit = this.low >= HALF ? 1 : 0;
            this.settle(bit);
            this.double(bit * HALF);
        }
        while (this.low >= QUARTER && this.high < HALF + QUARTER) {
            this.pending++;
            this.double(QUARTER);
        }
    }

    /** Writes one of `count` equally likely values. */
    writeValue(value: number, count: number): void {
        this.narrow(value, 1, count);
    }

    finish(): Uint8Array {
        this.pending++;
        this.settle(this.low >= QUARTER ? 1 : 0);
        return this.bits.finish();
    }

    private double(from: number): void {
        this.low = (this.low - from) * 2;
        this.high = (this.high - from) * 2 + 1;
    }

    private settle(bit: number): void {
        this.bits.write(bit);
        for (; this.pending > 0; this.pending--) this.bits.write(1 - bit);
    }
}
