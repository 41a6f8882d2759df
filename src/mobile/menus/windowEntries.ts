import rewards from 'lucide-static/icons/calendar-check.svg?raw';
import navigation from 'lucide-static/icons/compass.svg?raw';
import bank from 'lucide-static/icons/landmark.svg?raw';
import mail from 'lucide-static/icons/mail.svg?raw';
import map from 'lucide-static/icons/map.svg?raw';
import quests from 'lucide-static/icons/scroll-text.svg?raw';
import trophy from 'lucide-static/icons/trophy.svg?raw';
import person from 'lucide-static/icons/user.svg?raw';
import { createElement } from '../../ui/kit/createElement';
import { BasicInfo } from '../../windows/status/BasicInfo/BasicInfo';
import type { MenuKey } from '../../windows/status/BasicInfo/menuStyles';
import { HudLineIcons } from '../kit/HudLineIcons';
import { drawMedallion, toCssPicture, wrapSvg } from '../kit/HudPictures';

const ATLAS_COLUMNS = 4;
const CELL_SIDE = 36;

export interface WindowEntry {
    /** Of the status window's own menu. */
    readonly key: MenuKey;
    readonly label: string;
    /** Its place in the atlas, row by row. */
    readonly cell: number;
    readonly drawing: string;
    readonly color: string;
}

/** The game's windows as both menus offer them. */
export const WINDOW_ENTRIES: readonly WindowEntry[] = [
    { key: 'info', label: 'Status', cell: 0, drawing: person, color: '#3a6fb5' },
    { key: 'item', label: 'Inventory', cell: 1, drawing: HudLineIcons.bag, color: '#9a642e' },
    { key: 'equip', label: 'Equipment', cell: 2, drawing: HudLineIcons.shirt, color: '#5b7088' },
    { key: 'skill', label: 'Skill Tree', cell: 3, drawing: HudLineIcons.skill, color: '#7a4fc0' },
    { key: 'party', label: 'Party', cell: 4, drawing: HudLineIcons.party, color: '#2e8f5a' },
    { key: 'guild', label: 'Guild', cell: 5, drawing: HudLineIcons.guild, color: '#4a5fb0' },
    { key: 'option', label: 'Settings', cell: 6, drawing: HudLineIcons.settings, color: '#56606e' },
    { key: 'map', label: 'World Map', cell: 7, drawing: map, color: '#5f8a34' },
    { key: 'bank', label: 'Bank', cell: 8, drawing: bank, color: '#a9791d' },
    { key: 'quest', label: 'Quests', cell: 10, drawing: quests, color: '#b0602c' },
    { key: 'navigation', label: 'Navigation', cell: 11, drawing: navigation, color: '#23829a' },
    { key: 'mail', label: 'Mail', cell: 12, drawing: mail, color: '#a8506f' },
    { key: 'achievment', label: 'Achievements', cell: 13, drawing: trophy, color: '#b88a1e' },
    { key: 'attendance', label: 'Daily Rewards', cell: 14, drawing: rewards, color: '#c2453a' },
];

const placeOf = (cell: number) => [cell % ATLAS_COLUMNS, Math.floor(cell / ATLAS_COLUMNS)];

/** Gives the glyphs inside an element their picture. */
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

/** The chosen layout of the status window has the entry. */
export const isOffered = (key: MenuKey): boolean =>
    BasicInfo.getUI()
        ?.menuEntries()
        .some((entry) => entry.key === key) ?? false;

/** Does what the status window's own entry does; only the settings are the phone's own. */
export function openWindowEntry(key: MenuKey): void {
    if (key === 'option') window.dispatchEvent(new Event('hvl-open-settings'));
    else BasicInfo.getUI()?.openMenuTarget(key);
}
