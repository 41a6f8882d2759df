import { GUIComponent } from '../../window/GUIComponent';
import { MouseMode } from '../../window/windowTypes';
import styles from './WinPopup.css?raw';
import markup from './WinPopup.html?raw';
import phoneStyles from './WinPopup.phone.css?raw';

const WIDTH = 280;
const HEIGHT = 120;

/** The position of a box on a screen of this size. */
export const popupPosition = ({ width, height }: { width: number; height: number }) => ({
    top: Math.max((height - HEIGHT) / 1.5 - HEIGHT, 0),
    left: (width - WIDTH) / 2,
});

class PopupWindow extends GUIComponent {
    override mouseMode = MouseMode.FREEZE;

    override render(): string {
        return markup;
    }

    override placeRule = { at: popupPosition };
}

/** The template of the message, prompt and error boxes. */
export const WinPopup = new PopupWindow('WinPopup', styles, { sheet: phoneStyles, form: 'own' });
