import { ACTION_SLOTS, type ActionName } from './modelCatalogue';

/** Stands for "no animation" where an animation slot is expected. */
export const REST_POSE = -1;

/** An animation with its duration in seconds. */
type Timed = { readonly duration: number } | undefined;

const durationOf = (animation: Timed) => (animation && animation.duration > 0 ? animation.duration : 1);

/** Plays the actions of one instance, and goes back to standing when one is over. */
export class Actor {
    name: ActionName = 'stand';
    /** The render tick at which the action began. */
    startT = 0;
    /** The slot of the standing animation; `REST_POSE` for a model that never moves. */
    readonly standbyIdx: number;
    /** The slot and the time in seconds that `update` has chosen. */
    animIndex = REST_POSE;
    t = 0;

    constructor(standbyIdx: number) {
        this.standbyIdx = standbyIdx;
    }

    start(name: ActionName, tick: number): void {
        this.name = name;
        this.startT = tick;
    }

    /** Chooses the pose for this tick. `animations` are those of the model, by slot, as far as they have loaded. */
    update(animations: readonly Timed[], tick: number): void {
        const { name } = this;
        const slot = name === 'stand' ? this.standbyIdx : ACTION_SLOTS[name];
        if (slot === REST_POSE || (name !== 'stand' && !animations[slot])) {
            if (name === 'move' || name === 'damage') this.start('stand', tick);
            this.show(REST_POSE, 0);
            return;
        }
        const elapsed = (tick - this.startT) / 1000;
        const duration = durationOf(animations[slot]);
        if (name === 'stand' || name === 'move') {
            this.show(slot, elapsed % duration);
        } else if (name === 'dead' || elapsed < duration) {
            this.show(slot, Math.min(elapsed, duration));
        } else {
            this.start('stand', tick);
            this.update(animations, tick);
        }
    }

    private show(slot: number, time: number): void {
        this.animIndex = slot;
        this.t = time;
    }
}
