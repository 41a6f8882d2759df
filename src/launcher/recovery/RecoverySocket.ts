import { errorText } from '../../core/errorText';
import type { GameSocket } from '../../network/GameSocket';
import { RecoveryCredentials } from './RecoveryCredentials';
import { RecoveryFrames } from './RecoveryFrames';
import { RECOVERY_QUERY, readCredentialFrame, recoveryQuery, recoveryRequest } from './recoveryPackets';

const POLL_MS = 2000;
/**
 * The connection counts as lost only after this many queries without an answer. After fewer, the page may only have
 * been suspended, and may not have read the answer yet.
 */
const MIN_UNANSWERED_QUERIES = 3;
/** How long the server keeps a character whose connection was lost. */
const RECOVERY_MS = 120_000;
const RETRY_STEP_MS = 1000;
const MAX_RETRY_DELAY_MS = 5000;
const MAX_ATTEMPT_MS = 5000;

const REQ_DISCONNECT = 0x018a;
const RESTART = 0x00b2;
const TO_CHARACTER_SELECT = 1;
/** Two answers of the server by packet id, with the byte that means a refusal. */
const REFUSALS: Readonly<Record<number, number>> = { 179: 0, 395: 1 };
const REQUEST_CHAT = 0x00f3;
const STOP_COMMAND = 3;
const STOP_LINE = /@hvlcombat\s+stop|@a[bc]\s+off/i;

export interface RecoveryState {
    readonly stage: 'retrying' | 'restored' | 'disconnected' | 'closed';
    readonly attempt: number;
    readonly secondsLeft: number;
    /** Whether the character returns with its automation stopped. */
    readonly stop: boolean;
    /** Whether the server has announced a restart. */
    readonly planned: boolean;
}

/** Timers for the recovery. Both functions return one that cancels the timer. */
export interface RecoveryTimers {
    after(delayMs: number, task: () => void): () => void;
    every(intervalMs: number, task: () => void): () => void;
}

export interface RecoverySurroundings {
    createRaw(): GameSocket;
    isPlaying(): boolean;
    onState(state: RecoveryState): void;
    /** Called when a new map connection has opened, but not when a lost one is restored. */
    onMapOpened(): void;
    now(): number;
    readonly timers: RecoveryTimers;
}

const readId = (packet: Uint8Array) => (packet.length < 2 ? undefined : packet[0] | (packet[1] << 8));

function asksToLeave(packet: Uint8Array): boolean {
    const id = readId(packet);
    return id === REQ_DISCONNECT || (id === RESTART && packet[2] === TO_CHARACTER_SELECT);
}

function asksToStopAutomation(packet: Uint8Array): boolean {
    const id = readId(packet);
    if (id === RECOVERY_QUERY) return packet[3] === STOP_COMMAND;
    return id === REQUEST_CHAT && STOP_LINE.test(new TextDecoder().decode(packet));
}

/**
 * One connection as the network manager sees it, over as many raw sockets as it takes:
 *
 *     connecting -> open <-> recovering (waiting <-> attempt) -> ended
 *
 * Only a map connection recovers; the others pass everything through.
 */
export class RecoverySocket implements GameSocket {
    connected = false;
    isZone = false;
    onComplete: GameSocket['onComplete'] = null;
    onMessage: GameSocket['onMessage'] = null;
    onClose: GameSocket['onClose'] = null;
    onResume: GameSocket['onResume'] = null;

