/** Numbers from 0 to 1 that look random and are the same in every run. */
export function createDice(seed: number): () => number {
    let state = seed >>> 0;
    return () => {
        state = (state + 0x6d2b79f5) >>> 0;
        let value = Math.imul(state ^ (state >>> 15), state | 1);
        value ^= value + Math.imul(value ^ (value >>> 7), value | 61);
        return ((value ^ (value >>> 14)) >>> 0) / 0x1_0000_0000;
    };
}

const smooth = (t: number) => t * t * (3 - 2 * t);

/** Soft hills between 0 and 1 over a plane; they repeat after `period` hills. */
export function createNoise(seed: number, period: number): (x: number, y: number) => number {
    const dice = createDice(seed);
    const heights = Float32Array.from({ length: period * period }, dice);
    const at = (x: number, y: number) =>
        heights[(((y % period) + period) % period) * period + (((x % period) + period) % period)];
    return (x, y) => {
        const [column, row] = [Math.floor(x), Math.floor(y)];
        const [right, down] = [smooth(x - column), smooth(y - row)];
        const top = at(column, row) * (1 - right) + at(column + 1, row) * right;
        const bottom = at(column, row + 1) * (1 - right) + at(column + 1, row + 1) * right;
        return top * (1 - down) + bottom * down;
    };
}
