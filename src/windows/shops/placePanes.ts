import type { StorePane } from './StorePane';

const GAP_PX = 4;

const overlap = (a: DOMRect, b: DOMRect) =>
    a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;
const widthOf = (column: readonly StorePane[]) =>
    Math.max(...column.map(({ element }) => element.offsetWidth)) + GAP_PX;
const heightOf = (column: readonly StorePane[]) =>
    column.reduce((sum, { element }) => sum + element.offsetHeight + GAP_PX, 0);

function measure(columns: readonly (readonly StorePane[])[]) {
    const width = columns.reduce((sum, column) => sum + widthOf(column), 0);
    const height = Math.max(...columns.map(heightOf));
    return { columns, width, height, scale: Math.min(window.innerWidth / width, window.innerHeight / height, 1) };
}

/** Arranges the panes one below the other, or the first beside the others. It takes the way that shrinks them less. */
function arrange([first, ...others]: readonly StorePane[]): void {
    const [beside, below] = [measure([[first], others]), measure([[first, ...others]])];
    const { columns, width, height, scale } = beside.scale >= below.scale ? beside : below;
    let x = (window.innerWidth - (width - GAP_PX) * scale) / 2;
    for (const column of columns) {
        let y = (window.innerHeight - (height - GAP_PX) * scale) / 2;
        for (const pane of column) {
            pane.moveTo(Math.round(x), Math.round(y), scale);
            y += heightOf([pane]) * scale;
        }
        x += widthOf(column) * scale;
    }
}

/**
 * Puts the shown panes of a window in their places. On a small screen they would cover each other, and the player could
 * not drag anything between them. They are then arranged anew, but their stored places stay.
 */
export function placePanes(panes: readonly StorePane[]): void {
    const shown = panes.filter(({ element }) => element.offsetWidth > 0);
    const wasPushed = shown.map((pane) => pane.place()).includes(true);
    const boxes = shown.map(({ element }) => element.getBoundingClientRect());
    if (wasPushed && boxes.some((box, at) => boxes.slice(0, at).some((other) => overlap(box, other)))) arrange(shown);
}