    private readonly world: RecoverySurroundings;
    private readonly credentials = new RecoveryCredentials();
    private readonly frames = new RecoveryFrames(
        (frame) => this.onCredentialFrame(frame),
        (id, bytes, start) => {
            if (this.leaving && REFUSALS[id] === bytes[start + 2]) this.leaving = false;
        },
    );
    private phase: 'connecting' | 'open' | 'recovering' | 'ended' = 'connecting';
    /** The current raw socket. Events of older ones are ignored. */
    private raw: GameSocket | undefined;
    /** Whether the player has asked to leave the map. The end of the connection is no failure then. */
    private leaving = false;
    private unansweredQueries = 0;
    /** When the first of the unanswered queries was sent. */
    private queriedAt = 0;
    /** The earliest time at which the server may have sent its last answer, which can wait while the phone sleeps. */
    private answeredAt = 0;
    private recovery = {
        planned: false,
        stop: false,
        attempt: 0,
        deadline: 0,
        /** Whether the server has probably forgotten the character, because the phone has slept too long. */
        isOutlived: false,
    };
    /** Whether the current attempt has reached the server. */
    private hasAsked = false;
    /**
     * Cancels the timer for the next attempt or for the time limit of the current one. Only one of them runs at a time.
     */
    private cancelTimer = () => {};
    private cancelPoll = () => {};

    constructor(world: RecoverySurroundings) {
        this.world = world;
        // If no socket could be created, that is reported later, when the network manager has set its callbacks.
        if (!this.openRaw()) queueMicrotask(() => this.onRawFailed());
    }

    send(data: ArrayBuffer | Uint8Array): void {
        const packet = data instanceof Uint8Array ? data : new Uint8Array(data);
        if (this.isZone && asksToLeave(packet)) this.leaving = true;
        if (this.phase !== 'recovering') {
            this.raw?.send(data);
            return;
        }
        // Requests are dropped, not kept for later: a step, a purchase or a skill must not happen later than the player
        // meant it.
        if (asksToStopAutomation(packet)) this.recovery.stop = true;
        if (this.leaving) this.end();
    }

    close(): void {
        if (this.shutDown()) this.notify('closed');
    }

    cancelRecovery(): void {
        this.end();
    }

    /** Drops the running attempt. The next one tells the server to stop the automation before it loads the map. */
    stopAutomation(): void {
        if (this.phase !== 'recovering') return;
        this.recovery.stop = true;
        this.retryLater();
    }

    private openRaw(): boolean {
        this.frames.reset();
        let raw: GameSocket;
        try {
            raw = this.world.createRaw();
        } catch (error) {
            console.warn('[Recovery] No socket could be made', error);
            return false;
        }
        this.raw = raw;
        raw.onComplete = (isOpen) => this.raw === raw && (isOpen ? this.onRawOpened() : this.onRawFailed());
        raw.onMessage = (data) => this.raw === raw && this.receive(data);
        raw.onClose = () => this.raw === raw && this.onRawFailed();
        return true;
    }

    private closeRaw(): void {
        const { raw } = this;
        this.raw = undefined;
        raw?.close();
    }

    private onRawOpened(): void {
        if (this.phase === 'recovering') {
            this.requestRecovery();
            return;
        }
        this.phase = 'open';
        this.connected = true;
        if (this.isZone) {
            this.world.onMapOpened();
            this.cancelPoll = this.world.timers.every(POLL_MS, () => this.poll());
        }
        this.onComplete?.(true);
    }

    private onRawFailed(): void {
        if (this.phase === 'recovering' && this.hasAsked && this.recovery.isOutlived) this.end();
        else if (this.phase === 'recovering') this.retryLater();
        else if (this.phase === 'open') this.onLost();
        else if (this.shutDown()) this.onComplete?.(false);
    }

    private receive(data: ArrayBuffer | Uint8Array): void {
        if (!this.isZone) {
            this.onMessage?.(data);
            return;
        }
        try {
            const packets = this.frames.feed(data);
            // A refusal by a server that is still starting is not passed on to the game.
            const isHeldBack = this.phase === 'recovering' && this.recovery.planned;
            if (packets.length > 0 && !isHeldBack) this.onMessage?.(packets);
        } catch (error) {
            console.error('[Recovery] The map connection ends', error);
            this.end(errorText(error));
        }
    }

