/*
 * Asks for a guild's name and sends it either to create a guild or to disband the player's own.
 * openMode sets the mode, and the mode then decides which parts are visible, what cancel does and
 * which request submit sends. Creating takes two steps, first the panel and then the name box,
 * while disbanding goes straight to the name box. Input that is refused leaves the window open and
 * gives the keyboard back once the message is closed.
 */
import badge from 'lucide-static/icons/shield.svg?raw';
import { getMessage } from '../../../db/lookups/messages';
import { companyRequests, LONGEST_NAME_BYTES } from '../../../player/company/companyRequests';
import { guild } from '../../../player/company/guild';
import { emptyAfterStay } from '../../../ui/kit/emptyAfterStay';
import { Frame } from '../../../ui/kit/Frame';
import { centerWindow } from '../../../ui/kit/placement';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { MouseMode } from '../../../ui/window/windowTypes';
import { labelControls } from '../../kit/labelControls';
import { routeFormKey } from '../routeFormKey';
import styles from './GuildCompanion.css?raw';
import markup from './GuildCompanion.html?raw';
import phoneStyles from './GuildCompanion.phone.css?raw';

/**
 * Each pair is a message number and the text to use if there is no such message.
 */
const MODE_TEXTS = {
    create: { title: [2076, 'Create Guild'], label: [2077, 'Guild Name'] },
    disband: { title: [2088, 'Disband the Guild'], label: [2089, 'Enter Guild Name'] },
} as const;

const CONTROL_LABELS = { '.btn_create': 'Create Guild', '.btn_close, .btn_ok': 'OK', '.btn_cancel': 'Cancel' };

type Mode = keyof typeof MODE_TEXTS;

/** The window that asks for a guild's name, either to found the guild or to confirm that the master disbands it. */
class GuildCompanionWindow extends GUIComponent {
    readonly frame = new Frame(this, { handle: '.companion .titlebar', open: () => this.openCreate() });
    override mouseMode = MouseMode.STOP;
    override needFocus = true;
    override captureKeyEvents = true;

    private mode: Mode = 'create';

    private get field(): HTMLInputElement {
        return this.query<HTMLInputElement>('.guildname');
    }

    override render(): string {
        return markup;
    }

    override init(): void {
        emptyAfterStay(this, '.guildname');
        this.draggable('.namebox .titlebar');
        this.query('.btn_create').addEventListener('click', () => this.askName());
        this.query('.btn_ok').addEventListener('click', () => this.submit());
        this.query('.btn_cancel').addEventListener('click', () => this.cancel());
    }

    override initOnPhone(): void {
        labelControls(this, CONTROL_LABELS);
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        // The first set of keys is for the name field and the second for the rest of the window:
        // Escape in the field cancels the name, elsewhere it closes the window.
        const inField = { enter: () => this.submit(), escape: () => this.cancel() };
        return routeFormKey(this, event, inField, { escape: () => this.frame.close() });
    }

    openCreate(): void {
        this.openMode('create');
    }

    openDisband(): void {
        this.openMode('disband');
    }

    closeDisband(): void {
        // Does nothing in create mode, so the end of a guild does not close a window that is open
        // for founding one.
        if (this.mode === 'disband') this.hide();
    }

    toggleCreate(): void {
        this.frame.toggle();
    }

    openMode(mode: Mode): void {
        const { title, label } = MODE_TEXTS[mode];
        this.mode = mode;
        this.show();
        // The name of a guild to disband may be longer, if it was given in another code page.
        this.field.dataset.maxBytes = mode === 'create' ? String(LONGEST_NAME_BYTES) : '';
        this.query('.namebox .titlebar .text').textContent = getMessage(title[0], title[1]);
        this.query('.label').textContent = getMessage(label[0], label[1]);
        this.query('.companion').hidden = mode === 'disband';
        // The name box is hidden first, so that a box left open from before does not show in
        // create mode; askName then reveals it for disbanding.
        this.query('.namebox').hidden = true;
        if (mode === 'disband') this.askName();
        // Comes last, because the window's size depends on which parts are visible.
        centerWindow(this);
    }

    private askName(): void {
        // The box has to be visible before the focus is set, since a hidden field cannot take it.
        this.query('.namebox').hidden = false;
        this.field.value = '';
        this.field.focus();
    }

    private cancel(): void {
        // In disband mode the name box is all there is, so the whole window closes. In create mode
        // the panel stays.
        if (this.mode === 'disband') this.hide();
        else this.query('.namebox').hidden = true;
    }

    private submit(): void {
        // Spaces at both ends are dropped, so a name of spaces alone counts as empty.
        const name = this.field.value.trim();
        if (!name) {
            this.refuse(getMessage(2080, 'You must enter the name of your guild.'), () => this.field.focus());
        } else if (this.mode === 'create') {
            companyRequests.guild.create(name);
            // The window closes without waiting for the server's answer.
            this.hide();
        } else if (guild.name && name !== guild.name) {
            // Reached only if the guild's name is known and differs from the input, including in
            // upper and lower case. The field is then emptied for another try. If the name is not
            // known, the input is sent as it is.
            this.refuse(getMessage(401, 'You have failed to disband the guild.'), () => this.askName());
        } else {
            // The window stays open after this request; closeDisband can hide it later.
            companyRequests.guild.disband(name, this.queryAll('.btn_ok'));
        }
    }

    private refuse(text: string, onClose: () => void): void {
        // The name field loses the keyboard, because each further Enter in it would open another box.
        this.field.blur();
        UIManager.showMessageBox(text, 'ok', onClose, false, this);
    }
}

export const GuildCompanion = UIManager.addComponent(
    new GuildCompanionWindow('GuildCompanion', styles, { form: 'panel', badge, sheet: phoneStyles }),
);
