import rewards from 'lucide-static/icons/calendar-check.svg?raw';
import navigation from 'lucide-static/icons/compass.svg?raw';
import handshake from 'lucide-static/icons/handshake.svg?raw';
import bank from 'lucide-static/icons/landmark.svg?raw';
import mail from 'lucide-static/icons/mail.svg?raw';
import map from 'lucide-static/icons/map.svg?raw';
import quests from 'lucide-static/icons/scroll-text.svg?raw';
import trophy from 'lucide-static/icons/trophy.svg?raw';
import person from 'lucide-static/icons/user.svg?raw';
import type { MenuKey } from '../../windows/status/BasicInfo/menuStyles';
import { HudLineIcons } from '../kit/HudLineIcons';

interface GameMenuFace {
    readonly label: string;
    /** The name of a picture in `HudPictures`. */
    readonly icon: string;
}

export interface WindowEntry {
    /** The entry's key in the status window's own menu. */
    readonly key: MenuKey;
    readonly label: string;
    /** The position of the entry's picture in the atlas, counted row by row. */
    readonly cell: number;
    readonly drawing: string;
    readonly color: string;
    /**
     * Label and icon in the game menu, if they differ from the menu sheet. False if an online service takes the entry's
     * place there.
     */
    readonly gameMenu?: GameMenuFace | false;
}

/** The windows that both the status card's menu sheet and the game menu offer. */
export const WINDOW_ENTRIES: readonly WindowEntry[] = [
    { key: 'info', label: 'Status', cell: 0, drawing: person, color: '#3a6fb5' },
    {
        key: 'item',
        label: 'Inventory',
        cell: 1,
        drawing: HudLineIcons.bag,
        color: '#9a642e',
        gameMenu: { label: 'Backpack', icon: 'bag' },
    },
    { key: 'equip', label: 'Equipment', cell: 2, drawing: HudLineIcons.shirt, color: '#5b7088' },
    {
        key: 'skill',
        label: 'Skill Tree',
        cell: 3,
        drawing: HudLineIcons.skill,
        color: '#7a4fc0',
        gameMenu: { label: 'Skills', icon: 'skill' },
    },
    { key: 'party', label: 'Party', cell: 4, drawing: HudLineIcons.party, color: '#2e8f5a' },
    {
        key: 'guild',
        label: 'Guild',
        cell: 5,
        drawing: HudLineIcons.guild,
        color: '#4a5fb0',
        gameMenu: { label: 'Guild', icon: 'guild' },
    },
    { key: 'option', label: 'Settings', cell: 6, drawing: HudLineIcons.settings, color: '#56606e' },
    { key: 'map', label: 'World Map', cell: 7, drawing: map, color: '#5f8a34' },
    { key: 'bank', label: 'Bank', cell: 8, drawing: bank, color: '#a9791d' },
    { key: 'quest', label: 'Quests', cell: 10, drawing: quests, color: '#b0602c' },
    { key: 'navigation', label: 'Navigation', cell: 11, drawing: navigation, color: '#23829a' },
    { key: 'mail', label: 'Mail', cell: 12, drawing: mail, color: '#a8506f' },
    { key: 'achievment', label: 'Achievements', cell: 13, drawing: trophy, color: '#b88a1e' },
    { key: 'attendance', label: 'Daily Rewards', cell: 14, drawing: rewards, color: '#c2453a', gameMenu: false },
    { key: 'repute', label: 'Reputation', cell: 15, drawing: handshake, color: '#7d6a3a' },
];
