import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';

interface Cell {
    readonly x: number;
    readonly y: number;
}

/** The map cells of party or guild members, by account id. The server sends them only to other members. */
export class MemberPlaces {
    private readonly cells = new Map<number, Cell>();
    private readonly changed = new Emitter();
    readonly onChange = this.changed.on;

    constructor() {
        spans.map.onEnd(() => this.clear());
    }

    get entries(): ReadonlyMap<number, Cell> {
        return this.cells;
    }

    /** Sets a member's cell. The server sends a negative one for a member who has left the map. */
    set(AID: number, x: number, y: number): void {
        if (x < 0 || y < 0) this.cells.delete(AID);
        else this.cells.set(AID, { x, y });
        this.changed.emit();
    }

    delete(AID: number): void {
        if (this.cells.delete(AID)) this.changed.emit();
    }

    /** Removes the cells of accounts that are not among the members. */
    keepOnly(members: readonly { readonly AID: number }[]): void {
        const accounts = new Set(members.map(({ AID }) => AID));
        for (const AID of this.cells.keys()) if (!accounts.has(AID)) this.delete(AID);
    }

    clear(): void {
        this.cells.clear();
        this.changed.emit();
    }
}
