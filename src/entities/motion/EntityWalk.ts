import { clock } from '../../core/clock';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { PathFinding } from '../../renderer/map/grid/PathFinding';
import type { Entity } from '../Entity';
import { type EntityPosition, ObjectTypes } from '../entityTypes';
import { advanceWalk } from './advanceWalk';
import { callCompanions } from './callCompanions';
import { directionFromDelta } from './directionFromDelta';
import { fitWalkStart } from './fitWalkStart';
import { placeOnGround } from './placeOnGround';
import { estimateServerDuration, planWalk, stretchWalk } from './planWalk';
import { WalkState } from './WalkState';

/** If an entity is further than this number of cells from the start of its new walk, it is moved there at once. */
const MAX_OFFSET = 16;
/** Speed of a push or a leap, in milliseconds a cell. */
const GLIDE_SPEED = 15;
/** Cells that a falcon flies on beyond its prey. */
const OVERSHOOT = 5;
const FALCON_RETURN_MS = 432;
const WOLF_RETURN_MS = 632;
const BITE_MS = 432;

/** Types that catch up in full with a move that the server reports late. Others catch up by one cell at most. */
const PLAYER_LIKE: ReadonlySet<number> = new Set([
    ObjectTypes.TYPE_PC,
    ObjectTypes.TYPE_DISGUISED,
    ObjectTypes.TYPE_PET,
    ObjectTypes.TYPE_HOM,
    ObjectTypes.TYPE_MERC,
]);

/** Logs a walk that makes no progress, because the entity plays another action. This should not happen. */
function reportStuckWalk({ GID, display, action, ACTION, walk, position, objecttype }: Entity): void {
    const actionName = Object.entries(ACTION).find(([, value]) => value === action)?.[0] ?? 'UNKNOWN';
    console.warn('🚨 This character is stuck in the walking animation. Please share these details:', {
        GID,
        nome: display.name || 'N/A',
        action,
        actionName,
        walkTotal: walk.total,
        walkIndex: walk.index,
        position: [Math.round(position[0]), Math.round(position[1])],
        objecttype,
        timestamp: new Date().toISOString(),
    });
    console.trace('Stack trace of debug:');
}

function isPlaced([x, y]: EntityPosition): boolean {
    return Number.isFinite(x) && Number.isFinite(y) && (x !== 0 || y !== 0);
}

/** Moves an entity from cell to cell. */
export class EntityWalk extends WalkState {
    private readonly entity: Entity;
    /** The entity's own speed, while a fast move has another. */
    private normalSpeed = 0;
    /** Speed of the current fast move. If `speed` differs from it, the server has changed the speed meanwhile. */
    private fastSpeed = 0;
    private keepsDirection = false;
    private returnTimer = 0;

    constructor(entity: Entity) {
        super();
        this.entity = entity;
    }

    /** Walks from where the entity is to the server's target, and arrives when the server has it arrive. */
    walkTo(
        fromX: number,
        fromY: number,
        toX: number,
        toY: number,
        range = 0,
        serverStartTime?: number,
        serverEndTime?: number,
        isFastMove = false,
        fastSpeed?: number,
    ): void {
        if (fromX === toX && fromY === toY) return;
        const { entity } = this;
        const { position } = entity;
        const offset = Math.hypot(Math.round(position[0]) - fromX, Math.round(position[1]) - fromY);
        if (!isPlaced(position) || offset > MAX_OFFSET) placeOnGround(entity, fromX, fromY);
        // A new order during a walk continues from the last frame's time. If the time since then were lost, a walk that
        // is often renewed would lag.
        const startTime = this.prevTick || clock.now();
        this.resetRoute(this.total > 0);
        if (isFastMove) {
            this.beginFastMove(fastSpeed || this.speed);
            this.leavesTrail = true;
        }
        const cellCount = this.findPath(fromX, fromY, toX, toY, range);
        if (cellCount === 0) {
            this.halt();
            return;
        }

        const duration = planWalk(entity, cellCount);
        this.start(duration, isFastMove ? undefined : serverStartTime, startTime);
        if (isFastMove) return;
        this.play(entity.ACTION.WALK);
        // An entity that already stands in the target cell doesn't wait for the end of the server's walk.
        if (cellCount === 1) return;
        const isTimed = serverStartTime && serverEndTime && serverEndTime > serverStartTime;
        const serverDuration = isTimed
            ? serverEndTime - serverStartTime
            : estimateServerDuration(this, fromX, fromY, toX, toY);
        if (serverDuration > 0) stretchWalk(this, serverDuration - duration);
    }

