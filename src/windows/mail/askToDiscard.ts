import { UIManager } from '../../ui/window/UIManager';

const QUESTION = 'Another letter is still open. Discard it and begin a new one?';

/** Begins another letter; one that is half written goes only when the player says so. */
export function askToDiscard(isUnsent: boolean, begin: () => void): void {
    if (isUnsent) UIManager.showPromptBox(QUESTION, 'ok', 'cancel', begin);
    else begin();
}
