/*
 * Runs the look controls of the layouts without races. The arrows and stat buttons change `choice`
 * and `stats` in place, and the window reads both objects when it sends the request. init() must
 * come first, since it finds the canvas and adds the listeners; reset() then dresses the figure,
 * and draw() turns and paints it on every tick. The numbers and the hexagon are redrawn only when
 * the stats change or the window is reset.
 */
import { STATS } from '../../../player/status/stats';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { Figure } from '../../kit/Figure';
import { onPress } from '../loginScreen';
import {
    CharCreateRace,
    CLASSIC_HAIR_RANGE,
    createStats,
    listCorners,
    raiseStat,
    type Stats,
    stepWithin,
} from './creationRules';
import { GROUND_X, GROUND_Y, type HairArrow, type LookChooser, PREVIEW_STEP_MS, turnFigure } from './LookChooser';

/**
 * Has to lie within CLASSIC_HAIR_RANGE, whose lowest style is also 2.
 */
const FIRST_STYLE = 2;
const FRONT = 4;
const HEXAGON_COLOUR = '#7b94ce';

/**
 * The controls of the layouts without races: one preview that turns by itself, arrows for the hair and, in the oldest
 * layout, the six stats.
 */
export class ClassicChooser implements LookChooser {
    /**
     * The arrow handlers keep a reference to this object, so it is changed in place and never
     * replaced.
     */
    readonly choice = { sex: 0, job: CharCreateRace.HUMAN, head: FIRST_STYLE, headpalette: 0 };
    readonly stats: Stats;
    private readonly window: GUIComponent;
    private readonly arrows: readonly HairArrow[];
    private readonly hasStats: boolean;
    private readonly figure = new Figure();
    private canvas: HTMLCanvasElement | undefined;
    private lastStepTick = 0;

    constructor(window: GUIComponent, arrows: readonly HairArrow[], hasStats: boolean) {
        this.window = window;
        this.arrows = arrows;
        this.hasStats = hasStats;
        // A raised stat lowers its opposite, so each pair keeps the sum 10: from 5 and 5 it can go
        // as far as 9 and 1. Without stat controls, all six stay at 1 and are sent like that.
        this.stats = createStats(hasStats ? 5 : 1);
    }

    init(): void {
        const { window, choice } = this;
        this.canvas = window.query<HTMLCanvasElement>('canvas.preview');
        for (const { selector, type, value } of this.arrows) {
            onPress(window.query(selector), () => {
                // The style wraps at both ends: 26 plus 1 gives 2, and 2 minus 1 gives 26.
                choice[type] = stepWithin(choice[type], value, CLASSIC_HAIR_RANGE[type]);
                this.figure.setLook(choice);
            });
        }
        if (!this.hasStats) return;
        for (const stat of STATS) {
            window.query(`.graph .${stat}`).addEventListener('mousedown', () => {
                raiseStat(this.stats, stat);
                this.showStats();
            });
        }
    }

    reset(accountSex: number): void {
        Object.assign(this.choice, { sex: accountSex, head: FIRST_STYLE });
        this.figure.setLook(this.choice);
        this.figure.entity.direction = FRONT;
        if (this.hasStats) this.showStats();
    }

    draw(tick: number): void {
        // The gap must be more than 500: after a turn at tick 1000, tick 1500 does nothing and
        // tick 1501 turns again.
        if (tick - this.lastStepTick > PREVIEW_STEP_MS) {
            this.lastStepTick = tick;
            turnFigure(this.figure, 1);
        }
        if (this.canvas) this.figure.draw(this.canvas, GROUND_X, GROUND_Y);
    }

    private showStats(): void {
        for (const stat of STATS) this.window.query(`.info .${stat}`).textContent = String(this.stats[stat]);
        const canvas = this.window.query<HTMLCanvasElement>('.graph canvas');
        const context = canvas.getContext('2d');
        if (!context) return;
        const { width, height } = canvas;
        // A lowered stat pulls its corner inward, so the old shape has to go first or it would
        // show around the new one.
        context.clearRect(0, 0, width, height);
        context.fillStyle = HEXAGON_COLOUR;
        context.beginPath();
        // The first lineTo on an empty path only sets the starting point, and fill() closes the
        // shape. With a height of 158 the radius is 79, so a stat of 5 lies floor(79 * 6 / 10) =
        // 47 pixels from the centre.
        for (const [x, y] of listCorners(this.stats, height / 2)) context.lineTo(width / 2 + x, height / 2 + y);
        context.fill();
    }
}
