import { KeyState } from '../../../core/input/KeyState';
import { getMessage } from '../../../db/lookups/messages';
import { Frame } from '../../../ui/kit/Frame';
import { consumeKey } from '../../../ui/kit/keys';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import type { PlaceRule } from '../../../ui/window/holdPlace';
import { UIManager } from '../../../ui/window/UIManager';

const STYLES = ':host { width: 270px; } .message { min-height: 36px; padding: 10px; }';
const MARKUP = `<div class="ui-window">
    <ui-titlebar buttons="base">Message</ui-titlebar>
    <div class="message"></div>
    <ui-footer>
        <span class="ui-spacer"></span>
        <ui-button class="ok" picture="btn_ok" data-close>OK</ui-button>
    </ui-footer>
</div>`;

class VendingMessageWindow extends GUIComponent {
    readonly frame = new Frame(this);
    override placeRule: PlaceRule = {
        at: ({ width, height }) => ({ top: (height - 200) / 2, left: (width - 200) / 2 }),
    };

    override render(): string {
        return MARKUP;
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        if (event.keyCode !== KeyState.ENTER || !this.isShown) return this.frame.onKeyDown(event);
        this.hide();
        return consumeKey(event);
    }

    setInit(messageId: number): void {
        this.query('.message').textContent = getMessage(messageId);
        this.show();
    }
}

/** The box that says why the new shop refuses something. */
export const VendingModelMessage = UIManager.addComponent(new VendingMessageWindow('VendingModelMessage', STYLES));
