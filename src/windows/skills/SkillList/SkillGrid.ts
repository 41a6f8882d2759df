import { createElement } from '../../../ui/kit/createElement';

const COLUMNS = 7;
const FIRST_ROWS = 6;

/** The numbered cells of one tab of the skill tree. */
export class SkillGrid {
    private readonly pane: HTMLElement;
    private readonly rows = new Map<number, HTMLElement[]>();

    constructor(pane: HTMLElement) {
        this.pane = pane;
        this.clear();
    }

    get skillCount(): number {
        return this.pane.querySelectorAll('.skill').length;
    }

    /** Removes all skills, and the rows that were added for them. */
    clear(): void {
        this.pane.replaceChildren();
        this.rows.clear();
        for (let order = 0; order < FIRST_ROWS; order++) this.addRow(order);
    }

    /** The cell with this number; undefined while the grid has no row for it. */
    findCell(number: number): HTMLElement | undefined {
        return this.rows.get(Math.floor(number / COLUMNS))?.[number % COLUMNS];
    }

    openCell(number: number): HTMLElement | undefined {
        const order = Math.floor(number / COLUMNS);
        if (order >= FIRST_ROWS && !this.rows.has(order)) this.addRow(order);
        return this.findCell(number);
    }

    private addRow(order: number): void {
        const cells = Array.from({ length: COLUMNS }, (_, column) =>
            createElement('div', `skillCol s${order * COLUMNS + column}`),
        );
        const row = createElement('div', 'skillRow');
        row.append(...cells);
        // This attribute tells `watchScrollAreas` that nothing in the cells scrolls. Otherwise it would search a cell
        // for scrollable elements whenever the cell's class changes.
        for (const part of [row, ...cells]) part.dataset.plainRows = '';
        const next = Math.min(...[...this.rows.keys()].filter((other) => other > order));
        this.pane.insertBefore(row, this.rows.get(next)?.[0].parentElement ?? null);
        this.rows.set(order, cells);
    }
}
