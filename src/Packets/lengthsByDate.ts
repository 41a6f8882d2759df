/**
 * What changes at each client date. A row is a packet id with its length and those of the ids that follow it, in bytes
 * with the id; -1 is a length that the packet states after its id, 0 is none. Date 0 is the start of the year.
 */
type LengthChanges = Readonly<Record<number, readonly (readonly number[])[]>>;

/** Gives the lengths that hold at a client date, by packet id. */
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
