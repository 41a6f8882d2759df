import { polishArtworkRevision } from './attachPolishArtwork';
import type { CapturedLayers } from './CapturedLayers';
import type { CanvasFrame } from './getTintedFrameCanvas';

/** Pictures without polished artwork have no revision, so their keys begin with this number. */
const UNPOLISHED = -1;

/**
 * Everything that decides how a picture of several layers looks, so that two can be compared. Numbers have their own
 * array, because an array with mixed content would take new memory in every frame.
 */
export class PictureKey {
    private readonly frames: CanvasFrame[] = [];
    private readonly palettes: (Uint8Array | null)[] = [];
    private readonly numbers: number[] = [];
    private layerCount = 0;
    private numberCount = 0;

    /**
     * Stores everything that decides how these layers look. `action` is undefined for pictures without polished
     * artwork.
     */
    describe(layers: CapturedLayers, action: number | undefined): void {
        const { frames, palettes, numbers } = this;
        let at = 0;
        numbers[at++] = action === undefined ? UNPOLISHED : polishArtworkRevision();
        numbers[at++] = action ?? 0;
        for (let i = 0; i < layers.count; i++) {
            const { frame, palette, color, angle, width, height, x, y } = layers.at(i);
            frames[i] = frame;
            palettes[i] = palette;
            numbers[at++] = color[0];
            numbers[at++] = color[1];
            numbers[at++] = color[2];
            numbers[at++] = color[3];
            numbers[at++] = angle;
            numbers[at++] = width;
            numbers[at++] = height;
            numbers[at++] = x;
            numbers[at++] = y;
        }
        this.layerCount = layers.count;
        this.numberCount = at;
    }

    equals(other: PictureKey): boolean {
        if (this.layerCount !== other.layerCount) return false;
        for (let i = 0; i < this.layerCount; i++) {
            if (this.frames[i] !== other.frames[i] || this.palettes[i] !== other.palettes[i]) return false;
        }
        for (let i = 0; i < this.numberCount; i++) {
            if (this.numbers[i] !== other.numbers[i]) return false;
        }
        return true;
    }
}
