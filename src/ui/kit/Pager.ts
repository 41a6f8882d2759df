import { clampTo } from './clampTo';

interface PagerOptions {
    readonly pageSize: number;
    /** A button that leads nowhere has the class and the attribute "disabled". */
    readonly previous?: HTMLElement;
    readonly next?: HTMLElement;
    /** Get the page's number, from 1, and the number of pages. */
    readonly current?: HTMLElement;
    readonly total?: HTMLElement;
    /** Draws a page, counted from 0. */
    onPage(page: number): void;
}

/** Leafs through a list that is shown a page at a time. */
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

    /** An empty list has one page. */
    get pageCount(): number {
        return this.pages;
    }

    /** Takes the length of the list and draws a page: the present one unless given, or the nearest that there is. */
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

    /** The entries of the present page. */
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
