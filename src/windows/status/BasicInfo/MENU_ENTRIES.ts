import backpack from 'lucide-static/icons/backpack.svg?raw';
import rewards from 'lucide-static/icons/calendar-check.svg?raw';
import navigation from 'lucide-static/icons/compass.svg?raw';
import handshake from 'lucide-static/icons/handshake.svg?raw';
import bank from 'lucide-static/icons/landmark.svg?raw';
import mail from 'lucide-static/icons/mail.svg?raw';
import map from 'lucide-static/icons/map.svg?raw';
import quests from 'lucide-static/icons/scroll-text.svg?raw';
import settings from 'lucide-static/icons/settings.svg?raw';
import guild from 'lucide-static/icons/shield.svg?raw';
import shirt from 'lucide-static/icons/shirt.svg?raw';
import sparkle from 'lucide-static/icons/sparkle.svg?raw';
import trophy from 'lucide-static/icons/trophy.svg?raw';
import person from 'lucide-static/icons/user.svg?raw';
import people from 'lucide-static/icons/users.svg?raw';
import { type Feature, hasFeature } from '../../../core/state/features';

/** The look of an entry in the phone's menus. */
interface PhoneFace {
    readonly label: string;
    /** A line drawing, as SVG text. */
    readonly drawing: string;
    readonly color: string;
}

interface MenuEntry {
    readonly label: string;
    /** The name of the window that the entry opens. Without one, the entry is never shown. */
    readonly window?: string;
    /** The feature that the server and the client must both have for this entry. */
    readonly needs?: Feature;
    /** The entry's look in the phone's menus. They leave out entries without one. */
    readonly phone?: PhoneFace;
}

const ENTRIES = {
    info: {
        label: 'Status (Alt + A)',
        window: 'WinStats',
        phone: { label: 'Status', drawing: person, color: '#3a6fb5' },
    },
    item: {
        label: 'Inventory (Alt + E)',
        window: 'Inventory',
        phone: { label: 'Inventory', drawing: backpack, color: '#9a642e' },
    },
    equip: {
        label: 'Equip (Alt + Q)',
        window: 'Equipment',
        phone: { label: 'Equipment', drawing: shirt, color: '#5b7088' },
    },
    skill: {
        label: 'SkillTree (Alt + S)',
        window: 'SkillList',
        phone: { label: 'Skill Tree', drawing: sparkle, color: '#7a4fc0' },
    },
    party: {
        label: 'Party (Alt + Z)',
        window: 'PartyFriends',
        phone: { label: 'Party', drawing: people, color: '#2e8f5a' },
    },
    guild: {
        label: 'Guild (Alt + G)',
        window: 'Guild',
        phone: { label: 'Guild', drawing: guild, color: '#4a5fb0' },
    },
    option: {
        label: 'Option (Esc)',
        window: 'Escape',
        phone: { label: 'Settings', drawing: settings, color: '#56606e' },
    },
    map: {
        label: "World Map (Ctrl + ')",
        window: 'WorldMap',
        phone: { label: 'World Map', drawing: map, color: '#5f8a34' },
    },
    bank: {
        label: 'Bank (Ctrl + B)',
        window: 'Bank',
        needs: 'bank',
        phone: { label: 'Bank', drawing: bank, color: '#a9791d' },
    },
    replay: { label: 'Replay' },
    quest: {
        label: 'Quest List (Alt + U)',
        window: 'Quest',
        phone: { label: 'Quests', drawing: quests, color: '#b0602c' },
    },
    navigation: {
        label: 'Navigation',
        window: 'Navigation',
        phone: { label: 'Navigation', drawing: navigation, color: '#23829a' },
    },
    mail: {
        label: 'Mail',
        window: 'Wodex',
        phone: { label: 'Mail', drawing: mail, color: '#a8506f' },
    },
    achievment: {
        label: 'Achievement',
        window: 'Achievement',
        needs: 'achievements',
        phone: { label: 'Achievements', drawing: trophy, color: '#b88a1e' },
    },
    attendance: {
        label: 'Attendance Check',
        window: 'CheckAttendance',
        needs: 'attendance',
        phone: { label: 'Daily Rewards', drawing: rewards, color: '#c2453a' },
    },
    repute: {
        label: 'Reputation Status',
        window: 'Reputation',
        needs: 'reputation',
        phone: { label: 'Reputation', drawing: handshake, color: '#7d6a3a' },
    },
    chat: { label: 'Chat Room', window: 'ChatRoomCreate' },
    battle: { label: 'Battleground' },
    tipbox: { label: 'Tipbox (Alt + D)' },
    shortcut: { label: 'ShortCut Description' },
    agency: { label: "Adventurer's Agency (Ctrl + Z)" },
} as const satisfies Readonly<Record<string, MenuEntry>>;

export type MenuKey = keyof typeof ENTRIES;

/**
 * The entries of the main menu. `menuStyles` lists which of them each layout has, and in which order; on a phone they
 * have the order of this table.
 */
export const MENU_ENTRIES: Readonly<Record<MenuKey, MenuEntry>> = ENTRIES;

/** Whether the menus offer an entry: it has a window, and both server and client have the feature that it needs. */
export function isEntryOffered(key: MenuKey): boolean {
    const { window, needs } = MENU_ENTRIES[key];
    return window !== undefined && (!needs || hasFeature(needs));
}
