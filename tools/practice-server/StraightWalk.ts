import type { Cell } from './PacketWriter';

/** The client follows no longer way. */
const LONGEST_WALK = 32;

interface Step {
    readonly cell: Cell;
    readonly endsAt: number;
}

/** A walk toward a cell as the client draws it, first diagonal, then straight. It ends before what stands in its way. */
export class StraightWalk {
    private readonly steps: Step[];

    constructor(from: Cell, to: Cell, msPerCell: number, startsAt: number, isFree: (cell: Cell) => boolean) {
        this.steps = [{ cell: from, endsAt: startsAt }];
        while (this.steps.length <= LONGEST_WALK) {
            const { cell, endsAt } = this.steps[this.steps.length - 1];
            const [right, up] = [Math.sign(to[0] - cell[0]), Math.sign(to[1] - cell[1])];
            const next: Cell = [cell[0] + right, cell[1] + up];
            if ((right === 0 && up === 0) || !isFree(next)) break;
            this.steps.push({ cell: next, endsAt: endsAt + msPerCell * (right && up ? Math.SQRT2 : 1) });
        }
    }

    get end(): Cell {
        return this.steps[this.steps.length - 1].cell;
    }

    /** The cell that the walker stands on at a time. */
    cellAt(tick: number): Cell {
        return (this.steps.findLast(({ endsAt }) => endsAt <= tick) ?? this.steps[0]).cell;
    }
}
