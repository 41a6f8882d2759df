import type { ActLayer, CompiledActions } from '../../Loaders/sprites/ACT';
import type { CompiledFrame, CompiledSprite } from '../../Loaders/sprites/SPR';

const MAX_SIDE = 1024;
/** Half the diagonal of a square with side 1. A turned picture always fits into this radius. */
const TURNED_HALF = 0.71;
const TRUE_COLOR_LAYER = 1;

const hasSize = (frame: CompiledFrame | undefined): frame is CompiledFrame =>
    frame !== undefined && frame.originalWidth > 0 && frame.originalHeight > 0;

function createContext(width: number, height: number): CanvasRenderingContext2D {
    const context = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d');
    if (!context) throw new Error('composePortrait() - No canvas to draw on');
    return context;
}

function drawFrame({ width, height, data }: CompiledFrame, { palette }: CompiledSprite): HTMLCanvasElement {
    const context = createContext(width, height);
    const image = context.createImageData(width, height);
    if (data.length >= image.data.length) {
        image.data.set(data.subarray(0, image.data.length));
    } else if (palette) {
        data.forEach((color, pixel) => {
            if (color === 0) return;
            image.data.set(palette.subarray(color * 4, color * 4 + 3), pixel * 4);
            image.data[pixel * 4 + 3] = 255;
        });
    }
    context.putImageData(image, 0, 0);
    return context.canvas;
}

function measureLayer(layer: ActLayer, frame: CompiledFrame) {
    const [x, y] = layer.pos;
    const width = frame.originalWidth * Math.abs(layer.scale[0] || 1);
    const height = frame.originalHeight * Math.abs(layer.scale[1] || 1);
    const turned = TURNED_HALF * Math.max(width, height);
    const [halfX, halfY] = layer.angle === 0 ? [width / 2, height / 2] : [turned, turned];
    return { layer, frame, left: x - halfX, right: x + halfX, top: y - halfY, bottom: y + halfY };
}

function drawLayers(sprite: CompiledSprite, layers: readonly ActLayer[]): HTMLCanvasElement | undefined {
    const parts = layers.flatMap((layer) => {
        const frame = sprite.frames[layer.index + (layer.spr_type === TRUE_COLOR_LAYER ? sprite.old_rgba_index : 0)];
        return layer.index >= 0 && hasSize(frame) ? [measureLayer(layer, frame)] : [];
    });
    if (parts.length === 0) return undefined;
    const left = Math.min(...parts.map((part) => part.left));
    const top = Math.min(...parts.map((part) => part.top));
    const width = Math.ceil(Math.max(...parts.map((part) => part.right)) - left);
    const height = Math.ceil(Math.max(...parts.map((part) => part.bottom)) - top);
    if (![width, height].every((side) => side > 0 && side <= MAX_SIDE)) return undefined;

    const context = createContext(width, height);
    context.imageSmoothingEnabled = false;
    for (const { layer, frame } of parts) {
        context.resetTransform();
        context.globalAlpha = layer.color[3];
        context.translate(layer.pos[0] - left, layer.pos[1] - top);
        context.rotate((layer.angle * Math.PI) / 180);
        context.scale((layer.scale[0] || 1) * (layer.is_mirror ? -1 : 1), layer.scale[1] || 1);
        context.drawImage(drawFrame(frame, sprite), -frame.width / 2, -frame.height / 2);
    }
    return context.canvas;
}

/** Draws the first frame of a sprite's first action. Without actions it is the sprite's first picture. */
export function composePortrait(sprite: CompiledSprite, actions?: CompiledActions): HTMLCanvasElement | undefined {
    const [first] = sprite.frames;
    const composed = drawLayers(sprite, actions?.actions[0]?.animations[0]?.layers ?? []);
    return composed ?? (hasSize(first) ? drawFrame(first, sprite) : undefined);
}
