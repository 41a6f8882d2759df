/*
 * Builds a creation window from a set of options and registers it with UIManager. The window
 * itself handles the name, the buttons, the keys and the drawing, and leaves the look to a
 * LookChooser: RaceChooser if the layout has races, otherwise ClassicChooser. init() connects the
 * controls; onAppend() then resets the look, empties the name and starts drawing. make() gathers
 * name, stats and look into one call of onCharCreationRequest. That callback and onExitRequest do
 * nothing until a caller replaces them.
 */
import { KeyState } from '../../../core/input/KeyState';
import { Renderer } from '../../../renderer/frame/Renderer';
import { consumeKey, isEscape } from '../../../ui/kit/keys';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { dragByBackground, placeOnScreen } from '../loginScreen';
import { ClassicChooser } from './ClassicChooser';
import type { HairArrow, LookChooser } from './LookChooser';
import { RaceChooser } from './RaceChooser';
import { arrowControls, gridControls } from './raceControls';

interface CharCreateOptions {
    readonly name: string;
    readonly htmlText: string;
    readonly cssText: string;
    /**
     * A layout that gives no size is placed as 576 by 342.
     */
    readonly hostWidth?: number;
    readonly hostHeight?: number;
    /** Whether the player can choose the six stats. Only for layouts without races. */
    readonly hasStats?: boolean;
    /** The arrows for the hair. Only for layouts without races. */
    readonly hairArrows?: readonly HairArrow[];
    readonly hasRace?: boolean;
    /** Whether there are grids for the hair in place of arrows. Only for layouts with races. */
    readonly gridHairstyle?: boolean;
    readonly nameInputEvent?: 'mousedown' | 'click';
    readonly cancelSelectors?: readonly string[];
}

/** Asks the server for a new character. Job and sex are given only by the layouts with races. */
type CreationRequest = (
    name: string,
    str: number,
    agi: number,
    vit: number,
    int: number,
    dex: number,
    luk: number,
    head: number,
    headPalette: number,
    job?: number,
    sex?: number,
) => void;

class CharCreateWindow extends GUIComponent {
    onCharCreationRequest: CreationRequest = () => {};
    onExitRequest: () => void = () => {};
    private readonly options: CharCreateOptions;
    private readonly chooser: LookChooser;
    private accountSex = 0;

    constructor(options: CharCreateOptions) {
        super(options.name, options.cssText, { form: 'own' });
        const { hasRace, gridHairstyle, hairArrows = [], hasStats = false } = options;
        this.options = options;
        // The choosers only store the window here. They look up its elements in init(), so the
        // markup needn't exist yet.
        this.chooser = hasRace
            ? new RaceChooser(this, gridHairstyle ? gridControls : arrowControls)
            : new ClassicChooser(this, hairArrows, hasStats);
    }

    private get nameField(): HTMLInputElement {
        return this.query('#char_name');
    }

    /**
     * Has to be called before the window is appended, because only onAppend() passes the value on.
     * In layouts with races it affects just the two race previews; the model starts as male.
     */
    setAccountSex(sex: number): void {
        this.accountSex = sex;
    }

    override render(): string {
        return this.options.htmlText;
    }

    override init(): void {
        const { nameInputEvent = 'mousedown', cancelSelectors = ['.cancel'] } = this.options;
        dragByBackground(this, '.hair_styles, .hair_colors');
        this.chooser.init();
        // The event ends at the field and doesn't bubble to the elements around it, so the field
        // is focused by hand.
        this.nameField.addEventListener(nameInputEvent, (event) => {
            event.stopImmediatePropagation();
            this.nameField.focus();
        });
        // The arrow function reads onExitRequest at the time of the click, so a callback that is
        // set later still counts.
        for (const selector of cancelSelectors)
            this.query(selector).addEventListener('click', () => this.onExitRequest());
        this.query('.make').addEventListener('click', () => this.make());
    }

    override onAppend(): void {
        const { hostWidth = 576, hostHeight = 342, hasRace } = this.options;
        const { nameField } = this;
        placeOnScreen(this, hostWidth, hostHeight);
        this.chooser.reset(this.accountSex);
        nameField.value = '';
        nameField.focus();
        // In layouts with races, the name field keeps the keyboard. It doesn't on a touch screen, because the on-screen
        // keyboard would cover the choices again after every tap.
        const keepsFocus = hasRace && !matchMedia('(pointer: coarse)').matches;
        const draw = (tick: number) => {
            this.chooser.draw(tick);
            // The body is the active element when nothing else has the focus, so the field never
            // takes it from another focused control.
            if (keepsFocus && document.activeElement === document.body) nameField.focus();
        };
        Renderer.render(draw);
        // Stopping needs the very function that was given to render(), which is why `draw` is kept
        // in a constant.
        this.whileShown.add(() => Renderer.stop(draw));
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        if (!this.isShown) return true;
        // Escape leaves from anywhere in the window, but Enter creates the character only while
        // the name field has the focus. Other keys return true and aren't consumed.
        if (isEscape(event)) this.onExitRequest();
        else if (event.keyCode === KeyState.ENTER && this.nameField.matches(':focus')) this.make();
        else return true;
        return consumeKey(event);
    }

    private make(): void {
        const { str, agi, vit, int, dex, luk } = this.chooser.stats;
        const { head, headpalette, job, sex } = this.chooser.choice;
        // The order must match the parameters of CreationRequest. `as const` makes this a tuple,
        // so the compiler can check the spread against them.
        const values = [this.nameField.value, str, agi, vit, int, dex, luk, head, headpalette] as const;
        if (this.options.hasRace) this.onCharCreationRequest(...values, job, sex);
        else this.onCharCreationRequest(...values);
    }
}

export const createCharCreateWindow = (options: CharCreateOptions): CharCreateWindow =>
    UIManager.addComponent(new CharCreateWindow(options));
