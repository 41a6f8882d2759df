import { getLabelDevice } from './drawLabelLine';
import type { OverlayCanvas } from './OverlayCanvas';

/** A part of the page, in its pixels. */
interface Area {
    readonly left: number;
    readonly top: number;
    readonly right: number;
    readonly bottom: number;
}

/** Free space around the pictures. They can move this far before the canvas has to move or grow. */
const MARGIN = 64;
/**
 * The canvas is placed in steps of this many page pixels. On nearly all phones, these are whole pixels of the screen.
 */
const EDGE_STEP = 8;
/** A canvas that is more than this many times as large as the pictures need is made smaller, to save memory. */
const MOST_WASTE = 6;

let layer: HTMLElement | undefined;
let surface: CanvasRenderingContext2D | undefined;
/** The part of the page that the canvas covers. */
let covered: Area = { left: 0, top: 0, right: 0, bottom: 0 };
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

/** The pictures that are on the screen, in the order in which they were shown. */
const seen: OverlayCanvas[] = [];

/**
 * Lists the pictures that are on the screen. Returns the part of the page that they cover, or undefined if there are
 * none. The page's size comes as arguments, because asking a phone's browser for it can lay out the page again.
 */
function findSeen(pageWidth: number, pageHeight: number): Area | undefined {
    seen.length = 0;
    let left = pageWidth;
    let top = pageHeight;
    let right = 0;
    let bottom = 0;
    for (const picture of shown) {
        if (picture.isHidden) continue;
        const { width, height } = picture;
        const endX = picture.left + width;
        const endY = picture.top + height;
        const isOnPage = picture.left < pageWidth && picture.top < pageHeight && endX > 0 && endY > 0;
        if (!isOnPage || width === 0 || height === 0) continue;
        seen.push(picture);
        left = Math.min(left, picture.left);
        top = Math.min(top, picture.top);
        right = Math.max(right, endX);
        bottom = Math.max(bottom, endY);
    }
    if (seen.length === 0) return undefined;
    return {
        left: Math.max(left, 0),
        top: Math.max(top, 0),
        right: Math.min(right, pageWidth),
        bottom: Math.min(bottom, pageHeight),
    };
}

const sizeOf = ({ left, top, right, bottom }: Area) => (right - left) * (bottom - top);

function fits({ left, top, right, bottom }: Area): boolean {
    return left >= covered.left && top >= covered.top && right <= covered.right && bottom <= covered.bottom;
}

const stepDown = (edge: number) => Math.max(0, Math.floor((edge - MARGIN) / EDGE_STEP) * EDGE_STEP);

function moveSurface({ canvas }: CanvasRenderingContext2D, needed: Area, pixelRatio: number): void {
    covered = {
        left: stepDown(needed.left),
        top: stepDown(needed.top),
        right: Math.min(needed.right + MARGIN, innerWidth),
        bottom: Math.min(needed.bottom + MARGIN, innerHeight),
    };
    const { left, top, right, bottom } = covered;
    canvas.width = Math.ceil((right - left) * pixelRatio);
    canvas.height = Math.ceil((bottom - top) * pixelRatio);
    // The canvas is shown pixel for pixel. If it were stretched by a fraction of a pixel, its texts would be blurred.
    const [width, height] = [canvas.width, canvas.height].map((side) => `${side / pixelRatio}px`);
    Object.assign(canvas.style, { position: 'absolute', left: `${left}px`, top: `${top}px`, width, height });
}

function redraw(): void {
    isRedrawDue = false;
    surface ??= document.createElement('canvas').getContext('2d')!;
    const { canvas } = surface;
    if (!canvas.isConnected) EntityOverlay.getLayer().append(canvas);
    const { pixelRatio } = getLabelDevice();
    surface.resetTransform();
    surface.clearRect(0, 0, canvas.width, canvas.height);

    const needed = findSeen(innerWidth, innerHeight);
    if (!needed) return;
    if (!fits(needed) || sizeOf(covered) > (sizeOf(needed) + MARGIN ** 2) * MOST_WASTE) {
        moveSurface(surface, needed, pixelRatio);
    }
    surface.translate(-covered.left * pixelRatio, -covered.top * pixelRatio);
    for (const picture of seen) if (!picture.isOnTop) picture.drawOn(surface, pixelRatio);
    for (const picture of seen) if (picture.isOnTop) picture.drawOn(surface, pixelRatio);
}

/**
 * The layer over the scene for what hovers over entities. All pictures are drawn on one canvas. With a canvas for each,
 * the browser spent more time on the hundred layers of a crowd than on everything else in the frame.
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

    /** Requests a new drawing of the layer. Several changes before the next frame cause only one drawing. */
    update(): void {
        if (!isRedrawDue) queueMicrotask(redraw);
        isRedrawDue = true;
    },
};
