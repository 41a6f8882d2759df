/** Cells of the longest path, the start included. */
export const MAX_WALK_CELLS = 32;

/** A walk under way: `total` is 0 without one. */
export class WalkState {
    /** Milliseconds a cell. */
    speed = 150;
    /** When the current segment began and when the last frame was processed, in wall-clock milliseconds. */
    tick = 0;
    prevTick = 0;
    /** Cells walked so far, which the walking animation follows. */
    dist = 0;
    /** Cells as x, y pairs, the start first. */
    readonly path = new Int16Array(MAX_WALK_CELLS * 2);
    readonly segmentDurations = new Float32Array(MAX_WALK_CELLS);
    /** Where the current segment began, and the last point shown. */
    readonly pos = new Float32Array(3);
    readonly lastPos = new Float32Array(3);
    /** Position in `path` of the current segment's end. */
    index = 0;
    /** Numbers in `path` that belong to the walk. */
    total = 0;
    /** Runs once when the walk ends or is given up. */
    onEnd: (() => void) | null = null;
    /** The cell where the last walk has ended. */
    arrival: readonly [x: number, y: number] | undefined;
    /** Glides in its present pose, as when it leaps or is pushed. */
    isFastMoving = false;
    /** The fast move leaves fading pictures of the entity behind. */
    leavesTrail = false;
    /** A companion is on its way to its prey. */
    isAttacking = false;
    /** When and where to a companion was last told to follow. */
    lastWalkTick = 0;
    followTargetX = 0;
    followTargetY = 0;
    /** Frames that the walking body has gone through, which its other files follow, and when that was worked out. */
    phase = 0;
    phaseTick = 0;
    /** Goes on once the entity may walk again. */
    isHeldUp = false;
    /** It was reported that the entity does something else and stands still. */
    isReportedStuck = false;
    /** When the server says that the move began, on its own clock. */
    serverStartTime = 0;
}
