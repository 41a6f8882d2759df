import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { ChatType } from '../../../player/chat/lineKinds';
import { Mail } from '../../../windows/mail/Mail/Mail';
import { addPlainMessage } from '../../../windows/mail/mailParts';
import { ReadMail } from '../../../windows/mail/ReadMail';

const { ZC } = PACKET;

const MESSAGES = { SENT: 1031, NOT_SENT: 1032, DELETED: 1038, RECEIVED: 1101, RETURNED: 1176 } as const;
const TAKEN_RESULTS = [0, 2];
/** After this result, the letter may still hold something. */
const PARTLY_TAKEN = 2;

function onSent({ Result }: PacketOf<typeof ZC.MAIL_REQ_SEND>): void {
    const isAwaited = Mail.settleSending();
    if (Result) {
        addChatMessage(MESSAGES.NOT_SENT);
        if (isAwaited) Mail.clearFieldsItemZeny();
    } else {
        addPlainMessage(MESSAGES.SENT);
        if (isAwaited) ReadMail.hide();
    }
}

function onReceived({ MailID, Header, FromName }: PacketOf<typeof ZC.MAIL_RECEIVE>): void {
    if (!MailID) return;
    addChatMessage(MESSAGES.RECEIVED, ChatType.MAIL);
    Mail.mailReceiveUpdate({ MailID, HEADER: Header, FromName, DeleteTime: Date.now() / 1000, isOpen: 0 });
}

function onOpened(mail: PacketOf<typeof ZC.MAIL_REQ_OPEN>): void {
    Mail.parseMailrefreshinbox();
    ReadMail.openEmail(mail);
}

const onGone =
    (message: number) =>
    ({ MailID, Result }: PacketOf<typeof ZC.ACK_MAIL_DELETE>) => {
        if (Result !== 0) {
            ReadMail.settle();
            return;
        }
        if (!MailID) return;
        addPlainMessage(message);
        ReadMail.close(MailID);
        Mail.parseMailrefreshinbox();
    };

function onTaken({ Result }: PacketOf<typeof ZC.MAIL_REQ_GET_ITEM>): void {
    const isCertain = ReadMail.settleTaking();
    const isAwaited = ReadMail.settle();
    if (!TAKEN_RESULTS.includes(Result)) return;
    if (isAwaited && (Result === PARTLY_TAKEN || !isCertain) && ReadMail.isShown) {
        // Until the letter has been read, it counts as full. The server may be silent, and it must not be deleted then.
        ReadMail.readAgain();
        return;
    }
    if (isAwaited) ReadMail.resetItemZeny();
    Mail.parseMailrefreshinbox();
}

/** The classic mail system. */
export const MailHandlers = {
    init(): void {
        hookPackets([
            handle(ZC.MAIL_WINDOWS, ({ Type }) => (Type ? Mail.hide() : Mail.show())),
            handle(ZC.MAIL_REQ_GET_LIST, (answer) => Mail.mailList(answer)),
            handle(ZC.ACK_MAIL_ADD_ITEM, ({ Index, result }) =>
                result ? Mail.refuseAttachment(Index) : Mail.addItemSub(Index),
            ),
            handle(ZC.MAIL_REQ_SEND, onSent),
            handle(ZC.MAIL_RECEIVE, onReceived),
            handle(ZC.MAIL_REQ_OPEN, onOpened),
            handle(ZC.ACK_MAIL_DELETE, onGone(MESSAGES.DELETED)),
            handle(ZC.ACK_MAIL_RETURN, onGone(MESSAGES.RETURNED)),
            handle(ZC.MAIL_REQ_GET_ITEM, onTaken),
        ]);
    },
};
