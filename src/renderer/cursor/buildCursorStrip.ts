import type { ActAction, ActLayer } from '../../Loaders/sprites/ACT';
import type { CompiledSprite } from '../../Loaders/sprites/SPR';
import { SpriteRenderer } from '../sprites/SpriteRenderer';
import { CURSOR_SIDE } from './Cursor';

/** The place of the sprite's anchor in the cursor's picture. */
export interface CursorAnchor {
    readonly drawX: number;
    readonly drawY: number;
}

export interface CursorAction {
    /** How long each frame is shown, in milliseconds. */
    readonly delay: number;
    /** For each frame, the number of its picture in the strip. */
    readonly animations: readonly { readonly compiledStyleIndex: number }[];
}

interface CursorStrip {
    /** All different pictures of the cursor side by side. */
    readonly canvas: HTMLCanvasElement;
    readonly actions: readonly CursorAction[];
}

function drawLayer(sprite: CompiledSprite, layer: ActLayer): void {
    if (layer.index < 0) return;
    const frame = sprite.frames[layer.spr_type === 1 ? layer.index + sprite.old_rgba_index : layer.index];
    if (!frame) return;
    SpriteRenderer.sprite = frame;
    SpriteRenderer.palette = sprite.palette;
    SpriteRenderer.angle = layer.angle;
    SpriteRenderer.color.set(layer.color);
    SpriteRenderer.offset.set(layer.pos);
    SpriteRenderer.size[0] = frame.width * layer.scale[0] * (layer.is_mirror ? -1 : 1);
    SpriteRenderer.size[1] = frame.height * layer.scale[1];
    SpriteRenderer.render();
}

function createContext(cellCount: number): CanvasRenderingContext2D {
    const canvas = document.createElement('canvas');
    canvas.width = cellCount * CURSOR_SIDE;
    canvas.height = CURSOR_SIDE;
    return canvas.getContext('2d', { willReadFrequently: cellCount === 1 })!;
}

/** Draws every frame of the cursor's actions once; frames that look the same share a cell. */
export function buildCursorStrip(
    sprite: CompiledSprite,
    actions: readonly ActAction[],
    anchorOf: (action: number) => CursorAnchor,
): CursorStrip {
    const cell = createContext(1);
    const pictures: ImageData[] = [];
    const indexes = new Map<string, number>();
    // Turns pixels into a text, by which pictures are compared. This code page gives one character for each byte.
    const decoder = new TextDecoder('latin1');

    const drawFrame = (layers: readonly ActLayer[], { drawX, drawY }: CursorAnchor) => {
        cell.clearRect(0, 0, CURSOR_SIDE, CURSOR_SIDE);
        SpriteRenderer.bind2DContext(cell, drawX, drawY);
        for (const layer of layers) drawLayer(sprite, layer);
        const picture = cell.getImageData(0, 0, CURSOR_SIDE, CURSOR_SIDE);
        const key = decoder.decode(picture.data);
        const index = indexes.get(key) ?? pictures.push(picture) - 1;
        indexes.set(key, index);
        return { compiledStyleIndex: index };
    };
    const compiled = actions.map(({ delay, animations }, id) => ({
        delay,
        animations: animations.map(({ layers }) => drawFrame(layers, anchorOf(id))),
    }));

    const strip = createContext(pictures.length);
    pictures.forEach((picture, index) => {
        strip.putImageData(picture, index * CURSOR_SIDE, 0);
    });
    return { canvas: strip.canvas, actions: compiled };
}
