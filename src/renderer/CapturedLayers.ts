import type { CanvasFrame } from './getTintedFrameCanvas';
import type { SpriteRenderer } from './SpriteRenderer';

const DEGREE = Math.PI / 180;

/** One sprite frame as it was to be drawn; lengths are sprite pixels from the entity's anchor. */
export class Layer {
    frame: CanvasFrame = { type: 0, width: 0, height: 0 };
    palette: Uint8Array | null = null;
    readonly color = new Float32Array(4);
    /** Degrees. */
    angle = 0;
    /** Negative when mirrored. */
    width = 0;
    height = 0;
    x = 0;
    y = 0;
    /** The sides of the box around the rotated layer. */
    boundsWidth = 0;
    boundsHeight = 0;
}

/** The layers of one composite. Their records are used again, since this happens in every frame. */
export class CapturedLayers {
    count = 0;
    minX = 0;
    minY = 0;
    maxX = 0;
    maxY = 0;
    private readonly records: Layer[] = [];

    at(index: number): Layer {
        return this.records[index];
    }

    clear(): void {
        this.count = 0;
    }

    /** Takes size, angle and colour from `state`. */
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

    /** Finds the box around all layers. */
    measure(): void {
        this.minX = this.minY = Number.POSITIVE_INFINITY;
        this.maxX = this.maxY = Number.NEGATIVE_INFINITY;
        for (let i = 0; i < this.count; i++) {
            const { x, y, boundsWidth, boundsHeight } = this.records[i];
            this.minX = Math.min(this.minX, x - boundsWidth / 2);
            this.minY = Math.min(this.minY, y - boundsHeight / 2);
            this.maxX = Math.max(this.maxX, x + boundsWidth / 2);
            this.maxY = Math.max(this.maxY, y + boundsHeight / 2);
        }
    }

    /** Appends all that the layers' picture depends on. */
    writeKey(key: unknown[]): void {
        for (let i = 0; i < this.count; i++) {
            const layer = this.records[i];
            const { color } = layer;
            key.push(layer.frame, layer.palette, color[0], color[1], color[2], color[3]);
            key.push(layer.angle, layer.width, layer.height, layer.x, layer.y);
        }
    }
}
