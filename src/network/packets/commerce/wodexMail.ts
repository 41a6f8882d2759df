/*
 * Describes the packets of the mailbox: listing and reading mails, taking their contents, and
 * writing new ones. Small readers and field groups are shared between packet versions, which
 * mostly differ in where a field stands. Mails and texts vary in length, so a reader must consume
 * exactly its own bytes for the next one to start in the right place. CZ holds the requests and ZC
 * the replies.
 */
import { gradedSize, hasGrade, readOptions, readSlot } from '../items/itemRecords';
import { i16, knownName, text, u8, u16, u32, u64 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { datedRequest, request } from '../layout/request';

/**
 * Option for the requests here that have a fixed id; the two dated ones go without it.
 */
const ALSO_INCOMING = { alsoIncoming: true };

/**
 * The length must be read before the object is built, because it decides how many bytes the title
 * takes.
 */
const readTitle = (r: PacketReader) => {
    const Titlelength = r.i16();
    return { Titlelength, title: r.str(Titlelength) };
};

/**
 * An entry of the older lists. It has no tab of its own, and its length depends on the title, so
 * entries can be found only by reading them in turn.
 */
const MAIL = record((r) => ({
    MailID: r.u64(),
    Isread: r.u8(),
    type: r.u8(),
    SenderName: r.str(24),
    regDateTime: r.u32(),
    expireDateTime: r.u32(),
    ...readTitle(r),
}));

/**
 * Entry of the newer lists, which can mix tabs: each mail starts with its own, and there is no
 * registration time.
 */
const readMail3 = (r: PacketReader) => ({
    openType: r.u8(),
    MailID: r.u64(),
    Isread: r.u8(),
    type: r.u8(),
    SenderName: r.str(24),
    expireDateTime: r.u32(),
    ...readTitle(r),
});

const MAIL3 = record(readMail3);
/**
 * The four extra bytes come after the title. Left unread, they would be taken for the start of the
 * next mail.
 */
const MAIL4 = record((r) => ({ ...readMail3(r), unknown: r.u32() }));

/** Reads a list of mails, which all belong to the tab that the packet names. */
function readMailList(r: PacketReader) {
    const openType = r.u8();
    const count = r.u8();
    const IsEnd = r.u8();
    // Copies the tab from the header into each mail, so that users find openType in the same place
    // as in the newer lists.
    const MailList = r.times(count, MAIL).map((mail) => ({ openType, ...mail }));
    return { openType, count, IsEnd, MailList };
}

/**
 * Has 59 bytes once ids are four bytes wide, with the refining level before the slot.
 */
const ATTACHED_ITEM = record((r) => ({
    count: r.u16(),
    ITID: r.itemId(),
    IsIdentified: r.u8(),
    IsDamaged: r.u8(),
    RefiningLevel: r.u8(),
    slot: readSlot(r),
    location: r.i32(),
    type: r.u8(),
    viewSprite: r.u16(),
    bindOnEquipType: r.u16(),
    Options: readOptions(r),
}));

/**
 * Here the refining level follows the options, and a grade may come last. Whether it does is asked
 * of hasGrade, not of the remaining bytes, because in a list those may belong to the next
 * attachment.
 */
const ATTACHED_ITEM2 = record((r) => ({
    count: r.u16(),
    ITID: r.itemId(),
    IsIdentified: r.u8(),
    IsDamaged: r.u8(),
    slot: readSlot(r),
    location: r.i32(),
    type: r.u8(),
    viewSprite: r.u16(),
    bindOnEquipType: r.u16(),
    Options: readOptions(r),
    RefiningLevel: r.u8(),
    ...(hasGrade() && { grade: r.u8() }),
}));

/**
 * Reads the part that both versions of an opened mail share. The number of attachments precedes
 * the text, so the whole head is read first, and the reader then stands at the first attachment.
 */
function readMailText(r: PacketReader) {
    const head = {
        openType: r.u8(),
        MailID: r.u64(),
        TextcontentsLength: r.i16(),
        zeny: r.u64(),
        ItemCnt: r.u8(),
    };
    return { ...head, Textcontent: r.str(head.TextcontentsLength) };
}

const readTaken = (r: PacketReader) => ({ MailID: r.u64(), openType: r.u8(), result: r.u8() });
const readReceiver = (r: PacketReader) => ({ CharID: r.u32(), Job: r.u16(), level: r.u16() });

/**
 * The two replies about an added attachment differ in where the refining level stands, so their
 * common fields are split in two: one reads it between head and tail, the other after the tail.
 */
const readAddedHead = (r: PacketReader) => ({
    result: r.u8(),
    index: r.i16(),
    count: r.i16(),
    ITID: r.itemId(),
    type: r.u8(),
    IsIdentified: r.u8(),
    IsDamaged: r.u8(),
});

const readAddedTail = (r: PacketReader) => ({
    slot: readSlot(r),
    Options: readOptions(r),
    weight: r.i16(),
    favorite: r.u8(),
    location: r.u32(),
});

/**
 * The same two fields as tabOfMail in the opposite order. Both take 9 bytes, so a mix-up would not
 * show in the size; taking zeny or items needs the id first.
 */
const mailOfTab = { openType: u8, MailID: u64 };
const tabOfMail = { MailID: u64, openType: u8 };
const allMail = { MailID: u64, MailReturnID: u64, MailAccountID: u64 };
const attachment = { index: i16, count: i16 };

/** A mail's title and body. Each ends with a zero byte, which its length counts. */
const letter = {
    receiver: knownName(),
    sender: knownName(),
    zeny: u64,
    Titlelength: u16,
    Bodylength: u16,
    CharID: u32,
    title: text,
    body: text,
};

/**
 * In CHECK_RECEIVE_CHARACTER_NAME the field unknown starts as 1 instead of the usual value of a
 * u8. REQ_SEND_WODEX does not work out its text lengths: the caller sets Titlelength and
 * Bodylength, counted in bytes.
 */
export const CZ = {
    OPEN_WODEXBOX: request(0x09e8, mailOfTab, ALSO_INCOMING),
    CLOSE_WODEXBOX: request(0x09e9, {}, ALSO_INCOMING),
    REQ_READ_WODEX: request(0x09ea, mailOfTab, ALSO_INCOMING),
    REQ_NEXT_WODEX: request(0x09ee, mailOfTab, ALSO_INCOMING),
    REQ_REFRESH_WODEX: request(0x09ef, mailOfTab, ALSO_INCOMING),
    REQ_ZENY_FROM_WODEX: request(0x09f1, tabOfMail, ALSO_INCOMING),
    REQ_ITEM_FROM_WODEX: request(0x09f3, tabOfMail, ALSO_INCOMING),
    REQ_DELETE_WODEX: request(0x09f5, mailOfTab, ALSO_INCOMING),
    OPEN_ALL_WODEX: request(0x0ac0, allMail, ALSO_INCOMING),
    UPDATE_ALL_WODEX: request(0x0ac1, allMail, ALSO_INCOMING),

    REQ_OPEN_WRITE_WODEX: request(0x0a08, { name: knownName() }, ALSO_INCOMING),
    CHECK_RECEIVE_CHARACTER_NAME: datedRequest({ name: knownName(), unknown: { ...u8, initial: () => 1 } }, 0x0b97),
    REQ_ADD_ITEM_WODEX: request(0x0a04, attachment, ALSO_INCOMING),
    REQ_REMOVE_WODEX_ITEM: request(0x0a06, attachment, ALSO_INCOMING),
    REQ_CANCEL_WRITE_WODEX: request(0x0a03, {}, ALSO_INCOMING),
    REQ_SEND_WODEX: datedRequest(letter, 0x0a6e),
};

/**
 * The older lists state their number of mails and are read with r.times; the newer ones have no
 * count and are read while bytes are left. In ACK_ADD_ITEM_WODEX2 the sizes written after
 * gradedSize replace those it gives for the same dates, and they include the grade: 2 for the
 * packet id, 12 for the head, 48 for the tail, 1 for refining and 1 for the grade make 64.
 */
export const ZC = {
    WODEX_ICON: reply(0x09e7, 3, (r) => ({ show: r.u8() })),
    ACK_WODEX_LIST: reply(0x09f0, -1, readMailList),
    ACK_WODEX_LIST2: reply(0x0a7d, -1, readMailList),
    ACK_WODEX_LIST3: reply(0x0ac2, -1, (r) => ({ IsEnd: r.u8(), MailList: r.listWhileBytes(MAIL3) })),
    ACK_WODEX_LIST4: reply(0x0b5f, -1, (r) => ({ IsEnd: r.u8(), MailList: r.listWhileBytes(MAIL4) })),
    ACK_FAILED_ALL_WODEX_LIST: reply(0x0ac3, 2),

    ACK_READ_WODEX: reply(0x09eb, -1, (r) => {
        // Must run before the attachments are read, as it supplies their number and moves past the
        // text.
        const mail = readMailText(r);
        return { ...mail, ItemList: r.times(mail.ItemCnt, ATTACHED_ITEM) };
    }),
    ACK_READ_WODEX2: reply(0x0b63, -1, (r) => {
        const mail = readMailText(r);
        return { ...mail, ItemList: r.times(mail.ItemCnt, ATTACHED_ITEM2) };
    }),

    ACK_ZENY_FROM_WODEX: reply(0x09f2, 12, readTaken),
    ACK_ITEM_FROM_WODEX: reply(0x09f4, 12, readTaken),
    ACK_DELETE_WODEX: reply(0x09f6, 11, (r) => ({ openType: r.u8(), MailID: r.u64() })),

    ACK_OPEN_WRITE_WODEX: reply(0x0a12, 27, (r) => ({ receiveName: r.str(24), result: r.u8() })),
    CHECK_RECEIVE_CHARACTER_NAME: reply(0x0a14, 10, readReceiver),
    CHECK_RECEIVE_CHARACTER_NAME2: reply(0x0a51, 34, (r) => ({ ...readReceiver(r), name: r.str(24) })),
    ACK_ADD_ITEM_WODEX: reply(0x0a05, { 0: 53, 20_181_121: 63 }, (r) => ({
        ...readAddedHead(r),
        RefiningLevel: r.u8(),
        ...readAddedTail(r),
    })),
    ACK_ADD_ITEM_WODEX2: reply(0x0b3f, { ...gradedSize(64), 0: 54, 20_181_121: 64 }, (r) => ({
        ...readAddedHead(r),
        ...readAddedTail(r),
        RefiningLevel: r.u8(),
        ...(r.remaining > 0 && { grade: r.u8() }),
    })),
    ACK_REMOVE_WODEX_ITEM: reply(0x0a07, 9, (r) => ({
        result: r.u8(), // not 0 when the item was removed
        index: r.u16(),
        count: r.u16(),
        weight: r.u16(),
    })),
    ACK_SEND_WODEX: reply(0x09ed, 3, (r) => ({ result: r.u8() })),
};
