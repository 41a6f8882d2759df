import { createElement } from '../../ui/kit/createElement';
import { BasicInfo } from '../../windows/status/BasicInfo/BasicInfo';
import type { MenuKey } from '../../windows/status/BasicInfo/menuStyles';
import { drawMedallion, toCssPicture, wrapSvg } from '../kit/HudPictures';
import { WINDOW_ENTRIES, type WindowEntry } from './WINDOW_ENTRIES';

const ATLAS_COLUMNS = 4;
const CELL_SIDE = 36;

const placeOf = (cell: number) => [cell % ATLAS_COLUMNS, Math.floor(cell / ATLAS_COLUMNS)];

/** Sets the picture that holds all menu icons, for the icons inside an element. */
export function provideMenuAtlas(element: HTMLElement): void {
    const cells = WINDOW_ENTRIES.map(({ cell, drawing, color }) => {
        const [x, y] = placeOf(cell).map((place) => place * CELL_SIDE);
        return `<g transform="translate(${x} ${y})">${drawMedallion(drawing, color)}</g>`;
    });
    element.style.setProperty('--wo-menu-atlas', toCssPicture(wrapSvg(ATLAS_COLUMNS * CELL_SIDE, cells.join(''))));
}

export function createMenuGlyph({ cell }: WindowEntry, className: string): HTMLElement {
    const glyph = createElement('span', { className });
    const [x, y] = placeOf(cell).map((place) => (place * 100) / (ATLAS_COLUMNS - 1));
    glyph.style.backgroundPosition = `${x}% ${y}%`;
    return glyph;
}

/** Whether the current layout of the status window has the entry. */
export const isOffered = (key: MenuKey): boolean =>
    BasicInfo.getUI()
        ?.menuEntries()
        .some((entry) => entry.key === key) ?? false;

/** Does the same as the entry in the status window's own menu. Only the settings open the phone's own dialog. */
export function openWindowEntry(key: MenuKey): void {
    if (key === 'option') window.dispatchEvent(new Event('hvl-open-settings'));
    else BasicInfo.getUI()?.openMenuTarget(key);
}
