import { clock } from '../../core/clock';
import type { Entity } from '../Entity';
import type { ActionRecord, ActionTable, PoseCause } from '../entityTypes';
import { StateConsts } from '../look/StateConsts';
import { isDue, setEntityAction } from './setEntityAction';

const { FREEZE, STONE } = StateConsts.BodyState;
/**
 * The longest time that a blow is felt. It is longer than any real one: a damaged packet could keep a walker standing
 * for days.
 */
const LONGEST_REEL_MS = 3000;

/** A pose by the name of its action, since the number changes with the body. */
interface LastingPose {
    readonly name: keyof ActionTable;
    readonly record: ActionRecord;
}

/**
 * Decides which action an entity plays. Any code may request an action without checking the entity's state: the dead
 * lie until they are revived, the frozen and petrified keep still, and at the end of a pose the entity returns to its
 * usual action.
 */
export class EntityPose {
    isFallen = false;
    private readonly entity: Entity;
    /** Poses that come back after every other action, for as long as their cause lasts. The latest is shown. */
    private readonly lasting = new Map<PoseCause, LastingPose>();
    private reelsUntil = 0;

    constructor(entity: Entity) {
        this.entity = entity;
    }

    take(record: ActionRecord): void {
        if (this.isFallen) return;
        if (this.isStill()) {
            // A frozen entity keeps a lasting action for the time when it thaws. A single blow or a step is dropped.
            const { animation, ACTION } = this.entity;
            if (!record.repeat || record.action === ACTION.WALK) return;
            animation.save = record;
            animation.delay = 0;
            return;
        }
        // An idle action with a delay must not end the walk that a blow has interrupted.
        const pose = this.isRest(record) && isDue(record, clock.now()) ? this.findLasting() : undefined;
        setEntityAction(this.entity, pose ?? record);
    }

    /** Plays the entity's usual action: walking while it is on its way, or else standing. */
    settle(action = this.entity.ACTION.IDLE): void {
        const { walk, ACTION } = this.entity;
        const isOnItsWay = walk.total > 0 && !walk.isFastMoving;
        this.take({ action: isOnItsWay ? ACTION.WALK : action, repeat: true });
    }

    /** Lets the entity die. Only `rise` gets it up again. */
    fall(): void {
        this.entity.cast.clean();
        this.lie();
    }

    rise(): void {
        if (!this.isFallen) return;
        this.isFallen = false;
        if (this.isStill()) this.stiffen();
        else this.settle();
    }

    /** Lets the entity reel from a blow. A walk goes on afterwards. */
    flinch(toldMs: number): void {
        const { entity } = this;
        const { HURT, READYFIGHT } = entity.ACTION;
        if (HURT < 0 || entity.isDead()) return;
        const now = clock.now();
        const durationMs = Math.min(toldMs, LONGEST_REEL_MS);
        // A walker who is hit by many still moves between the hits, even when there are some in every frame.
        if (!entity.walk.isHeldUp) this.reelsUntil = now + durationMs;
        // A shorter blow must not end the pose before the walk may go on, for that would end the walk.
        const delay = Math.max(now + durationMs, this.reelsUntil);
        this.take({ action: HURT, next: { action: READYFIGHT, repeat: true, delay } });
    }

    /** Holds a pose until `end` is called with the same cause, or until the next action is due. */
    hold(cause: PoseCause, name: keyof ActionTable, record: ActionRecord): void {
        const pose = { ...record, cause };
        this.lasting.delete(cause);
        this.lasting.set(cause, { name, record: pose });
        this.take({ ...pose, action: this.entity.ACTION[name] });
    }

    end(cause: PoseCause): void {
        this.lasting.delete(cause);
        if (this.entity.animation.cause === cause) this.settle();
    }

    /** Whether a walk has to wait. */
    keepsFromWalking(now: number): boolean {
        return this.isFallen || this.isStill() || this.isReeling(now);
    }

    /** Continues the current action after a change of the body, which has other action numbers. */
    renumber(old: ActionTable): void {
        const { entity } = this;
        const { ACTION, action } = entity;
        if (this.isFallen) this.lie();
        else if (this.isStill()) this.stiffen();
        else this.settle(action === old.SIT ? ACTION.SIT : undefined);
    }

    /** Whether the entity is frozen or petrified. */
    isStill(): boolean {
        const { bodyState } = this.entity.state;
        return bodyState === FREEZE || bodyState === STONE;
    }

    private lie(): void {
        this.isFallen = true;
        this.lasting.clear();
        setEntityAction(this.entity, { action: this.entity.ACTION.DIE, repeat: false });
    }

    /** Puts the frozen or petrified entity into its pose. */
    private stiffen(): void {
        const { ACTION, bodyState } = this.entity;
        const action = bodyState === FREEZE ? ACTION.FREEZE2 : ACTION.IDLE;
        setEntityAction(this.entity, { action, repeat: true, play: false });
    }

    /** Finds the newest lasting pose that the current body can show. */
    private findLasting(): ActionRecord | undefined {
        const { ACTION } = this.entity;
        const now = clock.now();
        const pose = [...this.lasting.values()].findLast(
            ({ name, record: { next } }) => ACTION[name] >= 0 && (!next || (next.delay ?? 0) > now),
        );
        return pose && { ...pose.record, action: ACTION[pose.name] };
    }

    private isReeling(now: number): boolean {
        return this.entity.action === this.entity.ACTION.HURT && now < this.reelsUntil;
    }

    private isRest({ action = -1, repeat, cause }: ActionRecord): boolean {
        const { IDLE, READYFIGHT } = this.entity.ACTION;
        return repeat === true && cause === undefined && (action === -1 || action === IDLE || action === READYFIGHT);
    }
}
