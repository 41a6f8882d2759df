import { EntityOverlay } from './EntityOverlay';

/** A picture that hovers over an entity. */
export class OverlayCanvas {
    canvas = document.createElement('canvas');
    /** Canvas pixels for each page pixel. */
    pixelRatio = 1;
    /** Whether the picture is drawn above the others. */
    isOnTop = false;
    /** Place on the page, in its pixels. */
    left = 0;
    top = 0;
    /** Whether the picture is hidden. Only `setHidden` changes this. */
    isHidden = false;

    constructor(className: string) {
        this.canvas.className = className;
    }

    /** The size in pixels of the page. */
    get width(): number {
        return this.canvas.width / this.pixelRatio;
    }

    get height(): number {
        return this.canvas.height / this.pixelRatio;
    }

    get isShown(): boolean {
        return EntityOverlay.has(this) && !this.isHidden;
    }

    /**
     * Returns the context for drawing. Memory for a canvas is only taken when this is called, and most entities never
     * show most of their pictures.
     */
    getContext(): CanvasRenderingContext2D {
        const context = this.canvas.getContext('2d');
        if (!context) throw new Error('OverlayCanvas::getContext() - No 2D canvas context');
        if (this.isShown) EntityOverlay.update();
        return context;
    }

    /** Shows another canvas from now on. Several pictures may share one canvas. */
    showCanvas(canvas: HTMLCanvasElement, pixelRatio: number): void {
        this.canvas = canvas;
        this.pixelRatio = pixelRatio;
        if (this.isShown) EntityOverlay.update();
    }

    /** Shows the picture at a place on the page, in pixels. Fractions are cut off. */
    place(left: number, top: number): void {
        const [x, y] = [Math.trunc(left), Math.trunc(top)];
        if (x === this.left && y === this.top && EntityOverlay.has(this)) return;
        this.left = x;
        this.top = y;
        EntityOverlay.append(this);
    }

    /** Draws the picture above those that are already shown. */
    raise(): void {
        if (!EntityOverlay.has(this)) return;
        EntityOverlay.remove(this);
        EntityOverlay.append(this);
    }

    remove(): void {
        EntityOverlay.remove(this);
    }

    /** Hides the picture, even if it is placed meanwhile. */
    setHidden(isHidden: boolean): void {
        this.isHidden = isHidden;
        if (EntityOverlay.has(this)) EntityOverlay.update();
    }

    drawOn(context: CanvasRenderingContext2D, pixelRatio: number): void {
        const [left, top] = [Math.round(this.left * pixelRatio), Math.round(this.top * pixelRatio)];
        if (pixelRatio === this.pixelRatio) context.drawImage(this.canvas, left, top);
        else context.drawImage(this.canvas, left, top, this.width * pixelRatio, this.height * pixelRatio);
    }
}
