import { clampTo } from './clampTo';
import { showPicture } from './showPicture';

interface TabsOptions {
    /** The tab that is chosen first, 0 by default. */
    readonly selected?: number;
    /** The class for the button of the chosen tab, "selected" by default. */
    readonly className?: string;
    /** A single picture that shows all tabs, with transparent buttons over it. */
    readonly strip?: { readonly element: HTMLElement; picture(index: number): string };
    /** The content of each tab. Only that of the chosen tab is visible. */
    readonly panes?: readonly HTMLElement[];
    /** Called when the player has pressed a tab, even if its pictures are still loading. */
    onSelect?(index: number): void;
}

/** A row of buttons of which one is chosen. They are counted from 0. */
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
            // The keyboard and the gamepad cause only a click, without a `mousedown` before it.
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

    /** Chooses a tab as if the player had pressed it. Another tab's content is shown from its start. */
    select(index: number): void {
        const earlier = this.index;
        this.selected = index;
        let area = this.index === earlier ? undefined : this.options.panes?.[this.index]?.parentElement;
        for (; area; area = area.parentElement) area.scrollTop = 0;
        this.options.onSelect?.(this.index);
    }
}
