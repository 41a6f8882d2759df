/** The CSS colour of a number 0xRRGGBB. */
export const toCssColor = (color: number): string =>
    `rgb(${(color >> 16) & 0xff},${(color >> 8) & 0xff},${color & 0xff})`;
