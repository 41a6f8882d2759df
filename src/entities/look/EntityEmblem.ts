/*
 * Draws an emblem into a small overlay canvas and keeps it at an entity's place on the screen.
 * `update` repaints the picture when it changes, while `render` only moves the canvas.
 */
import type { ReadonlyMat4 } from 'gl-matrix';
import type { Entity } from '../Entity';
import { OverlayCanvas } from '../overlays/OverlayCanvas';
import { findScreenPoint, screenPoint } from '../overlays/screenPoint';

const SIZE = 24;
const HEAD_HEIGHT = 4;

/** The guild emblem over an entity's head. */
export class EntityEmblem {
    readonly entity: Entity;
    emblem: CanvasImageSource | null = null;
    display = false;
    readonly overlay = new OverlayCanvas('entity-emblem');
    readonly canvas = this.overlay.canvas;

    constructor(entity: Entity) {
        this.entity = entity;
    }

    get ctx(): CanvasRenderingContext2D {
        return this.overlay.getContext();
    }

    update(): void {
        // Setting the size also clears the canvas.
        this.canvas.width = this.canvas.height = SIZE;
        // Drawn unscaled, so anything beyond 24 pixels is cut off. Without an emblem the canvas
        // stays blank.
        if (this.emblem) this.ctx.drawImage(this.emblem, 0, 0);
    }

    render(clipMatrix: ReadonlyMat4): void {
        findScreenPoint(clipMatrix, HEAD_HEIGHT);
        // `screenPoint` is shared and holds the result of the call above, so it is read at once.
        this.overlay.place(screenPoint.x - SIZE / 2, screenPoint.y);
    }

    remove(): void {
        this.display = false;
        this.overlay.remove();
    }

    clean(): void {
        this.remove();
    }
}
