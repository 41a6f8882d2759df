/** Reads the bits of little-endian 32-bit words, lowest bit first. After the end it returns zeros. */
export class Gr2LzBitReader {
    private readonly data: Uint8Array;
    private cur: number;
    private bits = 0;
    private bitlen = 0;

    constructor(data: Uint8Array, offset: number) {
        this.data = data;
        this.cur = offset;
    }

    get1(): number {
        if (this.bitlen === 0) this.refill();
        const bit = this.bits & 1;
        this.bits >>= 1;
        this.bitlen--;
        return bit;
    }

    /** Reads up to 31 bits; the first one becomes bit 0. */
    get(count: number): number {
        let value = 0;
        for (let i = 0; i < count; i++) value |= this.get1() << i;
        return value;
    }

    private refill(): void {
        const { data, cur } = this;
        this.bits = 0;
        for (let i = 0; i < 4 && cur + i < data.length; i++) this.bits |= data[cur + i] << (8 * i);
        this.bitlen = 32;
        this.cur += 4;
    }
}
