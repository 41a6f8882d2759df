/*
 * Shows a mercenary from news that is pushed into the window. setInformations writes a full set of
 * values and passes the skill points on to the skill list, while the smaller setters each change
 * one part. The window remembers the points and the contract's end, because later partial updates
 * and the timer have to draw from them again.
 */
import { clock } from '../../../core/clock';
import { every } from '../../../core/every';
import { Frame } from '../../../ui/kit/Frame';
import { UIManager } from '../../../ui/window/UIManager';
import { SkillListMER } from '../../skills/SkillList/CompanionSkillLists';
import { mercenary } from '../Fighter';
import { FighterWindow, renderGauge, renderRow, STRENGTH_KEYS, type Strength } from '../FighterWindow/FighterWindow';

const FULL_GAUGE_SECONDS = 1800;
const KILLS_PER_GAUGE = 50;
const TIME_STEP_MS = 10_000;

type Figure = 'level' | 'ExpireDate' | 'approval_monster_kill_counter' | 'faith' | 'SKPoint';
type Amount = 'hp' | 'maxHP' | 'sp' | 'maxSP';
type Points = Readonly<Record<Amount, number>>;
/**
 * Each value may be missing from the news. setInformations then writes an empty text for name and
 * level, and 0 for the rest.
 */
type MercenaryNews = Partial<Strength & Points & Readonly<Record<Figure, number> & { name: string }>>;

const NO_POINTS: Points = { hp: 0, maxHP: 0, sp: 0, maxSP: 0 };

/** A contract's end is in seconds since 1970. */
const secondsUntil = (end: number) => Math.max(0, end - Math.floor(clock.now() / 1000));

class MercenaryWindow extends FighterWindow {
    readonly frame = new Frame(this, {
        defaults: { x: 100, y: 100, show: false, reduce: false },
        handle: 'body',
        escape: true,
    });

    /**
     * Does nothing until other code assigns a handler. requestDismissal looks it up at each call,
     * so a handler assigned later still takes effect.
     */
    reqDeleteMercenary: () => void = () => {};

    protected readonly pointsSeparator = ' / ';
    private points = NO_POINTS;
    /**
     * Kept in seconds since 1970, so that the timer can work out the time left anew at each tick.
     */
    private contractEnd: number | undefined;

    protected get skillList() {
        return SkillListMER;
    }

    override render(): string {
        const contract = renderGauge('Time Left', 'time') + renderGauge('Kills', 'kills') + renderRow('Faith', 'faith');
        return this.renderFrame('Mercenary Info', renderRow('Name', 'name'), contract);
    }

    /**
     * The remembered end is drawn at once, then every ten seconds. The timer reads the field at
     * each tick, so it follows a contract that changes meanwhile.
     */
    override onAppend(): void {
        this.setTimeLeft(this.contractEnd);
        this.whileShown.add(every(TIME_STEP_MS, () => this.setTimeLeft(this.contractEnd)));
    }

    setInformations(news: MercenaryNews | undefined): void {
        if (!news) return;
        this.buildHidden();
        this.write('name', news.name ?? '');
        this.write('level', news.level ?? '');
        for (const key of STRENGTH_KEYS) this.write(key, news[key] ?? 0);
        // The defaults make this a full replacement: a value missing here becomes 0, whereas
        // updatePoints alone would keep the earlier one.
        const { hp = 0, maxHP = 0, sp = 0, maxSP = 0 } = news;
        this.updatePoints({ hp, maxHP, sp, maxSP });
        this.setTimeLeft(news.ExpireDate);
        this.setKills(news.approval_monster_kill_counter ?? 0);
        this.setFaith(news.faith ?? 0);
        SkillListMER.setPoints(news.SKPoint ?? 0);
    }

    /** What a fight changes. */
    updatePoints(changed: Partial<Points>): void {
        // Only the given values change. If 80 of 100 HP are known and { hp: 60 } comes in, the bar
        // is drawn with 60 of 100. A key that is present but undefined would overwrite the known
        // value.
        this.points = { ...this.points, ...changed };
        const { hp, maxHP, sp, maxSP } = this.points;
        this.setHpSpBar('hp', hp, maxHP);
        this.setHpSpBar('sp', sp, maxSP);
    }

    /**
     * The seconds are dropped, not rounded: 3719 seconds left are 61 minutes, shown as '1h 1m'.
     * Without an end the text is '0'.
     */
    formatExpireDate(end?: number): string {
        if (!end) return '0';
        const minutes = Math.floor(secondsUntil(end) / 60);
        return `${Math.floor(minutes / 60)}h ${minutes % 60}m`;
    }

    setTimeLeft(end?: number): void {
        this.contractEnd = end;
        this.write('time', this.formatExpireDate(end));
        if (end) this.drawGauge('time', secondsUntil(end) / FULL_GAUGE_SECONDS, true);
    }

    setKills(count?: number): void {
        this.write('kills', count ?? 0);
        // Counts within the current fifty: 75 kills leave 25 and give 0.5, and 50 kills give 0.
        if (count !== undefined) this.drawGauge('kills', (count % KILLS_PER_GAUGE) / KILLS_PER_GAUGE);
    }

    setFaith(faith: number): void {
        this.write('faith', faith);
    }

    /**
     * Without an entity the target is dropped. It isn't kept for an entity that appears later.
     */
    setTarget(id: number): void {
        const { entity } = this.fighter;
        if (entity) entity.targetGID = id;
    }

    protected requestDismissal(): void {
        this.reqDeleteMercenary();
    }
}

export const MercenaryInformations = UIManager.addComponent(new MercenaryWindow('MercenaryInformations', mercenary));
