import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import type { Entity } from '../Entity';
import { ObjectTypes } from '../entityTypes';

const FALCON_HEIGHT = 5;

/** Changes the position in place: effects that follow the entity hold the same record. */
export function placeOnGround({ position, objecttype }: Entity, x: number, y: number): void {
    position[0] = x;
    position[1] = y;
    const lift = objecttype === ObjectTypes.TYPE_FALCON ? FALCON_HEIGHT : 0;
    // A damaged map has cells whose height is no number.
    position[2] = WalkGrid.getCellHeight(x, y) + lift || 0;
}
