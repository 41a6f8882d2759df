import { clock } from '../../core/clock';
import type { ActLayer } from '../../Loaders/sprites/ACT';
import type { CompiledFrame, CompiledSprite } from '../../Loaders/sprites/SPR';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import type { Entity } from '../Entity';
import type { LayerKind } from '../entityTypes';
import { EntityComposite } from './EntityComposite';

/** The `spr_type` of a layer that shows a true-colour frame. */
const TRUE_COLOR = 1;

/** The palette of an indexed frame: a palette file, or the sprite itself. */
export interface PaletteSource {
    readonly palette: Uint8Array | null;
    readonly texture?: WebGLTexture | null;
}

const warnedLayers = new WeakSet<ActLayer>();

function warnOnce(layer: ActLayer, index: number): void {
    if (warnedLayers.has(layer)) return;
    warnedLayers.add(layer);
    console.warn(`[renderLayer] - Frame index ${index} not found in sprite`);
}

/** Widens the body's rectangle so that it also covers a picture with its centre at (x, y), y up. */
function growBounds({ boundingRect }: Entity, x: number, y: number, width: number, height: number): void {
    boundingRect.x1 = Math.min(boundingRect.x1, x - width / 2);
    boundingRect.x2 = Math.max(boundingRect.x2, x + width / 2);
    boundingRect.y1 = Math.max(boundingRect.y1, y + height / 2);
    boundingRect.y2 = Math.min(boundingRect.y2, y - height / 2);
}

function measure(entity: Entity, layer: ActLayer, frame: CompiledFrame, scale: number, kind: LayerKind | undefined) {
    if (kind !== 'body') return;
    const width = Math.abs(frame.originalWidth * layer.scale[0] * scale);
    const height = Math.abs(frame.originalHeight * layer.scale[1] * scale);
    growBounds(entity, SpriteRenderer.offset[0], -SpriteRenderer.offset[1], width, height);
}

/** The opacity of an entity that fades while it is removed, from 1 to 0. */
function getRemovalAlpha({ remove_tick, remove_delay }: Entity): number {
    if (!remove_tick) return 1;
    if (remove_delay <= 0) return 0;
    return Math.min(Math.max(1 - (clock.now() - remove_tick) / remove_delay, 0), 1);
}

function setColor(entity: Entity, layer: ActLayer, kind: LayerKind | undefined): void {
    const { color } = SpriteRenderer;
    for (let i = 0; i < 4; i++) color[i] = layer.color[i] * (kind === 'shadow' ? 1 : entity.effectColor[i]);
    color[3] *= getRemovalAlpha(entity);
}

function setPalette(source: PaletteSource, frame: CompiledFrame, isIndexed: boolean): void {
    const { image } = SpriteRenderer;
    SpriteRenderer.palette = source.palette;
    image.palette = isIndexed ? (source.texture ?? null) : null;
    if (!isIndexed) return;
    image.size[0] = frame.width * 2;
    image.size[1] = frame.height * 2;
}

/** Draws one layer of an action's frame where `SpriteRenderer` is set to; the offset is in sprite pixels. */
export function drawSpriteLayer(
    entity: Entity,
    layer: ActLayer,
    sprite: CompiledSprite,
    source: PaletteSource,
    scale: number,
    offset: ArrayLike<number>,
    kind?: LayerKind,
    isAdditive = false,
): void {
    if (layer.index < 0) return;
    const isTrueColor = layer.spr_type === TRUE_COLOR;
    const index = layer.index + (isTrueColor ? sprite.old_rgba_index : 0);
    const frame = sprite.frames[index];
    if (!frame) {
        warnOnce(layer, index);
        return;
    }
    const { image, size } = SpriteRenderer;
    SpriteRenderer.xSize = entity.xSize;
    SpriteRenderer.ySize = entity.ySize;
    SpriteRenderer.angle = layer.angle;
    SpriteRenderer.offset[0] = layer.pos[0] + offset[0];
    SpriteRenderer.offset[1] = layer.pos[1] + offset[1];
    size[0] = frame.width * layer.scale[0] * scale * (layer.is_mirror ? -1 : 1);
    size[1] = frame.height * layer.scale[1] * scale;
    setColor(entity, layer, kind);
    setPalette(source, frame, !isTrueColor && sprite.rgba_index !== 0);
    measure(entity, layer, frame, scale, kind);

    image.texture = frame.texture ?? null;
    image.spr = sprite;
    image.frame = SpriteRenderer.sprite = frame;
    // A composite is drawn as one sprite with normal blending, so an additive layer can't be part of it.
    if (!isAdditive && EntityComposite.capture(entity, frame, source.palette, SpriteRenderer.offset)) return;
    SpriteRenderer.render(isAdditive);
}
