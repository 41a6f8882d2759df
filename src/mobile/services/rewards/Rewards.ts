import { after } from '../../../core/after';
import { Emitter } from '../../../core/Emitter';
import { spans } from '../../../core/state/spans';
import { AwaitedAnswer } from '../../../ui/kit/AwaitedAnswer';
import { readServiceReply } from '../../../windows/chat/readServiceReply';
import { Hud } from '../../hud/Hud';
import { ServiceCommands } from '../../kit/ServiceCommands';
import { getSessionIdentity } from '../../kit/sayCommand';
import { canClaim, type RewardsStatus } from './dailyCalendar';

/** The claim's own answer is plain text, so the new status is asked for. */
const AFTER_CLAIM_MS = 750;
const REDEEM_CODE = /^[A-Z0-9_-]{4,32}$/;

const statusCame = new Emitter();
const redeemNoted = new Emitter<[text: string]>();
let report: { readonly identity: string | undefined; readonly status: RewardsStatus } | undefined;

/** Asked about twice, a good code would at last be told to be used up. */
const redemption = new AwaitedAnswer();

/** Until the status tells what is left to claim. */
const claiming = new AwaitedAnswer(undefined, () => statusCame.emit());
/** From now on a status knows of the claim. */
let isOutcomeAsked = false;

function askOutcome(): void {
    isOutcomeAsked = true;
    Rewards.requestStatus();
}

function sendCode(code: string): void {
    if (Hud.command(ServiceCommands.redeem(code))) redeemNoted.emit('Checking code with the server…');
    else redemption.settle();
}

/** The daily rewards and the redeem codes, as the server last told of them. */
export const Rewards = {
    /** Never that of a character who played before. */
    get status(): RewardsStatus | undefined {
        return report?.identity === getSessionIdentity() ? report?.status : undefined;
    },

    onStatus: statusCame.on,

    /** Tells what has become of a code. */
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

    /** The answer to a code is not taken: it stays in the chat. */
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
