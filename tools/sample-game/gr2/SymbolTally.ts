import type { RangeEncoder } from './RangeEncoder';

const RESCALE_TOTAL = 16_384;
const BINS = 16;

interface Slot {
    readonly value: number;
    count: number;
}

/** A decoder sorts its values into 16 bins. Returns the size of a bin, or 0 if all values share the last one. */
function chooseBinSize(slotCount: number): number {
    if (slotCount < 6) return 0;
    let best = { size: 0, lastBin: Infinity };
    for (let size = 1; size <= 2 ** 15; size *= 2) {
        const lastBin = Math.max(size, slotCount - size * (Math.min(Math.ceil(slotCount / size), BINS) - 1));
        if (lastBin < best.lastBin) best = { size, lastBin };
        if (size > slotCount) break;
    }
    return best.size;
}

/** The adaptive model as an encoder needs it: how often each value has come, with the escape in slot 0. */
export class SymbolTally {
    private readonly slots: Slot[] = [{ value: Number.NaN, count: 3 }];
    private readonly alphabetSize: number;
    private total = 3;

    constructor(alphabetSize: number) {
        this.alphabetSize = alphabetSize;
    }

    /**
     * Writes a value. Returns false if the value is new: then only an escape was written, and the caller has to write
     * the value itself.
     */
    write(encoder: RangeEncoder, value: number): boolean {
        if (this.total >= RESCALE_TOTAL) this.rescale();
        const { slots } = this;
        let [found, start] = [0, 0];
        while (found < slots.length && slots[found].value !== value) start += slots[found++].count;
        const isKnown = found < slots.length;
        const slot = slots[isKnown ? found : 0];
        encoder.narrow(isKnown ? start : 0, slot.count, this.total);
        this.add(slot, 1);
        if (isKnown) return true;
        slots.push({ value, count: 0 });
        this.add(slots[found], 2);
        if (found === this.alphabetSize) this.add(slot, -slot.count);
        return false;
    }

    /** Writes a value that may be new. A new one is written as one of `range` equally likely values. */
    writeWithin(encoder: RangeEncoder, value: number, range: number): void {
        if (!this.write(encoder, value)) encoder.writeValue(value, range);
    }

    private add(slot: Slot, count: number): void {
        slot.count += count;
        this.total += count;
    }

    private rescale(): void {
        const { slots } = this;
        const binSize = chooseBinSize(slots.length);
        for (let i = 1; i < slots.length; ) {
            if (slots[i].count > 1) i++;
            else slots.copyWithin(i, -1).pop();
        }
        for (const slot of slots) slot.count >>= 1;
        let commonest = 1;
        for (let i = 2; i < slots.length; i++) if (slots[i].count > slots[commonest].count) commonest = i;
        const held = slots.length - 1;
        // The commonest value moves to the start of the last bin in use.
        const favoured = (binSize && Math.min(Math.floor(held / binSize), BINS - 1) * binSize) || 1;
        if (held > 0) [slots[commonest], slots[favoured]] = [slots[favoured], slots[commonest]];
        if (held !== this.alphabetSize && slots[0].count === 0) slots[0].count = 2;
        this.total = slots.reduce((sum, slot) => sum + slot.count, 0);
    }
}
