/** Gives all ids from `first` to `last` the same row. */
export function fillRun<Row>(table: Partial<Record<number, Row>>, first: number, last: number, row: Row): void {
    for (let id = first; id <= last; id++) table[id] = row;
}
