import { after } from '../core/after';
import { Disposables } from '../core/Disposables';
import { spans } from '../core/state/spans';
import { canAskWhatIsHandled, onceHandled } from './keepAlive';
import { NetworkManager } from './NetworkManager';

/** How long to wait for an answer, since the player must be able to go on when the server gives none. */
const SILENCE_MS = 8000;

/** A button that shows the wait, usually an element of the page. */
export interface BusyButton {
    ariaBusy: string | null;
}

/**
 * A request that costs, gives or changes something, with the wait for its answer. Until then, further presses send
 * nothing.
 *
 *     private readonly purchase = new AwaitedAnswer(() => this.queryAll('.buy'));
 *
 *     onBuy()    { this.purchase.ask(() => sendRequest(PACKET.CZ.…)); }
 *     onAnswer() { if (this.purchase.settle()) …; } // false: no answer is expected any more
 *
 * The wait also ends when no answer comes for a while, but not before the map server has received the request: on a
 * line that has stalled, a second request would be carried out as well. A later answer still counts. After the
 * character has left the game, or a lost connection was restored, no answer is expected any more.
 */
export class AwaitedAnswer {
    private readonly listButtons: () => readonly BusyButton[];
    private readonly onSilence: (() => void) | undefined;
    private readonly waiting = new Disposables();
    private readonly due = new Disposables();
    private isAsked = false;
    private isDue = false;

    /** `listButtons` returns the buttons that show the wait. `onSilence` is called when no answer has come. */
    constructor(listButtons: () => readonly BusyButton[] = () => [], onSilence?: () => void) {
        this.listButtons = listButtons;
        this.onSilence = onSilence;
    }

    get isWaiting(): boolean {
        return this.isAsked;
    }

    /**
     * Sends the request. Returns false, without sending, while an earlier answer is still awaited. A window that only
     * passes the request on names its `buttons` here.
     */
    ask(send: () => void, buttons: readonly BusyButton[] = this.listButtons()): boolean {
        if (this.isAsked) return false;
        // The server's answers can't be told apart, so the first one counts as the answer to this request.
        this.settle();
        this.isAsked = this.isDue = true;
        for (const button of buttons) {
            button.ariaBusy = 'true';
            this.waiting.add(() => {
                button.ariaBusy = null;
            });
        }
        this.waiting.add(after(SILENCE_MS, () => this.giveUpOnceHandled()));
        this.due.add(spans.stay.own(() => this.lose()));
        this.due.add(NetworkManager.onResumed(() => this.lose()));
        try {
            send();
        } catch (error) {
            this.settle();
            throw error;
        }
        return true;
    }

    /** Notes that the answer has arrived. Returns false when none was expected. */
    settle(): boolean {
        const { isDue } = this;
        this.isAsked = this.isDue = false;
        this.waiting.dispose();
        this.due.dispose();
        return isDue;
    }

    private giveUpOnceHandled(): void {
        if (canAskWhatIsHandled()) this.waiting.add(onceHandled(() => this.giveUp()));
        else this.giveUp();
    }

    private giveUp(): void {
        if (!this.isAsked) return;
        this.isAsked = false;
        this.waiting.dispose();
        this.onSilence?.();
    }

    /** Ends the wait, because no answer can come any more. */
    private lose(): void {
        this.isDue = false;
        this.due.dispose();
        this.giveUp();
    }
}