    /** Glides straight to a cell in the current pose; false when the entity stands there already. */
    fastMoveTo(x: number, y: number, speed = GLIDE_SPEED, onEnd?: (() => void) | null, keepDirection = false): boolean {
        const { entity } = this;
        const { position, ACTION } = entity;
        if (!isPlaced(position)) placeOnGround(entity, x, y);
        const fromX = Math.round(position[0]);
        const fromY = Math.round(position[1]);
        this.resetRoute();
        if (fromX === x && fromY === y) {
            const { play, cause } = entity.animation;
            const isBusy = entity.action !== ACTION.WALK && (play || cause !== undefined);
            if (!isBusy) entity.pose.settle();
            onEnd?.();
            return false;
        }

        this.beginFastMove(speed || GLIDE_SPEED);
        this.keepsDirection = keepDirection;
        if (entity.action === ACTION.WALK) entity.setAction({ action: ACTION.IDLE });
        this.path.set([fromX, fromY, x, y]);
        planWalk(entity, 2);
        this.start(0);
        this.onEnd = onEnd ?? null;
        return true;
    }

    /** Makes the entity run or fly straight over everything, as falcons and wolves do. */
    walkToNonWalkableGround(
        fromX: number,
        fromY: number,
        toX: number,
        toY: number,
        range = 0,
        overshoot = false,
        attacking = false,
        serverStartTime?: number,
    ): void {
        const { entity } = this;
        const { ACTION } = entity;
        const isFalcon = entity.objecttype === ObjectTypes.TYPE_FALCON;
        TickTimers.clearTimeout(this.returnTimer);
        this.resetRoute(this.total > 0);
        this.isAttacking = false;
        const x = Math.round(fromX);
        const y = Math.round(fromY);
        const beyond = isFalcon && overshoot ? OVERSHOOT : 0;
        const targetX = Math.round(toX) + Math.sign(Math.round(toX) - x) * beyond;
        const targetY = Math.round(toY) + Math.sign(Math.round(toY) - y) * beyond;
        const isThere = x === targetX && y === targetY;
        const way = PathFinding.searchLongIgnoreCellType(x, y, targetX, targetY, range, this.path);
        if (isThere || !way.success) {
            this.halt();
            return;
        }

        this.isAttacking = attacking;
        this.start(planWalk(entity, way.pathLength + 1), serverStartTime);
        this.play(isFalcon && !attacking ? ACTION.IDLE : ACTION.WALK);
        if (attacking) this.returnLater(isFalcon ? FALCON_RETURN_MS : WOLF_RETURN_MS);
    }

    /** Moves the entity on; to be called every frame. */
    walkProcess(): void {
        const { entity } = this;
        if (this.total === 0) return;
        const now = clock.now();
        const isCarried = this.isFastMoving || this.isCompanion();
        if (!isCarried && entity.pose.keepsFromWalking(now)) {
            this.isHeldUp = true;
        } else {
            if (this.isHeldUp) this.play(entity.ACTION.WALK);
            this.isHeldUp = false;
            if (isCarried || entity.action === entity.ACTION.WALK) {
                if (advanceWalk(entity, now, this.keepsDirection)) this.finish();
                return;
            }
            if (!this.isReportedStuck) reportStuckWalk(entity);
            this.isReportedStuck = true;
        }
        this.tick += now - this.prevTick;
        this.prevTick = now;
    }

    /** Makes the entity's companions follow it; to be called every frame. */
    entitiesWalkProcess(): void {
        callCompanions(this.entity);
    }

