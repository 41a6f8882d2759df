/*
 * Defines the status window, which draws the character's stats and asks the server to raise them.
 * Changes in `stats` and `character` are written into the places that the markup provides, and a
 * press on a raise button goes through `raiseStat` to a request. The window stands on its own or
 * is embedded below another window, and `anchor` decides which. `embed` saves the window's own
 * placement before it moves, and `unembed` stops following the anchor and restores that placement.
 */
import badge from 'lucide-static/icons/chart-column.svg?raw';
import { Disposables } from '../../../core/Disposables';
import { getMessage } from '../../../db/lookups/messages';
import { StatusParameter } from '../../../db/tables/world/StatusParameter';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { character } from '../../../player/status/character';
import {
    STATS,
    type Stat,
    type StatKey,
    type StatValues,
    stats,
    TRAITS,
    type Trait,
} from '../../../player/status/stats';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { rememberPlacement, restorePlacement } from '../../../ui/kit/placement';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { addTouchStatus } from './addTouchStatus';
import { formatStat } from './formatStat';
import styles from './WinStats.css?raw';
import phoneStyles from './WinStats.phone.css?raw';
import { renderWinStats, type WinStatsOptions } from './winStatsMarkup';

const EMBEDDED = 'data-embedded';

/**
 * The ids are counted up from the first of each group, so the order of `STATS` and `TRAITS` must
 * match the order of the server's parameters. The third stat, for example, gets `STR + 2`.
 */
const STATUS_IDS = Object.fromEntries([
    ...STATS.map((stat, i) => [stat, StatusParameter.STR + i] as const),
    ...TRAITS.map((trait, i) => [trait, StatusParameter.VAR_SP_POW + i] as const),
]) as Record<Stat | Trait, number>;

/** The place of a value in the window. No layout has a place for values that come from the traits. */
function getPlace(key: StatKey): string {
    // For the stat `str`, the key `str` leads to `.stats .str`, `str2` to `.bonus .str` and `str3`
    // to `.requirements .str`. A key that belongs to no stat, such as `atak2`, is a class of its
    // own.
    const stat = STATS.find((name) => key.startsWith(name));
    if (!stat) return `.${key}`;
    if (key === stat) return `.stats .${stat}`;
    return `${key.endsWith('2') ? '.bonus' : '.requirements'} .${stat}`;
}

class WinStatsWindow extends GUIComponent {
    /** Asks the server to raise a stat. */
    onRequestUpdate: (statusID: number, changeAmount: number) => void = (statusID, changeAmount) =>
        sendRequest(PACKET.CZ.STATUS_CHANGE, { statusID, changeAmount });
    /** Spent points can't be taken back, so the next press waits for the server's answer. */
    private readonly raising = new AwaitedAnswer(() => this.queryAll('[data-raise]'));

    readonly frame = new Frame(this, {
        key: 'WinStats',
        defaults: { x: 0, y: 233, show: false, reduce: false },
        escape: true,
        isDocked: () => this.isEmbedded(),
    });
    private readonly label = new HoverLabel(this);
    private readonly options: WinStatsOptions;
    /**
     * Holds the clean-up of the two observers that watch the anchor.
     */
    private readonly following = new Disposables();
    /**
     * The window below which this one is embedded; undefined while it stands on its own.
     */
    private anchor: HTMLElement | undefined;

    constructor(options: WinStatsOptions) {
        super(options.name, styles, { form: 'panel', badge, isNavy: true, sheet: phoneStyles });
        this.options = options;
    }

    override render(): string {
        return renderWinStats(this.options);
    }

    override init(): void {
        for (const stat of STATS) {
            this.query(`.up .${stat}`).addEventListener(
                'mousedown',
                ({ button }) => button === 0 && this.raiseStat(stat),
            );
        }
        const explain = ({ dataset }: HTMLElement) => getMessage(Number(dataset.note), '');
        this.label.attach(this.query('.sheet'), '[data-note]', explain, { dx: 0, dy: 18 });
        // The first drawing takes all values, and later ones only those that have changed.
        this.draw(stats.values);
        this.drawGuild(character.figures.guild);
        stats.onChange((changes) => this.draw(changes));
        // A change without a guild name leaves the shown name alone.
        character.onChange(({ guild }) => guild !== undefined && this.drawGuild(guild));
    }

