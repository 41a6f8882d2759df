/*
 * Builds the elements that the achievement window is made of: tabs, gauges, rows and the overview.
 * Pictures are named by state and handed over as data attributes or through showPicture.
 * createOverview combines gauges and rows into a total, the categories and the recent entries. The
 * functions keep no state, so a change is shown by building new elements.
 */
import { getAchievementTable } from '../../../db/lookups/contents';
import { getMessage } from '../../../db/lookups/messages';
import {
    AchievementCategories,
    type AchievementView,
    countCompleted,
    formatDay,
    listAchievements,
    listRecentAchievements,
    OVERVIEW,
    toPercent,
} from '../../../player/quests/achievementRules';
import { applyDataAttributes } from '../../../ui/elements/applyDataAttributes';
import { createElement } from '../../../ui/kit/createElement';
import { showPicture } from '../../../ui/kit/showPicture';

const MSG_ALL = 2646;
const MSG_RECENT = 2651;

export const pictureOf = (name: string): string => `achievement_re/${name}.bmp`;

function setPictures(element: HTMLElement, normal: string, hover: string, pressed: string): void {
    const [background, down] = [pictureOf(normal), pictureOf(pressed)];
    // One picture serves both down and active. The attributes must be set before
    // applyDataAttributes is called on the element.
    Object.assign(element.dataset, { background, hover: pictureOf(hover), down, active: down });
    applyDataAttributes(element);
}

export function createTab(
    kind: 'tab' | 'tab_sub',
    message: number,
    isActive: boolean,
    choose: () => void,
): HTMLElement {
    const tab = createElement('button', kind, getMessage(message));
    tab.classList.toggle('active', isActive);
    setPictures(tab, `${kind}_out`, `${kind}_over`, `${kind}_press`);
    tab.addEventListener('click', choose);
    return tab;
}

/**
 * The text defaults to the two numbers, so 5 of 20 shows '5/20', while a caller can pass its own,
 * such as '(5/20)'. toPercent turns the same numbers into the width of the bar.
 */
export function createGauge(name: string, done: number, total: number, text = `${done}/${total}`): HTMLElement {
    const gauge = createElement('div', 'gauge');
    const bar = createElement('div', 'bar');
    bar.appendChild(createElement('div', 'fill')).style.width = `${toPercent(done, total)}%`;
    gauge.append(createElement('span', 'name', name), createElement('span', 'value', text), bar);
    return gauge;
}

/**
 * Creates an achievement's row. In the list of recent ones, the badge says that the reward was received; elsewhere it
 * says that the achievement is completed.
 */
export function createRow(
    { id, record, state, isCompleted, hasOpenReward }: AchievementView,
    isRecent = false,
): HTMLElement {
    const row = createElement('div', 'achievement');
    const addPicture = (part: string, name: string) =>
        showPicture(row.appendChild(createElement('div', part)), pictureOf(name));
    const look = isCompleted ? 'list_complete' : 'list';
    row.dataset.id = String(id);
    setPictures(row, `${look}_out`, `${look}_press`, `${look}_press`);
    // A group 'BATTLE' asks for icon_battle; a record without a group asks for the bare icon_.
    addPicture('icon', `icon_${String(record.group ?? '').toLowerCase()}`);
    row.append(
        createElement('div', 'title', record.title || 'Unknown'),
        createElement('div', 'summary', record.content?.summary),
        createElement('div', 'score', String(record.score ?? 0)),
        createElement('div', 'date', state?.completed ? formatDay(state.completed_at) : ''),
    );
    if (isRecent ? state?.reward : isCompleted) addPicture('badge', 'badge_complete');
    if (hasOpenReward) addPicture('rewardbox', isCompleted ? 'list_rewardbox_not_receive' : 'list_rewardbox_default');
    return row;
}

export function createOverview(): HTMLElement[] {
    let completed = 0;
    const gauges = AchievementCategories.flatMap(({ name }, major) => {
        // The overview is itself an entry of the categories, but gets no gauge.
        if (major === OVERVIEW) return [];
        const views = listAchievements(major);
        const gauge = createGauge(getMessage(name), countCompleted(views), views.length);
        // The class comes from the message text: 'Some Name' becomes category-some-name, so it
        // changes with the texts in use.
        gauge.classList.add(`category-${getMessage(name).toLowerCase().replace(/\s+/g, '-')}`);
        completed += countCompleted(views);
        return gauge;
    });
    // Measured against the whole table, not the sum of the categories, so an entry that belongs to
    // no category still counts in the total.
    const all = createGauge(getMessage(MSG_ALL), completed, Object.keys(getAchievementTable()).length);
    const recent = listRecentAchievements().map((view) => createRow(view, true));
    if (recent.length === 0) return [all, ...gauges];
    const row = createElement('div', 'recent');
    row.append(createElement('h4', '', getMessage(MSG_RECENT)), ...recent);
    return [all, ...gauges, row];
}
