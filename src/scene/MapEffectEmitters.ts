import { EffectManager } from '../effects/EffectManager';

/** In cells, counting the height. */
const RANGE = 25;

/** A place on the map that has an effect. */
interface EffectSpot {
    /** Also the owner of the effect. */
    readonly name: string;
    /** Cell x, cell y and height. */
    readonly pos: ArrayLike<number>;
    readonly id: number;
    isVisible?: boolean;
}

let spots: EffectSpot[] = [];

function show(spot: EffectSpot, tick: number): void {
    const { id, name, pos } = spot;
    EffectManager.spam({ effectId: id, ownerAID: name, position: pos, startTick: tick, persistent: true });
    spot.isVisible = true;
}

function hide(spot: EffectSpot): void {
    EffectManager.remove(null, spot.name);
    spot.isVisible = false;
}

/** The effects that belong to places of the current map. They live only while the player is near. */
export const MapEffectEmitters = {
    add(spot: EffectSpot): void {
        spots.push(spot);
    },

    get(name: string): EffectSpot | undefined {
        return spots.find((spot) => spot.name === name);
    },

    remove(name: string): void {
        const index = spots.findIndex((spot) => spot.name === name);
        if (index >= 0) spots.splice(index, 1);
    },

    free(): void {
        spots = [];
    },

    /** To be called when all effects were freed and the map stays. */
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
