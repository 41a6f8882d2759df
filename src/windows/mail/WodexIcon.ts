import { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import { WODEX_FOLDER } from './mailParts';
import { Wodex } from './Wodex/Wodex';

const STYLES = ':host { top: 20px; right: 200px; } ui-button { display: block; width: 43px; height: 43px; }';

class WodexIconWindow extends GUIComponent {
    override needFocus = false;

    override render(): string {
        return `<ui-button class="ui-textbutton" bg="${WODEX_FOLDER}icon_noti_gotmail.bmp">Mail</ui-button>`;
    }

    override init(): void {
        this.query('ui-button').addEventListener('click', () => Wodex.open());
    }
}

/** The icon that is shown while the server says that there is mail. */
export const WodexIcon = UIManager.addComponent(new WodexIconWindow('WodexIcon', STYLES, { form: 'hud' }));
