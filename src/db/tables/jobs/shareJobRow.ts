/** Copies the row of one job to others. If the job has no row, nothing happens. */
export function shareJobRow<Row>(table: Partial<Record<number, Row>>, job: number, others: readonly number[]): void {
    const row = table[job];
    if (row === undefined) return;
    for (const other of others) table[other] = row;
}
