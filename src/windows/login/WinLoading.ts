import { getMessage } from '../../db/lookups/messages';
import { WinPopup } from '../../ui/boxes/WinPopup/WinPopup';
import { UIManager } from '../../ui/window/UIManager';
import { placeOnScreen } from './loginScreen';

const MSG_PLEASE_WAIT = 121;

/** The box that is shown while the game waits for a server's answer. */
export const WinLoading = UIManager.addComponent(WinPopup.clone('WinLoading'));

WinLoading.onAppend = () => {
    WinLoading.query('.text').textContent = getMessage(MSG_PLEASE_WAIT);
    placeOnScreen(WinLoading, 280, 120, 1.5);
};
