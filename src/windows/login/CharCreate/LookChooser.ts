import type { Figure } from '../../kit/Figure';
import type { Choice, HairPart, Stats } from './creationRules';

/** Where a preview stands on its canvas. */
export const [GROUND_X, GROUND_Y] = [32, 115];
/** The previews turn, or begin their walk anew, at this pace. */
export const PREVIEW_STEP_MS = 500;
const DIRECTIONS = 8;

export interface HairArrow {
    readonly selector: string;
    readonly type: HairPart;
    readonly value: number;
}

/** The part of the creation window in which the character's look is chosen and shown. */
export interface LookChooser {
    readonly choice: Readonly<Choice>;
    readonly stats: Readonly<Stats>;
    init(): void;
    /** Goes back to what the window opens with. */
    reset(accountSex: number): void;
    draw(tick: number): void;
}

export function turnFigure({ entity }: Figure, step: number): void {
    entity.direction = (entity.direction + step + DIRECTIONS) % DIRECTIONS;
}
