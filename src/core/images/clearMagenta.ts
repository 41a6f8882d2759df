/** How far a colour may be from pure magenta: compressed images don't keep it exactly. */
const TOLERANCE = 16;

/** Makes magenta, the game's transparent colour, transparent in place. Returns whether there was any. */
export function clearMagenta(pixels: Uint8ClampedArray): boolean {
    let isChanged = false;
    for (let i = 0; i < pixels.length; i += 4) {
        if (pixels[i + 1] > TOLERANCE || pixels[i] < 255 - TOLERANCE || pixels[i + 2] < 255 - TOLERANCE) continue;
        pixels.fill(0, i, i + 4);
        isChanged = true;
    }
    return isChanged;
}
