import { Session } from '../../../core/state/Session';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { addPlainMessage } from '../../../windows/mail/mailParts';
import { ReadWodex } from '../../../windows/mail/ReadWodex';
import { Wodex } from '../../../windows/mail/Wodex/Wodex';
import { WodexIcon } from '../../../windows/mail/WodexIcon';
import { WriteWodex } from '../../../windows/mail/WriteWodex';
import { withGrades } from '../shops/storeLists';

const { ZC } = PACKET;

const MESSAGES = {
    DELETED: 1038,
    SENT: 2587,
    ITEMS_MOVED: 2588,
    ITEMS_NOT_MOVED: 2589,
    ZENY_TAKEN: 2591,
    ATTACHED: 2594,
    NOT_SENT: 2597,
    NO_SUCH_RECEIVER: 2615,
} as const;

/** Messages by the answer's result; every other result is a success. */
type Refusals = Readonly<Partial<Record<number, number>>>;
const ZENY_REFUSALS: Refusals = { 1: 2592, 2: 2593 };
const ITEM_REFUSALS: Refusals = { 1: MESSAGES.ITEMS_NOT_MOVED, 2: 2590 };

function onMailNotice({ show }: PacketOf<typeof ZC.WODEX_ICON>): void {
    Session.hasMail = show !== 0;
    if (Session.hasMail) WodexIcon.show();
    else WodexIcon.hide();
}

function onRead(letter: PacketOf<typeof ZC.ACK_READ_WODEX | typeof ZC.ACK_READ_WODEX2>): void {
    ReadWodex.initData({ ...letter, ItemList: withGrades(letter.ItemList) });
    Wodex.markRead(letter.MailID);
}

/** Handles an answer about taken items. "Take all" also brings answers about mails that are not open. */
const onTaken =
    (errand: 'zeny' | 'items', refusals: Refusals, takenMessage: number, clear: () => void) =>
    ({ MailID, result }: PacketOf<typeof ZC.ACK_ZENY_FROM_WODEX>) => {
        const refusal = refusals[result];
        Wodex.settle(errand, MailID, refusal === undefined);
        if (MailID === ReadWodex.MailID) ReadWodex.settleTaking();
        addPlainMessage(refusal ?? takenMessage);
        if (refusal === undefined && MailID === ReadWodex.MailID) clear();
    };

function onWriteOpened(answer: PacketOf<typeof ZC.ACK_OPEN_WRITE_WODEX>): void {
    WriteWodex.initData(answer);
}

function onItemAdded(answer: PacketOf<typeof ZC.ACK_ADD_ITEM_WODEX | typeof ZC.ACK_ADD_ITEM_WODEX2>): void {
    addPlainMessage(answer.result ? MESSAGES.ITEMS_NOT_MOVED : MESSAGES.ATTACHED);
    if (!answer.result) WriteWodex.addItem(withGrades([answer])[0]);
}

/** Handles the removal of an item. In this answer alone, 0 means a failure. */
function onItemRemoved({ result, index, count, weight }: PacketOf<typeof ZC.ACK_REMOVE_WODEX_ITEM>): void {
    addPlainMessage(result ? MESSAGES.ITEMS_MOVED : MESSAGES.ITEMS_NOT_MOVED);
    if (result) WriteWodex.removeItem(index, count, weight);
}

function onReceiverChecked(
    answer: PacketOf<typeof ZC.CHECK_RECEIVE_CHARACTER_NAME | typeof ZC.CHECK_RECEIVE_CHARACTER_NAME2>,
): void {
    const isForThisLetter = WriteWodex.settleCheck();
    if (answer.CharID <= 0) addPlainMessage(MESSAGES.NO_SUCH_RECEIVER);
    else if (isForThisLetter) WriteWodex.characterInfo(answer);
}

function onSent({ result }: PacketOf<typeof ZC.ACK_SEND_WODEX>): void {
    addPlainMessage(result ? MESSAGES.NOT_SENT : MESSAGES.SENT);
    if (!WriteWodex.settleSending()) return;
    if (result) WriteWodex.keepRefused();
    WriteWodex.close();
}

function onDeleted({ openType, MailID }: PacketOf<typeof ZC.ACK_DELETE_WODEX>): void {
    addPlainMessage(MESSAGES.DELETED);
    Wodex.settle('deletion', MailID, true);
    Wodex.updateDeletedMailContent(openType, MailID);
    // The player may have opened another mail meanwhile.
    if (MailID === ReadWodex.MailID) ReadWodex.close();
}

/** The newer mail system. */
export const WodexHandlers = {
    init(): void {
        hookPackets([
            handle(ZC.WODEX_ICON, onMailNotice),
            handle([ZC.ACK_WODEX_LIST, ZC.ACK_WODEX_LIST2, ZC.ACK_WODEX_LIST3, ZC.ACK_WODEX_LIST4], (answer) =>
                Wodex.initData(answer),
            ),
            handle(ZC.ACK_FAILED_ALL_WODEX_LIST, () => Wodex.getListFailed()),
            handle([ZC.ACK_READ_WODEX, ZC.ACK_READ_WODEX2], onRead),
            handle(
                ZC.ACK_ZENY_FROM_WODEX,
                onTaken('zeny', ZENY_REFUSALS, MESSAGES.ZENY_TAKEN, () => ReadWodex.clearZeny()),
            ),
            handle(
                ZC.ACK_ITEM_FROM_WODEX,
                onTaken('items', ITEM_REFUSALS, MESSAGES.ITEMS_MOVED, () => ReadWodex.clearItemList()),
            ),
            handle(ZC.ACK_OPEN_WRITE_WODEX, onWriteOpened),
            handle([ZC.ACK_ADD_ITEM_WODEX, ZC.ACK_ADD_ITEM_WODEX2], onItemAdded),
            handle(ZC.ACK_REMOVE_WODEX_ITEM, onItemRemoved),
            handle(ZC.ACK_SEND_WODEX, onSent),
            handle(ZC.ACK_DELETE_WODEX, onDeleted),
            handle([ZC.CHECK_RECEIVE_CHARACTER_NAME, ZC.CHECK_RECEIVE_CHARACTER_NAME2], onReceiverChecked),
        ]);
    },
};
