import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { Figure } from '../../kit/Figure';
import { CharCreateRace, CharCreateSex, type Choice, createStats } from './creationRules';
import { GROUND_X, GROUND_Y, type LookChooser, PREVIEW_STEP_MS, turnFigure } from './LookChooser';

const FIRST_CHOICE: Readonly<Choice> = { sex: CharCreateSex.MALE, job: CharCreateRace.HUMAN, head: 1, headpalette: 0 };
const FRONT = 4;
const HALF_TURNED = 5;

/** The controls of a layout in which the player can choose a race. */
export interface RaceControls {
    /** The canvases of the human, the doram and the model. */
    readonly canvases: readonly [human: string, doram: string, model: string];
    bind(window: GUIComponent, chooser: RaceChooser): void;
    /** Shows on the controls what the player has chosen. */
    show(window: GUIComponent, choice: Readonly<Choice>): void;
}

/**
 * The controls of the layouts with races: a preview of each race, of which the chosen one walks, and a model that wears
 * the choice.
 */
export class RaceChooser implements LookChooser {
    readonly choice = { ...FIRST_CHOICE };
    readonly stats = createStats(1);
    private readonly window: GUIComponent;
    private readonly controls: RaceControls;
    private readonly human = new Figure();
    private readonly doram = new Figure();
    private readonly model = new Figure();
    private previews: { readonly figure: Figure; readonly canvas: HTMLCanvasElement }[] = [];
    private lastStepTick = 0;

    constructor(window: GUIComponent, controls: RaceControls) {
        this.window = window;
        this.controls = controls;
    }

    init(): void {
        const { window, controls } = this;
        this.previews = [this.human, this.doram, this.model].map((figure, i) => ({
            figure,
            canvas: window.query<HTMLCanvasElement>(controls.canvases[i]),
        }));
        for (const control of window.queryAll('input[type="radio"], label')) control.classList.add('event_add_cursor');
        controls.bind(window, this);
    }

    reset(accountSex: number): void {
        for (const [figure, job] of [
            [this.human, CharCreateRace.HUMAN],
            [this.doram, CharCreateRace.DORAM],
        ] as const) {
            figure.setLook({ sex: accountSex, job, head: 1 });
            figure.entity.direction = HALF_TURNED;
            figure.entity.setAction({ action: figure.entity.ACTION.IDLE, repeat: true });
        }
        this.choose(FIRST_CHOICE);
        this.model.entity.direction = FRONT;
    }

    choose(change: Partial<Choice>): void {
        Object.assign(this.choice, change);
        this.model.setLook(this.choice);
        this.controls.show(this.window, this.choice);
    }

    /** Chooses a race and its first hairstyle, since the races have different numbers of styles. */
    chooseRace(job: number): void {
        this.choose({ job, head: 1 });
    }

    turn(step: number): void {
        turnFigure(this.model, step);
    }

    draw(tick: number): void {
        if (tick - this.lastStepTick > PREVIEW_STEP_MS) {
            this.lastStepTick = tick;
            const { entity } = this.choice.job === CharCreateRace.HUMAN ? this.human : this.doram;
            entity.setAction({ action: entity.ACTION.WALK });
        }
        for (const { figure, canvas } of this.previews) figure.draw(canvas, GROUND_X, GROUND_Y);
    }
}
