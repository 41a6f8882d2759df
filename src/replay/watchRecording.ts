import { after } from '../core/after';
import { errorText } from '../core/errorText';
import { LoginEngine } from '../engine/login/LoginEngine';
import { UIManager } from '../ui/window/UIManager';
import { WinLoading } from '../windows/login/WinLoading';
import { WinLogin } from '../windows/login/WinLogin/WinLogin';
import { ReplayPlayer } from './ReplayPlayer';
import { openControls } from './watching/openControls';

const tell = (text: string) => UIManager.showMessageBox(text, 'ok', undefined, true);

/** Shows that the game is at work. The page draws nothing while it reads a recording, so the box must be drawn before. */
async function showLoading(): Promise<void> {
    WinLoading.show();
    WinLoading.query('.text').textContent = 'Loading…';
    await new Promise((resolve) => requestAnimationFrame(() => after(0, () => resolve(undefined))));
}

function tellFailure(reason: string): void {
    tell(`Could not load the replay file.\n${reason}`);
}

/** Plays a file that was picked at the login window. Its end leads back there, and so does every failure. */
export async function watchRecording(file: File): Promise<void> {
    const player = new ReplayPlayer();
    player.onBegun = () => openControls(player, LoginEngine.leaveMap);
    player.onFinished = (isCutShort) => {
        LoginEngine.leaveMap();
        if (isCutShort) tell('The rest of the recording is missing: the file is cut short.');
    };
    player.onFailed = (reason) => {
        LoginEngine.leaveMap();
        tellFailure(reason);
    };
    await showLoading();
    try {
        await player.load(file);
    } catch (error) {
        if (WinLogin.isShown) WinLoading.hide();
        tellFailure(errorText(error));
        return;
    }
    // The player may have left the login window meanwhile.
    if (!WinLogin.isShown) return;
    WinLogin.hide();
    player.start();
}
