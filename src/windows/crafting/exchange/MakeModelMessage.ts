import { onSinglePress } from '../../../ui/kit/onSinglePress';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { placeByCenter } from '../placeByCenter';
import { ConvertItems } from './ConvertItems';

const STYLES = ':host { width: 270px; } .panel { flex: none; box-sizing: border-box; height: 114px; padding: 10px; }';
const MARKUP = `<div id="MakeModelMessage" class="ui-window">
    <ui-titlebar buttons="base">Message</ui-titlebar>
    <div class="panel"><ui-text msg="1584">Consumption items are used in the synthesis. Are you sure?</ui-text></div>
    <ui-footer>
        <span class="ui-spacer"></span>
        <ui-button class="ok" picture="btn_ok">OK</ui-button>
        <ui-button class="cancel" picture="btn_cancel">Cancel</ui-button>
    </ui-footer>
</div>`;

class MakeModelMessageWindow extends GUIComponent {
    override render(): string {
        return MARKUP;
    }

    override init(): void {
        // On a phone held sideways, it would otherwise cover the button that was pressed for it, perhaps twice.
        placeByCenter(this.draggable('.titlebar'), 200, 320);
        onSinglePress(this.query('.ok'), () => ConvertItems.validItemSend(true));
        onSinglePress(this.query('.cancel'), () => ConvertItems.validItemSend(false));
    }
}

/** The last question before an exchange. Its Cancel abandons the whole exchange. */
export const MakeModelMessage = UIManager.addComponent(new MakeModelMessageWindow('MakeModelMessage', STYLES));
