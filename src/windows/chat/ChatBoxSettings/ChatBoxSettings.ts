/*
 * Lets the player switch the filters of one chat tab at a time, and holds the filter lists of all
 * tabs. ChatTabs fills `tabOption`, names the shown tab through `updateTab`, and reads the same
 * lists when it distributes new lines. A click on a filter button edits the shown tab's list, so
 * it takes effect with the next lines; those already in a pane stay there. The window's height is
 * counted in rows and kept in the frame's record.
 */
import { getMessage } from '../../../db/lookups/messages';
import { ChatFilter } from '../../../player/chat/lineKinds';
import { attachResizeHandle } from '../../../ui/kit/attachResizeHandle';
import { clampTo } from '../../../ui/kit/clampTo';
import { Frame } from '../../../ui/kit/Frame';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import styles from './ChatBoxSettings.css?raw';
import markup from './ChatBoxSettings.html?raw';
import phoneStyles from './ChatBoxSettings.phone.css?raw';

const ROWS = { min: 3, max: 8 };
const ROW_PX = 32;
const FOOTER_PX = 31;

/**
 * The buttons appear in this order. Each filter number becomes its button's `data-id`, from which
 * clicks and markings read it back.
 */
const LABELS: readonly (readonly [filter: number, message: number, fallback: string])[] = [
    [ChatFilter.PUBLIC_LOG, 1291, 'Public Log'],
    [ChatFilter.PUBLIC_CHAT, 1277, 'Public Chat'],
    [ChatFilter.WHISPER, 1278, 'Whisper'],
    [ChatFilter.PARTY, 1279, 'Party'],
    [ChatFilter.GUILD, 1280, 'Guild'],
    [ChatFilter.ITEM, 1281, 'Item'],
    [ChatFilter.EQUIP, 1282, 'Equipment on/off'],
    [ChatFilter.STATUS, 1283, 'Abnormal Status'],
    [ChatFilter.PARTY_ITEM, 1284, 'Party Item'],
    [ChatFilter.PARTY_STATUS, 1285, 'Party Status'],
    [ChatFilter.SKILL_FAIL, 1286, 'Skill Fail'],
    [ChatFilter.PARTY_SETUP, 1287, 'Party Setup'],
    [ChatFilter.EQUIP_DAMAGE, 1288, 'Equip Damage'],
    [ChatFilter.WOE, 1289, 'WOE'],
    [ChatFilter.PARTY_SEARCH, 1549, 'Party Search'],
    [ChatFilter.BATTLE, 1618, 'Battle'],
    [ChatFilter.PARTY_BATTLE, 1619, 'Party Battle'],
    [ChatFilter.EXP, 1620, 'EXP'],
    [ChatFilter.PARTY_EXP, 1621, 'Party EXP'],
    [ChatFilter.QUEST, 1622, 'Quest'],
    [ChatFilter.BATTLEFIELD, 1623, 'Battlefield'],
    [ChatFilter.CLAN, 2365, 'Clan'],
];

class ChatBoxSettingsWindow extends GUIComponent {
    override staysInPage = true;
    readonly frame = new Frame(this, { defaults: { x: 480, y: 200, width: 7, height: 4 } });
    /** The filters of each chat tab, by its id. The chat box stores them with its tabs. */
    readonly tabOption: (number[] | undefined)[] = [];
    /** The tab whose filters are shown. */
    activeTab = 0;
    /**
     * Kept here because `updateTab` can be called before the window has a title bar to write to.
     */
    private tabName = '';

    override render(): string {
        return markup;
    }

    override init(): void {
        for (const [filter, message, fallback] of LABELS) {
            const button = this.query('.listoption').appendChild(document.createElement('button'));
            button.dataset.id = String(filter);
            button.textContent = getMessage(message, '') || fallback;
            button.addEventListener('click', () => this.toggleFilterButton(button));
        }
        // The handle works in rows, not pixels: it reads the height from the record, and `resize`
        // writes it back there.
        attachResizeHandle(this, '.extend', {
            rows: ROWS,
            getSize: () => ({ rows: this.frame.record.height }),
            apply: ({ rows }) => this.resize(rows),
        });
        // Draws the tab that `updateTab` may have stored before loading. It must follow the loop,
        // because it marks the buttons created there.
        this.showTab();
    }

    /**
     * Applies the stored height first, then hides the window, so it starts closed each time it is
     * appended.
     */
    override onAppend(): void {
        this.showRows(this.frame.record.height);
        this.hide();
    }

    toggle(): void {
        this.frame.toggle();
    }

    updateTab(id: number, name: string): void {
        this.activeTab = id;
        this.tabName = name;
        // Before loading there are no elements to update, so the id and name are only stored, and
        // `init` draws them.
        if (this.__loaded) this.showTab();
    }

    toggleFilterButton(button: HTMLElement): void {
        const filters = this.tabOption[this.activeTab] ?? [];
        const filter = Number(button.dataset.id);
        // The list is changed in place, so `ChatTabs.distribute` sees the change without being
        // told.
        if (filters.includes(filter)) filters.splice(filters.indexOf(filter), 1);
        else filters.push(filter);
        this.mark(button);
    }

    private showTab(): void {
        this.query('.titlebar .text').textContent = `${this.tabName} message log settings`;
        for (const button of this.queryAll('.listoption button')) this.mark(button);
    }

    private mark(button: HTMLElement): void {
        // A tab without a list has all its buttons off, just as `distribute` gives such a tab no
        // lines.
        const isOn = this.tabOption[this.activeTab]?.includes(Number(button.dataset.id)) ?? false;
        button.classList.toggle('on', isOn);
        button.ariaPressed = String(isOn);
        showPicture(button, `basic_interface/grp_${isOn ? 'online' : 'offline'}.bmp`);
    }

    private resize(rows: number): void {
        this.showRows(rows);
        this.frame.save();
    }

    /**
     * Limits the height and writes the result back to the record, so the resize handle and `save`
     * work with the limited value. With 4 rows, the content is 4 * 32 = 128 px high and the list
     * 128 - 31 = 97 px, which leaves room for the footer.
     */
    private showRows(wanted: number): void {
        const rows = clampTo(wanted, ROWS);
        this.frame.record.height = rows;
        this.query('.content').style.height = `${rows * ROW_PX}px`;
        this.query('.listoption').style.height = `${rows * ROW_PX - FOOTER_PX}px`;
    }
}

/** The window in which the player chooses the filters of a chat tab. */
export const ChatBoxSettings = UIManager.addComponent(
    new ChatBoxSettingsWindow('ChatBoxSettings', styles, { sheet: phoneStyles }),
);
