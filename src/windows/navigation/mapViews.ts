import type { MapView } from './mapPictures';

export const MINI_MAP_SIDE = 128;
export const NAVIGATION_WIDTH = 280;
export const NAVIGATION_HEIGHT = 230;

/**
 * How much of the map the mini map shows at each zoom level: 1 means all of it, and any other number means that many
 * times 40 pixels of the map's picture.
 */
export const ZOOM_FACTORS = [1, 10, 6, 3, 2] as const;
const PIXELS_PER_ZOOM_FACTOR = 40;
const PICTURE_SIDE = 512;

/** The mini map's square: the whole map in its middle, or a part of it around the player. */
export class MiniMapView implements MapView {
    /** The position of the map's square picture on the canvas. */
    left = 0;
    top = 0;
    side = MINI_MAP_SIDE;
    private originX = 0;
    private originY = 0;
    private scale = 1;

    update(width: number, height: number, zoomLevel: number, playerX: number, playerY: number): void {
        const factor = ZOOM_FACTORS[zoomLevel];
        const isWhole = factor === 1;
        const middle = MINI_MAP_SIDE / 2;
        this.side = isWhole ? MINI_MAP_SIDE : (MINI_MAP_SIDE * PICTURE_SIDE) / (PIXELS_PER_ZOOM_FACTOR * factor);
        this.scale = this.side / Math.max(width, height, 1);
        this.originX = middle - (isWhole ? width / 2 : playerX) * this.scale;
        this.originY = middle + (isWhole ? height / 2 : playerY) * this.scale;
        this.left = this.originX + (width * this.scale - this.side) / 2;
        this.top = this.originY - (height * this.scale + this.side) / 2;
    }

    toX(cellX: number): number {
        return toPixel(this.originX + cellX * this.scale);
    }

    toY(cellY: number): number {
        return toPixel(this.originY - cellY * this.scale);
    }
}

/** Cuts a position to whole pixels. Rounding errors must not make the arrow in the middle jump by a pixel. */
const toPixel = (value: number): number => Math.trunc(value + 1e-6);

/** The navigation window's canvas, with the whole map in its middle. */
export class NavigationView implements MapView {
    readonly scale: number;
    readonly left: number;
    readonly top: number;
    readonly width: number;
    readonly height: number;

    /** Takes the map's size in cells. */
    constructor(width: number, height: number) {
        this.width = width;
        this.height = height;
        this.scale = Math.min(NAVIGATION_WIDTH / width, NAVIGATION_HEIGHT / height);
        this.left = (NAVIGATION_WIDTH - width * this.scale) / 2;
        this.top = (NAVIGATION_HEIGHT - height * this.scale) / 2;
    }

    toX(cellX: number): number {
        return this.left + cellX * this.scale;
    }

    toY(cellY: number): number {
        return this.top + (this.height - cellY) * this.scale;
    }

    toCell(x: number, y: number): { x: number; y: number } {
        const within = (cell: number, size: number) => toPixel(Math.min(Math.max(cell, 0), size));
        return {
            x: within((x - this.left) / this.scale, this.width),
            y: within(this.height - (y - this.top) / this.scale, this.height),
        };
    }
}