    private onCredentialFrame(bytes: Uint8Array): void {
        const frame = readCredentialFrame(bytes);
        this.answeredAt = this.unansweredQueries > 0 ? this.queriedAt : this.world.now();
        this.unansweredQueries = 0;
        const stand = {
            leaving: this.leaving,
            recovering: this.phase === 'recovering',
            planned: this.recovery.planned,
        };
        if (!this.credentials.take(frame, stand, this.world.now())) return;
        this.cancelTimer();
        this.phase = 'open';
        this.connected = true;
        this.recovery.planned = false;
        this.notify('restored');
        this.onResume?.();
    }

    private poll(): void {
        if (this.phase !== 'open' || !this.world.isPlaying()) return;
        if (this.unansweredQueries >= MIN_UNANSWERED_QUERIES && this.credentials.isStale(this.world.now())) {
            this.onLost();
            return;
        }
        if (this.unansweredQueries === 0) this.queriedAt = this.world.now();
        this.unansweredQueries++;
        this.raw?.send(recoveryQuery());
    }

    private onLost(): void {
        const { credentials, world } = this;
        const planned = credentials.hasTicket(world.now());
        if (this.leaving || !this.isZone || !world.isPlaying() || !(planned || credentials.isEligible)) {
            this.end();
            return;
        }
        this.phase = 'recovering';
        this.connected = false;
        const deadline = planned ? credentials.restartDeadline : world.now() + RECOVERY_MS;
        const isOutlived = !planned && world.now() - this.answeredAt > RECOVERY_MS;
        this.recovery = { planned, stop: false, attempt: 0, deadline, isOutlived };
        this.retryLater();
    }

    private retryLater(): void {
        this.closeRaw();
        if (this.endIfHopeless()) return;
        const delayMs = Math.min(MAX_RETRY_DELAY_MS, Math.max(1, this.recovery.attempt) * RETRY_STEP_MS);
        this.setTimer(delayMs, () => this.startAttempt());
        this.notify('retrying');
    }

    private startAttempt(): void {
        if (this.endIfHopeless()) return;
        this.recovery.attempt++;
        this.hasAsked = false;
        if (this.openRaw()) this.setTimer(Math.min(MAX_ATTEMPT_MS, this.getTimeLeft()), () => this.retryLater());
        else this.retryLater();
    }

    private requestRecovery(): void {
        const { stop, planned } = this.recovery;
        const secret = this.credentials.getSecret(planned);
        this.hasAsked = true;
        if (secret) this.raw?.send(recoveryRequest(this.credentials.character, secret, stop, planned));
        this.notify('retrying');
    }

    /** Ends the recovery if its time is up or the server has withdrawn the credential. */
    private endIfHopeless(): boolean {
        const isHopeless = this.getTimeLeft() === 0 || !this.credentials.getSecret(this.recovery.planned);
        if (isHopeless) this.end();
        return isHopeless;
    }

    private getTimeLeft(): number {
        return Math.max(0, this.recovery.deadline - this.world.now());
    }

    private setTimer(delayMs: number, task: () => void): void {
        this.cancelTimer();
        this.cancelTimer = this.world.timers.after(delayMs, task);
    }

    private notify(stage: RecoveryState['stage']): void {
        const { attempt, stop, planned } = this.recovery;
        this.world.onState({ stage, attempt, secondsLeft: Math.ceil(this.getTimeLeft() / 1000), stop, planned });
    }

    /** Ends the connection for good and reports it. */
    private end(reason?: string): void {
        if (!this.shutDown()) return;
        this.notify('disconnected');
        this.onClose?.(reason);
    }

    /** Closes everything. Returns false if this was already done. */
    private shutDown(): boolean {
        if (this.phase === 'ended') return false;
        this.phase = 'ended';
        this.connected = false;
        this.cancelTimer();
        this.cancelPoll();
        this.credentials.wipe();
        this.frames.reset();
        this.closeRaw();
        return true;
    }
}
