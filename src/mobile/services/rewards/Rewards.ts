import { after } from '../../../core/after';
import { Emitter } from '../../../core/Emitter';
import { spans } from '../../../core/state/spans';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { readServiceReply } from '../../../player/chat/readServiceReply';
import { Hud } from '../../hud/Hud';
import { ServiceCommands } from '../../kit/ServiceCommands';
import { getSessionIdentity } from '../../kit/sayCommand';
import { canClaim, type RewardsStatus } from './dailyCalendar';

/** The time between a claim and the request for the new status. The claim itself is answered only by a text. */
const AFTER_CLAIM_MS = 750;
const REDEEM_CODE = /^[A-Z0-9_-]{4,32}$/;

const statusCame = new Emitter();
const redeemNoted = new Emitter<[text: string]>();
let report: { readonly identity: string | undefined; readonly status: RewardsStatus } | undefined;

/** Keeps a code from being sent twice. The second answer would say that the code has already been used. */
const redemption = new AwaitedAnswer();

/**
 * Waits after a claim until a status tells what is left to claim. If none comes, as when the connection was lost, it is
 * asked for again, since the known one may offer what the player already has.
 */
const claiming = new AwaitedAnswer(undefined, () => {
    statusCame.emit();
    Rewards.requestStatus();
});
/** True once the status was requested after the claim. An older status doesn't know of it. */
let isOutcomeAsked = false;

function askOutcome(): void {
    isOutcomeAsked = true;
    Rewards.requestStatus();
}

function sendCode(code: string): void {
    if (Hud.command(ServiceCommands.redeem(code))) redeemNoted.emit('Checking code with the server…');
    else redemption.settle();
}

/** The daily rewards and the redeem codes, as the server last described them. */
export const Rewards = {
    /** The current character's rewards. Undefined while only another character's are known. */
    get status(): RewardsStatus | undefined {
        return report?.identity === getSessionIdentity() ? report?.status : undefined;
    },

    onStatus: statusCame.on,

    /** Tells whether a code was accepted, as a text for the player. */
    onRedeemNote: redeemNoted.on,

    requestStatus: (): void => void Hud.command(ServiceCommands.rewards),

    get isClaiming(): boolean {
        return claiming.isWaiting;
    },

    claim(): void {
        claiming.ask(() => {
            isOutcomeAsked = false;
            if (Hud.command(ServiceCommands.dailyClaim)) after(AFTER_CLAIM_MS, spans.stay.bind(askOutcome));
            else claiming.settle();
        });
    },

    redeem(typed: string): void {
        const code = typed.trim().toUpperCase();
        if (!REDEEM_CODE.test(code)) redeemNoted.emit('Use 4–32 letters, numbers, underscores or hyphens.');
        else redemption.ask(() => sendCode(code));
    },

    /** Handles a reply. The answer to a code returns false, so that it stays in the chat too. */
    consume(text: string): boolean {
        const reply = readServiceReply(text);
        if (reply?.kind === 'redeem') {
            redemption.settle();
            redeemNoted.emit(reply.text);
        }
        if (reply?.kind !== 'rewards') return false;
        report = { identity: getSessionIdentity(), status: reply };
        if (isOutcomeAsked || !canClaim(reply)) claiming.settle();
        statusCame.emit();
        return true;
    },
};
