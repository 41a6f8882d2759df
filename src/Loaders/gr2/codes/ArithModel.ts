import type { ArithDecoder } from './ArithDecoder';

const BINS = 16;
const LAST_BIN = BINS - 1;
/** Models with fewer values than this don't divide them into bins. */
const MIN_BINNED_SYMBOLS = 6;
const RESCALE_TOTAL = 16_384;
const ESCAPE = 0;
const FIRST_ESCAPE_COUNT = 3;
const NEW_VALUE_COUNT = 2;

/** The differences between the models for sections and those for textures. */
export interface ArithOptions {
    /** The first word of every error message. */
    readonly name: string;
    readonly maxAlphabet: number;
    readonly ErrorKind: new (message: string) => Error;
    /**
     * Whether damaged data throws an error: a code that stands for no value, or a new value when the model is full.
     * Otherwise decoding goes on.
     */
    readonly isStrict: boolean;
}

/**
 * The answer for a value that is new to the model. The caller decodes it in another way and passes it to `setEscaped`.
 */
interface ArithEscape {
    readonly index: number;
}

/**
 * A model that learns how often each value occurs. Counts, totals and values wrap at 16 bits, as the coded data
 * expects.
 */
export class ArithModel {
    readonly unique_values: number;
    /** How often each slot's value has occurred. The first slot is the escape for new values. */
    readonly counts: Uint16Array;
    readonly values: Uint16Array;
    /** For each bin of slots, the sum of the counts up to its end. */
    readonly totals = new Uint16Array(BINS);
    /** The number of values in the model. */
    number = 0;
    bin_size = 0;
    bin_shift = 0;
    last_bin_start = 0;
    private readonly options: ArithOptions;

    constructor(alphabetSize: number, options: ArithOptions) {
        this.options = options;
        if (alphabetSize > options.maxAlphabet) {
            this.fail(`arith alphabet ${alphabetSize} exceeds cap ${options.maxAlphabet}`);
        }
        this.unique_values = alphabetSize;
        this.counts = new Uint16Array((alphabetSize + 5) & ~3);
        this.values = new Uint16Array(this.counts.length);
        this.layBins(alphabetSize + 1);
        this.add(ESCAPE, FIRST_ESCAPE_COUNT);
    }

    decompress(decoder: ArithDecoder): number | ArithEscape {
        const { counts, totals } = this;
        const { isStrict } = this.options;
        if (totals[LAST_BIN] >= RESCALE_TOTAL) this.rescale();
        const total = totals[LAST_BIN];
        const count = isStrict ? decoder.getCount(total) : decoder.getCountBelow(total);

        let bin = 0;
        for (let step = BINS / 2; step > 0; step >>= 1) {
            if (count >= totals[bin + step - 1]) bin += step;
        }
        let slot = bin * this.bin_size;
        let start = bin === 0 ? 0 : totals[bin - 1];
        const binEnd = bin === LAST_BIN ? counts.length : Math.min(slot + this.bin_size, counts.length);
        const end = isStrict ? binEnd : this.unique_values + 1;
        while (slot < end && count >= start + counts[slot]) start += counts[slot++];
        if (slot >= end) {
            if (isStrict) this.fail(`model count ${count} outside total ${start}`);
            slot = this.unique_values;
        }

        decoder.remove(start, counts[slot], total);
        this.add(slot, 1);
        return slot === ESCAPE ? this.openSlot() : this.values[slot];
    }

    /** Adds a new value to the model and returns it. */
    setEscaped({ index }: ArithEscape, value: number): number {
        this.values[index] = value;
        return value;
    }

    /** Decodes the next value. A value that is new to the model is coded as one of `range` equally likely values. */
    decodeSymbol(decoder: ArithDecoder, range: number): number {
        const symbol = this.decompress(decoder);
        return typeof symbol === 'number' ? symbol : this.setEscaped(symbol, decoder.getValue(range));
    }

    private fail(message: string): never {
        throw new this.options.ErrorKind(`${this.options.name} ${message}`);
    }

    private openSlot(): ArithEscape {
        const index = ++this.number;
        if (this.options.isStrict && index >= this.counts.length) this.fail('escape exceeded model capacity');
        this.add(index, NEW_VALUE_COUNT);
        if (index === this.unique_values) this.add(ESCAPE, -this.counts[ESCAPE]);
        return { index };
    }

    private binOf(slot: number): number {
        return slot < this.last_bin_start ? slot >> this.bin_shift : LAST_BIN;
    }

    private add(slot: number, amount: number): void {
        this.counts[slot] += amount;
        for (let bin = this.binOf(slot); bin < BINS; bin++) this.totals[bin] += amount;
    }

    /**
     * Chooses the size of the bins, a power of two, so that the last bin, which takes all remaining slots, is shortest.
     */
    private layBins(symbols: number): void {
        this.bin_size = this.last_bin_start = 0;
        this.bin_shift = LAST_BIN;
        if (symbols < MIN_BINNED_SYMBOLS) return;
        let shortest = Infinity;
        for (let shift = 0; shift < BINS; shift++) {
            const size = 1 << shift;
            const lastBin = Math.max(symbols - size * (Math.min(Math.ceil(symbols / size), BINS) - 1), size);
            if (lastBin < shortest) {
                shortest = lastBin;
                this.bin_shift = shift;
            }
            if (size > symbols) break;
        }
        this.bin_size = 1 << this.bin_shift;
        this.last_bin_start = LAST_BIN * this.bin_size;
    }

    /** Halves all counts and forgets the values that have become rare. */
    private rescale(): void {
        const { counts, values, totals } = this;
        this.layBins(this.number + 1);
        counts[ESCAPE] >>= 1;
        let commonest = ESCAPE;
        for (let slot = 1; slot <= this.number; ) {
            if (counts[slot] <= 1) {
                counts[slot] = counts[this.number];
                values[slot] = values[this.number];
                counts[this.number--] = 0;
                continue;
            }
            counts[slot] >>= 1;
            if (commonest === ESCAPE || counts[slot] > counts[commonest]) commonest = slot;
            slot++;
        }
        if (commonest !== ESCAPE) {
            // The most frequent value moves to the first slot of the last used bin, where it is found and counted
            // fastest.
            const home = this.binOf(this.number) * this.bin_size || 1;
            [counts[home], counts[commonest]] = [counts[commonest], counts[home]];
            [values[home], values[commonest]] = [values[commonest], values[home]];
        }
        if (this.number !== this.unique_values && counts[ESCAPE] === 0) counts[ESCAPE] = NEW_VALUE_COUNT;

        totals.fill(0);
        for (let slot = 0; slot <= this.number; slot++) totals[this.binOf(slot)] += counts[slot];
        for (let bin = 1; bin < BINS; bin++) totals[bin] += totals[bin - 1];
    }
}
