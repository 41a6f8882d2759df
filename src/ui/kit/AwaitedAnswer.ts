import { after } from '../../core/after';
import { Disposables } from '../../core/Disposables';
import { spans } from '../../core/state/spans';
import { NetworkManager } from '../../network/NetworkManager';

/** Longer than a bad connection takes; the player must be able to go on when nothing comes at all. */
const SILENCE_MS = 8000;

/**
 * A request that costs, gives or changes something, and the wait for its answer: a second press sends nothing.
 *
 *     private readonly purchase = new AwaitedAnswer(() => this.queryAll('.buy'));
 *
 *     onBuy()    { this.purchase.ask(() => sendRequest(PACKET.CZ.…)); }
 *     onAnswer() { if (this.purchase.settle()) …; } // false: nobody waits for it any more, so leave the window as it is
 *
 * The wait also ends with the character's stay, when the server keeps silent, and when a lost connection goes on: the
 * answer has been lost with it.
 */
export class AwaitedAnswer {
    private readonly listButtons: () => readonly HTMLElement[];
    private readonly onSilence: (() => void) | undefined;
    private readonly waiting = new Disposables();
    private isAsked = false;

    /** `listButtons` gives what shows the wait; `onSilence` runs when it ends without an answer. */
    constructor(listButtons: () => readonly HTMLElement[] = () => [], onSilence?: () => void) {
        this.listButtons = listButtons;
        this.onSilence = onSilence;
    }

    get isWaiting(): boolean {
        return this.isAsked;
    }

    /** Sends the request, unless an answer is awaited: then it gives false. */
    ask(send: () => void): boolean {
        if (this.isAsked) return false;
        this.isAsked = true;
        for (const button of this.listButtons()) {
            button.ariaBusy = 'true';
            this.waiting.add(() => {
                button.ariaBusy = null;
            });
        }
        this.waiting.add(after(SILENCE_MS, () => this.giveUp()));
        this.waiting.add(spans.stay.own(() => this.giveUp()));
        this.waiting.add(NetworkManager.onResumed(() => this.giveUp()));
        try {
            send();
        } catch (error) {
            this.settle();
            throw error;
        }
        return true;
    }

    /** The answer has come. False when none was awaited. */
    settle(): boolean {
        const wasAsked = this.isAsked;
        this.isAsked = false;
        this.waiting.dispose();
        return wasAsked;
    }

    private giveUp(): void {
        if (this.settle()) this.onSilence?.();
    }
}