    /** Ends any walk where the entity is. */
    resetRoute(keepDistance = false): void {
        const { onEnd } = this;
        const wasLeaping = this.isFastMoving;
        if (wasLeaping && this.normalSpeed && this.speed === this.fastSpeed) this.speed = this.normalSpeed;
        this.isFastMoving = this.leavesTrail = this.keepsDirection = false;
        this.tick = this.prevTick = 0;
        if (!keepDistance) this.dist = 0;
        this.path.fill(0);
        this.segmentDurations.fill(0);
        this.lastPos.fill(0);
        this.index = this.total = 0;
        this.isReportedStuck = this.isHeldUp = false;
        this.onEnd = null;
        if (wasLeaping) this.entity.pose.end('leap');
        // The callback runs last, because it may start the next walk.
        onEnd?.();
    }

    /** Ends any walk. The walking animation ends too, because the entity would otherwise seem to walk on the spot. */
    halt(): void {
        this.resetRoute();
        if (this.entity.action === this.entity.ACTION.WALK) this.entity.pose.settle();
    }

    private isCompanion(): boolean {
        const { objecttype } = this.entity;
        return objecttype === ObjectTypes.TYPE_FALCON || objecttype === ObjectTypes.TYPE_WUG;
    }

    /**
     * Searches a path from the place where the entity is shown. If there is none, it searches from the place where the
     * server has the entity. Returns the number of cells.
     */
    private findPath(fromX: number, fromY: number, toX: number, toY: number, range: number): number {
        const { entity } = this;
        const { position } = entity;
        const x = Math.round(position[0]);
        const y = Math.round(position[1]);
        const cellCount = PathFinding.search(x, y, toX, toY, range, this.path);
        if (cellCount > 0 || (x === Math.round(fromX) && y === Math.round(fromY))) return cellCount;
        const serverCellCount = PathFinding.search(fromX, fromY, toX, toY, range, this.path);
        if (serverCellCount > 0) {
            placeOnGround(entity, fromX, fromY);
            this.dist = 0;
        }
        return serverCellCount;
    }

    private beginFastMove(speed: number): void {
        this.normalSpeed = this.speed;
        this.isFastMoving = true;
        this.speed = this.fastSpeed = speed;
    }

    /** Starts the clock of a planned walk, and turns to its first cell. */
    private start(duration: number, serverStartTime?: number, now = clock.now()): void {
        const { entity } = this;
        const { position } = entity;
        const maxLateness = PLAYER_LIKE.has(entity.objecttype) ? duration : Math.min(duration, this.speed);
        this.tick = this.prevTick = fitWalkStart(now, serverStartTime, duration, maxLateness);
        if (this.keepsDirection) return;
        const dx = this.path[2] - position[0];
        const dy = this.path[3] - position[1];
        if (dx !== 0 || dy !== 0) entity.direction = directionFromDelta(dx, dy);
        entity.headDir = 0;
    }

    private play(action: number): void {
        if (this.entity.action !== action) this.entity.setAction({ action, frame: 0, repeat: true, play: true });
    }

    /** Sends the animal back after an attack, to where it last followed its owner. */
    private returnLater(delayMs: number): void {
        const { entity } = this;
        this.returnTimer = TickTimers.setTimeout(() => {
            if (entity.GID === -1 || entity.isDead()) return;
            const { position } = entity;
            this.walkToNonWalkableGround(position[0], position[1], this.followTargetX, this.followTargetY);
        }, delayMs);
    }

    private finish(): void {
        const { entity, path, total, onEnd } = this;
        const { ACTION } = entity;
        this.arrival = [path[total - 2], path[total - 1]];
        placeOnGround(entity, path[total - 2], path[total - 1]);
        const isBiting = this.isAttacking && entity.objecttype === ObjectTypes.TYPE_WUG;
        this.onEnd = null;
        this.resetRoute();
        this.isAttacking = false;
        if (isBiting) {
            const next = { action: ACTION.IDLE, frame: 0, repeat: false, play: true, delay: clock.now() + BITE_MS };
            entity.setAction({ action: ACTION.ATTACK, frame: 0, repeat: false, play: true, next });
        } else {
            entity.pose.settle();
        }
        entity.onWalkEnd();
        onEnd?.();
    }
}
