/*
 * Builds one hidden button with a canvas for each cart type in the options, and lets subclasses
 * decide which are visible and what a click does. A subclass calls `show` and then `offer`, which
 * reveals the matching boxes and draws their carts. A click reaches the subclass through `choose`.
 * The type travels in each box's `data-type` attribute, which both clicks and drawing read back.
 */
import { getCartPath } from '../../../db/lookups/looks/equipmentPaths';
import { Frame } from '../../../ui/kit/Frame';
import { centerWindow } from '../../../ui/kit/placement';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { drawActionFrame, loadSpriteActions, middleFrame } from '../../kit/drawActionFrame';
import styles from './CartChooser.css?raw';

const BOX = { width: 75, height: 80 } as const;
/**
 * The point lies at x 37.5, the middle of the box, and at y 90, which is 10 pixels below the
 * canvas.
 */
const ORIGIN = { x: BOX.width / 2, y: BOX.height + 10 } as const;

interface CartChooserOptions {
    readonly width: number;
    readonly titleBar: string;
    /** The cart types that have a box. */
    readonly types: readonly number[];
    readonly escape: true | 'consume';
}

/** A row of cart pictures, of which the player chooses one. It is hidden until it is called. */
export abstract class CartChooser extends GUIComponent {
    override staysInPage = true;
    readonly frame: Frame;
    private readonly options: CartChooserOptions;

    constructor(name: string, options: CartChooserOptions) {
        // The width goes into the style sheet here because `this.options` cannot be set before
        // `super` returns.
        super(name, `${styles} :host { width: ${options.width}px; }`);
        this.options = options;
        this.frame = new Frame(this, { escape: options.escape, onMini: () => {} });
    }

    override render(): string {
        const boxes = this.options.types.map(
            (type) => `<button class="cart" data-type="${type}" aria-label="Cart ${type}" hidden>
                <canvas width="${BOX.width}" height="${BOX.height}"></canvas></button>`,
        );
        return `<div class="ui-window">${this.options.titleBar}<div class="panel">${boxes.join('')}</div></div>`;
    }

    override init(): void {
        centerWindow(this);
        for (const box of this.queryAll('.cart')) {
            box.addEventListener('click', () => this.choose(Number(box.dataset.type)));
        }
    }

    override onAppend(): void {
        this.hide();
    }

    protected abstract choose(type: number): void;

    /** Shows only the boxes of these cart types. */
    protected offer(types: readonly number[]): void {
        // Attributes hold text, so the type is turned into a number first: `includes` would never
        // find "3" among numbers.
        for (const box of this.queryAll('.cart')) box.hidden = !types.includes(Number(box.dataset.type));
        // A hidden window is not drawn, so `offer` must follow `show`, or the canvases stay as
        // they were.
        if (this.isShown) this.drawCarts();
    }

    private drawCarts(): void {
        // Leaving out the hidden boxes avoids loading sprites for carts that are not offered.
        for (const canvas of this.queryAll<HTMLCanvasElement>('.cart:not([hidden]) canvas')) {
            loadSpriteActions(getCartPath(Number(canvas.parentElement?.dataset.type)), ({ sprite, actions }) =>
                drawActionFrame(canvas, sprite, middleFrame(actions[0]), ORIGIN.x, ORIGIN.y),
            );
        }
    }
}
