import { clampTo } from './clampTo';
import { showPicture } from './showPicture';

interface TabsOptions {
    /** The tab to begin with, 0 unless given. */
    readonly selected?: number;
    /** The class of the chosen tab's button, "selected" unless given. */
    readonly className?: string;
    /** Where one picture shows all tabs, under transparent buttons. */
    readonly strip?: { readonly element: HTMLElement; picture(index: number): string };
    /** One for each tab, of which only the chosen one is shown. */
    readonly panes?: readonly HTMLElement[];
    /** The player has pressed a tab. It never waits for a picture. */
    onSelect?(index: number): void;
}

/** Buttons of which one is chosen, counted from 0. */
export class Tabs {
    private readonly buttons: readonly HTMLElement[];
    private readonly options: TabsOptions;
    private index = 0;

    constructor(buttons: readonly HTMLElement[], options: TabsOptions = {}) {
        this.buttons = buttons;
        this.options = options;
        buttons.forEach((button, index) => {
            button.dataset.noDrag = '';
            button.addEventListener('mousedown', (event) => event.button === 0 && this.select(index));
            // The keyboard and the gamepad click without a press.
            button.addEventListener('click', () => index !== this.index && this.select(index));
        });
        this.selected = options.selected ?? 0;
    }

    get selected(): number {
        return this.index;
    }

    /** Shows a tab without telling `onSelect`. */
    set selected(index: number) {
        const { className = 'selected', strip, panes = [] } = this.options;
        this.index = clampTo(Math.trunc(index), { min: 0, max: this.buttons.length - 1 });
        for (const [at, button] of this.buttons.entries()) button.classList.toggle(className, at === this.index);
        for (const [at, pane] of panes.entries()) pane.hidden = at !== this.index;
        if (strip) showPicture(strip.element, strip.picture(this.index));
    }

    /** As if the player had pressed the tab. */
    select(index: number): void {
        this.selected = index;
        this.options.onSelect?.(this.index);
    }
}
