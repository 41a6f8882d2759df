/** Gives the row of one job to others as well; a job without a row gives them none. */
export function shareJobRow<Row>(table: Partial<Record<number, Row>>, job: number, others: readonly number[]): void {
    const row = table[job];
    if (row === undefined) return;
    for (const other of others) table[other] = row;
}
