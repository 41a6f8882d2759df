/*
 * Builds the toolbar for watching a recording and keeps it in step with the player. Taps and the
 * calls for keyboard or gamepad end in the same button actions; these change the `ReplayPlayer`,
 * and `draw` then reads the new state back from it, so the bar holds no copy of pause or speed. A
 * timer redraws just the time and the progress. The constructor puts the bar into the page and
 * registers the undoing of each such step in `owned`, so `dispose` must be called when watching
 * ends.
 */
import minus from 'lucide-static/icons/minus.svg?raw';
import pause from 'lucide-static/icons/pause.svg?raw';
import play from 'lucide-static/icons/play.svg?raw';
import plus from 'lucide-static/icons/plus.svg?raw';
import { onTap } from '../../controls/touch/recognizePress';
import { after } from '../../core/after';
import { Disposables } from '../../core/Disposables';
import { every } from '../../core/every';
import { formatMinutes } from '../../core/text/formatText';
import { createDrawing } from '../../mobile/kit/HudLineIcons';
import { installSheet } from '../../mobile/kit/installSheet';
import { setHidden, setLabel, setStyle, setText } from '../../mobile/kit/writeChanges';
import { BGM } from '../../renderer/audio/BGM';
import { createElement } from '../../ui/kit/createElement';
import { Layer, placeOnTop } from '../../ui/window/layers';
import { windowArea } from '../../ui/window/windowArea';
import type { ReplayPlayer } from '../ReplayPlayer';
import styles from './playbackBar.css?raw';

/**
 * Must stay in ascending order: `changeSpeed` steps through the indexes, and `draw` takes the
 * first and last entry as the limits.
 */
const SPEEDS = [0.5, 1, 2, 4, 8];
const REDRAW_MS = 200;
const NOTICE_MS = 3000;

function createControl(drawing: string, label: string, action: () => void): HTMLButtonElement {
    return onTap(createElement('button', { label, title: label }, createDrawing(drawing)), action);
}

/** The bar at the bottom of the screen with pause, speed, time and "End". */
export class PlaybackBar {
    readonly element: HTMLElement;
    private readonly owned = new Disposables();
    private readonly player: ReplayPlayer;
    private readonly buttons: readonly HTMLButtonElement[];
    private readonly time = createElement('span', { className: 'time' });
    private readonly speed = createElement('output', { label: 'Speed' });
    private readonly notice = createElement('p', { role: 'status', hidden: true });
    /**
     * Cancels the timer that hides the notice. It does nothing until `explain` has set one.
     */
    private stopNotice = () => {};

    constructor(player: ReplayPlayer, leave: () => void) {
        this.player = player;
        const [toggle, slower, faster] = [
            createControl(pause, 'Pause', () => this.togglePause()),
            createControl(minus, 'Slower', () => this.changeSpeed(-1)),
            createControl(plus, 'Faster', () => this.changeSpeed(1)),
        ];
        const end = onTap(createElement('button', { text: 'End' }), leave);
        // The order matters: `draw` takes the first three by position, `press` falls back to the
        // first, and `moveFocus` follows this order, which matches the order on screen.
        this.buttons = [toggle, slower, faster, end];
        const tools = { id: 'hvl-playback', role: 'toolbar', label: 'Recording' };
        this.element = createElement('div', tools, this.notice, toggle, slower, this.speed, faster, this.time, end);
        installSheet(document, 'hvl-playback-style', styles);
        document.body.append(this.element);
        placeOnTop(this.element, Layer.UNCOVERED);
        // Tells the window layout which element takes up the edge of the screen. It must be unset
        // on disposal, or the layout would keep a bar that has left the page.
        windowArea.bar = this.element;
        this.owned.add(() => {
            windowArea.bar = undefined;
        });
        document.body.classList.add('hvl-watching');
        this.owned.add(() => document.body.classList.remove('hvl-watching'));
        this.owned.add(() => this.element.remove());
        // The arrow function looks up `stopNotice` at disposal. Passing the field itself would
        // register the empty function it holds now, and a running timer would survive.
        this.owned.add(() => this.stopNotice());
        this.owned.add(every(REDRAW_MS, () => this.drawTime()));
        this.draw();
    }

    dispose(): void {
        this.owned.dispose();
    }

    togglePause(): void {
        const { player } = this;
        // The music is switched here along with the player. Going on plays the track that
        // `BGM.filename` names at that moment.
        if (player.playing) {
            player.pause();
            BGM.stop();
        } else {
            player.resume();
            BGM.play(BGM.filename);
        }
        this.draw();
    }

    /** Moves the focus of the keyboard or gamepad along the buttons. */
    moveFocus(step: number): void {
        const { buttons } = this;
        const focused = this.findFocused();
        // Without a focused button the step is ignored and the first button gets the focus.
        const next = focused ? buttons.indexOf(focused) + step : 0;
        this.element.classList.add('steered');
        // Adding the length wraps a step to the left: from button 0, (-1 + 4) % 4 = 3, which is
        // "End". From there a step to the right gives 8 % 4 = 0.
        buttons[(next + buttons.length) % buttons.length].focus({ preventScroll: true });
    }

    /** Presses the focused button, or pause if none has the focus. */
    press(): void {
        (this.findFocused() ?? this.buttons[0]).click();
    }

    /** Tells the player that a press does nothing in a recording. */
    explain(): void {
        this.notice.textContent = 'This is a recording. You can only watch it.';
        setHidden(this.notice, false);
        // Without this, the timer of an earlier press would hide the notice too soon: after
        // presses at 0 s and 2 s it would vanish at 3 s instead of 5 s.
        this.stopNotice();
        this.stopNotice = after(NOTICE_MS, () => setHidden(this.notice, true));
    }

    private findFocused(): HTMLButtonElement | undefined {
        return this.buttons.find((button) => button === document.activeElement);
    }

    private changeSpeed(step: number): void {
        // From speed 1 at index 1, a step of 1 leads to 2. Beyond either end the index has no
        // entry, so the speed stays as it is.
        const speed = SPEEDS[SPEEDS.indexOf(this.player.speed) + step];
        if (speed) this.player.setSpeed(speed);
        this.draw();
    }

    private draw(): void {
        const { playing, speed } = this.player;
        const [toggle, slower, faster] = this.buttons;
        toggle.replaceChildren(createDrawing(playing ? pause : play));
        setLabel(toggle, playing ? 'Pause' : 'Go on');
        // The buttons don't get the `disabled` attribute, because they would lose the focus.
        slower.ariaDisabled = String(speed === SPEEDS[0]);
        faster.ariaDisabled = String(speed === SPEEDS.at(-1));
        setText(this.speed, `${speed === 0.5 ? '½' : speed}×`);
        this.drawTime();
    }

    private drawTime(): void {
        const { playedMs, wholeMs } = this.player.progress;
        const [played, whole] = [playedMs, wholeMs].map((ms) => formatMinutes(ms / 1000));
        setText(this.time, `${played} / ${whole}`);
        // The check avoids 0 / 0 while the length is 0. With 30 s of 120 s played, the value is
        // 25%.
        setStyle(this.element, '--played', `${wholeMs > 0 ? (100 * playedMs) / wholeMs : 0}%`);
    }
}
