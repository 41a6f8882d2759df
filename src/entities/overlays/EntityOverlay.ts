import { clampTo } from '../../ui/kit/clampTo';
import { getLabelDevice } from './drawLabelLine';
import type { OverlayCanvas } from './OverlayCanvas';

/** A part of the page, in its pixels. */
interface Area {
    readonly left: number;
    readonly top: number;
    readonly right: number;
    readonly bottom: number;
}

/** Around the pictures, so that they can move for a while. */
const MARGIN = 64;
/** The canvas begins at whole pixels of the screen on nearly all phones. */
const EDGE_STEP = 8;
/** Times the area that is needed: a larger canvas is not worth its memory any more. */
const MOST_WASTE = 6;

let layer: HTMLElement | undefined;
let surface: CanvasRenderingContext2D | undefined;
/** What the surface covers. */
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

/** The part of the page that holds all pictures, as far as they are in sight. */
function findNeeded(): Area {
    let [left, top, right, bottom] = [innerWidth, innerHeight, 0, 0];
    for (const picture of shown) {
        const [end, foot] = [picture.left + picture.width, picture.top + picture.height];
        const isInSight = picture.left < innerWidth && picture.top < innerHeight && end > 0 && foot > 0;
        if (!isInSight || !picture.isShown) continue;
        left = Math.min(left, picture.left);
        top = Math.min(top, picture.top);
        right = Math.max(right, end);
        bottom = Math.max(bottom, foot);
    }
    const cut = (edge: number, max: number) => clampTo(edge, { min: 0, max });
    const [width, height] = [innerWidth, innerHeight];
    return { left: cut(left, width), top: cut(top, height), right: cut(right, width), bottom: cut(bottom, height) };
}

const sizeOf = ({ left, top, right, bottom }: Area) => Math.max(0, right - left) * Math.max(0, bottom - top);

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
    // Pixel for pixel: stretched by a part of one, its texts would be blurred.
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

    const needed = findNeeded();
    const neededSize = sizeOf(needed);
    if (neededSize === 0) return;
    if (!fits(needed) || sizeOf(covered) > (neededSize + MARGIN ** 2) * MOST_WASTE) {
        moveSurface(surface, needed, pixelRatio);
    }
    surface.translate(-covered.left * pixelRatio, -covered.top * pixelRatio);
    for (const isOnTop of [false, true]) {
        for (const picture of shown) if (picture.isOnTop === isOnTop) picture.drawOn(surface, pixelRatio);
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
