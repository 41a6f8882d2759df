/*
 * Draws a slot machine on a canvas and plays one game each time it is shown. A press on the idle
 * machine calls `onTry`, whose owner later reports the outcome through `setResult`; the reels then
 * choose the action and frame for each drawing. After the closing action the drawing stops and the
 * window hides itself.
 */
import { errorText } from '../../../core/errorText';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { Renderer } from '../../../renderer/frame/Renderer';
import { TickTimers } from '../../../renderer/frame/TickTimers';
import { centerWindow } from '../../../ui/kit/placement';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { drawActionFrame, loadSpriteActions, type SpriteActions } from '../../kit/drawActionFrame';
import { SlotReels } from './SlotReels';

const SPRITE = 'data/sprite/slotmachine';
const ORIGIN = { x: 140, y: 165 } as const;
/**
 * Leaves the last frame in view for half a second.
 */
const CLOSE_DELAY_MS = 500;
const STYLES = ':host { width: 270px; height: 260px; } canvas { display: block; }';

class SlotMachineWindow extends GUIComponent {
    /** Called when the player presses the idle machine. */
    onTry: () => void = () => {};

    private readonly reels = new SlotReels();
    /**
     * Open from the press until `setResult`. A result that comes without an awaited game starts no
     * spin.
     */
    private readonly game = new AwaitedAnswer();
    private files: SpriteActions | undefined;
    private canvas!: HTMLCanvasElement;
    private closeTimer: number | undefined;

    override render(): string {
        return '<canvas width="270" height="260"></canvas>';
    }

    override init(): void {
        this.canvas = this.query('canvas');
        this.canvas.addEventListener('mousedown', (event) => {
            event.stopImmediatePropagation();
            event.preventDefault();
            // Presses have no effect before the sprite has loaded or after the reels have left the
            // idle state.
            if (this.files && this.reels.isIdle) this.game.ask(() => this.onTry());
        });
    }

    override onAppend(): void {
        // Clears what an earlier showing left behind. A close timer still running would otherwise
        // hide the new game.
        this.onRemove();
        this.game.settle();
        this.reels.idle(Renderer.tick);
        centerWindow(this);
        if (this.files) Renderer.render(this.renderFrame);
        else this.loadSprite();
    }

    override onRemove(): void {
        Renderer.stop(this.renderFrame);
        if (this.closeTimer !== undefined) TickTimers.clearTimeout(this.closeTimer);
        this.closeTimer = undefined;
    }

    /** Plays the result. Every number but 0 wins. */
    setResult(result: number): void {
        if (this.game.settle()) this.reels.spin(Boolean(result), Renderer.tick);
    }

    private loadSprite(): void {
        const start = (files: SpriteActions) => {
            this.files = files;
            // `onAppend` runs again, now with the files, and starts the drawing. If the window was
            // closed meanwhile, the files are kept for the next time.
            if (this.isShown) this.onAppend();
        };
        // A machine that can't be drawn must close. It would cover the middle of the map, unseen.
        const giveUp = (error: unknown) => {
            console.error(`[SlotMachine] ${SPRITE} cannot be shown: ${errorText(error)}`);
            this.hide();
        };
        loadSpriteActions(SPRITE, start, giveUp);
    }

    private readonly renderFrame = (): void => {
        const { files, reels } = this;
        if (!files) return;
        // The update must come before the frame is looked up, since it sets `action`, `frame` and
        // `isOver`.
        reels.update(files.actions, Renderer.tick);
        const frame = files.actions[reels.action]?.animations[reels.frame];
        drawActionFrame(this.canvas, files.sprite, frame, ORIGIN.x, ORIGIN.y);
        if (!reels.isOver) return;
        // The drawing stops before the timer is set, so the closing is scheduled once.
        Renderer.stop(this.renderFrame);
        this.closeTimer = TickTimers.setTimeout(() => this.hide(), CLOSE_DELAY_MS);
    };
}

/** The game of chance by which a pet is caught. It knows nothing of pets. */
export const SlotMachine = UIManager.addComponent(new SlotMachineWindow('SlotMachine', STYLES));
