/**
 * The packet lengths that change at each client date. A row is a packet id, its length in bytes and the lengths of the
 * ids that follow it. -1 means that the packet states its length after its id, and 0 that there is no such packet. Date
 * 0 is the start of the year.
 */
type LengthChanges = Readonly<Record<number, readonly (readonly number[])[]>>;

/** Returns the lengths at a client date, by packet id. */
export function lengthsByDate(changes: LengthChanges): (clientDate: number) => Readonly<Record<number, number>> {
    return (clientDate) => {
        const lengths: Record<number, number> = {};
        const lastDate = clientDate || 0; // A date that is no number comes before all others.
        for (const [date, rows] of Object.entries(changes)) {
            if (Number(date) > lastDate) break;
            for (const [firstId, ...run] of rows) {
                run.forEach((length, i) => {
                    if (length) lengths[firstId + i] = length;
                    else delete lengths[firstId + i];
                });
            }
        }
        return lengths;
    };
}
