/** Along x and along y, each -1, 0 or 1. */
export type CellStep = readonly [x: number, y: number];

const SECTOR = Math.PI / 4;
/** How far a direction turns past the middle between two sectors before the other one is taken. */
const MARGIN = Math.PI / 36;

interface DirectionSnapper {
    reset(): void;
    update(x: number, y: number): CellStep;
}

const toNearestSector = (angle: number): number => Math.round(angle / SECTOR) * SECTOR;

/** The short way round, for two angles of `Math.atan2`. */
const turnBetween = (a: number, b: number): number => Math.min(Math.abs(a - b), 2 * Math.PI - Math.abs(a - b));

// Adding 0 turns a negative zero into a plain one.
const toStep = (angle: number): CellStep => [Math.round(Math.cos(angle)) + 0, Math.round(Math.sin(angle)) + 0];

/** The step to the neighbouring cell that lies nearest to a direction. */
export const snapDirection = (x: number, y: number): CellStep => toStep(toNearestSector(Math.atan2(y, x)));

/** Turns directions into steps to neighbouring cells, without flickering between two of them. */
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
