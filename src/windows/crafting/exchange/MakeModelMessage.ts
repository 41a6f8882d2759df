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
        placeByCenter(this.draggable('.titlebar'), 200, 200);
        this.query('.ok').addEventListener('click', () => ConvertItems.validItemSend(true));
        this.query('.cancel').addEventListener('click', () => ConvertItems.validItemSend(false));
    }
}

/** The last question before an exchange. Its Cancel abandons the whole exchange. */
export const MakeModelMessage = UIManager.addComponent(new MakeModelMessageWindow('MakeModelMessage', STYLES));
