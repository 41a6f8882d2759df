import type { Figure } from '../../kit/Figure';
import type { Choice, HairPart, Stats } from './creationRules';

/** The ground point of a preview on its canvas. */
export const [GROUND_X, GROUND_Y] = [32, 115];
/** The time after which the previews turn by one step or, in the layouts with races, begin their walk again. */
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
    /** Goes back to the look with which the window opens. */
    reset(accountSex: number): void;
    draw(tick: number): void;
}

export function turnFigure({ entity }: Figure, step: number): void {
    entity.direction = (entity.direction + step + DIRECTIONS) % DIRECTIONS;
}
