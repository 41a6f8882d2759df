/*
 * Shows the daily rewards as a strip of pages that is swiped sideways. The cells are built once,
 * and `show` then writes each status into the same elements. The strip's scroll position decides
 * the current page, which is remembered so that `appendTo` can restore it when the panel is built
 * again.
 */
import { createElement } from '../../../ui/kit/createElement';
import { getLineIconAddress } from '../../kit/HudLineIcons';
import { loadIcon } from '../../kit/showIcon';
import { setText } from '../../kit/writeChanges';
import { makeSwipeSurface } from '../../restyle/swipeScroll';
import { describeItem } from '../describeItem';
import { DAILY_CALENDAR, getDayState, type RewardsStatus } from './dailyCalendar';

const PAGE_DAYS = 5;
/**
 * Must fit the calendar: 6 pages of 5 days cover 30 days. The pages are built from the list of
 * days, but the position text and its limit use this number.
 */
const PAGE_COUNT = 6;
const BAG_COLOR = '#86682c';

/**
 * `day` counts from 0 and is shown from 1. The note is returned with the cell because `show`
 * writes into it later.
 */
function createDay(itemId: number, amount: number, day: number) {
    const { name, icon: iconName } = describeItem(itemId);
    const icon = createElement('img', { title: name, attributes: { src: getLineIconAddress('bag', BAG_COLOR) } });
    // The bag stays as the picture until the item's icon has loaded, and also if no address comes
    // back.
    if (iconName) void loadIcon(iconName).then((address) => address && icon.setAttribute('src', address));
    const note = createElement('small');
    const cell = createElement(
        'div',
        { className: 'hvl-reward-cell' },
        createElement('strong', { text: `Day ${day + 1}` }),
        icon,
        createElement('span', { text: `${amount} × ${name}` }),
        note,
    );
    return { cell, note };
}

/**
 * The calendar: thirty days in pages, with a summary above them. A new status only changes marks and texts, so nothing
 * moves under the finger.
 */
export class CalendarView {
    private readonly days = DAILY_CALENDAR.map(([itemId, amount], day) => createDay(itemId, amount, day));
    private readonly progress = createElement('span');
    private readonly position = createElement('span', { className: 'hvl-reward-position' });
    private readonly summary = createElement('div', { className: 'hvl-daily-summary' }, this.progress, this.position);
    private readonly strip = createElement('div', {
        className: 'hvl-reward-grid',
        role: 'group',
        label: 'Daily rewards. Swipe left or right through six pages.',
    });
    private page = 0;

    constructor() {
        const { strip } = this;
        for (let first = 0; first < this.days.length; first += PAGE_DAYS) {
            const cells = this.days.slice(first, first + PAGE_DAYS).map(({ cell }) => cell);
            const label = `Days ${first + 1}–${first + PAGE_DAYS}`;
            strip.append(createElement('div', { className: 'hvl-reward-page', role: 'group', label }, ...cells));
        }
        makeSwipeSurface(strip, { axis: 'auto', isPaged: true });
        // A strip without a layout has width 0. Dividing by it would give no usable page, so the
        // remembered one is kept.
        strip.addEventListener('scroll', () => strip.clientWidth && this.setPage(strip.scrollLeft / strip.clientWidth));
        this.setPage(0);
    }

    /** Adds the calendar to the panel, at the page that it showed last. */
    appendTo(content: HTMLElement): void {
        content.append(this.summary, this.strip);
        // Must follow the appending, as a detached strip has no width and can't scroll.
        this.strip.scrollLeft = this.page * this.strip.clientWidth;
    }

    show(status: RewardsStatus | undefined): void {
        // Without a status this is undefined, and the text falls back to the checking message.
        const progress = status && `${status.claimed} / ${this.days.length} days · ${status.vip ? 'VIP' : 'Regular'}`;
        setText(this.progress, progress ?? 'Checking rewards…');
        const bonus = status?.vip ? 'VIP ×2' : '';
        for (const [day, { cell, note }] of this.days.entries()) {
            const state = getDayState(day, status);
            cell.classList.toggle('claimed', state === 'claimed');
            cell.classList.toggle('ready', state === 'ready');
            // A claimed day shows its mark instead of the bonus.
            setText(note, state === 'claimed' ? 'Claimed' : bonus);
        }
    }

    private setPage(pagesScrolled: number): void {
        // Rounds to the nearest page and keeps it in range: 1.4 gives page 1, shown as "2 / 6",
        // and 5.6 is held at 5.
        this.page = Math.max(0, Math.min(Math.round(pagesScrolled), PAGE_COUNT - 1));
        setText(this.position, `${this.page + 1} / ${PAGE_COUNT}`);
    }
}
