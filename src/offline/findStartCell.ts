import { WalkGrid } from '../renderer/map/grid/WalkGrid';

/** The walkable cell nearest to the middle of the map, ring by ring; the middle itself when there is none. */
export function findStartCell(): readonly [x: number, y: number] {
    const { width, height } = WalkGrid;
    const middleX = Math.floor(width / 2);
    const middleY = Math.floor(height / 2);
    if (WalkGrid.isWalkable(middleX, middleY)) return [middleX, middleY];
    for (let ring = 1; ring < Math.max(width, height) / 2; ring++) {
        for (let dy = -ring; dy <= ring; dy++) {
            const step = Math.abs(dy) === ring ? 1 : ring * 2;
            for (let dx = -ring; dx <= ring; dx += step) {
                if (WalkGrid.isWalkable(middleX + dx, middleY + dy)) return [middleX + dx, middleY + dy];
            }
        }
    }
    return [middleX, middleY];
}
