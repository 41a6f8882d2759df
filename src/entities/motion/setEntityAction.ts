import { clock } from '../../core/clock';
import { getAttackSlice, getWeaponAction } from '../../db/lookups/looks/attackMotions';
import type { Entity } from '../Entity';
import { type ActionRecord, ObjectTypes } from '../entityTypes';

/** A delay below this number counts from now. A higher one is a point in game time. */
const FIRST_ABSOLUTE_TIME = 1_000_000_000;
/** Stands for the attack that fits the weapon. */
const ATTACK_BY_WEAPON = -2;

/** The attack of a player's weapon, and the part of its frames that is played. */
function chooseAttack(entity: Entity, record: ActionRecord): ActionRecord {
    const { ACTION, weapon, _job, sex } = entity;
    const job = Number(_job);
    const attacks = [ACTION.ATTACK1, ACTION.ATTACK2, ACTION.ATTACK3];
    const action = attacks[getWeaponAction(weapon, job, sex)];
    const slice = record.length ? null : getAttackSlice(job, weapon);
    return slice
        ? { ...record, action, frame: record.frame || slice.frame, length: slice.length }
        : { ...record, action };
}

function resolveAction({ ACTION }: Entity, action = -1): number {
    const resolved = action === ATTACK_BY_WEAPON ? ACTION.ATTACK1 : action;
    return resolved === -1 ? ACTION.IDLE : resolved;
}

/**
 * Ends the walk when another action begins, but only interrupts it for a flinch. A hunter's animal goes on, as does a
 * leap.
 */
function leaveWalk(entity: Entity, action: number): void {
    const { ACTION, objecttype, walk } = entity;
    const isWalking = (entity.action === ACTION.WALK || walk.isHeldUp) && walk.total > 0;
    const isCompanion = objecttype === ObjectTypes.TYPE_FALCON || objecttype === ObjectTypes.TYPE_WUG;
    if (!isWalking || walk.isFastMoving || isCompanion || action === ACTION.WALK) return;
    if (action === ACTION.HURT) walk.isHeldUp = true;
    else entity.resetRoute();
}

function findDueTime({ delay = 0 }: ActionRecord, now: number): number {
    return delay < FIRST_ABSOLUTE_TIME ? now + delay : delay;
}

export const isDue = (record: ActionRecord, now: number): boolean => !(findDueTime(record, now) > now);

/** Saves an action until its delay is over. Returns false when it is due now. */
function postpone({ animation }: Entity, record: ActionRecord, now: number): boolean {
    if (isDue(record, now)) return false;
    const dueTime = findDueTime(record, now);
    // A copy, since callers may use their record again.
    Object.assign(animation, { delay: dueTime, save: { ...record, delay: 0 }, next: false });
    return true;
}

/** Switches the entity to another action, now or after the record's delay. */
export function setEntityAction(entity: Entity, record: ActionRecord): void {
    const now = clock.now();
    if (postpone(entity, record, now)) return;
    const isPlayerAttack = record.action === ATTACK_BY_WEAPON && entity.objecttype === ObjectTypes.TYPE_PC;
    const chosen = isPlayerAttack ? chooseAttack(entity, record) : record;
    const action = resolveAction(entity, chosen.action);
    leaveWalk(entity, action);
    entity.action = action;
    const { frame = 0, speed = false, length = false, repeat = false, play = true, next = false } = chosen;
    const { animation } = entity;
    animation.tick = now;
    animation.delay = 0;
    animation.frame = frame;
    animation.speed = speed;
    animation.length = length;
    animation.repeat = repeat;
    animation.play = play;
    animation.next = next;
    animation.save = false;
    animation.cause = chosen.cause;
    entity.sound.free();
    // An action without motion never comes to its end, so the next one is saved now.
    if (!play && next && !postpone(entity, next, now)) animation.save = next;
}
