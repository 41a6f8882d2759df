import { GUIComponent } from '../../window/GUIComponent';
import { getSceneSize } from '../../window/getSceneSize';
import { MouseMode } from '../../window/windowTypes';
import styles from './WinPopup.css?raw';
import markup from './WinPopup.html?raw';

const WIDTH = 280;
const HEIGHT = 120;
/** Above the other windows, and above the layer that an error box lays over them. */
const Z_INDEX = 100;

/** Where a box stands in an area of that size. */
export const popupPosition = ({ width, height }: { width: number; height: number }) => ({
    top: (height - HEIGHT) / 1.5 - HEIGHT,
    left: (width - WIDTH) / 2,
    zIndex: Z_INDEX,
});

class PopupWindow extends GUIComponent {
    override mouseMode = MouseMode.FREEZE;

    override render(): string {
        return markup;
    }

    override init(): void {
        this.ui?.css(popupPosition(getSceneSize()));
    }
}

/** The template of the message, prompt and error boxes. */
export const WinPopup = new PopupWindow('WinPopup', styles);
