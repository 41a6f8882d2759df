import { getMessage } from '../../../db/lookups/messages';
import { ChatFilter } from '../../../player/chat/lineKinds';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { pausePicking } from '../../../ui/window/routePointer';
import { ChatBoxSettings } from '../ChatBoxSettings/ChatBoxSettings';
import { ChatBoxPreferences, type ChatTab } from './ChatBoxPreferences';
import { ChatPane, type DrawnLine } from './ChatPane';

const PUBLIC_TAB_MESSAGE = 1291;
const BATTLE_TAB_MESSAGE = 1292;
const BATTLE_FILTERS: readonly number[] = [
    ChatFilter.BATTLE,
    ChatFilter.PARTY_BATTLE,
    ChatFilter.EXP,
    ChatFilter.PARTY_EXP,
];

interface TabView {
    readonly cell: HTMLElement;
    readonly face: HTMLElement;
    readonly pane: ChatPane;
}

/** Stops presses on a part of the chat box from reaching the map. Elsewhere, the chat box lets them through. */
export function shieldFromMap(element: HTMLElement): void {
    pausePicking(element);
    element.addEventListener('touchstart', (event) => event.stopPropagation(), { passive: true });
}

/** The chat box's tabs, each with its cell in the header and its pane. The settings window keeps their filters. */
export class ChatTabs {
    /** The tabs by their ids, with an empty place for each removed tab. */
    readonly list: (ChatTab | undefined)[] = [];
    activeId = 0;
    private readonly views = new Map<number, TabView>();
    private readonly box: GUIComponent;

    constructor(box: GUIComponent) {
        this.box = box;
    }

    get count(): number {
        return this.views.size;
    }

    get activeName(): string {
        return this.list[this.activeId]?.name ?? '';
    }

    get activePane(): ChatPane | undefined {
        return this.views.get(this.activeId)?.pane;
    }

    /** Creates the stored tabs under new ids, or the two default tabs when none are stored. */
    restore(): void {
        const { tabs, tabOption, activeTab } = ChatBoxPreferences;
        const isSound = Array.isArray(tabs) && Array.isArray(tabOption) && tabs.length === tabOption.length;
        let shownId: number | undefined;
        for (const [storedId, tab] of isSound ? tabs.entries() : []) {
            if (!tab) continue;
            const filters = tabOption[storedId];
            const id = this.add(tab.name, Array.isArray(filters) ? filters : undefined);
            if (storedId === activeTab) shownId = id;
        }
        if (this.count === 0) {
            const publicFilters = Object.values(ChatFilter).filter((filter) => !BATTLE_FILTERS.includes(filter));
            shownId = this.add(getMessage(PUBLIC_TAB_MESSAGE), publicFilters);
            this.add(getMessage(BATTLE_TAB_MESSAGE));
        }
        if (shownId !== undefined) this.show(shownId);
    }

    add(name = 'New Tab', filters: readonly number[] = Object.values(ChatFilter)): number {
        const tab = { id: this.list.length, name };
        const view = this.createView(tab);
        this.box.query('.opttab').before(view.cell);
        this.box.query('.contentwrapper').append(view.pane.element);
        this.list.push(tab);
        this.views.set(tab.id, view);
        ChatBoxSettings.tabOption[tab.id] = [...filters];
        this.show(tab.id);
        return tab.id;
    }

    show(shownId: number): void {
        if (!this.views.has(shownId)) return;
        this.activeId = shownId;
        for (const [id, { face, pane }] of this.views) {
            face.classList.toggle('on', id === shownId);
            pane.element.classList.toggle('active', id === shownId);
        }
        this.activePane?.scrollToEnd();
        ChatBoxSettings.updateTab(shownId, this.activeName);
    }

    /** Removes the shown tab and shows the last one of the row. The only tab stays. */
    removeActive(): void {
        const view = this.views.get(this.activeId);
        if (!view || this.count === 1) return;
        view.pane.clear();
        view.pane.element.remove();
        view.cell.remove();
        this.views.delete(this.activeId);
        this.list[this.activeId] = undefined;
        ChatBoxSettings.tabOption[this.activeId] = undefined;
        this.show(Math.max(...this.views.keys()));
    }

    /** Gives each tab the lines that pass its filters. */
    distribute(lines: readonly DrawnLine[], isInSight: boolean): void {
        for (const [id, { pane }] of this.views) {
            const filters = ChatBoxSettings.tabOption[id] ?? [];
            const passed = lines.filter(({ filterType }) => filters.includes(filterType));
            pane.add(passed, isInSight && id === this.activeId);
        }
    }

    clearPanes(): void {
        for (const { pane } of this.views.values()) pane.clear();
    }

    private createView(tab: ChatTab): TabView {
        const cell = document.createElement('td');
        cell.className = 'tab';
        cell.dataset.tab = String(tab.id);
        const face = cell.appendChild(document.createElement('div'));
        const nameField = face.appendChild(this.createNameField(tab));
        shieldFromMap(cell);
        cell.addEventListener('mousedown', (event) => {
            event.stopPropagation();
            // If the tab's name got the focus, the space bar would press it again.
            if (nameField.type === 'button') event.preventDefault();
        });
        cell.addEventListener('click', (event) => {
            event.stopPropagation();
            if (tab.id !== this.activeId) this.show(tab.id);
        });
        return { cell, face, pane: new ChatPane(tab.id) };
    }

    /** Creates the element for a tab's name. It is a button until a double click turns it into a text field. */
    private createNameField(tab: ChatTab): HTMLInputElement {
        const field = Object.assign(document.createElement('input'), { type: 'button', value: tab.name });
        field.addEventListener('dblclick', () => {
            field.type = 'text';
            field.focus();
            field.select();
        });
        field.addEventListener('blur', () => {
            field.type = 'button';
        });
        field.addEventListener('input', () => {
            tab.name = field.value;
            if (tab.id === this.activeId) ChatBoxSettings.updateTab(tab.id, tab.name);
        });
        return field;
    }
}
