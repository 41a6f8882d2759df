/*
 * Turns a few options into a HUD button that calls the given function on a click. The options are
 * stored once and read again by `render` and `init`.
 */
import { GUIComponent } from '../../ui/window/GUIComponent';
import { MouseMode } from '../../ui/window/windowTypes';

const PRESSES = ['mousedown', 'touchstart', 'touchend'];

interface PageIconOptions {
    readonly className?: string;
    readonly label: string;
    readonly picture: string;
    readonly styles: string;
    readonly onClick: () => void;
}

/** A button that stays on the screen until the player leaves the map. A press on it doesn't reach the map. */
export class PageIcon extends GUIComponent {
    override mouseMode = MouseMode.CROSS;
    override needFocus = false;
    private readonly options: PageIconOptions;

    constructor(name: string, options: PageIconOptions) {
        super(name, options.styles, { form: 'hud' });
        // `render` and `init` read this field, so neither may run before the constructor has
        // ended.
        this.options = options;
    }

    override render(): string {
        const { className = '', label, picture } = this.options;
        return `<ui-button class="ui-textbutton ${className}" bg="basic_interface/${picture}.bmp">${label}</ui-button>`;
    }

    override init(): void {
        const button = this.query('ui-button');
        for (const type of PRESSES) {
            // The click isn't among these types, so it still bubbles. The listeners are passive
            // because they never cancel the browser's own action.
            button.addEventListener(type, (event) => event.stopPropagation(), { passive: true });
        }
        button.addEventListener('click', this.options.onClick);
    }
}
