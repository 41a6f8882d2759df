import { spans } from '../../core/state/spans';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { GUIComponent } from '../../ui/window/GUIComponent';
import { getSceneSize } from '../../ui/window/getSceneSize';
import { UIManager } from '../../ui/window/UIManager';
import { MouseMode } from '../../ui/window/windowTypes';

const STYLES = ':host { top: 40px; pointer-events: none; } canvas { display: block; }';
const DEFAULT_COLOR = '#FFFF00';
const FONT_SIZE = 12;
const LIFE_MS = 20_000;
// Sizes in pixels.
const LINE_LIMIT = 500;
const SIDE_MARGIN = 10;
const LINE_GAP = 5;

interface AnnounceOptions {
    /** Whether a line feed in the text begins a new line. */
    readonly allowNewlines?: boolean;
    readonly fontSize?: number;
    /** How long the banner stays, in milliseconds. */
    readonly life?: number;
    /**
     * The banner's width. With a given width or height, the lines are centred; otherwise, the banner is as large as its
     * text.
     */
    readonly width?: number | '100%';
    readonly height?: number;
    readonly noBackground?: boolean;
}

/** A word that is wider than the limit has a line to itself. */
function wrap(paragraph: string, limit: number, context: CanvasRenderingContext2D): string[] {
    const lines = [''];
    for (const word of paragraph.split(' ')) {
        const longer = `${lines.at(-1)}${word} `;
        if (context.measureText(longer).width <= limit) lines[lines.length - 1] = longer;
        else lines.push(`${word} `);
    }
    return lines.map((line) => line.trim()).filter(Boolean);
}

/** Sizes the canvas for the text, and paints it. */
function paintBanner(context: CanvasRenderingContext2D, text: string, color: string, options: AnnounceOptions): void {
    const { canvas } = context;
    const screenWidth = getSceneSize().width;
    const fontSize = options.fontSize || FONT_SIZE;
    const lineHeight = fontSize + LINE_GAP;
    const width = options.width === '100%' ? screenWidth : options.width;
    const font = `${fontSize}px Arial`;
    const limit = (width || Math.min(LINE_LIMIT + 2 * SIDE_MARGIN, screenWidth)) - 2 * SIDE_MARGIN;
    context.font = font;
    const lines = (options.allowNewlines ? text.split('\n') : [text]).flatMap((part) => wrap(part, limit, context));
    const lineWidths = lines.map((line) => Math.ceil(context.measureText(line).width) + 2 * SIDE_MARGIN);
    canvas.width = width || Math.max(0, ...lineWidths);
    canvas.height = options.height || 2 * LINE_GAP + lineHeight * lines.length;

    context.fillStyle = 'rgba(0, 0, 0, 0.5)';
    if (!options.noBackground) context.fillRect(0, 0, canvas.width, canvas.height);
    // A canvas forgets its font when it is sized.
    context.font = font;
    context.fillStyle = color;
    const isCentered = Boolean(width || options.height);
    context.textAlign = isCentered ? 'center' : 'left';
    context.textBaseline = isCentered ? 'middle' : 'alphabetic';
    const x = isCentered ? canvas.width / 2 : SIDE_MARGIN;
    const firstY = isCentered ? (canvas.height - (lines.length - 1) * lineHeight) / 2 : lineHeight;
    for (const [i, line] of lines.entries()) context.fillText(line, x, firstY + i * lineHeight);
}

class AnnounceWindow extends GUIComponent {
    override mouseMode = MouseMode.CROSS;
    override needFocus = false;
    override staysAtWarp = true;

    /** Can show an announcement in place of the banner. Returns true when it has done so. */
    presenter: ((text: string, color: string | undefined, options: AnnounceOptions) => boolean) | undefined;

    private timer = 0;

    override render(): string {
        return '<canvas width="0" height="0"></canvas>';
    }

    override onRemove(): void {
        TickTimers.clearTimeout(this.timer);
        this.timer = 0;
    }

    /** Shows the banner with a text. */
    say(text: string, color?: string, options?: AnnounceOptions | boolean): void {
        this.show();
        this.set(text, color, options);
    }

    /**
     * Replaces the text, which then stays for its full time. A boolean in place of the options sets `allowNewlines`.
     */
    set(text: string, color?: string, given: AnnounceOptions | boolean = {}): void {
        const options = typeof given === 'boolean' ? { allowNewlines: given } : given;
        if (this.presenter?.(text, color, options)) {
            this.hide();
            return;
        }
        const canvas = this.query<HTMLCanvasElement>('canvas');
        const context = canvas.getContext('2d');
        if (context) paintBanner(context, text, color || DEFAULT_COLOR, options);
        this.ui?.css({ left: Math.floor((getSceneSize().width - canvas.width) / 2) });
        TickTimers.clearTimeout(this.timer);
        this.timer = TickTimers.setTimeout(() => this.timeEnd(), options.life || LIFE_MS);
    }

    timeEnd(): void {
        this.hide();
    }
}

/** The banner of text near the top of the screen. */
export const Announce = UIManager.addComponent(new AnnounceWindow('Announce', STYLES));

spans.stay.onEnd(() => Announce.hide());
