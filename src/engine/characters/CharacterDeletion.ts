import { Disposables } from '../../core/Disposables';
import { hasFeature } from '../../core/state/features';
import { getMessage } from '../../db/lookups/messages';
import { handle, hookPackets } from '../../network/hookPackets';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { InputBox } from '../../ui/boxes/InputBox/InputBox';
import { addPopupOverlay, UIManager } from '../../ui/window/UIManager';
import { CharSelect } from '../../windows/login/CharSelect/CharSelect';
import { showDeletionCountdown } from '../../windows/login/showDeletionCountdown';

const CONFIRMATION_MESSAGE = 19;
/** The player types four digits for the year of birth. The server's dates lack the first two. */
const CENTURY_DIGITS = 2;

/** The answers to a deletion that the character select understands. */
const ANSWER = { CANCELLED: -2, FAILED: 0, DELETED: 1 } as const;

function sendDeletion(GID: number, key: string): void {
    sendRequest(PACKET.CH.DELETE_CHAR, { GID, key, Birth: key.slice(CENTURY_DIGITS) });
}

/**
 * Asks whether to delete the character, and then for the e-mail address or birth date. Older clients also wait ten
 * seconds, in which the player can cancel.
 */
function ask(GID: number): () => void {
    const owned = new Disposables();
    const cover = () => {
        const overlay = addPopupOverlay();
        owned.add(() => overlay.remove());
        return overlay;
    };

    const cancel = () => {
        owned.dispose();
        CharSelect.deleteAnswer(ANSWER.CANCELLED);
    };
    const confirm = (key: string) => {
        const send = () => {
            owned.dispose();
            sendDeletion(GID, key);
        };
        if (hasFeature('promptDeletion')) send();
        else owned.add(showDeletionCountdown(send, cancel));
    };
    const askForKey = () => {
        // The question stays visible but can't be used.
        question.show();
        cover().addEventListener('click', cancel);
        InputBox.show();
        InputBox.setType(hasFeature('deletionReservation') ? 'birthdate' : 'mail');
        InputBox.onLeave = cancel;
        owned.add(() => InputBox.hide());
        InputBox.onSubmitRequest = (key) => {
            owned.dispose();
            if (key === '') {
                cancel();
                return;
            }
            cover();
            confirm(String(key));
        };
    };
    cover();
    const text = getMessage(CONFIRMATION_MESSAGE);
    const question = UIManager.showPromptBox(text, 'ok', 'cancel', askForKey, cancel);
    owned.add(() => question.hide());
    return () => owned.dispose();
}

export const CharacterDeletion = {
    /** Asks the player to confirm the deletion. Returns a function that closes the windows with these questions. */
    ask,

    hookReplies(): void {
        const { HC } = PACKET;
        hookPackets([
            handle(HC.DELETE_CHAR3_RESERVED, (answer) => CharSelect.reqdeleteAnswer(answer)),
            handle(HC.DELETE_CHAR3, ({ Result, GID }) => CharSelect.deleteAnswer(Result, GID)),
            handle(HC.ACCEPT_DELETECHAR, () => CharSelect.acceptDeletion()),
            // A refusal with the code 1 gets another code, because the character select would read 1 as a success.
            handle(HC.REFUSE_DELETECHAR, ({ ErrorCode }) =>
                CharSelect.deleteAnswer(ErrorCode === ANSWER.DELETED ? ANSWER.FAILED : ErrorCode),
            ),
        ]);
    },
};
