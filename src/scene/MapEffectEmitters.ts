import { EffectManager } from '../effects/EffectManager';

/** Distance from the player, in cells, up to which map effects run. The height counts as well. */
const RANGE = 25;

/** A place on the map that has an effect. */
interface EffectSpot {
    /** The spot's name in the map file. It may be empty or used by several spots. */
    readonly name: string;
    /** Cell x, cell y and height. */
    readonly pos: ArrayLike<number>;
    readonly id: number;
    isVisible?: boolean;
}

interface ListedSpot extends EffectSpot {
    /** The id by which the effects of this spot are found and removed. */
    readonly ownerAID: string;
}

let spots: ListedSpot[] = [];
let spotCount = 0;

function show(spot: ListedSpot, tick: number): void {
    const { id, ownerAID, pos } = spot;
    EffectManager.spam({ effectId: id, ownerAID, position: pos, startTick: tick, persistent: true });
    spot.isVisible = true;
}

function hide(spot: ListedSpot): void {
    EffectManager.remove(null, spot.ownerAID);
    spot.isVisible = false;
}

/** The effects that belong to places of the current map. They live only while the player is near. */
export const MapEffectEmitters = {
    add(spot: EffectSpot): void {
        spots.push({ ...spot, ownerAID: `effect-spot-${++spotCount}` });
    },

    get(name: string): EffectSpot | undefined {
        return spots.find((spot) => spot.name === name);
    },

    remove(name: string): void {
        const index = spots.findIndex((spot) => spot.name === name);
        if (index < 0) return;
        const [spot] = spots.splice(index, 1);
        if (spot.isVisible) hide(spot);
    },

    free(): void {
        spots = [];
    },

    /** Lets all effects start again. Call it when they were freed but the map stays. */
    restart(): void {
        for (const spot of spots) spot.isVisible = false;
    },

    /** Starts and removes effects as the player comes and goes. */
    spam(player: ArrayLike<number>, tick: number): void {
        for (const spot of spots) {
            const { pos } = spot;
            const isNear = Math.hypot(pos[0] - player[0], pos[1] - player[1], pos[2] - player[2]) < RANGE;
            if (isNear && !spot.isVisible) show(spot, tick);
            else if (!isNear && spot.isVisible) hide(spot);
        }
    },
};