    override initOnPhone(): void {
        // Only the layout with notes has a block of this class, so the others get no touch rows.
        for (const block of this.queryAll('.common_stats')) addTouchStatus(block, (stat) => this.raiseStat(stat));
    }

    /** Asks the server to raise a stat by one, if there are enough points. */
    raiseStat(stat: Stat | Trait): void {
        if (stats.canRaise(stat)) this.raising.ask(() => this.onRequestUpdate(STATUS_IDS[stat], 1));
    }

    /**
     * Ends the wait that `raiseStat` has begun. It has to be called once the server has answered.
     */
    settleRequest(): void {
        this.raising.settle();
    }

    toggle(): void {
        this.frame.toggle();
    }

    override hide(): void {
        // An embedded window must give up its anchor and get its own place back, which a plain
        // hide would not do.
        if (this.isEmbedded()) this.unembed();
        else super.hide();
    }

    isEmbedded(): boolean {
        return this.anchor !== undefined;
    }

    /** Attaches the window, without its title bar, below another window, and follows that window from then on. */
    embed(anchor: HTMLElement): void {
        const { frame } = this;
        // Only the step from standing alone to embedded saves the placement. If the window moves
        // from one anchor to another, its present place isn't its own and must not overwrite the
        // saved one.
        if (!this.anchor) {
            frame.bringBack();
            rememberPlacement(this, frame.record, frame.isFolded);
        }
        // Set before the window is shown, so that `isDocked` and `_fixPositionOverflow` already
        // treat it as embedded.
        this.anchor = anchor;
        this.show();
        this._host?.setAttribute(EMBEDDED, '');
        frame.setFolded(false);
        this.follow(anchor);
    }

    /** Hides the window, and gives it back the place that it had on its own. */
    unembed(): void {
        if (!this.anchor) return;
        const { frame } = this;
        // Cleared first, so that the calls below find a window that stands on its own.
        this.anchor = undefined;
        this.following.dispose();
        this._host?.removeAttribute(EMBEDDED);
        restorePlacement(this, frame.record);
        super.hide();
        // `embed` has unfolded the window, so the recorded state is applied again.
        frame.setFolded(frame.record.reduce);
    }

    override _fixPositionOverflow(): void {
        // The anchor determines the place of an embedded window, and a correction would tear the
        // two apart.
        if (!this.anchor) super._fixPositionOverflow();
    }

    private follow(anchor: HTMLElement): void {
        const place = () => {
            const { left, bottom } = anchor.getBoundingClientRect();
            this.ui?.css({ left, top: bottom });
        };
        const moves = new MutationObserver(place);
        const sizes = new ResizeObserver(place);
        // Stops watching the previous anchor, which could otherwise still pull the window to its
        // side.
        this.following.dispose();
        // A window is moved through its inline style. Changes of its height, which shift the lower
        // edge, are caught by the other observer.
        moves.observe(anchor, { attributeFilter: ['style'] });
        this.following.add(() => moves.disconnect());
        sizes.observe(anchor);
        this.following.add(() => sizes.disconnect());
        place();
    }

    private draw(changes: Partial<StatValues>): void {
        for (const key of Object.keys(changes) as StatKey[]) {
            // A key without a place in this layout finds no element and is passed over.
            for (const element of this.queryAll(getPlace(key))) element.textContent = formatStat(key);
        }
        // All buttons are checked after each change, because spending points on one stat can put
        // another out of reach.
        for (const stat of STATS) this.query(`.up .${stat}`).toggleAttribute('disabled', !stats.canRaise(stat));
    }

    private drawGuild(name: string): void {
        this.query('.guildname').textContent = name;
    }
}

/** Creates the status window in one of its layouts, and registers it. */
export const createWinStatsWindow = (options: WinStatsOptions) => UIManager.addComponent(new WinStatsWindow(options));
