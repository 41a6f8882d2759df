/*
 * Keeps the on/off state and the remaining kills of one character, as reported by lines that
 * `consume` recognises. `toggle` sends a command and waits; a mode reply ends the wait, and a
 * status reply is compared with the baseline and may be announced in the chat. Listeners of
 * `onChange` get no data and read the public fields instead.
 */
import { after } from '../../../core/after';
import { Emitter } from '../../../core/Emitter';
import { groupThousands } from '../../../core/text/formatText';
import { readServiceReply, type ServiceReply } from '../../../player/chat/readServiceReply';
import { ServiceCommands } from '../../kit/ServiceCommands';

const TOGGLE_TIMEOUT_MS = 2500;

type StaminaStatus = ServiceReply<'staminaStatus'>;

interface StaminaOptions {
    /**
     * On a false result `toggle` gives up and starts no wait.
     */
    command(text: string): boolean;
    identity(): string | undefined;
    /** Shows a message in the chat. */
    onMessage(text: string): void;
    readonly delay?: typeof after;
}

/** Tracks how many more kills can drop cards today, and whether this is turned on. */
export class StaminaTracker {
    /**
     * Assumed to be on until a reply says otherwise.
     */
    isOn = true;
    status: StaminaStatus | undefined;
    private readonly options: StaminaOptions;
    private readonly changed = new Emitter();
    private owner: string | undefined;
    /** The status with which the next one is compared. Undefined after stamina was turned on or off. */
    private baseline: StaminaStatus | undefined;
    /**
     * Stops the running timeout. It is also the busy flag, so it has to be cleared whenever the
     * wait ends.
     */
    private stopWaiting: (() => void) | undefined;

    readonly onChange = this.changed.on;

    constructor(options: StaminaOptions) {
        this.options = options;
    }

    /** True while turning stamina on or off waits for the server. */
    get isBusy(): boolean {
        return this.stopWaiting !== undefined;
    }

    /** Clears everything that belongs to another character. */
    checkIdentity(): void {
        // The owner is replaced before the reset, since the reset notifies listeners, which must
        // not find the old identity.
        const identity = this.options.identity();
        if (identity === this.owner) return;
        this.owner = identity;
        this.reset();
    }

    reset(): void {
        this.isOn = true;
        this.status = this.baseline = undefined;
        this.endToggle();
    }

    toggle(): void {
        const { command, delay = after } = this.options;
        this.checkIdentity();
        // The identity is checked first, so another character's unfinished toggle doesn't block
        // this one. `isOn` stays as it is until the server replies.
        if (this.isBusy || !command(ServiceCommands.stamina(!this.isOn))) return;
        // Without a reply the button would stay busy. After the timeout it is released, and the
        // status is requested.
        this.stopWaiting = delay(TOGGLE_TIMEOUT_MS, () => {
            this.endToggle();
            this.refresh();
        });
        this.changed.emit();
    }

    refresh(): void {
        this.options.command(ServiceCommands.staminaStatus);
    }

    consume(line: string): boolean {
        this.checkIdentity();
        const reply = readServiceReply(line);
        if (reply?.kind === 'staminaMode') this.readMode(reply);
        else if (reply?.kind === 'staminaStatus') this.readStatus(reply);
        else return false;
        return true;
    }

    private endToggle(): void {
        this.stopWaiting?.();
        this.stopWaiting = undefined;
        this.changed.emit();
    }

    private readMode({ isOn, isShort }: ServiceReply<'staminaMode'>): void {
        // Counts from before and after a switch aren't compared. If 1,000 was known and the first
        // status after the switch says 999, it is stored silently; 998 is then announced.
        if (isShort || isOn !== this.isOn) this.baseline = undefined;
        this.isOn = isOn;
        this.endToggle();
    }

    private readStatus(status: StaminaStatus): void {
        const { remaining, total } = status;
        // Must be worked out before the baseline is overwritten. Going from 1,000 to 999 of 6,000
        // is announced, but a first status, a rise or a changed total isn't.
        const hasFallen = this.isOn && this.baseline?.total === total && remaining < this.baseline.remaining;
        this.status = this.baseline = status;
        this.changed.emit();
        if (!hasFallen) return;
        const warning = remaining === 0 ? ' Monster cards stop dropping until the daily reset.' : '';
        this.options.onMessage(`[Stamina] ${groupThousands(remaining)} kills remaining.${warning}`);
    }
}
