const MAX_LINES = 50;

/** The lines that a player has typed into a field. Up and Down bring them back. */
export class InputHistory {
    /** The lines, oldest first. */
    readonly list: string[] = [];
    /** The shown line's place in the list. The list's length stands for the empty line after the newest one. */
    index = 0;
    /** Whether the list keeps each line only once. A line that is typed again then moves to the end. */
    readonly uniqueKey: boolean;

    constructor(uniqueKey = false) {
        this.uniqueKey = uniqueKey;
    }

    push(line: string): void {
        const { list } = this;
        if (list.at(-1) !== line) {
            if (this.uniqueKey && list.includes(line)) list.splice(list.indexOf(line), 1);
            if (list.length >= MAX_LINES) list.shift();
            list.push(line);
        }
        this.index = list.length;
    }

    previous(): string {
        if (this.index > 0) this.index--;
        return this.list[this.index] ?? '';
    }

    next(): string {
        if (this.index < this.list.length) this.index++;
        return this.list[this.index] ?? '';
    }

    clear(): void {
        this.list.length = 0;
        this.index = 0;
    }
}
