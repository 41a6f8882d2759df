import { getMessage } from '../../../db/lookups/messages';
import { createElement } from '../../../ui/kit/createElement';

/** Some versions of the packets carry no names. */
export const nameOrNameless = (name: string | undefined): string => name || getMessage(581, 'Nameless');

/** A text that is cut at the width of its cell, and whole in its tooltip. */
export function createValue(value: string | number): HTMLElement {
    return Object.assign(createElement('div', 'value', String(value)), { title: String(value) });
}

export function createCell(column: string, ...content: readonly (Node | string)[]): HTMLElement {
    const cell = createElement('td', column);
    cell.append(...content);
    return cell;
}
