import { clampTo } from './clampTo';

interface PagerOptions {
    readonly pageSize: number;
    /** The button for the previous page. A button that leads nowhere has the class and the attribute "disabled". */
    readonly previous?: HTMLElement;
    readonly next?: HTMLElement;
    /** Elements that show the number of the page, counted from 1, and the number of pages. */
    readonly current?: HTMLElement;
    readonly total?: HTMLElement;
    /** Draws a page. Here, pages are counted from 0. */
    onPage(page: number): void;
}

/** Turns the pages of a long list. */
export class Pager {
    private readonly options: PagerOptions;
    private index = 0;
    private pages = 1;

    constructor(options: PagerOptions) {
        this.options = options;
        options.previous?.addEventListener('click', () => this.index > 0 && this.move(-1));
        options.next?.addEventListener('click', () => this.index < this.pages - 1 && this.move(1));
        this.showState();
    }

    get page(): number {
        return this.index;
    }

    /** The number of pages; an empty list has one. */
    get pageCount(): number {
        return this.pages;
    }

    /**
     * Sets the length of the list and draws a page, by default the current one. If it no longer exists, the nearest one
     * is drawn.
     */
    setCount(entryCount: number, page = this.index): void {
        this.pages = Math.max(Math.ceil(entryCount / this.options.pageSize), 1);
        this.go(page);
    }

    go(page: number): void {
        this.index = clampTo(page, { min: 0, max: this.pages - 1 });
        this.showState();
        this.options.onPage(this.index);
    }

    move(delta: number): void {
        this.go(this.index + delta);
    }

    /** The entries on the current page. */
    slice<Entry>(entries: readonly Entry[]): Entry[] {
        const { pageSize } = this.options;
        return entries.slice(this.index * pageSize, (this.index + 1) * pageSize);
    }

    private showState(): void {
        const { previous, next, current, total } = this.options;
        if (previous) setDisabled(previous, this.index === 0);
        if (next) setDisabled(next, this.index === this.pages - 1);
        if (current) current.textContent = String(this.index + 1);
        if (total) total.textContent = String(this.pages);
    }
}

function setDisabled(button: HTMLElement, isDisabled: boolean): void {
    button.classList.toggle('disabled', isDisabled);
    button.toggleAttribute('disabled', isDisabled);
}
