/** Cells of the longest path, the start included. */
export const MAX_WALK_CELLS = 32;

/** The state of a walk. `total` is 0 while the entity doesn't walk. */
export class WalkState {
    /** Milliseconds a cell. */
    speed = 150;
    /** Game time in milliseconds at which the current segment began and at which the last frame was processed. */
    tick = 0;
    prevTick = 0;
    /** Cells walked so far, which the walking animation follows. */
    dist = 0;
    /** Cells as x, y pairs, the start first. */
    readonly path = new Int16Array(MAX_WALK_CELLS * 2);
    readonly segmentDurations = new Float32Array(MAX_WALK_CELLS);
    /** Start of the current segment, and the point that was shown last. */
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
    /** Whether the entity glides without changing its pose, as when it leaps or is pushed. */
    isFastMoving = false;
    /** Whether the fast move leaves fading pictures of the entity behind. */
    leavesTrail = false;
    /** Whether a companion is moving towards its prey. */
    isAttacking = false;
    /** When a companion was last told to follow its owner, and to which cell. */
    lastWalkTick = 0;
    followTargetX = 0;
    followTargetY = 0;
    /** Frames that the walking body has gone through, which its other files follow, and when that was worked out. */
    phase = 0;
    phaseTick = 0;
    /** A walk that is interrupted, for example by a hit, and goes on once the entity may move again. */
    isHeldUp = false;
    /** Whether a warning was already logged that the entity should walk but plays another action. */
    isReportedStuck = false;
    /** The server's time at which the move began. */
    serverStartTime = 0;
}
