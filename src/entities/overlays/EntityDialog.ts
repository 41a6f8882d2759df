import type { ReadonlyMat4 } from 'gl-matrix';
import { clock } from '../../core/clock';
import { Renderer } from '../../renderer/frame/Renderer';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { getPlayer } from '../getPlayer';
import { getLabelDevice } from './drawLabelLine';
import { type Area, clearPlace, findClearPlace, isClear } from './findClearPlace';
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
/** The number of bubbles that keep clear of each other. In a crowd's fight there is no room for more. */
const MOST_APART = 12;
/** How long the measured places of texts on the screen are used. Measuring makes the browser lay out the page. */
const MEASURED_MS = 1000;
/** How long a bubble stays at a place that it has found. One that moves more often can't be read. */
const SEARCH_MS = 600;

/** From this number of bubbles on, new ones take the canvases of old ones. */
const MANY_BUBBLES = 32;

/**
 * The canvas on which every bubble is measured and drawn, before it is copied to the bubble's own canvas. Setting a
 * font takes longer than drawing, and a canvas forgets its font whenever its size is set.
 */
let sheet: CanvasRenderingContext2D | undefined;

interface Bubble {
    readonly canvas: HTMLCanvasElement;
    /** The number of entities that show this bubble. */
    speakers: number;
}

/**
 * All bubbles by pixel ratio, colour and text, the last one said at the end. Entities that say the same text share a
 * bubble: in a fight, many call out the same few skills.
 */
const bubbles = new Map<string, Bubble>();

/** Clears the canvas for drawing, and makes it at least this large, in canvas pixels. */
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

/** Finds a canvas for a bubble. Creating one takes several times as long as using an old one again. */
function takeCanvas(): HTMLCanvasElement {
    if (bubbles.size >= MANY_BUBBLES) {
        for (const [key, { canvas, speakers }] of bubbles) {
            if (speakers > 0) continue;
            bubbles.delete(key);
            return canvas;
        }
    }
    return document.createElement('canvas');
}

function paintBubble(text: string, color: string): Bubble {
    const lines = wrapText(text);
    const width = Math.floor(2 * PADDING_X + Math.max(0, ...lines.map(measure)));
    const height = 2 * PADDING_Y + LINE_HEIGHT * lines.length;
    const { pixelRatio } = getLabelDevice();
    const canvas = takeCanvas();
    canvas.width = Math.floor(width * pixelRatio);
    canvas.height = Math.floor(height * pixelRatio);
    const context = clearSheet(canvas.width, canvas.height);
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
    canvas.getContext('2d')!.drawImage(context.canvas, 0, 0);
    return { canvas, speakers: 0 };
}

function getBubble(text: string, color: string): Bubble {
    // A canvas that was painted for another pixel ratio would have the wrong size.
    const key = `${getLabelDevice().pixelRatio} ${color} ${text}`;
    const bubble = bubbles.get(key) ?? paintBubble(text, color);
    bubbles.delete(key);
    bubbles.set(key, bubble);
    return bubble;
}

/**
 * The newest bubbles, the oldest of them first. Of two that cover each other the newer one moves, so that a bubble
 * stays where it is while it is being read.
 */
const apart: EntityDialog[] = [];
/** The places that the bubble which is being placed must not cover. */
const areas: Area[] = [];
/** The place of the player's character. */
const ownBody = { left: 0, top: 0, right: 0, bottom: 0 };
let writings: readonly Area[] = [];
let measuredAt = Number.NEGATIVE_INFINITY;
let measuredWidth = 0;

/** Keeps a bubble whole at the screen's edge. It leaves the screen only after its speaker. */
function keepInside(start: number, size: number, speaker: number, screenSize: number): number {
    const last = Math.max(screenSize - size, speaker - size);
    return Math.max(Math.min(start, last), Math.min(0, speaker));
}

/** Adds the places of some of the newest bubbles to the areas. */
function listPlaces(start: number, end: number): void {
    for (let i = start; i < end; i++) if (apart[i].overlay.isShown) areas.push(apart[i].place);
}

/** Adds the player's character, which others' bubbles must not cover. For its own bubble, `body` is that place. */
function listOwnBody(speaker: EntityDialog): void {
    const player = getPlayer();
    if (!player || player.dialog === speaker) return;
    const { x1, y1, x2, y2 } = player.boundingRect;
    ownBody.left = x1;
    ownBody.top = y1;
    ownBody.right = x2;
    ownBody.bottom = y2;
    areas.push(ownBody);
}

/** The speech bubble of an entity. */
export class EntityDialog {
    /** Lists the places on the screen that a bubble should not cover, because texts are shown there. */
    static listWritings: () => readonly Area[] = () => [];

