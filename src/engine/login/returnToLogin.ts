import { after } from '../../core/after';
import { spans } from '../../core/state/spans';
import { NetworkManager } from '../../network/NetworkManager';
import { UIManager } from '../../ui/window/UIManager';
import { WinLogin } from '../../windows/login/WinLogin/WinLogin';
import { leaveAccount } from '../leaveAccount';
import { mapWindows } from '../map/mapWindows';

/**
 * Delay before the game prepares the next screens. The login window appears first, and the work runs while the player
 * types.
 */
const PREPARING_DELAY_MS = 300;

/**
 * Shows the login window in place of all others, once no account is in use. What its buttons do has been set by the
 * login engine.
 */
export function showLoginWindow(): void {
    UIManager.removeComponents();
    WinLogin.show();
    after(PREPARING_DELAY_MS, spans.account.bind(mapWindows.prepareAhead));
}

/** Returns to the login window from the character screens, the list of worlds or a failed connection. */
export function returnToLogin(): void {
    leaveAccount();
    showLoginWindow();
    NetworkManager.close();
}
