import type { ActAction } from '../../Loaders/sprites/ACT';
import type { Entity } from '../Entity';
import { type LayerKind, ObjectTypes } from '../entityTypes';

const DEFAULT_DELAY_MS = 150;
const SHORTEST_ATTACK_FRAME_MS = 100;
/**
 * The speed of the walking animation: divided by the time of a frame in milliseconds, it gives the number of frames for
 * each cell.
 */
const WALK_FRAMES = 170.2;
/** An idle head has a group of frames for each direction that it turns to. */
const HEAD_GROUPS = 3;

/**
 * The frames of an action that a file plays: `count` frames of the group with the number `group`, each shown for
 * `delayMs`.
 */
interface FrameRun {
    count: number;
    group: number;
    delayMs: number;
}

const run: FrameRun = { count: 1, group: 0, delayMs: DEFAULT_DELAY_MS };

function isAttacking({ action, ACTION }: Entity): boolean {
    return (
        action === ACTION.ATTACK || action === ACTION.ATTACK1 || action === ACTION.ATTACK2 || action === ACTION.ATTACK3
    );
}

function frameDelay(kind: LayerKind, entity: Entity, { delay, animations }: ActAction): number {
    if (kind === 'body' && entity.action === entity.ACTION.WALK) {
        return (delay / DEFAULT_DELAY_MS) * entity.walk.speed || DEFAULT_DELAY_MS;
    }
    if (delay > 0 || !isAttacking(entity) || !entity.attack_speed || animations.length === 0) {
        return delay || DEFAULT_DELAY_MS;
    }
    return Math.max(entity.attack_speed / animations.length, SHORTEST_ATTACK_FRAME_MS);
}

/** Steps follow the ground covered, so that feet don't slide. All files of an entity take the body's step. */
function getWalkPhase({ walk }: Entity, delay: number, kind: LayerKind, now: number): number {
    if (kind === 'body' || walk.phaseTick !== now) {
        walk.phase = (walk.dist * WALK_FRAMES) / Math.max(delay || 1, 1);
        walk.phaseTick = now;
    }
    return Math.floor(walk.phase);
}

/**
 * Stops the body's animation at the last frame. The next action begins only with the next drawn frame, because the head
 * is drawn after the body and must still show this action.
 */
function endAnimation(entity: Entity, count: number, last: number): number {
    const { animation } = entity;
    const { next } = animation;
    const frame = Math.min(animation.frame + count - 1, last);
    animation.frame = frame;
    animation.play = false;
    animation.next = false;
    animation.save = next;
    animation.delay = 0;
    return frame;
}

function playFrames(
    entity: Entity,
    { count, group, delayMs }: FrameRun,
    kind: LayerKind,
    elapsedMs: number,
    last: number,
) {
    const { animation } = entity;
    const played = Math.max(Math.floor(elapsedMs / delayMs), 0);
    if (animation.repeat) {
        // Sounds may play again when the body starts its next loop. The entity's other files may have shorter loops.
        if (kind === 'body') entity.sound.freeOnAnimationEnd(played, count);
    } else if (kind === 'body' && played >= count - 1) {
        return endAnimation(entity, count, last);
    }
    const step = animation.repeat ? played % count : Math.min(played, count - 1);
    return (step + count * group + animation.frame) % (last + 1);
}

/** The frame of `action` that a file of the entity shows `elapsedMs` after the action began; 0 when it has none. */
export function frameIndex(entity: Entity, action: ActAction, kind: LayerKind, elapsedMs: number): number {
    if (kind === 'shadow' || kind === 'cartshadow') return 0;
    const { ACTION, animation, headDir, objecttype } = entity;
    const total = Math.max(action.animations.length, 1);
    const last = total - 1;
    run.count = animation.length || total;
    run.group = 0;
    run.delayMs = animation.speed || frameDelay(kind, entity, action);

    if (entity.action === ACTION.IDLE || entity.action === ACTION.SIT) {
        if (kind === 'cart') return 0;
        // A monster's body has no frames for a turned head. A player in such a shape has no SIT action.
        const isPerson = objecttype === ObjectTypes.TYPE_PC && ACTION.SIT !== -1;
        const turnsHead = isPerson || objecttype === ObjectTypes.TYPE_MERC;
        if (turnsHead && (kind === 'body' || kind === 'robe')) return Math.min(headDir, last);
        if (turnsHead && kind === 'head') {
            run.count = Math.max(Math.floor(run.count / HEAD_GROUPS), 1);
            run.group = Math.min(headDir, last);
        }
    }
    if (!animation.play) return (run.count * run.group + animation.frame) % total;
    if (entity.action === ACTION.WALK && objecttype !== ObjectTypes.TYPE_FALCON) {
        const phase = getWalkPhase(entity, action.delay, kind, animation.tick + elapsedMs);
        return ((phase % run.count) + animation.frame) % total;
    }
    return playFrames(entity, run, kind, elapsedMs, last);
}