    text = '';
    tick = 0;
    /** The timer that removes the bubble. */
    timeout: number | null = null;
    display = false;
    readonly overlay = new OverlayCanvas('entity-dialog');
    private readonly body = { left: 0, top: 0, right: 0, bottom: 0 };
    /** The bubble's place on the page. Newer bubbles keep clear of it. */
    readonly place = { left: 0, top: 0, right: 0, bottom: 0, rim: 0 };
    /** How far the bubble stands from its place above the speaker, so that it covers nothing. */
    private shiftX = 0;
    private shiftY = 0;
    private searchedAt = Number.NEGATIVE_INFINITY;
    private bubble: Bubble | undefined;

    get canvas(): HTMLCanvasElement {
        return this.overlay.canvas;
    }

    set(text: string, color = 'white'): void {
        this.text = text;
        this.tick = clock.now();
        this.display = true;
        this.showBubble(getBubble(text, color));
        this.overlay.raise();
        this.shiftX = 0;
        this.shiftY = 0;
        this.searchedAt = Number.NEGATIVE_INFINITY;
        this.leaveOthers();
        if (apart.push(this) > MOST_APART) apart[0].leaveOthers();
        this.stopTimer();
        this.timeout = TickTimers.setTimeout(() => this.remove(), SHOWN_MS);
    }

    remove(): void {
        this.leaveOthers();
        this.stopTimer();
        this.display = false;
        this.text = '';
        this.showBubble(undefined);
        this.overlay.remove();
    }

    clean(): void {
        this.remove();
    }

    render(clipMatrix: ReadonlyMat4): void {
        const { overlay, body } = this;
        const { width, height } = overlay;
        findScreenPoint(clipMatrix, 0);
        body.bottom = screenPoint.y + UNDER_FEET;
        findScreenPoint(clipMatrix, HEAD_HEIGHT);
        const { x, y } = screenPoint;
        body.left = x - BODY_WIDTH / 2;
        body.right = x + BODY_WIDTH / 2;
        body.top = y;
        const left = keepInside(x - width / 2, width, x, Renderer.width);
        const top = keepInside(y - height - GAP, height, y, Renderer.height);
        if (x < 0 || x > Renderer.width || y < 0 || y > Renderer.height) {
            this.moveTo(left, top);
            return;
        }
        // In a crowd, only the newest bubbles look for a place. The others keep theirs beside their speakers.
        if (apart.includes(this)) this.findShift(left, top);
        this.moveTo(left + this.shiftX, top + this.shiftY);
    }

    /** Moves the bubble above a sign that covers the page between these two heights. */
    avoid(top: number, bottom: number): void {
        const { overlay } = this;
        const isCovered = this.display && overlay.top < bottom && overlay.top + overlay.height > top;
        if (isCovered) this.moveTo(overlay.left, top - overlay.height - GAP);
    }

    /** Moves the bubble when it covers something, and back when the place above its speaker is free again. */
    private findShift(left: number, top: number): void {
        const now = clock.now();
        if (now - this.searchedAt < SEARCH_MS) return;
        const { shiftX, shiftY } = this;
        const { width, height } = this.overlay;
        const index = apart.indexOf(this);
        this.listAreas();
        listPlaces(0, index);
        const covers = !isClear(left + shiftX, top + shiftY, width, height, areas, Renderer);
        if (!covers && shiftX === 0 && shiftY === 0) return;
        this.searchedAt = now;
        // If it moved onto a newer bubble, that one would have to move as well.
        listPlaces(index + 1, apart.length);
        if (!covers && !isClear(left, top, width, height, areas, Renderer)) return;
        findClearPlace(left, top, width, height, areas, Renderer);
        this.shiftX = clearPlace.x - left;
        this.shiftY = clearPlace.y - top;
    }

    private moveTo(left: number, top: number): void {
        const { overlay, place } = this;
        overlay.place(left, top);
        place.left = left;
        place.top = top;
        place.right = left + overlay.width;
        place.bottom = top + overlay.height;
    }

    private listAreas(): void {
        // Turning the phone moves all texts on the screen, so they are measured again at once.
        if (Renderer.width !== measuredWidth || clock.now() - measuredAt > MEASURED_MS) {
            measuredWidth = Renderer.width;
            measuredAt = clock.now();
            writings = EntityDialog.listWritings();
        }
        areas.length = 0;
        areas.push(this.body);
        listOwnBody(this);
        for (const writing of writings) areas.push(writing);
    }

    private leaveOthers(): void {
        const at = apart.indexOf(this);
        if (at !== -1) apart.splice(at, 1);
    }

    private showBubble(bubble: Bubble | undefined): void {
        if (this.bubble) this.bubble.speakers--;
        this.bubble = bubble;
        if (!bubble) return;
        bubble.speakers++;
        this.overlay.showCanvas(bubble.canvas, getLabelDevice().pixelRatio);
    }

    private stopTimer(): void {
        if (this.timeout !== null) TickTimers.clearTimeout(this.timeout);
        this.timeout = null;
    }
}
