/*
 * Keeps ten lines of text for the digits 1 to 0 and runs one when its command arrives. The fields
 * only edit: each writes its text to the stored record when it loses the focus, and a run reads
 * that record, so text that is still being typed is not run yet. A line with a slash goes to the
 * slash commands, any other line to the chat. The window also answers the EXECUTE_FLAG commands
 * with emotions, and leaves the commands it does not know to its frame.
 */
import { KeyState } from '../../../core/input/KeyState';
import { PreferenceStore, type Preferences } from '../../../core/state/PreferenceStore';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { Frame } from '../../../ui/kit/Frame';
import { consumeKey } from '../../../ui/kit/keys';
import { saveRecord } from '../../../ui/kit/placement';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import { ChatBox } from '../ChatBox/ChatBox';
import { SlashCommands } from '../commands/SlashCommands';
import { Emoticons } from '../Emoticons/Emoticons';
import { swallowDrops } from '../MessageField';
import styles from './ShortCuts.css?raw';
import phoneStyles from './ShortCuts.phone.css?raw';

/**
 * The 0 comes last, and DEFAULT_LINES follows the same order, so the line for 0 starts as '/...'.
 */
const DIGITS = [...'1234567890'];
/** A line with this text counts as empty. */
const IDLE_LINE = '/hide';
const DEFAULT_LINES = [IDLE_LINE, '/?', '/ho', '/lv', '/swt', '/ic', '/an', '/ag', '/$', '/...'];
/** The emotions that the commands EXECUTE_FLAG_1 to EXECUTE_FLAG_9 show. */
const FLAG_EMOTIONS = [13, 35, 48, 49, 50, 51, 64, 66, 67];
const MARKED = 'input_macro_focus';
/** The window's size as it is stored: in cells of 32 pixels. */
const SIZE_IN_CELLS = { width: Math.floor((380 - 25) / 32), height: Math.floor((270 - 20) / 32) };
const MAGNETS = { magnet_top: false, magnet_bottom: false, magnet_left: true, magnet_right: false };

const createLine = (digit: string) =>
    `<label>Macro ${digit}<input type="text" name="macro_${digit}" autocomplete="off" spellcheck="false"></label>`;

class ShortCutsWindow extends GUIComponent {
    override captureKeyEvents = true;
    readonly frame = new Frame(this, {
        defaults: { x: 0, y: 172, width: 7, height: 4, show: false, reduce: false, ...MAGNETS },
    });
    private storedLines: Preferences<Record<string, string>> | undefined;

    override render(): string {
        return `<div id="ShortCuts" class="ui-window">
            <ui-titlebar msg="574">ShortCuts</ui-titlebar>
            <div class="panel">${DIGITS.map(createLine).join('')}</div>
            <ui-footer bg="basic_interface/btnbar_mid2.bmp">
                <span class="ui-spacer"></span>
                <ui-button class="ui-textbutton emoticons" bg="btn_view.bmp" down="btn_view_a.bmp"
                    hover="btn_view_b.bmp">View</ui-button>
            </ui-footer>
        </div>`;
    }

    override init(): void {
        for (const digit of DIGITS) {
            const field = this.query<HTMLInputElement>(`[name="macro_${digit}"]`);
            field.value = this.getLine(digit);
            swallowDrops(field);
            // The browser's own answer to the press would set the caret and drop the selection. It
            // is prevented, so the focus has to be given by hand.
            field.addEventListener('mousedown', (event) => {
                event.preventDefault();
                this.mark(field);
                field.focus();
                field.select();
            });
            field.addEventListener('blur', () => {
                this.lines[`Num_${digit}`] = field.value;
                saveRecord(this.lines);
            });
        }
        this.query('.emoticons').addEventListener('click', () => Emoticons.frame.toggle());
        this.onHidden(() => this.mark(undefined));
    }

    /**
     * Whatever the frame has put there, the record is left with 11 cells by 7: 355 / 32 and 250 /
     * 32, rounded down.
     */
    override onRemove(): void {
        Object.assign(this.frame.record, SIZE_IN_CELLS);
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        if (!this.isEditableFocused()) return this.frame.onKeyDown(event);
        event.stopImmediatePropagation();
        if (event.keyCode !== KeyState.ESCAPE) return true;
        // Leaving the field fires its blur listener, so Escape stores the text and does not
        // discard it.
        this.query('input:focus').blur();
        return consumeKey(event);
    }

    override onShortCut(command: ShortCutCommand): void {
        const [, kind, digit] = /^EXECUTE_(MACRO|FLAG)_(\d)$/.exec(command.cmd) ?? [];
        // EXECUTE_FLAG_1 finds index 0, which holds 13. EXECUTE_FLAG_0 and commands that do not
        // match find undefined and go on to the frame. A macro's digit can find an emotion too, so
        // its kind must be tested first.
        const flag = FLAG_EMOTIONS[Number(digit) - 1];
        if (kind === 'MACRO') this.runLine(this.getLine(digit));
        else if (flag !== undefined) sendRequest(PACKET.CZ.REQ_EMOTION, { type: flag });
        else this.frame.onShortCut(command);
    }

    /** Puts a text into the line that is being edited; false when the window shows none. */
    fillMarkedLine(text: string): boolean {
        // The mark picks the field, not the focus, so a line can still be filled after the player
        // has clicked elsewhere.
        const [field] = this.isShown ? this.queryAll<HTMLInputElement>(`.${MARKED}`) : [];
        if (!field) return false;
        field.value = text;
        field.select();
        return true;
    }

    private get lines(): Preferences<Record<string, string>> {
        const defaults = () => Object.fromEntries(DIGITS.map((digit, i) => [`Num_${digit}`, DEFAULT_LINES[i]]));
        // Loaded at the first use and kept, so that edits and runs work on the same object.
        this.storedLines ??= PreferenceStore.get('_MACRO_CMD', defaults(), 1);
        return this.storedLines;
    }

    private getLine(digit: string): string {
        return String(this.lines[`Num_${digit}`] ?? '');
    }

    private runLine(line: string): void {
        if (!line || line === IDLE_LINE) return;
        if (line.startsWith('/')) SlashCommands.processCommand(line.slice(1));
        else ChatBox.onRequestTalk('', line, ChatBox.sendTo);
    }

    private mark(marked: HTMLElement | undefined): void {
        // At most one field bears the mark; undefined takes it from all of them.
        for (const field of this.queryAll('input')) field.classList.toggle(MARKED, field === marked);
    }
}

/** Ten chat lines that are typed once and then sent with a key each. */
export const ShortCuts = UIManager.addComponent(new ShortCutsWindow('ShortCuts', styles, { sheet: phoneStyles }));
