import { SpriteRenderer } from '../../sprites/SpriteRenderer';

/** Resets the state of `SpriteRenderer`, so that every particle starts from the same values. */
export function resetSprite(): void {
    const { image, offset, color } = SpriteRenderer;
    SpriteRenderer.shadow = 1;
    SpriteRenderer.angle = SpriteRenderer.depth = SpriteRenderer.zIndex = 0;
    SpriteRenderer.palette = null;
    image.palette = image.spr = image.frame = null;
    offset.fill(0);
    color.fill(1);
}
