import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import { MouseMode } from '../../ui/window/windowTypes';
import { CashShop } from '../shops/CashShop/CashShop';

const { CZ } = PACKET;

/** On an upright phone it stands below the player's card. */
const STYLES = `:host { top: 17px; right: 145px; } @media (width < 544px) { :host { top: 88px; right: 238px; } }
    ui-button { display: block; width: 43px; height: 45px; }`;

class CashShopIconWindow extends GUIComponent {
    override mouseMode = MouseMode.CROSS;
    override needFocus = false;

    override render(): string {
        return '<ui-button class="ui-textbutton" bg="basic_interface/nc_cashshop.bmp">Shop</ui-button>';
    }

    override init(): void {
        const button = this.query('ui-button');
        for (const type of ['mousedown', 'touchstart', 'touchend']) {
            button.addEventListener(type, (event) => event.stopPropagation(), { passive: true });
        }
        button.addEventListener('click', () => this.toggleShop());
    }

    private toggleShop(): void {
        if (CashShop.frame.isShown) CashShop.frame.close();
        else sendRequest(CZ.SE_CASHSHOP_OPEN1);
    }
}

/** The button of the cash shop, which opens with the server's answer. */
export const CashShopIcon = UIManager.addComponent(new CashShopIconWindow('CashShopIcon', STYLES));
