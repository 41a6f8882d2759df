/*
 * Shows an hour's countdown and a point count on a button, and sends a request for an NPC when the
 * button is clicked. A report enters through `setData`, which fills the record and stores it in
 * the session; from there `tick` works out the remaining time anew on each call, so a late tick
 * causes no drift. `onAppend` restores a stored report before it decides whether to show the
 * window and start the ticker.
 */
import { clock } from '../../../core/clock';
import { every } from '../../../core/every';
import { type GoldPcCafeRecord, Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { formatMinutes } from '../../../core/text/formatText';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { Frame } from '../../../ui/kit/Frame';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import styles from './PCGoldTimer.css?raw';

const MAX_POINTS = 300;
const HOUR_MS = 3_600_000;

/**
 * The fields that a report brings. `setData` derives the record's `startTime` and
 * `backgroundImage` itself.
 */
type Report = Readonly<Pick<GoldPcCafeRecord, 'isActive' | 'mode' | 'point' | 'playedTime'>>;

class PCGoldTimerWindow extends GUIComponent {
    override staysInPage = true;
    readonly frame = new Frame(this, { handle: false });
    override needFocus = false;

    /** The timer's state. Once the server has sent it, `Session.PCGoldTimer` is the same object. */
    private readonly record = spans.stay.keep(
        (): GoldPcCafeRecord => ({
            isActive: 0,
            mode: 0,
            point: 0,
            playedTime: 0,
            backgroundImage: 'mileage_bg1.bmp',
            startTime: undefined,
        }),
    );
    /** The request that calls the NPC of the gold PC cafe. The button waits for the answer. */
    private readonly call = new AwaitedAnswer(() => this.queryAll('button'));
    /**
     * Ends the running ticker. It is undefined while none runs, which `startTimer` relies on.
     */
    private stopTicks: (() => void) | undefined;

    override render(): string {
        return '<button tabindex="-1"><span class="time">00:00</span><span class="points">0</span></button>';
    }

    override init(): void {
        this.query('button').addEventListener('click', () =>
            this.call.ask(() => sendRequest(PACKET.CZ.DYNAMICNPC_CREATE_REQUEST, { name: 'GOLDPCCAFE' })),
        );
        spans.stay.onEnd(() => {
            this.stopTimer();
            this.write('00:00');
        });
    }

    override onAppend(): void {
        const stored = Session.PCGoldTimer;
        const isActive = this.record.isActive === 1;
        // Restoring keeps the stored start time. A plain `setData` would start the count again
        // from now.
        if (!isActive && stored) this.setData(stored, true);
        this.showBackground();
        // `isActive` was read before the restore, so a stored report is enough to show the window,
        // even one whose own `isActive` is 0.
        if (isActive || stored) {
            this.show();
            this.startTimer();
        } else {
            this.stopTimer();
            this.hide();
        }
    }

    override onRemove(): void {
        this.stopTimer();
    }

    setData({ isActive, mode, point, playedTime }: Report, restore = false): void {
        const { record } = this;
        const startTime = (restore ? Session.PCGoldTimer?.startTime : undefined) ?? clock.now();
        // With full points the start time turns negative, so the subtraction in `tick` adds both
        // clock values and the hour counts as used up once their sum exceeds it. `Math.abs` keeps
        // a restored time that is already negative from turning back.
        record.startTime = point === MAX_POINTS ? -Math.abs(startTime) : startTime;
        record.backgroundImage = mode === 1 ? 'mileage_bg1.bmp' : 'mileage_bg2.bmp';
        Session.PCGoldTimer = Object.assign(record, { isActive, mode, point, playedTime });
        // The picture belongs to the button. Before the window has loaded, it is left to
        // `onAppend`.
        if (this.__loaded) this.showBackground();
    }

    /** Ends the wait for the NPC. Called when the server has answered. */
    settleCall(): void {
        this.call.settle();
    }

    startTimer(): void {
        // A second call keeps the running ticker, so two can't run side by side.
        this.stopTicks ??= every(1000, () => this.tick());
    }

    stopTimer(): void {
        this.stopTicks?.();
        this.stopTicks = undefined;
    }

    /** The minutes and seconds of a time. A whole hour reads "00:00". */
    formatTime(ms: number): string {
        return formatMinutes((ms % HOUR_MS) / 1000);
    }

    toggle(): void {
        this.frame.toggle();
    }

    private showBackground(): void {
        showPicture(this.query('button'), `basic_interface/${this.record.backgroundImage}`);
    }

    private tick(): void {
        const { record } = this;
        // `playedTime` is in seconds and covers the play before the report. With 600 played and 5
        // seconds since the start, 3,600,000 - (5,000 + 600,000) leaves 2,995,000 ms, which is 49
        // minutes and 55 seconds.
        const remainingMs = HOUR_MS - (clock.now() - (record.startTime ?? 0) + record.playedTime * 1000);
        if (remainingMs < 0) record.point = Math.min(record.point, MAX_POINTS);
        // Dashes stand for full points. With fewer, a used-up hour stays at "00:00" until another
        // report comes.
        const runOut = record.point === MAX_POINTS ? '----:----' : '00:00';
        this.write(remainingMs < 0 ? runOut : this.formatTime(remainingMs));
    }

    private write(time: string): void {
        this.query('.time').textContent = time;
        this.query('.points').textContent = String(this.record.point);
    }
}

/** Counts down the hour of play that earns the next point of a gold PC cafe. */
export const PCGoldTimer = UIManager.addComponent(new PCGoldTimerWindow('PCGoldTimer', styles));
