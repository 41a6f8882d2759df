/** The smallest power of two that isn't below `size`. */
export const toPowerOfTwo = (size: number): number => (size <= 1 ? 1 : 2 ** (32 - Math.clz32(Math.ceil(size) - 1)));
