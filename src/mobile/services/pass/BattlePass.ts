/*
 * Keeps the monthly pass of the current login and sends the commands that query it and claim its
 * rewards. Commands bring no result here: the answers come later as chat lines through `consume`,
 * which updates the fields and then tells the `onChange` listeners. The getters derive from those
 * fields what the panel may offer.
 */
import { Emitter } from '../../../core/Emitter';
import { type PassRewardRow, readServiceReply } from '../../../player/chat/readServiceReply';
import { ServiceCommands } from '../../kit/ServiceCommands';
import { ServiceSettings } from '../ServiceSettings';
import { countReadyRewards, type PassState, readPassState } from './passState';

const PAGES = [1, 2, 3, 4, 5];

interface BattlePassOptions {
    command(text: string): boolean;
    identity(): string | undefined;
}

/** The state of the monthly pass as the server has sent it, and the claiming of its rewards. */
export class BattlePass {
    /** `state` and `rows` are kept when the panel closes, until newer ones arrive. */
    state: PassState | undefined;
    /**
     * Undefined until all five pages have arrived once, so a reader never gets part of the list.
     */
    rows: readonly PassRewardRow[] | undefined;
    /** True when a state has arrived since the panel was opened. */
    isLoaded = false;
    isClaiming = false;
    notice = '';
    private readonly options: BattlePassOptions;
    private readonly changed = new Emitter();
    private readonly pages = new Map<number, readonly PassRewardRow[]>();
    private owner: string | undefined;

    readonly onChange = this.changed.on;

    constructor(options: BattlePassOptions) {
        this.options = options;
    }

    get readyCount(): number {
        return this.state ? countReadyRewards(this.state) : 0;
    }

    get canClaim(): boolean {
        // When another login clears `state`, `readyCount` falls to 0, so claiming is off even
        // while `isLoaded` is still true.
        return this.isLoaded && !this.isClaiming && this.readyCount > 0;
    }

    open(): void {
        this.checkIdentity();
        // The collected pages are dropped but `rows` stays, so the old list can be shown until
        // five new pages are there.
        this.pages.clear();
        this.isLoaded = this.isClaiming = false;
        this.setNotice('');
        this.refresh();
    }

    refresh(): void {
        this.options.command(ServiceCommands.passState);
    }

    claim(): void {
        // `isClaiming` is set only after the command was accepted. A refused command would
        // otherwise leave the button waiting for an answer that can't come.
        if (!this.canClaim || !this.options.command(ServiceCommands.passClaim)) return;
        this.isClaiming = true;
        this.setNotice('Sending eligible rewards to your mailbox…');
    }

    setNotice(notice: string): void {
        this.notice = notice;
        this.changed.emit();
    }

    /**
     * Returns true if the line belonged to the pass, and false for other lines, which change
     * nothing but the login check.
     */
    consume(line: string): boolean {
        this.checkIdentity();
        const reply = readServiceReply(line);
        if (reply?.kind === 'passState') {
            this.state = readPassState(reply, ServiceSettings.passStateFields);
            this.isLoaded = true;
            this.isClaiming = false;
        } else if (reply?.kind === 'passRewards') {
            const { pages } = this;
            pages.set(reply.page, reply.rows);
            // The map counts a repeated page once, and joining follows `PAGES`, not the arrival.
            // Pages that come as 2, 1, 3, 5, 4 still give the levels in order.
            if (pages.size === PAGES.length) this.rows = PAGES.flatMap((page) => pages.get(page) ?? []);
        } else if (reply?.kind === 'passNotice') {
            this.notice = `${reply.count} reward(s) sent to your mailbox.`;
            this.isClaiming = false;
        } else return false;
        this.changed.emit();
        return true;
    }

    /** Clears the state of another login, so that nobody sees another player's progress. */
    private checkIdentity(): void {
        const identity = this.options.identity();
        if (identity !== this.owner) this.state = undefined;
        this.owner = identity;
    }
}
