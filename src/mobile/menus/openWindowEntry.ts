import { createElement } from '../../ui/kit/createElement';
import { BasicInfo } from '../../windows/status/BasicInfo/BasicInfo';
import type { MenuKey } from '../../windows/status/BasicInfo/MENU_ENTRIES';
import { drawMedallion, toCssPicture, wrapSvg } from '../kit/HudPictures';
import { WINDOW_ENTRIES, type WindowEntry } from './WINDOW_ENTRIES';

const CELL_SIDE = 36;
/** The atlas is a square with this number of cells on each side. */
const ATLAS_SIDE = Math.ceil(Math.sqrt(Math.max(...WINDOW_ENTRIES.map(({ cell }) => cell + 1))));

const placeOf = (cell: number) => [cell % ATLAS_SIDE, Math.floor(cell / ATLAS_SIDE)];

/** Sets the picture that holds all menu icons, for the icons inside an element. */
export function provideMenuAtlas(element: HTMLElement): void {
    const cells = WINDOW_ENTRIES.map(({ cell, drawing, color }) => {
        const [x, y] = placeOf(cell).map((place) => place * CELL_SIDE);
        return `<g transform="translate(${x} ${y})">${drawMedallion(drawing, color)}</g>`;
    });
    element.style.setProperty('--wo-menu-atlas', toCssPicture(wrapSvg(ATLAS_SIDE * CELL_SIDE, cells.join(''))));
}

export function createMenuGlyph({ cell }: WindowEntry, className: string): HTMLElement {
    const glyph = createElement('span', { className });
    const [x, y] = placeOf(cell).map((place) => (place * 100) / (ATLAS_SIDE - 1));
    const size = `${ATLAS_SIDE * 100}%`;
    Object.assign(glyph.style, { backgroundPosition: `${x}% ${y}%`, backgroundSize: `${size} ${size}` });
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
