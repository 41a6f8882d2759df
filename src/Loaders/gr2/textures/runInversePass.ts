/** Lines shorter than this use the short filter. */
const MIN_LONG_LENGTH = 16;
/** How many values the long filter reads beyond each end of a line's low and high half. */
const MARGIN = 2;

/** Rounds a number with 16 bits of fraction to a whole number. */
export const RND = (value: number) => Math.trunc((value + (value >= 0 ? 32_767 : -32_768)) / 65_536);
export const HALF = (value: number) => Math.trunc((value + (value >= 0 ? 1 : -2)) / 2);

/** A row or column, as the low and high half from which its values are computed. */
class Line {
    private readonly count: number;
    private readonly low: Int32Array;
    private readonly high: Int32Array;
    private hasDetail = true;

    constructor(length: number) {
        this.count = length / 2;
        this.low = new Int32Array(this.count + 2 * MARGIN);
        this.high = new Int32Array(this.count + 2 * MARGIN);
    }

    read(source: Int16Array, lowStart: number, highStart: number, step: number, hasDetail: boolean): void {
        this.hasDetail = hasDetail;
        for (let k = 0; k < this.count; k++) {
            this.low[MARGIN + k] = source[lowStart + k * step];
            this.high[MARGIN + k] = hasDetail ? source[highStart + k * step] : 0;
        }
    }

    write(target: Int16Array, start: number, step: number): void {
        if (2 * this.count >= MIN_LONG_LENGTH) this.writeLong(target, start, step);
        else this.writeShort(target, start, step);
    }

    private writeShort(target: Int16Array, start: number, step: number): void {
        const { low, high, hasDetail } = this;
        for (let k = MARGIN, at = start; k < MARGIN + this.count; k++, at += 2 * step) {
            target[at] = hasDetail ? HALF(2 * low[k] + high[k]) : low[k];
            target[at + step] = hasDetail ? HALF(2 * low[k] - high[k]) : low[k];
        }
    }

    private writeLong(target: Int16Array, start: number, step: number): void {
        const { low, high } = this;
        const end = MARGIN + this.count;
        // The line is mirrored at both ends: at its first value, which is a low one, and at its last, which is a high
        // one.
        low[MARGIN - 1] = low[MARGIN + 1];
        high[MARGIN - 1] = high[MARGIN];
        high[MARGIN - 2] = high[MARGIN + 1];
        for (let j = 0; j < MARGIN; j++) {
            low[end + j] = low[end - 1 - j];
            high[end + j] = high[end - 2 - j];
        }
        for (let k = MARGIN, at = start; k < end; k++, at += 2 * step) {
            const evenLow = 51_674 * low[k] - 2667 * (low[k - 1] + low[k + 1]);
            const evenHigh = 24_733 * (high[k - 1] + high[k]) - 1563 * (high[k - 2] + high[k + 1]);
            const oddLow = 27_400 * (low[k] + low[k + 1]) - 4230 * (low[k - 1] + low[k + 2]);
            const oddHigh = 7250 * (high[k - 1] + high[k + 1]) - 55_882 * high[k] - 2479 * (high[k - 2] + high[k + 2]);
            // The sums wrap at 32 bits.
            target[at] = RND((evenLow + evenHigh) | 0);
            target[at + step] = RND((oddLow + oddHigh) | 0);
        }
    }
}

/**
 * Undoes one level of the wavelet transform in place. Each row of the region has its low half first; the even rows
 * are the vertical low band and the odd ones the high band. Rows whose flag in the mask is 0 have no high half.
 */
export function runInversePass(
    plane: Int16Array,
    scratch: Int16Array,
    stride: number,
    width: number,
    height: number,
    mask: Uint8Array | null,
): void {
    const row = new Line(width);
    for (let y = 0; y < height; y++) {
        row.read(plane, y * stride, y * stride + width / 2, 1, mask?.[y] !== 0);
        row.write(scratch, y * stride, 1);
    }
    const column = new Line(height);
    for (let x = 0; x < width; x++) {
        column.read(scratch, x, x + stride, 2 * stride, true);
        column.write(plane, x, stride);
    }
}
