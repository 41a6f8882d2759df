import type { ReadonlyMat4 } from 'gl-matrix';
import { clock } from '../../core/clock';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { getLabelDevice } from './drawLabelLine';
import { type Area, clearPlace, findClearPlace } from './findClearPlace';
import { OverlayCanvas } from './OverlayCanvas';
import { findScreenPoint, screenPoint } from './screenPoint';

// Sizes are in pixels of the page.
const FONT = '12px Arial';
const MAX_LINE_WIDTH = 250;
const LINE_HEIGHT = 17;
const PADDING_X = 7;
const PADDING_Y = 4;
const BASELINE = 16;
const CORNER_RADIUS = 2;
const GAP = 2;
const HEAD_HEIGHT = 90 / 35;
const BODY_WIDTH = 40;
/** The height of the name and the bars under an entity's feet. */
const UNDER_FEET = 24;
const SHOWN_MS = 5000;

/**
 * A canvas on which every bubble is measured and drawn before it is copied to its own. Setting a font takes longer than
 * drawing, and a bubble's own canvas would forget the font with every new size.
 */
let sheet: CanvasRenderingContext2D | undefined;

interface Bubble {
    readonly text: string;
    readonly color: string;
    /** Size in pixels of the page. */
    readonly width: number;
    readonly height: number;
}

/** The bubble that the sheet shows now. It can be copied again, because many say the same in a fight. */
let painted: Bubble | undefined;

/** Clears the sheet and makes it at least this large, in canvas pixels. */
function clearSheet(width = 0, height = 0): CanvasRenderingContext2D {
    sheet ??= document.createElement('canvas').getContext('2d', { willReadFrequently: true })!;
    const { canvas } = sheet;
    if (sheet.font === FONT && width <= canvas.width && height <= canvas.height) {
        sheet.clearRect(0, 0, width, height);
        return sheet;
    }
    canvas.width = Math.max(canvas.width, width);
    canvas.height = Math.max(canvas.height, height);
    const { pixelRatio } = getLabelDevice();
    sheet.scale(pixelRatio, pixelRatio);
    sheet.font = FONT;
    return sheet;
}

const measure = (text: string): number => (sheet ?? clearSheet()).measureText(text).width;

/** The number of characters that fit into a line; at least one. */
function countFitting(text: string): number {
    if (measure(text) <= MAX_LINE_WIDTH) return text.length;
    let fitting = 1;
    let tooMany = text.length;
    while (tooMany - fitting > 1) {
        const count = (fitting + tooMany) >> 1;
        if (measure(text.slice(0, count)) <= MAX_LINE_WIDTH) fitting = count;
        else tooMany = count;
    }
    return fitting;
}

/** Breaks the text after spaces; a word too long for a line is cut. */
function wrapText(text: string): string[] {
    const lines: string[] = [];
    for (let rest = text; rest; ) {
        let length = countFitting(rest);
        if (length < rest.length) length = rest.lastIndexOf(' ', length - 1) + 1 || length;
        lines.push(rest.slice(0, length));
        rest = rest.slice(length);
    }
    return lines;
}

function traceRoundedBox(context: CanvasRenderingContext2D, width: number, height: number): void {
    const near = 0.5;
    const right = near + width;
    const bottom = near + height;
    const radius = CORNER_RADIUS;
    context.beginPath();
    context.moveTo(near + radius, near);
    context.lineTo(right - radius, near);
    context.quadraticCurveTo(right, near, right, near + radius);
    context.lineTo(right, bottom - radius);
    context.quadraticCurveTo(right, bottom, right - radius, bottom);
    context.lineTo(near + radius, bottom);
    context.quadraticCurveTo(near, bottom, near, bottom - radius);
    context.lineTo(near, near + radius);
    context.quadraticCurveTo(near, near, near + radius, near);
    context.closePath();
}

