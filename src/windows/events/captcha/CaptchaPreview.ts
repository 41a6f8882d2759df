/*
 * Shows one picture in a titled window, handing the bytes it receives to the base class.
 */
import { UIManager } from '../../../ui/window/UIManager';
import { CaptchaWindow } from './CaptchaWindow';

class CaptchaPreviewWindow extends CaptchaWindow {
    override render(): string {
        return `<div class="ui-window"><ui-titlebar>Captcha Preview</ui-titlebar>
            <div class="panel"><div class="picture"></div></div></div>`;
    }

    /**
     * Emptying the picture also revokes its object URL, which would otherwise keep the bytes in
     * memory after removal.
     */
    override onRemove(): void {
        this.setPicture(undefined);
    }

    setImage(bytes: Uint8Array): void {
        this.setPicture(bytes);
    }
}

/** A registered captcha, for the game master who has asked for it. */
export const CaptchaPreview = UIManager.addComponent(new CaptchaPreviewWindow('CaptchaPreview'));
