// The three ways in which handlers have a unit play an action, as records for `Entity.setAction`.
import type { ActionRecord } from '../../../entities/entityTypes';

/** Repeats an action, at once or from a game tick on. */
export const loop = (action: number, fromTick = 0): ActionRecord => ({ action, repeat: true, delay: fromTick });

export const playOnce = (action: number, next: ActionRecord | false = false): ActionRecord => ({ action, next });

export const holdFrame = (action: number, frame = 0): ActionRecord => ({ action, frame, play: false });
