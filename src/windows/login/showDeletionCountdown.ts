import { clock } from '../../core/clock';
import { getMessage } from '../../db/lookups/messages';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { drawProgressBar, PROGRESS_BAR } from '../../renderer/screens/drawProgressBar';
import { UIManager } from '../../ui/window/UIManager';

const SECONDS_LEFT_MESSAGE = 296;
const DURATION_S = 10;
const STEP_MS = 30;
const TEXT_BASELINE = 12;

/**
 * Shows the last seconds in which the player can cancel a character's deletion. Returns a function that closes the box.
 */
export function showDeletionCountdown(onElapsed: () => void, onCancel: () => void): () => void {
    const endTime = clock.now() + DURATION_S * 1000;
    let timer = 0;
    const close = () => {
        TickTimers.clearTimeout(timer);
        box.hide();
    };
    const box = UIManager.showMessageBox('', 'cancel', () => {
        close();
        onCancel();
    });
    const canvas = Object.assign(document.createElement('canvas'), PROGRESS_BAR);
    Object.assign(canvas.style, { display: 'block', margin: '10px 0 0 20px' });
    box.query('.text').after(canvas);

    const update = () => {
        const percent = Math.round(100 - (endTime - clock.now()) / (DURATION_S * 10));
        if (percent >= 100) {
            close();
            onElapsed();
            return;
        }
        const seconds = String(Math.round(DURATION_S * (1 - percent / 100)));
        box.query('.text').textContent = getMessage(SECONDS_LEFT_MESSAGE).replace('%d', seconds);
        drawProgressBar(canvas.getContext('2d')!, percent, TEXT_BASELINE, Math.round);
        timer = TickTimers.setTimeout(update, STEP_MS);
    };
    update();
    return close;
}
