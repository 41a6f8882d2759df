import gridDrawing from 'lucide-static/icons/layout-grid.svg?raw';
import listDrawing from 'lucide-static/icons/list.svg?raw';
import { keepFromMap } from '../../controls/touch/keepFromMap';
import { Session } from '../../core/state/Session';
import { storedChoice } from '../../core/state/StoredValue';
import { createButton, createElement } from '../../ui/kit/createElement';
import { onSinglePress } from '../../ui/kit/onSinglePress';
import { coverLastPress } from '../../ui/window/coverLastPress';
import { closeByEscape } from '../../ui/window/keyRouting';
import { coverSecondPress } from '../hud/coverSecondPress';
import { createDrawing } from '../kit/HudLineIcons';
import { installSheet } from '../kit/installSheet';
import { makeSwipeSurface } from '../restyle/swipeScroll';
import { listCardLayouts } from '../shell/installMobileHudShell';
import type { StatusWindow } from '../shell/installStatusCard';
import styles from './menuSheet.css?raw';
import { createMenuGlyph, isOffered, openWindowEntry, provideMenuAtlas } from './openWindowEntry';
import { WINDOW_ENTRIES, type WindowEntry } from './WINDOW_ENTRIES';

declare global {
    interface WindowEventMap {
        /** The event that is sent when the menu sheet has opened or closed. A class of the body tells which. */
        'hvl-native-menu-visibility': Event;
    }
}

export const MENU_SHEET_CLASS = 'hvl-native-menu-open';
const VIEW_KEY = 'hearthvale.mobile.menu-layout';
const VIEWS = [
    { view: 'grid', label: 'Grid view', drawing: gridDrawing },
    { view: 'list', label: 'List view', drawing: listDrawing },
] as const;

const isBlocked = () => !Session.Playing || Session.FreezeUI;

/** The menu with tiles that opens from the status card, instead of the window's own menu. */
class MenuSheet {
    private readonly status: StatusWindow;
    private readonly toggle: HTMLElement;
    private readonly storedView = storedChoice(VIEW_KEY, ['grid', 'list']);
    private readonly tiles = createElement('div', { className: 'wo-menu-cards' });
    private readonly overlay = createElement('div', { className: 'wo-menu-overlay', hidden: true });
    /** What had the keyboard before the menu opened. That is the toggle, unless it was pressed by mouse. */
    private focusedBefore: Element | null = null;
    private stopKeys: (() => void) | undefined;

    constructor(status: StatusWindow, root: ShadowRoot) {
        this.status = status;
        this.toggle = status.query('#btn_open');
        Object.assign(this.toggle, { ariaHasPopup: 'dialog', ariaExpanded: 'false' });
        const panel = createElement(
            'section',
            { className: 'wo-modern-menu', role: 'dialog', attributes: { 'aria-labelledby': 'wo-menu-title' } },
            this.createHeader(),
            this.tiles,
            createElement('footer', { text: 'Slide up / down for more' }),
        );
        makeSwipeSurface(this.tiles, { allowButtons: true });
        provideMenuAtlas(this.overlay);
        this.overlay.append(keepFromMap(panel));
        root.append(this.overlay);
        this.setView(this.storedView.get());

        status.menuToggle = (event) => {
            event?.preventDefault();
            if (this.overlay.hidden) this.open();
            else this.close();
        };
        status.onShown(() => this.close());
        status.onHidden(() => this.close());
    }

    private open(): void {
        if (isBlocked()) return;
        const entries = WINDOW_ENTRIES.filter(({ key }) => isOffered(key));
        this.tiles.replaceChildren(...entries.map((entry) => this.createTile(entry)));
        this.focusedBefore = this.status.getRoot()?.activeElement ?? null;
        this.show(true);
        this.tiles.querySelector('button')?.focus({ preventScroll: true });
    }

    private close(): void {
        if (this.overlay.hidden) return;
        coverLastPress(this.overlay);
        this.show(false);
        if (this.focusedBefore instanceof HTMLElement) this.focusedBefore.focus({ preventScroll: true });
    }

    private show(isOpen: boolean): void {
        this.overlay.hidden = !isOpen;
        this.toggle.ariaExpanded = String(isOpen);
        this.status._host?.toggleAttribute('data-menu-open', isOpen);
        this.stopKeys?.();
        this.stopKeys = isOpen && this.status._host ? closeByEscape(this.status._host, () => this.close()) : undefined;
        if (isOpen) this.status.focus();
        document.body.classList.toggle(MENU_SHEET_CLASS, isOpen);
        window.dispatchEvent(new Event('hvl-native-menu-visibility'));
    }

    private setView(view: 'grid' | 'list'): void {
        this.overlay.dataset.view = view;
        for (const button of this.overlay.querySelectorAll<HTMLElement>('button[data-view]')) {
            button.ariaPressed = String(button.dataset.view === view);
        }
        this.storedView.set(view);
    }

    private createHeader(): HTMLElement {
        // The icons are drawings, since the fonts of some phones lack characters for them.
        const switches = VIEWS.map(({ view, label, drawing }) => {
            const button = createButton('', () => this.setView(view), { label, data: { view } });
            button.append(createDrawing(drawing));
            return button;
        });
        return createElement(
            'header',
            {},
            createElement('h2', { id: 'wo-menu-title', text: 'Menu' }),
            createElement('div', { className: 'wo-menu-view' }, ...switches),
            createButton('×', () => this.close(), { className: 'wo-menu-close', label: 'Close menu' }),
        );
    }

    private createTile(entry: WindowEntry): HTMLElement {
        const choose = () => {
            if (isBlocked()) return;
            this.close();
            openWindowEntry(entry.key);
            coverSecondPress();
        };
        const tile = createElement('button', {
            text: entry.label,
            className: 'wo-menu-card',
            data: { action: entry.key },
        });
        // The first tile appears where the player has just tapped "Menu".
        onSinglePress(tile, choose);
        tile.prepend(createMenuGlyph(entry, 'wo-menu-icon'));
        return tile;
    }
}

/** Adds the menu sheet to each layout of the status card. */
export function installModernMobileMenu(): void {
    for (const status of listCardLayouts()) {
        status.onBuilt(() => {
            const root = status.getRoot();
            if (root && installSheet(root, 'wo-menu-style', styles)) new MenuSheet(status, root);
        });
    }
}
