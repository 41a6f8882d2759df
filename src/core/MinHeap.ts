/** A priority queue: `isBefore` decides the order in which entries come out. */
export class MinHeap<T> {
    private readonly entries: T[] = [];
    private readonly isBefore: (a: T, b: T) => boolean;

    constructor(isBefore: (a: T, b: T) => boolean) {
        this.isBefore = isBefore;
    }

    peek(): T | undefined {
        return this.entries[0];
    }

    push(entry: T): void {
        const { entries } = this;
        let at = entries.length;
        while (at > 0) {
            const parent = (at - 1) >> 1;
            if (!this.isBefore(entry, entries[parent])) break;
            entries[at] = entries[parent];
            at = parent;
        }
        entries[at] = entry;
    }

    pop(): T | undefined {
        const { entries } = this;
        const first = entries[0];
        const last = entries.pop();
        if (last === undefined || entries.length === 0) return first;
        let at = 0;
        for (let child = 1; child < entries.length; child = at * 2 + 1) {
            if (child + 1 < entries.length && this.isBefore(entries[child + 1], entries[child])) child++;
            if (!this.isBefore(entries[child], last)) break;
            entries[at] = entries[child];
            at = child;
        }
        entries[at] = last;
        return first;
    }

    clear(): void {
        this.entries.length = 0;
    }
}
