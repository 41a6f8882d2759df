import { GraphicsDevice } from '../../core/gl/GraphicsDevice';
import { Camera } from '../../renderer/camera/Camera';
import { mapState } from '../../renderer/map/mapState';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import type { Entity } from '../Entity';
import { EntityLinks, type StrAnimation } from '../EntityLinks';

const NO_FOG = { use: false, exist: false, near: 30, far: 180, color: [1, 1, 1] };

/** STR animations have a program of their own, so the sprites before them are drawn first. */
function draw(gl: WebGL2RenderingContext, effect: StrAnimation, now: number): void {
    const shared = EntityLinks.strAnimationEffect;
    if (!shared) return;
    const { modelView, projection } = Camera;
    SpriteRenderer.flushBatch();
    try {
        if (!shared.ready) shared.init(gl);
        shared.beforeRender(gl, modelView, projection, NO_FOG, now);
        effect.render(gl, now);
    } catch (error) {
        console.error('STR attachment error:', error);
    } finally {
        if (shared.ready) shared.afterRender(gl);
        SpriteRenderer.bind3DContext(gl, modelView, projection, mapState.fog);
    }
}

/** Draws the animation as it is at this time; true when it has ended. */
export function drawStrAttachment({ position, direction }: Entity, effect: StrAnimation, now: number): boolean {
    const { gl } = GraphicsDevice;
    effect.position = position;
    effect.ownerDirection = direction;
    // A window's canvas can't show an STR animation.
    if (gl && !SpriteRenderer.is2D) draw(gl, effect, now);
    return !effect.persistent && effect.needCleanUp;
}
