/*
 * Defines the packets of the mailbox, the auction and the bank. Requests in `CZ` are lists of
 * fields written in order, and replies in `ZC` read the same way from a `PacketReader`. Small
 * readers are shared wherever packets agree byte for byte, so a change to one of them affects
 * several packets, whose fixed sizes must still fit. No layout in the replies asks for the client
 * date: their item ids have two bytes throughout.
 */
import { readSlot16 } from '../items/itemRecords';
import { i16, i32, knownName, str, text, u8, u16, u32 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { type Incoming, reply } from '../layout/reply';
import { datedRequest, request } from '../layout/request';

const ALSO_INCOMING = { alsoIncoming: true };

/**
 * A mail takes 4 + 40 + 1 + 24 + 4 = 73 bytes. The list is read by the bytes that are there, and
 * `MailNumber` is just passed on.
 */
const MAIL = record((r) => ({
    MailID: r.u32(),
    HEADER: r.str(40),
    isOpen: r.i8(),
    FromName: r.str(24),
    DeleteTime: r.i32(),
}));

/**
 * These 11 bytes, three flags or levels and four card slots of two bytes, lie in the middle of an
 * auction item and of an opened mail. The spread therefore has to stay at its place between the
 * other fields.
 */
const readItemState = (r: PacketReader) => ({
    IsIdentified: r.u8(),
    IsDamaged: r.u8(),
    RefiningLevel: r.u8(),
    slot: readSlot16(r),
});

/**
 * An auction item takes 83 bytes. A wrong width would shift not just the fields after it but also
 * the items that follow in the list.
 */
const AUCTION_ITEM = record((r) => ({
    AuctionID: r.u32(),
    SellerName: r.str(24),
    ITID: r.u16(),
    Type: r.i32(),
    count: r.i16(),
    ...readItemState(r),
    NowPrice: r.i32(),
    MaxPrice: r.i32(),
    BuyerName: r.str(24),
    DeleteTime: r.i32(),
}));

/**
 * Serves the mail and the auction alike: 2 + 2 + 1 = 5 bytes with the id.
 */
const readAddedItem = (r: PacketReader) => ({ Index: r.i16(), result: r.u8() });
/**
 * For results of one signed byte. The answers to deleting and returning a mail and to stopping a
 * sale have two bytes and read them on their own.
 */
const readResult = (r: PacketReader) => ({ Result: r.i8() });
const readBankNotice = (r: PacketReader) => ({ unknown: r.u16() });
/**
 * Deposits and withdrawals are answered in the same form, 2 + 2 + 3 × 4 = 16 bytes with the id.
 */
const readTransfer = (r: PacketReader) => ({ reason: r.i16(), money: r.i32(), money2: r.i32(), zeny: r.i32() });

/**
 * Takes 1 + 3 × 2 = 7 bytes, which gives the size of 9 below together with the id.
 */
const readRemovedItem = (r: PacketReader) => ({
    success: r.i8(),
    index: r.u16(),
    amount: r.u16(),
    weight_: r.i16(),
});

/** The protocol lists this packet without an id, so the client never receives it. */
const ACK_REMOVE_ITEM_MAIL: Incoming<ReturnType<typeof readRemovedItem>> = { name: '', size: 9, read: readRemovedItem };

/**
 * `MAIL_SEND` ends in a text of any length, so the packet also contains its own length, which is
 * worked out when it is sent. `msg_len` is a separate field that the caller must set.
 * `MAIL_ADD_ITEM` names no id here because it depends on the client date.
 */
export const CZ = {
    MAIL_GET_LIST: request(0x023f, {}),
    MAIL_OPEN: request(0x0241, { MailID: i32 }),
    MAIL_DELETE: request(0x0243, { MailID: i32 }),
    MAIL_GET_ITEM: request(0x0244, { MailID: i32 }),
    MAIL_RESET_ITEM: request(0x0246, {
        Type: i16, // 0: the item and the zeny, 1: the item, 2: the zeny
    }),
    MAIL_ADD_ITEM: datedRequest({
        index: i16, // 0 for zeny
        count: i32,
    }),
    MAIL_SEND: request(0x0248, { ReceiveName: knownName(), Header: str(40), msg_len: u8, msg: text }),
    REQ_MAIL_RETURN: request(0x0273, { MailID: i32, ReceiveName: knownName() }),
    REQ_OPEN_WRITE_MAIL: request(0x0064, { receiver: knownName() }),

    AUCTION_CREATE: request(0x024b, { Type: i16 }),
    AUCTION_ADD_ITEM: request(0x024c, { index: i16, count: i32 }),
    AUCTION_ADD: request(0x024d, { NowMoney: u32, MaxMoney: u32, DeleteHour: i16 }),
    AUCTION_ADD_CANCEL: request(0x024e, { AuctionID: u32 }),
    AUCTION_BUY: request(0x024f, { AuctionID: u32, Money: u32 }),
    AUCTION_ITEM_SEARCH: request(0x0251, { Type: i16, AuctionID: u32, Name: str(24), Page: u16 }),
    AUCTION_REQ_MY_INFO: request(0x025c, { Type: i16 }),
    AUCTION_REQ_MY_SELL_STOP: request(0x025d, { AuctionID: u32 }),

    REQ_BANK_OPEN: request(0x09b6, { AID: u32 }, ALSO_INCOMING),
    REQ_BANK_CLOSE: request(0x09b8, { AID: u32 }, ALSO_INCOMING),
    REQ_BANKING_CHECK: request(0x09ab, { AID: u32 }, ALSO_INCOMING),
    REQ_BANKING_DEPOSIT: request(0x09a7, { AID: i32, money: i32 }, ALSO_INCOMING),
    REQ_BANKING_WITHDRAW: request(0x09a9, { AID: i32, money: i32 }, ALSO_INCOMING),
};

/**
 * In `MAIL_REQ_OPEN` the text comes last and takes what is left of the packet, so `msg_len` is
 * returned but doesn't limit it. A field added after the text would find no bytes.
 */
export const ZC = {
    MAIL_WINDOWS: reply(0x0260, 6, (r) => ({ Type: r.i32() })),
    MAIL_REQ_GET_LIST: reply(0x0240, -1, (r) => ({ MailNumber: r.i32(), mailList: r.list(MAIL) })),
    MAIL_REQ_OPEN: reply(0x0242, -1, (r) => ({
        MailID: r.i32(),
        Header: r.str(40),
        FromName: r.str(24),
        DeleteTime: r.i32(),
        Money: r.u32(),
        count: r.i32(),
        ITID: r.u16(),
        Type: r.u16(),
        ...readItemState(r),
        msg_len: r.u8(),
        msg: r.text(),
    })),
    MAIL_REQ_GET_ITEM: reply(0x0245, 3, readResult),
    MAIL_REQ_SEND: reply(0x0249, 3, readResult),
    MAIL_RECEIVE: reply(0x024a, 70, (r) => ({ MailID: r.u32(), Header: r.str(40), FromName: r.str(24) })),
    ACK_MAIL_ADD_ITEM: reply(0x0255, 5, readAddedItem),
    ACK_MAIL_DELETE: reply(0x0257, 8, (r) => ({ MailID: r.i32(), Result: r.u16() })),
    ACK_MAIL_RETURN: reply(0x0274, 8, (r) => ({ MailID: r.i32(), Result: r.i16() })),
    ACK_REMOVE_ITEM_MAIL,

    AUCTION_RESULT: reply(0x0250, 3, readResult),
    AUCTION_ITEM_REQ_SEARCH: reply(0x0252, -1, (r) => ({
        MaxPage: r.i32(),
        Number: r.i32(),
        auctionItemList: r.list(AUCTION_ITEM),
    })),
    ACK_AUCTION_ADD_ITEM: reply(0x0256, 5, readAddedItem),
    AUCTION_ACK_MY_SELL_STOP: reply(0x025e, 4, (r) => ({ Result: r.i16() })),
    AUCTION_WINDOWS: reply(0x025f, 6, (r) => ({ Type: r.i32() })),

    ACK_OPEN_BANKING: reply(0x09b7, 4, readBankNotice),
    ACK_CLOSE_BANKING: reply(0x09b9, 4, readBankNotice),
    BANKING_CHECK: reply(0x09a6, 12, (r) => ({ money: r.i32(), reason: r.i16() })),
    ACK_BANKING_DEPOSIT: reply(0x09a8, 16, readTransfer),
    ACK_BANKING_WITHDRAW: reply(0x09aa, 16, readTransfer),
};
