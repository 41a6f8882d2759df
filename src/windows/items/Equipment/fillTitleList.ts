import { getAllTitles } from '../../../db/lookups/contents';
import { getMessage } from '../../../db/lookups/messages';

const MSG_NO_TITLE = 2686;

/** Fills the list with an option that takes the title away, and then one `.title-option[data-title]` for each title. */
export function fillTitleList(list: HTMLElement, currentId: number): void {
    const titles = Object.entries(getAllTitles()).sort(([a], [b]) => Number(a) - Number(b));
    const rows = [['0', getMessage(MSG_NO_TITLE, '') || 'Remove Title'], ...titles].map(([id, text]) => {
        const row = document.createElement('div');
        row.className = Number(id) === currentId ? 'title-option selected' : 'title-option';
        row.dataset.title = id;
        row.textContent = text;
        return row;
    });
    list.replaceChildren(...rows);
}
