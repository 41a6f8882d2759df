import { errorText } from '../core/errorText';
import { LoginEngine } from '../engine/login/LoginEngine';
import { UIManager } from '../ui/window/UIManager';
import { WinLoading } from '../windows/login/WinLoading';
import { WinLogin } from '../windows/login/WinLogin/WinLogin';
import { ReplayPlayer } from './ReplayPlayer';
import { openControls } from './watching/openControls';

function tellFailure(reason: string): void {
    UIManager.showMessageBox(`Could not load the replay file.\n${reason}`, 'ok', undefined, true);
}

/** Plays a file that was picked at the login window. Its end leads back there, and so does every failure. */
export async function watchRecording(file: File): Promise<void> {
    const player = new ReplayPlayer();
    player.onBegun = () => openControls(player, LoginEngine.leaveMap);
    player.onFinished = LoginEngine.leaveMap;
    player.onFailed = (reason) => {
        LoginEngine.leaveMap();
        tellFailure(reason);
    };
    try {
        await player.load(file);
    } catch (error) {
        tellFailure(errorText(error));
        return;
    }
    // The player may have left the login window meanwhile.
    if (!WinLogin.isShown) return;
    WinLogin.hide();
    WinLoading.show();
    player.start();
}
