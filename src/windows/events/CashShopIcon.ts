import { UIManager } from '../../ui/window/UIManager';
import { CashShop } from '../shops/CashShop/CashShop';
import { PageIcon } from './PageIcon';

/** On an upright phone, the button stands below the player's card. */
const STYLES = `:host { top: 17px; right: 145px; } @media (width < 544px) { :host { top: 88px; right: 238px; } }
    ui-button { display: block; width: 43px; height: 45px; }`;

/** The button of the cash shop, which opens with the server's answer. */
export const CashShopIcon = UIManager.addComponent(
    new PageIcon('CashShopIcon', {
        label: 'Shop',
        picture: 'nc_cashshop',
        styles: STYLES,
        onClick: () => CashShop.frame.toggle(),
    }),
);
