import { after } from '../../core/after';
import { Disposables } from '../../core/Disposables';
import { spans } from '../../core/state/spans';
import { NetworkManager } from '../../network/NetworkManager';

/** Longer than a bad connection takes; the player must be able to go on when nothing comes at all. */
const SILENCE_MS = 8000;
/** The parts of an answer come together. */
const REST_MS = 1000;

/**
 * A request that costs, gives or changes something, and the wait for its answer: a second press sends nothing.
 *
 *     private readonly purchase = new AwaitedAnswer(() => this.queryAll('.buy'));
 *
 *     onBuy()    { this.purchase.ask(() => sendRequest(PACKET.CZ.…)); }
 *     onAnswer() { if (this.purchase.settle()) …; } // false: it is for something that the player has left
 *
 * The wait also ends when the server keeps silent; an answer that still comes after that counts. With the character's
 * stay, and when a lost connection goes on, the answer is lost too.
 */
export class AwaitedAnswer {
    private readonly listButtons: () => readonly HTMLElement[];
    private readonly onSilence: (() => void) | undefined;
    private readonly waiting = new Disposables();
    private readonly due = new Disposables();
    private isAsked = false;
    private isDue = false;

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
        // The first answer that comes now is taken for the new request's.
        this.settle();
        this.isAsked = this.isDue = true;
        for (const button of this.listButtons()) {
            button.ariaBusy = 'true';
            this.waiting.add(() => {
                button.ariaBusy = null;
            });
        }
        this.waiting.add(after(SILENCE_MS, () => this.giveUp()));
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

    /** The answer has come. False when none was due. */
    settle(): boolean {
        const { isDue } = this;
        this.isAsked = this.isDue = false;
        this.waiting.dispose();
        this.due.dispose();
        return isDue;
    }

    /** A part of the answer has come that may be all of it: the wait ends soon, unless more comes. */
    settleSoon(): void {
        if (this.isAsked) this.waiting.add(after(REST_MS, () => this.settle()));
    }

    private giveUp(): void {
        if (!this.isAsked) return;
        this.isAsked = false;
        this.waiting.dispose();
        this.onSilence?.();
    }

    /** No answer can come any more. */
    private lose(): void {
        this.isDue = false;
        this.due.dispose();
        this.giveUp();
    }
}
