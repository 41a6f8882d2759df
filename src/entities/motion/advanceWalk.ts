import type { Entity } from '../Entity';
import { ObjectTypes } from '../entityTypes';
import { directionFromDelta } from './directionFromDelta';
import { placeOnGround } from './placeOnGround';
import type { WalkState } from './WalkState';

/** If the next cell is nearer than this, the way to it is too short to tell the entity's direction. */
const MIN_WAY = 0.001;

const getSegmentDuration = ({ segmentDurations, index }: WalkState) => segmentDurations[index / 2 - 1];

/** Moves the entity's last shown point, and adds the distance to the length of the walk. */
function goOn(walk: WalkState, x: number, y: number): void {
    const { lastPos } = walk;
    const dx = x - lastPos[0];
    const dy = y - lastPos[1];
    // `Math.hypot` takes memory for its numbers, in every frame.
    walk.dist += Math.sqrt(dx * dx + dy * dy);
    lastPos[0] = x;
    lastPos[1] = y;
}

function face(entity: Entity, dx: number, dy: number): void {
    if (dx !== 0 || dy !== 0) entity.direction = directionFromDelta(dx, dy);
}

/** Turns the entity towards the next cell of its path. */
function faceWay(entity: Entity): void {
    const { index, path, pos } = entity.walk;
    const endX = path[index];
    const endY = path[index + 1];
    if (index > 2) {
        face(entity, Math.round(endX - pos[0]), Math.round(endY - pos[1]));
        return;
    }
    const dx = endX - entity.position[0];
    const dy = endY - entity.position[1];
    if (Math.abs(dx) < MIN_WAY && Math.abs(dy) < MIN_WAY) face(entity, endX - path[0], endY - path[1]);
    else face(entity, dx, dy);
}

/** Puts the entity where its walk has it at this time; true when it has arrived. */
export function advanceWalk(entity: Entity, now: number, keepsDirection: boolean): boolean {
    const { walk } = entity;
    const { path, pos, lastPos } = walk;
    let start = walk.tick || now;
    // A wolf stops while it bites.
    if (entity.objecttype === ObjectTypes.TYPE_WUG && entity.action !== entity.ACTION.WALK)
        start += now - walk.prevTick;
    let duration = getSegmentDuration(walk);
    while (now >= start + duration && walk.index + 2 < walk.total) {
        goOn(walk, path[walk.index], path[walk.index + 1]);
        pos.set(lastPos);
        walk.index += 2;
        start += duration;
        duration = getSegmentDuration(walk);
    }

    const progress = Math.max(0, Math.min((now - start) / duration, 1));
    const x = pos[0] + (path[walk.index] - pos[0]) * progress;
    const y = pos[1] + (path[walk.index + 1] - pos[1]) * progress;
    goOn(walk, x, y);
    placeOnGround(entity, x, y);
    if (!keepsDirection) faceWay(entity);
    walk.tick = start;
    walk.prevTick = now;
    return walk.index + 2 >= walk.total && now >= start + duration;
}
