import { EntityOverlay } from './EntityOverlay';
import { ScreenPlace } from './ScreenPlace';

/** A canvas that hovers over an entity. */
export class OverlayCanvas {
    readonly canvas = document.createElement('canvas');
    private readonly screenPlace = new ScreenPlace();

    constructor(className: string) {
        this.canvas.className = className;
        this.canvas.style.position = 'absolute';
        this.canvas.style.zIndex = '1';
    }

    /** Most entities never show most of their canvases, so the memory behind one is taken with its first drawing. */
    getContext(): CanvasRenderingContext2D {
        const context = this.canvas.getContext('2d');
        if (!context) throw new Error('OverlayCanvas::getContext() - No 2D canvas context');
        return context;
    }

    /** In pixels of the page; fractions are cut off. */
    place(left: number, top: number): void {
        this.screenPlace.move(this.canvas, left, top);
        EntityOverlay.append(this.canvas);
    }
}
