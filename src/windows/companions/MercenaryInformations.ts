/*
 * Shows the player's mercenary in a window that keeps no figures of its own. News goes through
 * setInformations into the shared mercenary, and draw reads the values back from its record. The
 * time left also depends on the clock, so it has a drawing step of its own, which runs with each
 * full draw, on showing and on a timer.
 */
import { clock } from '../../core/clock';
import { every } from '../../core/every';
import type { MercenaryRecord } from '../../core/state/companionRecords';
import { mercenary } from '../../player/company/companions';
import { Frame } from '../../ui/kit/Frame';
import { UIManager } from '../../ui/window/UIManager';
import { SkillListMER } from '../skills/SkillList/CompanionSkillLists';
import { mercenaryRequests } from './companionRequests';
import { fighters } from './Fighter';
import { FighterWindow, renderGauge, renderRow, STRENGTH_KEYS } from './FighterWindow/FighterWindow';

/**
 * The time gauge gets the seconds left divided by this, so 900 seconds give 0.5. The share isn't
 * capped here: 3600 seconds give 2.
 */
const FULL_GAUGE_SECONDS = 1800;
const KILLS_PER_GAUGE = 50;
const TIME_STEP_MS = 10_000;

/** A contract's end is in seconds since 1970. */
const secondsUntil = (end: number) => Math.max(0, end - Math.floor(clock.systemTime() / 1000));

class MercenaryWindow extends FighterWindow {
    readonly frame = new Frame(this, {
        defaults: { x: 100, y: 100, show: false, reduce: false },
        handle: 'body',
        escape: true,
    });

    /**
     * The hiding is passed as a callback, so mercenaryRequests decides when the window and its
     * skills go.
     */
    reqDeleteMercenary = () => mercenaryRequests.dismiss(() => this.hideWithSkills());

    protected readonly pointsSeparator = ' / ';

    protected get skillList() {
        return SkillListMER;
    }

    override render(): string {
        const contract = renderGauge('Time Left', 'time') + renderGauge('Kills', 'kills') + renderRow('Faith', 'faith');
        return this.renderFrame('Mercenary Info', renderRow('Name', 'name'), contract);
    }

    override init(): void {
        super.init();
        this.draw();
        // Drawing at once matters, because the first tick comes only after ten seconds and the
        // text may be old by then.
        this.onShown(() => {
            this.drawTimeLeft();
            this.whileShown.add(every(TIME_STEP_MS, () => this.drawTimeLeft()));
        });
    }

    setInformations(news: Partial<MercenaryRecord> | undefined): void {
        if (news) mercenary.learn(news);
    }

    /**
     * A missing or zero end gives '0', while an end in the past gives '0h 0m'. With 5430 seconds
     * left there are 90 whole minutes, so the text is '1h 30m'.
     */
    formatExpireDate(end?: number): string {
        if (!end) return '0';
        const minutes = Math.floor(secondsUntil(end) / 60);
        return `${Math.floor(minutes / 60)}h ${minutes % 60}m`;
    }

    protected requestDismissal(): void {
        this.reqDeleteMercenary();
    }

    protected override draw(): void {
        const { record } = mercenary;
        const { approval_monster_kill_counter: kills = 0 } = record;
        this.write('name', record.name);
        this.write('level', record.level);
        for (const key of STRENGTH_KEYS) this.write(key, record[key] ?? 0);
        this.drawPoints(record);
        this.drawTimeLeft();
        this.write('kills', kills);
        // The gauge starts again after every 50 kills: 120 kills leave 20, which gives 0.4, and
        // exactly 100 give 0.
        this.drawGauge('kills', (kills % KILLS_PER_GAUGE) / KILLS_PER_GAUGE);
        this.write('faith', record.faith ?? 0);
    }

    private drawTimeLeft(): void {
        const { ExpireDate } = mercenary.record;
        this.write('time', this.formatExpireDate(ExpireDate));
        this.drawGauge('time', ExpireDate ? secondsUntil(ExpireDate) / FULL_GAUGE_SECONDS : 0, true);
    }
}

export const MercenaryInformations = UIManager.addComponent(
    new MercenaryWindow('MercenaryInformations', fighters.mercenary),
);
