import { getAllTitles } from '../../../db/lookups/contents';
import { achievements } from '../../../player/quests/achievements';
import { createElement } from '../../../ui/kit/createElement';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import styles from './TitleBrowser.css?raw';
import { isTitleAvailable, TitleUnlockTable } from './TitleUnlockTable';

const NO_TITLE = 0;
const NO_EFFECT_TEXT = 'No effect information is available for this title on the server.';

interface TitleHost extends GUIComponent {
    onTitlesLoaded(listener: (currentId: number) => void): () => void;
    selectTitle(titleId: number): void;
}

const listTitles = (): Record<number, string> => ({ 1100: 'Beta Tester', ...getAllTitles(), 0: 'Disable Title' });

const isEarned = (titleId: number) => isTitleAvailable(titleId, achievements.summary?.list);

function describeTitle(titleId: number): string[] {
    if (titleId === NO_TITLE) return ['Remove the displayed title.', 'No title selected.'];
    const unlock = TitleUnlockTable[titleId];
    const state = isEarned(titleId) ? 'Available' : 'Not yet learned';
    if (!unlock) return [state, NO_EFFECT_TEXT];
    return [state, unlock.effect, `Achievement: ${unlock.achievements.map(({ name }) => name).join(' / ')}`];
}

/**
 * Adds a list of all titles to a window's `#title_list`. For each title, it tells what is needed and what the title
 * does.
 */
export function attachTitleBrowser(host: TitleHost): void {
    const section = createElement('section', 'hvl-title-browser');
    const list = createElement('div', { className: 'hvl-title-list', label: 'Titles' });
    const detail = createElement('div', 'hvl-title-detail');
    section.append(list, detail);
    host.query('#title_list').after(section, createElement('style', '', styles));
    let equipped = NO_TITLE;
    let previewed: number | undefined;
    let signature = '';

    function preview(titleId: number): void {
        previewed = titleId;
        const apply = createElement('button', 'apply', titleId === NO_TITLE ? 'Disable Title' : 'Apply Title');
        apply.disabled = !isEarned(titleId);
        apply.addEventListener('click', () => isEarned(titleId) && host.selectTitle(titleId));
        const lines = describeTitle(titleId).map((line) => createElement('p', '', line));
        detail.replaceChildren(createElement('h4', '', listTitles()[titleId]), ...lines, apply);
        for (const button of list.querySelectorAll('button'))
            button.ariaPressed = String(button.value === String(titleId));
    }

    function createButton(titleId: number, text: string): HTMLElement {
        const mark = titleId === equipped && titleId !== NO_TITLE ? ' · Equipped' : '';
        const button = createElement(
            'button',
            isEarned(titleId) ? 'hvl-title-available' : 'hvl-title-locked',
            text + mark,
        );
        button.value = String(titleId);
        button.addEventListener('click', () => preview(titleId));
        return button;
    }

    function rebuild(): void {
        const titles = listTitles();
        const completed = achievements.listCompleted().map(({ ach_id }) => ach_id);
        const now = [Object.keys(titles).length, equipped, ...completed].join();
        if (now === signature) return;
        signature = now;
        list.replaceChildren(...Object.entries(titles).map(([id, text]) => createButton(Number(id), text)));
        preview([previewed, equipped].find((id) => id !== undefined && id in titles) ?? NO_TITLE);
    }

    host.onTitlesLoaded((currentId) => {
        equipped = currentId;
        signature = '';
        rebuild();
    });
    host.onShown(() => {
        rebuild();
        host.whileShown.add(achievements.onChange(rebuild));
    });
    host.onHidden(() => {
        previewed = undefined;
        signature = '';
    });
}
