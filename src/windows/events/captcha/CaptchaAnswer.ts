import { clock } from '../../../core/clock';
import { every } from '../../../core/every';
import { spans } from '../../../core/state/spans';
import { fillPlaceholders, formatMinutes } from '../../../core/text/formatText';
import { getMessage } from '../../../db/lookups/messages';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { emptyAfterStay } from '../../../ui/kit/emptyAfterStay';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import markup from './CaptchaAnswer.html?raw';
import { CaptchaWindow } from './CaptchaWindow';

const MSG = { ACCEPTED: 2871, WRONG: 2875, TRIES_LEFT: 2886 } as const;
const FULL_BAR_SECONDS = 60;

class CaptchaAnswerWindow extends CaptchaWindow {
    override isUncovered = true;

    private readonly request = new AwaitedAnswer(() => this.queryAll('.ok'));
    private stopCountdown: (() => void) | undefined;
    private success: GUIComponent | undefined;
    /** Whether the server waits for an answer. The window then comes back on the next map, and its time runs on. */
    isAsked = false;

    override render(): string {
        return markup;
    }

    override init(): void {
        emptyAfterStay(this, '.answer');
        this.onClick('.ok', () => {
            const { value } = this.query<HTMLInputElement>('.answer');
            // Each answer costs one of the few tries, so an empty one is not sent.
            if (value) this.request.ask(() => this.onSend(value));
        });
    }

    onSend(answer: string): void {
        sendRequest(PACKET.CZ.ACK_ANSWER_MACRO_DETECTOR, { answer });
    }

    override onRemove(): void {
        if (!this.isAsked) this.reset();
    }

    /** Ends the check: the server waits for no more answers. */
    end(): void {
        this.isAsked = false;
        if (this.__loaded && !this.isShown) this.reset();
    }

    private reset(): void {
        this.stopCountdown?.();
        this.query('.tries').textContent = 'Remaining chance: 0';
        this.query('.time').textContent = '0';
        this.query('.error').textContent = '';
        this.query<HTMLInputElement>('.answer').value = '';
    }

    setImage(bytes: Uint8Array): void {
        this.request.settle();
        this.setPicture(bytes);
    }

    /** Shows the tries and the time that are left. When the time is over, the server decides what happens. */
    setData(tries: number, seconds: number): void {
        this.query('.tries').textContent = fillPlaceholders(getMessage(MSG.TRIES_LEFT), tries);
        this.stopCountdown?.();
        this.isAsked = true;
        const endMs = clock.now() + seconds * 1000;
        this.stopCountdown = every(1000, () => {
            const left = Math.max(Math.round((endMs - clock.now()) / 1000), 0);
            this.query('.time').textContent = formatMinutes(left);
            this.query('.filling').style.width = `${(left / FULL_BAR_SECONDS) * 100}%`;
            if (left > 0) return;
            this.stopCountdown?.();
            this.isAsked = false;
        });
    }

    setError(tries: number): void {
        this.request.settle();
        this.query('.error').textContent = fillPlaceholders(getMessage(MSG.WRONG), tries);
    }

    showSuccessMessage(): void {
        this.request.settle();
        // The server may report the success twice, but the player should see only one message.
        this.success?.hide();
        this.success = this.tell(MSG.ACCEPTED, () => this.hide());
    }
}

/** The picture whose text a player must type in time. It cannot be dismissed. */
export const CaptchaAnswer = UIManager.addComponent(new CaptchaAnswerWindow('CaptchaAnswer'));

spans.stay.onEnd(() => CaptchaAnswer.end());