function paintSheet(text: string, color: string): Bubble {
    const lines = wrapText(text);
    const width = Math.floor(2 * PADDING_X + Math.max(0, ...lines.map(measure)));
    const height = 2 * PADDING_Y + LINE_HEIGHT * lines.length;
    const { pixelRatio } = getLabelDevice();
    const context = clearSheet(Math.floor(width * pixelRatio), Math.floor(height * pixelRatio));
    context.fillStyle = 'rgba(0,0,0,0.4)';
    context.fillRect(0, 0, width, height);
    context.strokeStyle = '#525252';
    traceRoundedBox(context, width - 1, height - 1);
    context.stroke();

    lines.forEach((line, i) => {
        const y = BASELINE + LINE_HEIGHT * i;
        context.fillStyle = 'black';
        context.fillText(line, PADDING_X + 1, y + 1);
        context.fillStyle = color;
        context.fillText(line, PADDING_X, y);
    });
    return { text, color, width, height };
}

/** The speech bubble of an entity. */
export class EntityDialog {
    /** Lists what lies over the map where neither it nor a bubble across it could be read. */
    static listWritings: () => readonly Area[] = () => [];

    text = '';
    tick = 0;
    /** The timer that removes the bubble. */
    timeout: number | null = null;
    display = false;
    readonly overlay = new OverlayCanvas('entity-dialog');
    readonly canvas = this.overlay.canvas;
    private readonly body = { left: 0, top: 0, right: 0, bottom: 0 };
    /**
     * The areas that the bubble avoids, and the width of the screen for which they were found. A turn of the phone
     * changes them.
     */
    private kept: readonly Area[] = [];
    private screenWidth = 0;

    set(text: string, color = 'white'): void {
        this.text = text;
        this.tick = clock.now();
        this.display = true;
        this.draw(color);
        this.screenWidth = 0;
        this.stopTimer();
        this.timeout = TickTimers.setTimeout(() => this.remove(), SHOWN_MS);
    }

    remove(): void {
        this.stopTimer();
        this.display = false;
        this.text = '';
        this.overlay.remove();
    }

    clean(): void {
        this.remove();
    }

    render(clipMatrix: ReadonlyMat4): void {
        const { overlay, body } = this;
        const { width, height } = overlay;
        if (innerWidth !== this.screenWidth) this.measureWritings();
        findScreenPoint(clipMatrix, 0);
        body.bottom = screenPoint.y + UNDER_FEET;
        findScreenPoint(clipMatrix, HEAD_HEIGHT);
        const { x, y } = screenPoint;
        body.left = x - BODY_WIDTH / 2;
        body.right = x + BODY_WIDTH / 2;
        body.top = y;
        findClearPlace(x - width / 2, y - height - GAP, width, height, this.kept);
        overlay.place(clearPlace.x, clearPlace.y);
    }

    /** Moves the bubble of this frame over what would cover it between these heights of the page. */
    avoid(top: number, bottom: number): void {
        const { overlay } = this;
        const isCovered = this.display && overlay.top < bottom && overlay.top + overlay.height > top;
        if (isCovered) overlay.place(overlay.left, top - overlay.height - GAP);
    }

    private measureWritings(): void {
        this.screenWidth = innerWidth;
        const writings = EntityDialog.listWritings();
        this.kept = writings.length > 0 ? [...writings, this.body] : [];
    }

    private draw(color: string): void {
        if (painted?.text !== this.text || painted.color !== color) painted = paintSheet(this.text, color);
        const { pixelRatio } = getLabelDevice();
        this.canvas.width = Math.floor(painted.width * pixelRatio);
        this.canvas.height = Math.floor(painted.height * pixelRatio);
        this.overlay.pixelRatio = pixelRatio;
        if (sheet) this.overlay.getContext().drawImage(sheet.canvas, 0, 0);
    }

    private stopTimer(): void {
        if (this.timeout !== null) TickTimers.clearTimeout(this.timeout);
        this.timeout = null;
    }
}
