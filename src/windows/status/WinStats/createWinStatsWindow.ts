import { Disposables } from '../../../core/Disposables';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { getMessage } from '../../../db/lookups/messages';
import { StatusParameter } from '../../../db/tables/world/StatusParameter';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { rememberPlacement, restorePlacement } from '../../../ui/kit/placement';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import styles from './WinStats.css?raw';
import { renderWinStats, STATS, type WinStatsOptions } from './winStatsMarkup';

const EMBEDDED = 'data-embedded';

export type Stat = (typeof STATS)[number];
export type Trait = 'pow' | 'sta' | 'wis' | 'spl' | 'con' | 'crt';
type Sum = 'atak' | 'matak' | 'def' | 'mdef' | 'flee';

/** A stat's key with 2 is its bonus, with 3 the cost of raising it. No layout has a place for what the traits bring. */
export type WinStatsKey =
    | `${Stat | Trait}${'' | 2 | 3}`
    | `${Sum}${'' | 2}`
    | ('hit' | 'critical' | 'aspd' | 'statuspoint' | 'guildname')
    | ('trait_point' | 'patk' | 'smatk' | 'hplus' | 'crate' | 'res' | 'mres');

const NUMBERS: readonly WinStatsKey[] = [
    ...STATS.flatMap((stat) => [stat, `${stat}2`, `${stat}3`] as const),
    ...(['atak', 'matak', 'def', 'mdef', 'flee'] as const).flatMap((sum) => [sum, `${sum}2`] as const),
    ...(['hit', 'critical', 'aspd', 'statuspoint', 'trait_point'] as const),
];

const toAddend = (value: number) => (value < 0 ? `- ${-value}` : `+ ${value}`);

function toBonus(value: number): string {
    if (value === 0) return '';
    return value < 0 ? toAddend(value) : `+${value}`;
}

/** Where a value stands, and how it reads. */
function describe(key: WinStatsKey, value: number | string): [selector: string, text: string] {
    const number = Number(value);
    const stat = STATS.find((name) => key.startsWith(name));
    if (stat && key.endsWith('2')) return [`.bonus .${stat}`, toBonus(number)];
    if (stat) return [`${key === stat ? '.stats' : '.requirements'} .${stat}`, String(value)];
    if (key === 'aspd') return ['.aspd', String(Math.floor(200 - number / 10))];
    if (key === 'matak2' && !Session.isRenewal) return ['.matak2', `~ ${value}`];
    return [`.${key}`, key.endsWith('2') ? toAddend(number) : String(value)];
}

class WinStatsWindow extends GUIComponent {
    statuspoint = 0;
    t_statuspoint = 0;
    /** The updates that came before the window was built. */
    readonly stack: [key: WinStatsKey, value: number | string][] = [];

    /** Asks the server to raise a stat; filled by the engine. */
    onRequestUpdate: (statusId: number, amount: number) => void = () => {};

    readonly frame = new Frame(this, {
        key: 'WinStats',
        defaults: { x: 0, y: 233, show: false, reduce: false },
        escape: true,
        close: () => this.close(),
        isDocked: () => this.isEmbedded(),
    });
    private readonly label = new HoverLabel(this);
    private readonly options: WinStatsOptions;
    private readonly following = new Disposables();
    private anchor: HTMLElement | undefined;

    constructor(options: WinStatsOptions) {
        super(options.name, styles);
        this.options = options;
        spans.stay.onEnd(() => this.forget());
    }

    override render(): string {
        return renderWinStats(this.options);
    }

    override init(): void {
        for (const [i, stat] of STATS.entries()) {
            this.query(`.up .${stat}`).addEventListener('mousedown', ({ button }) => {
                if (button === 0 && this.canRaise(stat)) this.onRequestUpdate(StatusParameter.STR + i, 1);
            });
        }
        const explain = ({ dataset }: HTMLElement) => getMessage(Number(dataset.note), '');
        this.label.attach(this.query('.sheet'), '[data-note]', explain, { dx: 0, dy: 18 });
        this.drawRaiseButtons();
        for (const update of this.stack.splice(0)) this.write(...update);
    }

    update(key: WinStatsKey, value: number | string): void {
        if (this.__loaded) this.write(key, value);
        else this.stack.push([key, value]);
    }

    toggle(): void {
        if (this.isEmbedded()) this.unembed();
        else this.frame.toggle();
    }

    isEmbedded(): boolean {
        return this.anchor !== undefined;
    }

    /** Hangs the window, without its title bar, under another window's host, which it follows from then on. */
    embed(anchor: HTMLElement): void {
        const { frame } = this;
        const isInPage = this._host?.isConnected;
        if (isInPage && !this.anchor) rememberPlacement(this, frame.record, frame.isFolded);
        this.anchor = anchor;
        if (!isInPage) this.append();
        this._host?.setAttribute(EMBEDDED, '');
        frame.setFolded(false);
        this.follow(anchor);
        this.ui?.show();
    }

    /** Hides the window, which gets back the place that it had on its own. */
    unembed(): void {
        if (!this.anchor) return;
        const { frame } = this;
        this.anchor = undefined;
        this.following.dispose();
        this._host?.removeAttribute(EMBEDDED);
        restorePlacement(this, frame.record);
        frame.hide();
        frame.setFolded(frame.record.reduce);
    }

    override _fixPositionOverflow(): void {
        if (!this.anchor) super._fixPositionOverflow();
    }

    private forget(): void {
        this.stack.length = 0;
        if (!this.__loaded) return;
        for (const key of NUMBERS) this.write(key, 0);
        this.write('guildname', '');
    }

    private close(): void {
        if (this.isEmbedded()) this.unembed();
        else this.frame.hide();
    }

    private follow(anchor: HTMLElement): void {
        const place = () => {
            const { left, bottom } = anchor.getBoundingClientRect();
            this.ui?.css({ left, top: bottom });
        };
        const moves = new MutationObserver(place);
        const sizes = new ResizeObserver(place);
        this.following.dispose();
        moves.observe(anchor, { attributeFilter: ['style'] });
        this.following.add(() => moves.disconnect());
        sizes.observe(anchor);
        this.following.add(() => sizes.disconnect());
        place();
    }

    private write(key: WinStatsKey, value: number | string): void {
        if (key === 'statuspoint') this.statuspoint = Number(value);
        if (key === 'trait_point') this.t_statuspoint = Number(value);
        const [selector, text] = describe(key, value);
        for (const element of this.queryAll(selector)) element.textContent = text;
        if (key === 'statuspoint' || key.endsWith('3')) this.drawRaiseButtons();
    }

    private canRaise(stat: Stat): boolean {
        const cost = Number(this.query(`.requirements .${stat}`).textContent);
        return cost > 0 && cost <= this.statuspoint;
    }

    /** The phone's rows of stats follow these inline styles. */
    private drawRaiseButtons(): void {
        for (const stat of STATS) {
            const { style } = this.query(`.up .${stat}`);
            const isEnabled = this.canRaise(stat);
            style.opacity = isEnabled ? '1' : '0';
            style.pointerEvents = isEnabled ? '' : 'none';
        }
    }
}

/** Makes and registers one layout. */
export const createWinStatsWindow = (options: WinStatsOptions) => UIManager.addComponent(new WinStatsWindow(options));
