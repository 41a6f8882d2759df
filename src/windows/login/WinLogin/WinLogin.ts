/*
 * Collects a user id and password, or a recording, and hands them to callbacks that the owner of
 * the window assigns. One class serves all the layouts, which differ in name and markup but need
 * the same selectors. Each time the window is appended, its fields and toggle are set from the
 * stored record. Only connecting writes that record back, and the password is not part of it.
 */
import { KeyState } from '../../../core/input/KeyState';
import { ConfigStore } from '../../../core/state/ConfigStore';
import { PreferenceStore, type Preferences } from '../../../core/state/PreferenceStore';
import { PerfProbe } from '../../../renderer/probes/PerfProbe';
import { consumeKey } from '../../../ui/kit/keys';
import { saveRecord } from '../../../ui/kit/placement';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { UIVersionSelector } from '../../../ui/window/UIVersionSelector';
import { dragByBackground, onPress } from '../loginScreen';
import styles from './WinLogin.css?raw';
import classicMarkup from './WinLogin.html?raw';
import phoneStyles from './WinLogin.phone.css?raw';
import largeMarkup from './WinLoginV2.html?raw';

/** The button for watching a recording. Every layout has it. */
const REPLAY_PICKER = `<button class="replay ui-btn" type="button">Watch a recording</button>
    <input class="replay-file" type="file" accept=".wrf" hidden>`;

type RememberedId = Preferences<{ saveID: boolean; ID: string }>;

/**
 * Until something has been stored, the toggle is on and the id is empty.
 */
const readRememberedId = (): RememberedId => PreferenceStore.get('WinLogin', { saveID: true, ID: '' }, 1);

/**
 * With noopener and noreferrer the new page gets neither a handle on the game's window nor its
 * address as referrer.
 */
function openSignUpPage(): void {
    const address = ConfigStore.get<string>('signUpUrl', '');
    if (address) window.open(address, '_blank', 'noopener,noreferrer');
    else UIManager.showMessageBox('This server has no sign-up page.', 'ok', undefined, true, 'screen');
}

class LoginWindow extends GUIComponent {
    override ignoresBack = true;
    override needFocus = false;
    /**
     * Gets both texts exactly as they stand in the fields, untrimmed and possibly empty, so
     * checking them is up to the receiver.
     */
    onConnectionRequest: (userId: string, password: string) => void = () => {};
    onExitRequest: () => void = () => {};
    /** Called when the player has chosen a recording to watch. */
    onReplayChosen: (file: File) => void = () => {};
    private readonly markup: string;
    /**
     * The toggle as it now looks. It reaches the stored record only through connect, and onAppend
     * overwrites it with the stored value.
     */
    private savesId = true;

    constructor(name: string, markup: string) {
        super(name, styles, { sheet: phoneStyles });
        this.markup = markup;
    }

    private get userField(): HTMLInputElement {
        return this.query('.user');
    }

    private get passwordField(): HTMLInputElement {
        return this.query('.pass');
    }

    override render(): string {
        return this.markup + REPLAY_PICKER;
    }

    override init(): void {
        dragByBackground(this);
        // A press empties the field, so a remembered id need not be deleted by hand before another
        // is typed.
        for (const field of [this.userField, this.passwordField]) {
            onPress(field, () => {
                field.value = '';
                field.focus();
            });
        }
        onPress(this.query('.save'), () => this.setSavesId(!this.savesId));
        this.query('.signup').addEventListener('click', openSignUpPage);
        this.query('.connect').addEventListener('click', () => this.connect());
        this.query('.exit').addEventListener('click', () => this.onExitRequest());
        this.wireReplayPicker();
    }

    /**
     * The placeholder repeats the field's aria-label, and stays empty if the markup gives none.
     */
    override initOnPhone(): void {
        for (const field of [this.userField, this.passwordField]) field.placeholder = field.ariaLabel ?? '';
    }

    override onAppend(): void {
        const { saveID, ID } = readRememberedId();
        this.userField.value = saveID ? ID : '';
        this.passwordField.value = '';
        this.setSavesId(saveID);
        // With a remembered id only the password is left to type, so typing starts there. connect
        // stores an empty id when the toggle is off, which leads to the user field.
        (ID ? this.passwordField : this.userField).focus();
        this.placeOnTop();
        if (PerfProbe.enabled) PerfProbe.loginShown();
    }

    /**
     * The password does not stay in the field of a closed window.
     */
    override onRemove(): void {
        this.passwordField.value = '';
    }

    /**
     * A hidden window leaves every key alone. While it is shown, keys other than these three
     * return true unconsumed, among them the letters typed into the fields.
     */
    override onKeyDown(event: KeyboardEvent): boolean {
        if (!this.isShown) return true;
        if (event.keyCode === KeyState.ENTER) this.connect();
        else if (event.keyCode === KeyState.ESCAPE) this.onExitRequest();
        else if (event.keyCode === KeyState.TAB) this.focusOtherField();
        else return true;
        return consumeKey(event);
    }

    private wireReplayPicker(): void {
        const picker = this.query<HTMLInputElement>('.replay-file');
        this.query('.replay').addEventListener('click', () => picker.click());
        picker.addEventListener('change', () => {
            // The file is taken out first, since emptying the field also empties its file list. A
            // change without a file reports nothing.
            const file = picker.files?.[0];
            // The file field is emptied, because it would not report a second choice of the same file.
            picker.value = '';
            if (file) this.onReplayChosen(file);
        });
    }

    /**
     * Focus is looked up in the window's own root, because the document names only the host
     * element when focus lies inside a shadow root. From the user field it moves to the password,
     * and from anywhere else to the user field. The text there is selected, so typing replaces it.
     */
    private focusOtherField(): void {
        const field = this.getRoot()?.activeElement === this.userField ? this.passwordField : this.userField;
        field.focus();
        field.select();
    }

    /**
     * Keeps the field, the pressed state for assistive technology and the picture in step, so the
     * toggle should be changed only through here.
     */
    private setSavesId(savesId: boolean): void {
        this.savesId = savesId;
        const toggle = this.query('.save');
        toggle.ariaPressed = String(savesId);
        showPicture(toggle, `login_interface/chk_save${savesId ? 'on' : 'off'}.bmp`);
    }

    /**
     * Stores the id before the request goes out, whatever the server answers later. With the
     * toggle off an empty id replaces the earlier one, which is how "miller" is forgotten. Leaving
     * by the exit button or Escape does not come through here and changes nothing stored.
     */
    private connect(): void {
        const userId = this.userField.value;
        saveRecord(Object.assign(readRememberedId(), { saveID: this.savesId, ID: this.savesId ? userId : '' }));
        this.onConnectionRequest(userId, this.passwordField.value);
    }
}

/**
 * Runs for each layout as soon as the module loads, so all the windows exist and are registered
 * whichever one is used.
 */
const createLoginWindow = (name: string, markup: string) => UIManager.addComponent(new LoginWindow(name, markup));

/** The window in which the player enters the user id and the password. */
export const WinLogin = UIVersionSelector.getUIController('WinLogin', {
    default: createLoginWindow('WinLogin', classicMarkup),
    common: {
        20_181_114: createLoginWindow('WinLoginV2', largeMarkup),
        20_221_207: createLoginWindow('WinLoginV3', largeMarkup),
    },
});
