import { keepFromMap } from '../../controls/touch/keepFromMap';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { clan } from '../../player/company/clan';
import { createElement } from '../../ui/kit/createElement';
import { coverLastPress } from '../../ui/window/coverLastPress';
import { Inventory } from '../../windows/items/Inventory/Inventory';
import { Clan } from '../../windows/social/Clan/Clan';
import type { MenuKey } from '../../windows/status/BasicInfo/MENU_ENTRIES';
import { coverSecondPress } from '../hud/coverSecondPress';
import { createHudButton, createHudIcon } from '../hud/createHudButton';
import { Hud } from '../hud/Hud';
import { type HudEntry, HudServices } from '../hud/HudServices';
import { isFormShown } from '../hud/isFormShown';
import { installSheet } from '../kit/installSheet';
import { ServiceCommands } from '../kit/ServiceCommands';
import { setAttribute, setHidden } from '../kit/writeChanges';
import { makeSwipeSurface } from '../restyle/swipeScroll';
import styles from './GameMenu.css?raw';
import { createMenuGlyph, isOffered, openWindowEntry, provideMenuAtlas } from './openWindowEntry';
import { WINDOW_ENTRIES, type WindowEntry } from './WINDOW_ENTRIES';

interface OwnFace {
    readonly label: string;
    /** The name of a picture in `HudPictures`. */
    readonly icon: string;
}

/**
 * The windows whose label and icon differ from those in the status window's menu. False leaves a window out: daily
 * gifts are found under "Rewards" here, and not in the attendance window.
 */
const OWN_FACES: Partial<Record<MenuKey, OwnFace | false>> = {
    item: { label: 'Backpack', icon: 'bag' },
    skill: { label: 'Skills', icon: 'skill' },
    guild: { label: 'Guild', icon: 'guild' },
    attendance: false,
};

/** The menu's order, by the entries' labels. Entries of services that aren't listed come last. */
const ORDER = [
    ...['VIP', 'Skills', 'Rewards', 'Backpack', 'Guild', 'Clan', 'Item Shop', 'AutoPots', 'Guide', 'Cards', 'Connect'],
    ...WINDOW_ENTRIES.filter(({ key }) => key !== 'option').map(({ label }) => label),
    ...['Settings', 'Semi-Auto', 'Support+', 'Pet'],
];

export const SUPPORT_ENTRY: HudEntry = {
    label: 'Support+',
    icon: 'support',
    action: () => Hud.command(ServiceCommands.autoSupport),
};

/** Only the game menu has this entry, and only for members of a clan. */
const CLAN_ENTRY: HudEntry = {
    label: 'Clan',
    icon: 'clan',
    action: () => Clan.toggle(),
    onButton: (button) => HudServices.onMenuOpen.push(() => setHidden(button, !clan.exists)),
};

const rankOf = (label: string) => (ORDER.includes(label) ? ORDER.indexOf(label) : ORDER.length);

/** Lists the entries that open no window of the game. */
function listServices(openPet: () => void): HudEntry[] {
    const { voice, menuEntries } = HudServices;
    return [
        { label: 'AutoPots', icon: 'potion', action: () => Hud.command(ServiceCommands.autoPots) },
        ...(voice ? [{ label: 'Connect', icon: 'connect', action: () => voice.openParty() }] : []),
        SUPPORT_ENTRY,
        CLAN_ENTRY,
        { label: 'Pet', icon: 'pet', action: openPet },
        ...menuEntries,
    ];
}

/** The grid of windows and services, with its button in the lower right corner. */
export class GameMenu {
    readonly toggle = createHudButton({
        id: 'hvl-menu-toggle',
        label: 'Menu',
        title: 'Game menu',
        icon: 'menu',
        action: () => this.setOpen(!this.isOpen),
    });
    private readonly grid = createElement('nav', { id: 'hvl-main-menu', className: 'hvl-main-actions', label: 'Menu' });
    private readonly windowButtons = new Map<MenuKey, HTMLElement>();
    private isOpen = false;
    private endLift: (() => void) | undefined;

    constructor(openPet: () => void) {
        installSheet(Hud.root, 'hvl-game-menu-style', styles);
        const buttons = [
            ...listServices(openPet).map((entry) => this.createEntry(entry, createHudIcon(entry.icon))),
            ...WINDOW_ENTRIES.flatMap((entry) => this.createWindowEntry(entry) ?? []),
        ];
        buttons.sort((a, b) => a.rank - b.rank);
        this.grid.append(createElement('h2', { text: 'Menu' }), ...buttons.map(({ button }) => button));
        provideMenuAtlas(this.grid);
        makeSwipeSurface(this.grid, { allowButtons: true });
        this.toggle.classList.add('hvl-menu-toggle');
        Hud.element.append(keepFromMap(this.grid), this.toggle);
        this.showState();
    }

    setOpen(isOpen: boolean): void {
        if (isOpen === this.isOpen) return;
        this.isOpen = isOpen;
        if (!isOpen) coverLastPress(this.grid);
        this.endLift?.();
        this.endLift = isOpen ? MobileUI.lift(() => this.setOpen(false)) : undefined;
        // Shows only the windows that the status window offers in its current layout.
        for (const [key, button] of this.windowButtons) setHidden(button, !isOffered(key));
        this.showState();
        if (isOpen) for (const listener of HudServices.onMenuOpen) listener();
    }

    /** Shows whether the menu is open. Also runs when a window opens or closes beneath the menu. */
    showState(): void {
        const { isOpen } = this;
        setHidden(this.grid, !isOpen);
        setAttribute(this.toggle, 'aria-expanded', isOpen);
        Hud.element.classList.toggle('hvl-main-menu-open', isOpen);
        Hud.element.classList.toggle('hvl-menu-over-panel', isOpen && isFormShown());
    }

    private createWindowEntry(entry: WindowEntry) {
        const { key, label } = entry;
        const face = OWN_FACES[key];
        if (face === false) return undefined;
        const action = () => {
            // "Backpack" brings an open inventory to the front. `openWindowEntry` would close it.
            if (key === 'item' && Inventory.isShown) Inventory.focus();
            else openWindowEntry(key);
        };
        if (face) return this.createEntry({ ...face, action }, createHudIcon(face.icon));
        const made = this.createEntry({ label, icon: key, action }, createMenuGlyph(entry, 'hvl-reference-menu-glyph'));
        this.windowButtons.set(key, made.button);
        return made;
    }

    private createEntry(entry: HudEntry, icon: Element) {
        const action = () => {
            this.setOpen(false);
            entry.action();
            coverSecondPress();
        };
        const badge = createElement('span', { className: 'hvl-menu-icon' }, icon);
        return { button: createHudButton({ ...entry, action }, badge), rank: rankOf(entry.label) };
    }
}
