/*
 * Puts a picture and a close button on the page, each of which can be there without the other. The
 * picture joins the page only once its address has been found, while the button appears at once
 * and moves when the picture loads or the window changes size. Both belong to this object:
 * `clearPicture` takes away the picture alone, `clear` takes both. The same button element is used
 * again each time.
 */
import { keepFromMap } from '../../../controls/touch/keepFromMap';
import { listen } from '../../../core/listen';
import { loadInterfacePicture } from '../../../ui/elements/interfacePictures';
import { createButton, createElement } from '../../../ui/kit/createElement';
import { coverLastPress } from '../../../ui/window/coverLastPress';
import { CutIn } from '../../../windows/npcs/CutIn';
import { installSheet } from '../../kit/installSheet';
import { setLabel } from '../../kit/writeChanges';
import type { RewardOverlayView } from './DailyRewardTalk';
import styles from './RewardOverlay.css?raw';

const BUTTON_PX = 52;
const INSET_PX = 8;

/** Shows the server's calendar picture in the middle of the screen, with a button in its corner that closes it. */
export class RewardOverlay implements RewardOverlayView {
    private readonly button: HTMLElement;
    /** The picture that is shown or still loading. */
    private picture: HTMLImageElement | undefined;

    constructor(onClose: () => void) {
        installSheet(document, 'mobile-daily-reward-style', styles);
        this.button = keepFromMap(createButton('×', onClose, { id: 'mobile-daily-reward-close' }));
        setLabel(this.button, 'Close Daily Login Rewards');
        // Keeps moves and cancelled touches that begin on the button from reaching listeners
        // further up the page.
        for (const type of ['pointermove', 'pointercancel', 'touchmove', 'touchcancel']) {
            listen(this.button, type, (event) => event.stopPropagation(), { passive: true });
        }
        listen(window, 'resize', () => this.placeButton());
    }

    showPicture(imageName: string): void {
        const picture = createElement('img', { id: 'cutin', className: 'mobile-daily-reward-image' });
        Object.assign(picture, { alt: 'Daily Login Rewards calendar', decoding: 'async' });
        picture.onload = () => this.placeButton();
        // Set before the loading starts, because the callback compares against it.
        this.picture = picture;
        loadInterfacePicture(`illust/${/\.bmp$/i.test(imageName) ? imageName : `${imageName}.bmp`}`, (address) => {
            // The picture may have been cleared or replaced by a newer one while its address was
            // being looked up. A late answer must not bring it back.
            if (this.picture !== picture) return;
            CutIn.remove();
            picture.src = address;
            document.body.append(picture);
            this.placeButton();
        });
        this.showCloseButton();
    }

    showCloseButton(): void {
        if (this.button.isConnected) return;
        document.body.append(this.button);
        this.placeButton();
    }

    clearPicture(): void {
        this.picture?.remove();
        this.picture = undefined;
    }

    clear(): void {
        this.clearPicture();
        coverLastPress(this.button);
        this.button.remove();
    }

    private placeButton(): void {
        const { button } = this;
        if (!button.isConnected) return;
        // The width is 0 while the button has no layout, so the constant stands in for it.
        const side = button.offsetWidth || BUTTON_PX;
        const box = this.picture?.getBoundingClientRect();
        // A picture that is missing or has no size yet gives no corner, so the button goes to the
        // top right of the window instead.
        const right = box?.width ? box.right : window.innerWidth - INSET_PX;
        const top = box?.height ? box.top : INSET_PX;
        // Keeps the button within the window by the inset. With a button of 52 in a window 360
        // wide, a picture ending at 400 asks for 400 - 52 - 8 = 340 and gets 360 - 52 - 8 = 300.
        const onScreen = (place: number, room: number) => Math.max(INSET_PX, Math.min(place, room - side - INSET_PX));
        button.style.left = `${onScreen(right - side - INSET_PX, window.innerWidth)}px`;
        button.style.top = `${onScreen(top + INSET_PX, window.innerHeight)}px`;
    }
}
