import { clock } from '../../core/clock';
import { errorText } from '../../core/errorText';
import { MouseState } from '../../core/input/MouseState';
import { ACT } from '../../Loaders/sprites/ACT';
import { SPR } from '../../Loaders/sprites/SPR';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { takeRawFiles } from '../sprites/takeRawFiles';
import { buildCursorStrip, type CursorAction, type CursorAnchor } from './buildCursorStrip';
import { followClickables } from './followClickables';

const FILES = ['data/sprite/cursors.spr', 'data/sprite/cursors.act'];
/** The width and height of the cursor's pictures in pixels. */
export const CURSOR_SIDE = 50;

/** The numbers of the actions in the cursor's action file. */
const ACTION = {
    DEFAULT: 0,
    TALK: 1,
    CLICK: 2,
    LOCK: 3,
    ROTATE: 4,
    ATTACK: 5,
    WARP: 7,
    PICK: 9,
    TARGET: 10,
    NOWALK: 13,
} as const;

interface ActionRow extends CursorAnchor {
    /** The point that clicks, counted from the picture's top left corner. */
    readonly startX: number;
    readonly startY: number;
    /** The frame time from the action file is multiplied by this. */
    readonly delayMult: number;
}

const DEFAULT_ROW: ActionRow = { drawX: 1, drawY: 19, startX: 0, startY: 0, delayMult: 2 };
const ACTION_ROWS: Readonly<Record<number, ActionRow>> = {
    [ACTION.TALK]: { drawX: 20, drawY: 40, startX: 20, startY: 20, delayMult: 1 },
    [ACTION.WARP]: { drawX: 10, drawY: 32, startX: 0, startY: 0, delayMult: 1 },
    [ACTION.ROTATE]: { drawX: 18, drawY: 26, startX: 10, startY: 0, delayMult: 1 },
    [ACTION.PICK]: { drawX: 20, drawY: 40, startX: 15, startY: 15, delayMult: 1 },
    [ACTION.TARGET]: { drawX: 20, drawY: 50, startX: 20, startY: 28, delayMult: 0.5 },
    [ACTION.NOWALK]: { drawX: 13, drawY: 25, startX: 14, startY: 6, delayMult: 1 },
};

/** The cursor's style rules. Windows, which live in shadow roots, have their own (`noCursorStyles.ts`). */
const STYLE = `
.cursor { position: fixed; width: ${CURSOR_SIDE}px; height: ${CURSOR_SIDE}px; overflow: hidden; z-index: 9999;
    pointer-events: none; display: none; }
.cursor__sprite { position: absolute; left: 0; top: 0; }
.custom-cursor, .custom-cursor * { cursor: none !important; }
.custom-cursor .cursor { display: block; }
.wo-touch-input .cursor { display: none !important; }
`;

const getRow = (action: number): ActionRow => ACTION_ROWS[action] ?? DEFAULT_ROW;

/** The game's mouse pointer. It shows one picture out of a strip and follows the mouse over the whole page. */
class GameCursor {
    readonly ACTION = ACTION;
    /** While true, `setType` changes nothing. */
    freeze = false;
    /** The last pointer position in page pixels. */
    x = 0;
    y = 0;
    /** Whether the cursor snaps to the entity under the pointer, unless `blockMagnetism` is set. */
    magnetism = true;
    blockMagnetism = false;
    /** Returns the screen area of the entity to which the cursor snaps. The launcher fills this in. */
    findMagnet: (() => Readonly<Record<'x1' | 'y1' | 'x2' | 'y2', number>> | undefined) | undefined;

    private action: number = ACTION.DEFAULT;
    private startTick = 0;
    private isPlayedOnce = false;
    /** The frame to show without animation; undefined while the cursor is animated. */
    private stillFrame: number | undefined;

    private holder: HTMLElement | undefined;
    private strip: HTMLElement | undefined;
    private actions: readonly CursorAction[] = [];
    private isShown = false;
    private shownCell = -1;
    private shownX = 0;
    private shownY = 0;

    private isSceneDriven = false;
    private ownLoop = 0;

