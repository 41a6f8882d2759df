import { getMessage } from '../../../db/lookups/messages';
import type { StatusInfoRecord } from '../../../db/tables/skills/StatusInfo';
import type { Lasting } from '../../../player/status/statuses';

export const ICON_SIZE = 32;
const LAST_MINUTE_MS = 60_000;
const TIME_REFRESH_MS = 1000;
const LAST_MINUTE_COLOR = 'rgba(255,150,50,0.65)';
const COLOR = 'rgba(255,255,255,0.65)';
/** The radius of the slice that covers an icon as time passes. It is large enough for the icon's corners. */
const PIE_RADIUS = 24;
const TWELVE_O_CLOCK = 1.5 * Math.PI;

export interface StatusEntry {
    readonly element: HTMLElement;
    readonly ctx: CanvasRenderingContext2D;
    /** The icon; undefined until it has loaded. */
    img?: CanvasImageSource;
    lasting: Lasting;
    /** The file name of an icon that replaces the status's own. */
    tkmVariant?: string;
    /** The element in the description that shows the remaining time. */
    readonly time?: HTMLElement;
    timeTick: number;
}

/** A line of the description, with a field for the remaining time in place of "%s". */
function createLine(text: string, color: string | null | undefined): HTMLElement {
    const line = document.createElement('div');
    if (color) line.style.color = color;
    const [before, ...after] = text.split('%s');
    line.append(before);
    if (after.length === 0) return line;
    const time = document.createElement('span');
    time.className = 'time';
    time.textContent = '0';
    line.append(time, after.join('%s'));
    return line;
}

/** Creates the entry of a status. Its element is added to the panel once the icon has loaded. */
export function createStatusEntry({ descript }: StatusInfoRecord, lasting: Lasting): StatusEntry {
    const element = document.createElement('div');
    element.className = 'state';
    // The description is shown by a class, because with `:hover` it would stay after a tap. The event "x_remove" comes
    // when the icon is removed under the pointer.
    element.addEventListener('pointerenter', () => element.classList.add('pointed'));
    for (const type of ['pointerleave', 'x_remove']) {
        element.addEventListener(type, () => element.classList.remove('pointed'));
    }
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = ICON_SIZE;
    element.append(canvas);
    if (descript?.length) {
        const description = document.createElement('div');
        description.className = 'description';
        description.append(...descript.map(([text, color]) => createLine(text, color)));
        element.append(description);
    }
    const ctx = canvas.getContext('2d');
    if (!ctx) throw new Error('StatusIcons::createStatusEntry() - No 2D canvas');
    const time = element.querySelector<HTMLElement>('.time') ?? undefined;
    return { element, ctx, lasting, time, timeTick: 0 };
}

function formatRemaining(remainingMs: number): string {
    if (remainingMs <= 0 || remainingMs === Number.POSITIVE_INFINITY) return '';
    const seconds = Math.floor(remainingMs / 1000);
    const minutes = Math.floor(seconds / 60);
    const minuteText = minutes > 0 ? `${minutes} ${getMessage(1807, 'minute')} ` : '';
    return `${minuteText}${seconds % 60} ${getMessage(1808, 'second')}`;
}

/** Covers the icon with a slice that grows until the last minute begins. During that minute, a second slice grows. */
export function drawStatusEntry(entry: StatusEntry, tick: number): void {
    const { ctx, img, lasting, time } = entry;
    if (!img) return;
    const { start } = lasting;
    const end = Math.max(lasting.end, tick);
    const isLastMinute = end < tick + LAST_MINUTE_MS;
    const fraction = isLastMinute
        ? 1 - (end - tick) / LAST_MINUTE_MS
        : (tick - start) / (end - LAST_MINUTE_MS - start || 1);
    const center = ICON_SIZE / 2;
    ctx.clearRect(0, 0, ICON_SIZE, ICON_SIZE);
    ctx.drawImage(img, 0, 0);
    ctx.fillStyle = isLastMinute ? LAST_MINUTE_COLOR : COLOR;
    ctx.beginPath();
    ctx.moveTo(center, center);
    // After a whole turn the slice is empty: either the time is over, or the slice of the other colour begins.
    ctx.arc(center, center, PIE_RADIUS, TWELVE_O_CLOCK, ((1.5 + 2 * fraction) % 2) * Math.PI);
    ctx.fill();

    if (!time || tick <= entry.timeTick + TIME_REFRESH_MS) return;
    entry.timeTick = tick;
    time.textContent = formatRemaining(end - tick);
}
