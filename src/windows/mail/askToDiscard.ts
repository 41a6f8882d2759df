import { UIManager } from '../../ui/window/UIManager';

const QUESTION = 'You have not sent the letter that you are writing. Discard it and begin another?';

/** Begins another letter; one that is half written goes only when the player says so. */
export function askToDiscard(isUnsent: boolean, begin: () => void): void {
    if (isUnsent) UIManager.showPromptBox(QUESTION, 'ok', 'cancel', begin);
    else begin();
}
