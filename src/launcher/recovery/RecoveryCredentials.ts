import type { CredentialFrame } from './recoveryPackets';

const FLAG = { CREDENTIAL: 1, ELIGIBLE: 2 | 4, RESTORED: 8 } as const;
const RESTART = { COMPLETE: 8, TICKET: 16 } as const;
/** The server answers every query, so after this much silence the connection is dead. */
const STALE_MS = 12_000;

/** State of the connection when a frame arrives. */
interface ConnectionStand {
    readonly leaving: boolean;
    readonly recovering: boolean;
    readonly planned: boolean;
}

/**
 * The secrets from the map server that allow a lost connection to resume. They stay in memory and are overwritten when
 * no longer needed.
 */
export class RecoveryCredentials {
    character = 0;
    restartDeadline = 0;
    private credential: Uint8Array | undefined;
    private ticket: Uint8Array | undefined;
    private flags = 0;
    private lastHeard = 0;

    /** Whether the character may return after an unexpected loss of the connection. */
    get isEligible(): boolean {
        return this.credential !== undefined && (this.flags & FLAG.ELIGIBLE) !== 0;
    }

    isStale(now: number): boolean {
        return this.isEligible && now - this.lastHeard > STALE_MS;
    }

    hasTicket(now: number): boolean {
        return this.ticket !== undefined && now < this.restartDeadline;
    }

    getSecret(planned: boolean): Uint8Array | undefined {
        return planned ? this.ticket : this.credential;
    }

    /**
     * Handles a frame with secrets. Returns true if it ends the running recovery successfully, and throws if it ends
     * the connection.
     */
    take(frame: CredentialFrame, stand: ConnectionStand, now: number): boolean {
        return frame.kind === 'plain' ? this.takeCredential(frame, stand, now) : this.takeRestart(frame, stand, now);
    }

    wipe(): void {
        this.setCredential(undefined);
        this.setTicket(undefined);
    }

    private takeCredential({ flags, character, secret }: CredentialFrame, stand: ConnectionStand, now: number) {
        this.flags = flags;
        this.character = character;
        this.lastHeard = now;
        this.setCredential(flags & FLAG.CREDENTIAL ? secret : undefined);
        if (!stand.recovering || !(flags & FLAG.RESTORED)) return false;
        if (!this.credential) throw new Error('Recovery authorization refused');
        return true;
    }

    private takeRestart(
        { flags, character, secret, lifetimeMs }: CredentialFrame,
        stand: ConnectionStand,
        now: number,
    ) {
        if (flags === RESTART.TICKET && !stand.leaving && !stand.recovering) {
            if (this.character && character !== this.character) {
                throw new Error('Restart credential belongs to another character');
            }
            if (!secret) throw new Error('Empty restart credential');
            this.setTicket(secret);
            this.character = character;
            this.restartDeadline = now + lifetimeMs;
        }
        if (flags !== RESTART.COMPLETE || !stand.recovering || !stand.planned || character !== this.character) {
            return false;
        }
        this.setTicket(undefined);
        // The server was silent while it restarted. That doesn't count against the new connection.
        this.lastHeard = now;
        return true;
    }

    private setCredential(secret: Uint8Array | undefined): void {
        this.credential?.fill(0);
        this.credential = secret?.slice();
    }

    private setTicket(secret: Uint8Array | undefined): void {
        this.ticket?.fill(0);
        this.ticket = secret?.slice();
    }
}
