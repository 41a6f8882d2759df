import { getLabelDevice } from './drawLabelLine';
import type { OverlayCanvas } from './OverlayCanvas';

let layer: HTMLElement | undefined;
let surface: CanvasRenderingContext2D | undefined;
const shown = new Set<OverlayCanvas>();
let isRedrawDue = false;

function createLayer(): HTMLElement {
    const element = document.createElement('div');
    element.className = 'entity-overlay';
    Object.assign(element.style, {
        position: 'fixed',
        top: '0',
        left: '0',
        width: '100%',
        height: '100%',
        overflow: 'hidden',
        contain: 'strict',
        pointerEvents: 'none',
        zIndex: '2',
    });
    return element;
}

/** The cleared canvas that fills the layer. */
function clearSurface(pixelRatio: number): CanvasRenderingContext2D {
    surface ??= document.createElement('canvas').getContext('2d')!;
    const { canvas } = surface;
    if (!canvas.isConnected) EntityOverlay.getLayer().append(canvas);
    const [width, height] = [innerWidth, innerHeight].map((side) => Math.ceil(side * pixelRatio));
    if (canvas.width !== width || canvas.height !== height) {
        Object.assign(canvas, { width, height });
        // Pixel for pixel: stretched to the page by a part of one, its texts would be blurred.
        Object.assign(canvas.style, { width: `${width / pixelRatio}px`, height: `${height / pixelRatio}px` });
    }
    surface.clearRect(0, 0, width, height);
    return surface;
}

function redraw(): void {
    isRedrawDue = false;
    const { pixelRatio } = getLabelDevice();
    const context = clearSurface(pixelRatio);
    for (const isOnTop of [false, true]) {
        for (const picture of shown) if (picture.isOnTop === isOnTop) picture.drawOn(context, pixelRatio);
    }
}

/**
 * The layer over the scene for what hovers over entities. All of it is one canvas: a hundred of them, each a layer of
 * its own to the browser, took a crowd's frame longer than everything else on it.
 */
export const EntityOverlay = {
    getLayer(): HTMLElement {
        layer ??= createLayer();
        if (!layer.parentNode) document.body.append(layer);
        return layer;
    },

    has: (picture: OverlayCanvas): boolean => shown.has(picture),

    append(picture: OverlayCanvas): void {
        shown.add(picture);
        EntityOverlay.update();
    },

    remove(picture: OverlayCanvas): void {
        if (shown.delete(picture)) EntityOverlay.update();
    },

    /** Draws the layer anew before the page is seen again, however much changes until then. */
    update(): void {
        if (!isRedrawDue) queueMicrotask(redraw);
        isRedrawDue = true;
    },
};
