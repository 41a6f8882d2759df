/*
 * Lets the player click a cell, press a key for it, and confirm all new keys together. `select` is
 * the centre: it sets which entry waits for a key, pauses the normal shortcuts meanwhile and
 * redraws every cell. Pressed keys go into `changes` and are only shown at first; `applyChanges`
 * writes them into the key table, saves them and makes the other windows use them. The gamepad
 * options are bound directly to their preferences and don't pass through `changes`.
 */
import { KeyState } from '../../../core/input/KeyState';
import { saveHotkeys } from '../../../player/skills/hotkeySync';
import { ControlsPreferences } from '../../../preferences/ControlsPreferences';
import { getBindingLabel, ShortCutControls } from '../../../preferences/ShortCutControls';
import { Frame } from '../../../ui/kit/Frame';
import { consumeKey } from '../../../ui/kit/keys';
import { saveRecord } from '../../../ui/kit/placement';
import { Tabs } from '../../../ui/kit/Tabs';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { KeyShortcuts } from '../../chat/KeyShortcuts';
import { ShortCut } from '../../skills/ShortCut/ShortCut';
import { bindOption } from '../optionControls';
import { KeyChanges } from './KeyChanges';
import { GAMEPAD_OPTIONS, KEY_TABS } from './optionTabs';
import styles from './ShortCutOption.css?raw';
import phoneStyles from './ShortCutOption.phone.css?raw';

/** The key codes of Shift, Ctrl and Alt. */
const MODIFIER_KEYS = [16, 17, 18];

/**
 * Each label gets an empty cell beside it, tied to its entry by `data-button`. `select` fills in
 * the key's text later.
 */
function renderKeyTable(rows: (typeof KEY_TABS)[string]): string {
    const cells = rows.map((row) =>
        row.map(([label, entry]) => `<td>${label}</td><td class="customize" data-button="${entry}"></td>`).join(''),
    );
    return `<table>${cells.map((row) => `<tr>${row}</tr>`).join('')}</table>`;
}

/** The window in which the player binds keys and sets up the gamepad. New keys take effect with OK. */
class ShortCutOptionWindow extends GUIComponent {
    readonly frame = new Frame(this, { defaults: { x: 300, y: 300 } });
    /** Escape clears a binding here, and must not open the menu as well. */
    override captureKeyEvents = true;

    /**
     * Gets a function instead of the table, so that each lookup uses the table that is current at
     * that time.
     */
    private readonly changes = new KeyChanges(() => ShortCutControls.ShortCuts);
    /** The entry whose cell is waiting for a key. */
    private selectedName: string | undefined;

    get isCapturing(): boolean {
        return this.selectedName !== undefined;
    }

    override render(): string {
        // "Gamepad" comes last, as its table does below, because the buttons and the tables are
        // handed to `Tabs` as two lists in the same order.
        const tabs = [...Object.keys(KEY_TABS), 'Gamepad'].map((label) => `<button>${label}</button>`);
        return `<div id="ShortCutOption" class="ui-window">
            <ui-titlebar>Shortcut key setting window</ui-titlebar>
            <div class="tabs ui-tabs">${tabs.join('')}</div>
            <div class="panel ui-scroll">
                ${Object.values(KEY_TABS).map(renderKeyTable).join('')}<table class="gamepad"></table>
            </div>
            <ui-footer>
                <ui-button class="reset" picture="btn_reset">Reset</ui-button>
                <span class="ui-spacer"></span>
                <ui-button class="ok" picture="btn_ok">OK</ui-button>
                <ui-button class="cancel" picture="btn_cancel">Cancel</ui-button>
                <ui-button class="close" picture="btn_close" data-close>Close</ui-button>
            </ui-footer>
        </div>`;
    }

    override init(): void {
        // Changing the tab also ends the wait for a key, since the waiting cell would be out of
        // sight.
        new Tabs(this.queryAll('.tabs button'), { panes: this.queryAll('table'), onSelect: () => this.select() });
        this.query('.panel').addEventListener('click', ({ target }) => {
            const cell = (target as Element).closest('td');
            // A label's cell has no `data-button`, so a click on it selects nothing and ends the
            // wait. A click outside the cells changes nothing.
            if (cell) this.select(cell.dataset.button);
        });
        const onButton = (selector: string, action: () => void) =>
            this.query(selector).addEventListener('click', () => {
                // The action runs first, because `select` draws the cells from what the action has
                // left in `changes`.
                action();
                this.select();
            });
        onButton('.reset', () => this.changes.reset());
        onButton('.cancel', () => this.changes.discard());
        onButton('.ok', () => this.applyChanges());
        this.addGamepadOptions();
    }

    override onAppend(): void {
        this.select();
    }

    /**
     * Without this, a window removed while a cell is waiting would leave the normal shortcuts
     * paused.
     */
    override onRemove(): void {
        this.select();
    }

    /**
     * Without a waiting cell, the frame handles the key. Otherwise the key becomes the entry's new
     * binding, and Escape clears it. If another entry holds the pressed key, `bind` gives that
     * entry the old key of this one.
     */
    override onKeyDown(event: KeyboardEvent): boolean {
        const { selectedName: name, changes } = this;
        const { keyCode: key } = event;
        if (name === undefined) return this.frame.onKeyDown(event);
        // A modifier alone is no binding, so the cell goes on waiting: Ctrl and then K arrives
        // here as K with `ctrl` set.
        if (MODIFIER_KEYS.includes(key)) return true;
        if (!ShortCutControls.ShortCuts[name]) console.warn(`Shortcut "${name}" is not defined in ShortCutControls`);
        else if (key === KeyState.ESCAPE) changes.unbind(name);
        else changes.bind(name, { key, alt: KeyState.ALT, ctrl: KeyState.CTRL, shift: KeyState.SHIFT });
        this.select();
        return consumeKey(event);
    }

    toggle(): void {
        this.frame.toggle();
    }

    private addGamepadOptions(): void {
        for (const option of GAMEPAD_OPTIONS) {
            const { element, refresh } = bindOption(ControlsPreferences, option);
            const row = this.query<HTMLTableElement>('.gamepad').insertRow();
            row.title = option.tooltip;
            row.insertCell().textContent = option.label;
            row.insertCell()
                .appendChild(document.createElement('label'))
                .append(option.caption ?? '', element);
            // Reads the stored value at each showing, as it may have changed while the window was
            // closed.
            this.onShown(refresh);
        }
    }

    private applyChanges(): void {
        // The table has to be changed first, because the following steps save it and renew what
        // depends on it. Sending the hotkeys is not waited for, so the new keys work at once.
        this.changes.apply();
        saveRecord(ShortCutControls);
        void saveHotkeys();
        KeyShortcuts.reload();
        ShortCut.updateAllTooltips();
    }

    /** Makes an entry's cell wait for a key, or none, and draws all cells. */
    private select(selectedName?: string): void {
        this.selectedName = selectedName;
        // Otherwise the key meant for the cell could also trigger the shortcut it is bound to now.
        KeyShortcuts.isPaused = this.isCapturing;
        for (const cell of this.queryAll('.customize')) {
            const name = cell.dataset.button ?? '';
            cell.textContent = getBindingLabel(this.changes.getShown(name)) || 'N/A';
            // Marks entries whose change is not applied yet. After a reset, these are only the
            // entries that had a custom key.
            cell.classList.toggle('changed', this.changes.isChanged(name));
            cell.classList.toggle('selected', name === selectedName);
        }
    }
}

export const ShortCutOption = UIManager.addComponent(
    new ShortCutOptionWindow('ShortCutOption', styles, { sheet: phoneStyles }),
);
