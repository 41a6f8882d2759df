import { getMessage } from '../../../db/lookups/messages';
import { openBox } from '../../../ui/boxes/WinPopup/openBox';
import { Frame } from '../../../ui/kit/Frame';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import styles from './captcha.css?raw';
import phoneStyles from './captcha.phone.css?raw';

/**
 * The base of all windows for the check against bots: their place, their picture, and typing that runs no shortcuts.
 */
export abstract class CaptchaWindow extends GUIComponent {
    readonly frame = new Frame(this, { defaults: { x: 230, y: 295 }, version: 2 });
    override captureKeyEvents = true;

    private pictureUrl: string | undefined;

    constructor(name: string) {
        super(name, styles, { sheet: phoneStyles });
    }

    override onKeyDown(event: KeyboardEvent): void {
        if (this.isEditableFocused()) event.stopImmediatePropagation();
    }

    /** Shows a BMP file in the window's `.picture`. Undefined empties it. */
    protected setPicture(file: Blob | Uint8Array | undefined): void {
        const box = this.query('.picture');
        box.replaceChildren();
        if (this.pictureUrl) URL.revokeObjectURL(this.pictureUrl);
        this.pictureUrl = undefined;
        if (!file) return;
        // With this type, the browser can read the bytes only as a picture, whatever they are.
        this.pictureUrl = URL.createObjectURL(new Blob([file.slice()], { type: 'image/bmp' }));
        box.append(Object.assign(new Image(), { src: this.pictureUrl, alt: '', draggable: false }));
    }

    protected onClick(selector: string, handle: () => void): void {
        this.query(selector).addEventListener('click', handle);
    }

    /** Opens a message box with a text or a numbered message. */
    protected tell(message: number | string, onClosed?: () => void): GUIComponent {
        const text = typeof message === 'number' ? getMessage(message) : message;
        return openBox('WinMSG', { text, buttons: [['ok', onClosed]], keepsKeys: true, isUncovered: this.isUncovered });
    }
}