    /** Loads the cursor's files and then always calls `done`. Without these files, the system's pointer is used. */
    init(done = () => {}): void {
        if (this.holder) {
            done();
            return;
        }
        const build = ([sprite, actions]: readonly ArrayBuffer[]) => {
            try {
                this.build(new SPR(sprite), new ACT(actions));
            } catch (error) {
                console.error(`Cursor::init() - ${errorText(error)}`);
            }
        };
        const onFiles = (files: readonly ArrayBuffer[]) => {
            build(files);
            done();
        };
        const onMissing = () => {
            console.error('Cursor::init() - The cursor files are missing');
            done();
            takeRawFiles(FILES, (files) => {
                if (!this.holder) build(files);
            });
        };
        takeRawFiles(FILES, onFiles, onMissing);
    }

    /** Shows an action of the cursor, animated once or in a loop. With `frame`, only that frame is shown. */
    setType(action: number, playOnce?: boolean, frame?: number): void {
        if (this.freeze) return;
        this.action = action;
        this.startTick = clock.now();
        this.isPlayedOnce = Boolean(playOnce);
        this.stillFrame = frame;
    }

    getActualType(): number {
        return this.action;
    }

    /** Tells whether the frame loop draws the cursor. If not, the cursor runs its own loop. */
    setSceneDriven(isDriven: boolean): void {
        this.isSceneDriven = isDriven;
        if (isDriven) {
            cancelAnimationFrame(this.ownLoop);
            this.ownLoop = 0;
        } else if (this.ownLoop === 0 && this.holder) {
            this.ownLoop = requestAnimationFrame(this.runOwnLoop);
        }
    }

    render(now: number): void {
        if (!this.holder) return;
        this.show(GraphicsPreferences.cursor);
        if (!this.isShown) return;
        // Adding a class that is already there would still trigger observers of the body's classes.
        if (!document.body.classList.contains('custom-cursor')) document.body.classList.add('custom-cursor');

        const row = getRow(this.action);
        const action = this.actions[this.action] ?? this.actions[ACTION.DEFAULT];
        const frame = action?.animations[this.getFrame(now, action, row)];
        if (!frame) return;
        const target = this.magnetism && !this.blockMagnetism && this.findMagnet?.();
        let { startX: x, startY: y } = row;
        if (target) {
            const { x1, y1, x2, y2 } = target;
            x += Math.floor(MouseState.screen.x - (x1 + x2) / 2);
            y += Math.floor(MouseState.screen.y - (y1 + y2) / 2);
        }
        this.place(frame.compiledStyleIndex, x, y);
    }

    private build(sprite: SPR, { actions }: ACT): void {
        const strip = buildCursorStrip(sprite.compile(), actions, getRow);
        this.actions = strip.actions;
        this.strip = strip.canvas;
        this.strip.className = 'cursor__sprite';
        const style = document.createElement('style');
        style.textContent = STYLE;
        document.head.append(style);
        this.holder = document.createElement('div');
        this.holder.className = 'cursor';
        this.holder.append(this.strip);
        document.body.append(this.holder);
        followClickables(this);
        this.setSceneDriven(this.isSceneDriven);
    }

    /** Called for every movement of the mouse. */
    moveTo(x: number, y: number): void {
        this.x = x;
        this.y = y;
        if (this.holder) {
            this.holder.style.left = `${x}px`;
            this.holder.style.top = `${y}px`;
        }
    }

    private readonly runOwnLoop = (): void => {
        this.ownLoop = requestAnimationFrame(this.runOwnLoop);
        this.render(clock.now());
    };

    private show(isShown: boolean): void {
        if (isShown === this.isShown || !this.holder) return;
        this.isShown = isShown;
        this.holder.style.display = isShown ? 'block' : 'none';
    }

    private getFrame(now: number, { delay, animations }: CursorAction, { delayMult }: ActionRow): number {
        if (this.stillFrame !== undefined) return this.stillFrame;
        // The action may have started after this frame's time was read, which would give a negative time.
        const passed = Math.floor(Math.max(now - this.startTick, 0) / Math.max(delay * delayMult, 1));
        return this.isPlayedOnce ? Math.min(passed, animations.length - 1) : passed % animations.length;
    }

    private place(cell: number, x: number, y: number): void {
        if (!this.holder || !this.strip || (cell === this.shownCell && x === this.shownX && y === this.shownY)) return;
        this.shownCell = cell;
        this.shownX = x;
        this.shownY = y;
        this.strip.style.left = `${-cell * CURSOR_SIDE}px`;
        this.holder.style.transform = `translate(${-x}px, ${-y}px)`;
    }
}

export const Cursor = new GameCursor();
