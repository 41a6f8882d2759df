import { type ChatLine, MAX_LINES } from '../../../player/chat/chatLog';
import { lineColor } from '../../../player/chat/lineKinds';

/** A list that is scrolled up no further than this still follows its new lines. */
const AT_END_PX = 5;
const DEFAULT_LINE_HEIGHT = 14;
const WHEEL_NOTCH = 120;
/** The address of a file that a line offers. Players can't write such an address, because their quotes are escaped. */
const BLOB_ADDRESS = /(?<==")blob:[^"]+/g;

/** A line as the chat box draws it: without colour codes, and as markup where it has item links. */
export interface DrawnLine extends ChatLine {
    /**
     * How many places still need the files that the line offers: each pane with the line, and the queue until it is
     * empty.
     */
    holders: number;
}

export function releaseLine(line: DrawnLine): void {
    if (--line.holders > 0 || !line.override) return;
    for (const address of line.text.match(BLOB_ADDRESS) ?? []) URL.revokeObjectURL(address);
}

function createRow({ text, color, colorType, override }: DrawnLine): HTMLElement {
    const row = document.createElement('div');
    row.style.color = color ?? lineColor(colorType);
    if (override) row.innerHTML = text;
    else row.textContent = text;
    return row;
}

/** The newest lines of one tab. */
export class ChatPane {
    readonly element = document.createElement('div');
    private readonly lines: DrawnLine[] = [];

    constructor(tabId: number) {
        const { element } = this;
        element.className = 'content';
        element.dataset.content = String(tabId);
        element.dataset.scrollbarSkin = 'chatbox';
        element.dataset.plainRows = '';
        element.addEventListener('wheel', (event) => this.scrollByLines(event), { passive: false });
    }

    /** Adds lines. A hidden pane does not scroll to them, because the browser would have to lay out the page twice. */
    add(arrived: readonly DrawnLine[], isInSight: boolean): void {
        if (arrived.length === 0) return;
        const { element, lines } = this;
        const wasAtEnd = isInSight && element.scrollTop + element.clientHeight >= element.scrollHeight - AT_END_PX;
        // A page in the background gets no frames, so thousands of lines may have waited.
        const kept = arrived.slice(-MAX_LINES);
        for (const line of kept) line.holders++;
        lines.push(...kept);
        element.append(...kept.map(createRow));
        this.dropOldest(lines.length - MAX_LINES);
        if (wasAtEnd) this.scrollToEnd();
    }

    clear(): void {
        this.dropOldest(this.lines.length);
    }

    scrollToEnd(): void {
        this.element.scrollTop = this.element.scrollHeight;
    }

    private dropOldest(count: number): void {
        for (const line of this.lines.splice(0, count)) {
            this.element.firstElementChild?.remove();
            releaseLine(line);
        }
    }

    private scrollByLines(event: WheelEvent): void {
        const { element } = this;
        const lineHeight = Math.round(Number.parseFloat(getComputedStyle(element).lineHeight)) || DEFAULT_LINE_HEIGHT;
        const notches = Math.round(event.deltaY / WHEEL_NOTCH) || Math.sign(event.deltaY);
        element.scrollTop = (Math.floor(Math.round(element.scrollTop) / lineHeight) + notches) * lineHeight;
        event.preventDefault();
        event.stopPropagation();
    }
}
