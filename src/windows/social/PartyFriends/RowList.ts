/** The rows of one tab. Each row belongs to a record, so that rows and selection stay right when the list changes. */
export class RowList<Entry> {
    selected: Entry | undefined;
    private readonly rows = new Map<Entry, HTMLElement>();
    private readonly getContainer: () => HTMLElement;
    private readonly createRow: (entry: Entry) => HTMLElement;

    constructor(getContainer: () => HTMLElement, createRow: (entry: Entry) => HTMLElement) {
        this.getContainer = getContainer;
        this.createRow = createRow;
    }

    rowOf(entry: Entry): HTMLElement | undefined {
        return this.rows.get(entry);
    }

    /** The record of the row in which an event happened. */
    entryAt(target: EventTarget | null): Entry | undefined {
        for (const [entry, row] of this.rows) if (row.contains(target as Node)) return entry;
        return undefined;
    }

    /** Draws the row of a record again in its place. A new row goes to the end. */
    draw(entry: Entry): void {
        const row = this.createRow(entry);
        row.classList.toggle('selection', entry === this.selected);
        const before = this.rows.get(entry);
        if (before) before.replaceWith(row);
        else this.getContainer().append(row);
        this.rows.set(entry, row);
    }

    select(entry: Entry | undefined): void {
        this.selected = entry;
        for (const [known, row] of this.rows) row.classList.toggle('selection', known === entry);
    }

    remove(entry: Entry): void {
        if (entry === this.selected) this.selected = undefined;
        this.rows.get(entry)?.remove();
        this.rows.delete(entry);
    }

    clear(): void {
        for (const entry of this.rows.keys()) this.remove(entry);
    }
}
