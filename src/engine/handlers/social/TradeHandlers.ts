import { getMessage } from '../../../db/lookups/messages';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { NetworkManager } from '../../../network/NetworkManager';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { ChatType } from '../../../player/chat/lineKinds';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { openUnasked } from '../../../ui/window/layers';
import { UIManager } from '../../../ui/window/UIManager';
import { noteUnseenClosing } from '../../../ui/window/unseenClosing';
import { Trade, type TradedItem } from '../../../windows/social/Trade/Trade';

const { CZ, ZC } = PACKET;

/** Letters that replace the digits 0 to 9 when a character's id is shown. */
const ID_LETTERS = 'HEARTSWYMF';
const ACCEPTED = 3;
const REFUSED = 4;
const FAILED = 1;

const REQUEST_MESSAGE = 93;
const CANCELLED_MESSAGE = 74;
const DONE_MESSAGE = 75;
const FAILED_MESSAGE = 76;

// Messages by the server's result.
const REFUSED_TRADE_MESSAGES: Readonly<Partial<Record<number, number>>> = { 0: 70, 1: 71, 2: 72, 4: 74 };
const REFUSED_ITEM_MESSAGES: Readonly<Partial<Record<number, number>>> = { 1: 73, 2: 74 };

/** Fields that only the second versions of the packets have. */
interface Partner {
    readonly GID?: number;
    readonly level?: number;
}

/** The open question whether to trade. The answer names nobody, so only the last one can be answered. */
let question: GUIComponent | undefined;

const encodeId = (id: number) => String(id).replace(/\d/g, (digit) => ID_LETTERS[Number(digit)]);

function onRequest({ name, GID, level }: Partner & { readonly name: string }): void {
    let text = `(${name}) ${getMessage(REQUEST_MESSAGE)}`;
    if (GID !== undefined && level !== undefined) text += `\nPN: ${encodeId(GID)}${'\xa0'.repeat(5)}Lv.${level}`;
    const answer = (result: number) => () => {
        // A mere request must not change the title of a trade that is already open.
        if (result === ACCEPTED) Trade.title = name;
        sendRequest(CZ.ACK_EXCHANGE_ITEM, { result });
    };
    question?.hide();
    question = UIManager.showInvitation(text, answer(ACCEPTED), answer(REFUSED));
}

function onRequestAnswer({ result, GID, level }: Partner & { readonly result: number }): void {
    const refusal = REFUSED_TRADE_MESSAGES[result];
    if (refusal) addChatMessage(refusal);
    if (result !== ACCEPTED) return;
    if (GID !== undefined && level !== undefined) Trade.title += `  Lv${level} (${encodeId(GID)})`;
    question?.hide();
    Trade.hide();
    // The partner may accept at any moment, and the player may be fighting meanwhile.
    openUnasked(() => Trade.show());
}

function onOfferAnswer({ Index, result }: PacketOf<typeof ZC.ACK_ADD_EXCHANGE_ITEM>): void {
    const refusal = REFUSED_ITEM_MESSAGES[result];
    if (refusal) addChatMessage(refusal);
    Trade.addItemFromInventory(Index, result === 0);
}

function onPartnerOffer(item: TradedItem & { readonly grade?: number }): void {
    Trade.addItem({ ...item, enchantgrade: item.grade });
}

function endTrade(message: number): void {
    addChatMessage(message, message === DONE_MESSAGE ? ChatType.BLUE | ChatType.ANSWER : ChatType.ERROR);
    noteUnseenClosing(Trade);
    Trade.hide();
}

/** The direct trade between two players. */
export const TradeHandlers = {
    init(): void {
        // The server has ended the trade together with the lost connection.
        NetworkManager.onResumed(() => Trade.isShown && endTrade(CANCELLED_MESSAGE));
        hookPackets([
            handle([ZC.REQ_EXCHANGE_ITEM, ZC.REQ_EXCHANGE_ITEM2], onRequest),
            handle([ZC.ACK_EXCHANGE_ITEM, ZC.ACK_EXCHANGE_ITEM2], onRequestAnswer),
            handle(ZC.ACK_ADD_EXCHANGE_ITEM, onOfferAnswer),
            handle([ZC.ADD_EXCHANGE_ITEM, ZC.ADD_EXCHANGE_ITEM2, ZC.ADD_EXCHANGE_ITEM3], onPartnerOffer),
            handle([ZC.ADD_EXCHANGE_ITEM4, ZC.ADD_EXCHANGE_ITEM5], onPartnerOffer),
            handle(ZC.CANCEL_EXCHANGE_ITEM, () => endTrade(CANCELLED_MESSAGE)),
            handle(ZC.CONCLUDE_EXCHANGE_ITEM, ({ who }) => Trade.conclude(who ? 'recv' : 'send')),
            handle(ZC.EXEC_EXCHANGE_ITEM, ({ result }) => endTrade(result === FAILED ? FAILED_MESSAGE : DONE_MESSAGE)),
        ]);
    },
};
