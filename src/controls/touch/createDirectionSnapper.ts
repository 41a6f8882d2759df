/** A step to a neighbouring cell: -1, 0 or 1 along x and along y. */
export type CellStep = readonly [x: number, y: number];

const SECTOR = Math.PI / 4;
/** How far a direction must turn into the next sector before that one is taken. */
const MARGIN = Math.PI / 36;

interface DirectionSnapper {
    reset(): void;
    update(x: number, y: number): CellStep;
}

const toNearestSector = (angle: number): number => Math.round(angle / SECTOR) * SECTOR;

/** The smaller angle between two directions, each given as `Math.atan2` returns it. */
const turnBetween = (a: number, b: number): number => Math.min(Math.abs(a - b), 2 * Math.PI - Math.abs(a - b));

// Adding 0 turns -0 into 0.
const toStep = (angle: number): CellStep => [Math.round(Math.cos(angle)) + 0, Math.round(Math.sin(angle)) + 0];

/** The step to the neighbouring cell in about this direction. */
export const snapDirection = (x: number, y: number): CellStep => toStep(toNearestSector(Math.atan2(y, x)));

/** Turns directions into steps to neighbouring cells. A direction between two cells doesn't switch back and forth. */
export function createDirectionSnapper(): DirectionSnapper {
    let sector: number | undefined;
    return {
        reset() {
            sector = undefined;
        },
        update(x, y) {
            const angle = Math.atan2(y, x);
            if (sector === undefined || turnBetween(angle, sector) > SECTOR / 2 + MARGIN) {
                sector = toNearestSector(angle);
            }
            return toStep(sector);
        },
    };
}
