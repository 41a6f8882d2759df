import { UIManager } from '../../ui/window/UIManager';

const QUESTION = 'Another letter is still open. Discard it and begin a new one?';

/** Begins another letter. If the present one is unsent, the player is asked first. */
export function askToDiscard(isUnsent: boolean, begin: () => void): void {
    if (isUnsent) UIManager.showPromptBox(QUESTION, 'ok', 'cancel', begin);
    else begin();
}
