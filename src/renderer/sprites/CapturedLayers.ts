import type { CanvasFrame } from './getTintedFrameCanvas';
import type { SpriteRenderer } from './SpriteRenderer';

const DEGREE = Math.PI / 180;

/** A sprite frame that was about to be drawn. Lengths are in sprite pixels from the entity's anchor. */
export class Layer {
    frame: CanvasFrame = { type: 0, width: 0, height: 0 };
    palette: Uint8Array | null = null;
    readonly color = new Float32Array(4);
    /** The angle in degrees. */
    angle = 0;
    /** Negative for a mirrored frame. */
    width = 0;
    height = 0;
    x = 0;
    y = 0;
    /** The size of the box around the rotated frame. */
    boundsWidth = 0;
    boundsHeight = 0;
}

/** The sprite frames that make up one picture. Their records are reused, because this happens in every frame. */
export class CapturedLayers {
    count = 0;
    /** The box around all layers: its top left corner, and its size in whole pixels. `measure` computes both. */
    minX = 0;
    minY = 0;
    width = 0;
    height = 0;
    private readonly records: Layer[] = [];

    at(index: number): Layer {
        return this.records[index];
    }

    clear(): void {
        this.count = 0;
    }

    /** Adds a frame with the size, angle and colour of `state`. */
    add(
        { size, color, angle }: typeof SpriteRenderer,
        frame: CanvasFrame,
        palette: Uint8Array | null,
        offset: ArrayLike<number>,
    ): void {
        this.records[this.count] ??= new Layer();
        const layer = this.records[this.count++];
        layer.frame = frame;
        layer.palette = palette;
        layer.color.set(color);
        layer.angle = angle;
        layer.width = size[0];
        layer.height = size[1];
        layer.x = offset[0];
        layer.y = offset[1];
        const cos = Math.abs(Math.cos(angle * DEGREE));
        const sin = Math.abs(Math.sin(angle * DEGREE));
        const width = Math.abs(size[0]);
        const height = Math.abs(size[1]);
        layer.boundsWidth = width * cos + height * sin;
        layer.boundsHeight = width * sin + height * cos;
    }

    measure(): void {
        let minX = Number.POSITIVE_INFINITY;
        let minY = Number.POSITIVE_INFINITY;
        let maxX = Number.NEGATIVE_INFINITY;
        let maxY = Number.NEGATIVE_INFINITY;
        for (let i = 0; i < this.count; i++) {
            const { x, y, boundsWidth, boundsHeight } = this.records[i];
            minX = Math.min(minX, x - boundsWidth / 2);
            minY = Math.min(minY, y - boundsHeight / 2);
            maxX = Math.max(maxX, x + boundsWidth / 2);
            maxY = Math.max(maxY, y + boundsHeight / 2);
        }
        this.minX = minX;
        this.minY = minY;
        this.width = Math.max(1, Math.ceil(maxX - minX));
        this.height = Math.max(1, Math.ceil(maxY - minY));
    }
}
