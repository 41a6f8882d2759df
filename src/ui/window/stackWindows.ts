/** The z-index of a window that is alone. */
export const BASE_HEIGHT = 50;

/**
 * Packs z-indexes into consecutive numbers from 50 upwards in their order, so that they do not grow for ever. Lower
 * ones keep their place. `top` is the number above them all.
 */
export function stackWindows(heights: readonly number[]): { packed: number[]; top: number } {
    const levels = [...new Set(heights.filter((height) => height >= BASE_HEIGHT))].sort((a, b) => a - b);
    return {
        packed: heights.map((height) => (height >= BASE_HEIGHT ? BASE_HEIGHT + levels.indexOf(height) : height)),
        top: BASE_HEIGHT + levels.length,
    };
}
