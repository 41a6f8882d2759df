/*
 * Gives its subclasses a canvas display that ignores the pointer, and the means to draw sprite
 * glyphs on it. `withSprite` fetches a sprite file and keeps it for the window's lifetime, and
 * `write` then replaces the canvas content with placed glyphs.
 */
import { EFFECTS } from '../../../db/lookups/archiveNames';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { MouseMode } from '../../../ui/window/windowTypes';
import { addActionFrame, loadSpriteActions, middleFrame, type SpriteActions } from '../../kit/drawActionFrame';
import phoneStyles from './PvPDisplay.phone.css?raw';
import type { PlacedGlyph } from './pvpGlyphs';

const ABOVE_ALL_WINDOWS = 999;
const STYLES = ':host { pointer-events: none; } canvas { display: block; image-rendering: pixelated; }';

/** A window that only shows numbers in a sprite font, above the others and out of the pointer's way. */
export abstract class PvPDisplay extends GUIComponent {
    override mouseMode = MouseMode.CROSS;
    override needFocus = false;

    private readonly sprites = new Map<string, SpriteActions>();

    constructor(name: string, styles: string) {
        super(name, STYLES + styles, { form: 'hud', sheet: phoneStyles });
    }

    override init(): void {
        this.ui?.css({ zIndex: String(ABOVE_ALL_WINDOWS) });
    }

    /** Calls back with an effect sprite, which is loaded at its first use. */
    protected withSprite(name: string, use: (files: SpriteActions) => void): void {
        // A kept sprite calls back at once, but a new one may do so later. Callers must therefore
        // check inside the callback whether the drawing is still wanted.
        const kept = this.sprites.get(name);
        if (kept) {
            use(kept);
            return;
        }
        loadSpriteActions(`${EFFECTS}/${name}`, (files) => {
            this.sprites.set(name, files);
            use(files);
        });
    }

    protected clear(canvas: HTMLCanvasElement): void {
        // Without a 2D context, nothing happens.
        canvas.getContext('2d')?.clearRect(0, 0, canvas.width, canvas.height);
    }

    protected write(canvas: HTMLCanvasElement, { sprite, actions }: SpriteActions, text: readonly PlacedGlyph[]): void {
        this.clear(canvas);
        // Each glyph number picks an action of the sprite. The frames add up on one canvas, so it
        // has to be cleared once before the loop and not between glyphs.
        for (const [glyph, x, y] of text) addActionFrame(canvas, sprite, middleFrame(actions[glyph]), x, y);
    }
}
