import { getMessage } from '../../../db/lookups/messages';
import { createElement } from '../../../ui/kit/createElement';

/** The name, or a text that stands for a missing one: some versions of the packets have no names. */
export const nameOrNameless = (name: string | undefined): string => name || getMessage(581, 'Nameless');

/** Creates a cell's text. The cell may cut it at its width, so the tooltip has all of it. */
export function createValue(value: string | number): HTMLElement {
    return Object.assign(createElement('div', 'value', String(value)), { title: String(value) });
}

export function createCell(column: string, ...content: readonly (Node | string)[]): HTMLElement {
    const cell = createElement('td', column);
    cell.append(...content);
    return cell;
}
