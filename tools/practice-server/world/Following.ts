import type { Cell } from '../PacketWriter';
import { distance, findWay, isFree } from './maps';
import type { Player } from './Player';
import { type Unit, VANISH } from './Unit';
import type { World } from './World';

/** A companion stops this many cells before its owner. */
const HEEL = 2;

export function walkToOwner(unit: Unit, owner: Player): void {
    if (distance(unit.cell, owner.cell) <= HEEL) return;
    const goal = findWay(unit.map, unit.cell, owner.cell).at(-1 - HEEL);
    if (goal) unit.walkTo(goal);
}

/** The companions of one kind, at most one for each player. They leave a map with their owner, and arrive with it. */
export class Following<Companion extends { readonly unit: Unit }> {
    private readonly companions = new Map<Player, Companion>();
    private readonly world: World;
    private readonly offset: Cell;
    private readonly introduce: (owner: Player, companion: Companion) => void;

    /**
     * `offset` is the companion's place beside its owner. `introduce` sends the companion's packets to the owner on
     * every map.
     */
    constructor(world: World, offset: Cell, introduce: (owner: Player, companion: Companion) => void) {
        this.world = world;
        this.offset = offset;
        this.introduce = introduce;
        world.ready.on((owner) => this.arrive(owner));
        world.removed.on((gone) => {
            for (const [owner, { unit }] of this.companions) if (owner === gone) world.remove(unit);
        });
    }

    of(owner: Player): Companion | undefined {
        return this.companions.get(owner);
    }

    /** Wraps an answer so that it runs only for players who have a companion of this kind. */
    ifOwner<Rest extends unknown[]>(answer: (owner: Player, companion: Companion, ...rest: Rest) => unknown) {
        return (owner: Player, ...rest: Rest): void => {
            const companion = this.of(owner);
            if (companion) answer(owner, companion, ...rest);
        };
    }

    /** Gives the owner a companion, in place of an earlier one. */
    join(owner: Player, companion: Companion): Companion {
        this.dismiss(owner);
        this.companions.set(owner, companion);
        this.arrive(owner);
        return companion;
    }

    dismiss(owner: Player): void {
        const companion = this.of(owner);
        if (companion) this.world.remove(companion.unit, VANISH.EXIT);
        this.companions.delete(owner);
    }

    private arrive(owner: Player): void {
        const companion = this.of(owner);
        if (!companion) return;
        const { map, cell } = owner;
        const beside: Cell = [cell[0] + this.offset[0], cell[1] + this.offset[1]];
        this.world.add(Object.assign(companion.unit, { map, cell: isFree(map, beside) ? beside : cell }));
        this.introduce(owner, companion);
    }
}
