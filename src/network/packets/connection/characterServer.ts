/*
 * Declares the packets for entering the character server, for choosing, creating, renaming and
 * deleting characters, for PIN codes and for moving on to a map server. A request is a list of
 * fields to write, while a reply has an id, a size and a function that reads its body. In both,
 * the order of the keys is the order of the bytes. Character records are left to parseCharInfo, so
 * their layout follows the configured size or the client date.
 */
import { always, array, bin, i16, i32, secret, str, text, u8, u16, u32 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { datedRequest, request } from '../layout/request';
import { readAddress, readServerText } from '../layout/serverAddress';
import { since } from '../layout/since';
import { defaultCharBlockSize, parseCharInfo } from './characterRecords';

const ALSO_INCOMING = { alsoIncoming: true };
/**
 * The id and the length take 2 bytes each, dwAID 4 and szStringInfo 24, which makes 32. CHECKBOT
 * sends this number as its own length, so it has to change together with the fields.
 */
const CHECKBOT_SIZE = 32;

/**
 * One entry takes 24 bytes, 4 for the GID and 20 for the date.
 */
const BLOCKED_CHARACTER = record((r) => ({ GID: r.u32(), szExpireDate: r.bin(20) }));
/**
 * One entry takes 5 bytes. The list has no padding between entries, so a wrong width here would
 * shift all the later ones.
 */
const CHARACTER_SLOT = record((r) => ({ dwGID: r.u32(), SlotIdx: r.u8() }));

/**
 * Reads 26 bytes: 4 for the GID, 16 for the map and 6 for the numeric address. With the id this is
 * the size 28 of NOTIFY_ZONESVR. NOTIFY_ZONESVR2 has 128 more for a text.
 */
const readZoneServer = (r: PacketReader) => ({ GID: r.u32(), mapName: r.bin(16), addr: readAddress(r) });

const readMadeCharacter = (r: PacketReader) => {
    const [charinfo] = parseCharInfo(r);
    // The list is empty if no record size fits. The key is then missing altogether, so a handler
    // has to check for charinfo before using it.
    return charinfo ? { charinfo } : {};
};
/**
 * Takes everything up to the end of the packet, so nothing can be read after it.
 */
const readCharacters = (r: PacketReader) => ({ charInfo: parseCharInfo(r) });
/**
 * These 8 bytes and the id make the size 10. DELETE_CHAR3_RESERVED adds a 4-byte date and has 14.
 */
const readDeletion = (r: PacketReader) => ({ GID: r.u32(), Result: r.i32() });
/**
 * The size includes the 2 bytes of the id: a client of 20_180_620 has records of 155 bytes, so the
 * packet has 157.
 */
const madeCharacterSize = (clientDate: number) => 2 + defaultCharBlockSize(clientDate);

/**
 * ENTER2 starts with the same 15 bytes as ENTER and appends its own fields, so a change here
 * alters both.
 */
const credentials = { AID: u32, AuthCode: secret(u32), userLevel: u32, clientType: u16, Sex: u8 };
const pin = { AID: u32, PINCODE: secret(str(4)) };

/**
 * `request` takes the id first, while `datedRequest` takes the fields first and the id after them.
 * SELECT_CHAR_GOINGTOBEUSED states a size because it has to be sent with 46 bytes however few GIDs
 * are set.
 */
export const CH = {
    ENTER: request(0x0065, credentials),
    SELECT_CHAR: request(0x0066, { CharNum: u8 }),
    MAKE_CHAR: datedRequest(
        {
            name: str(24),
            Str: u8,
            Agi: u8,
            Vit: u8,
            Int: u8,
            Dex: u8,
            Luk: u8,
            CharNum: u8,
            headPal: i16,
            head: i16,
            Job: i16,
            Sex: u8,
        },
        0x0a39,
    ),
    DELETE_CHAR: datedRequest({ GID: u32, key: secret(str(40)), Birth: secret(str(6)) }, 0x0829),
    DELETE_CHAR2: request(0x01fb, { GID: u32, key: secret(str(50)) }),
    ENTER2: request(0x0275, { ...credentials, macData: bin(16), iAccountSID: secret(i32) }),
    SELECT_CHAR_GOINGTOBEUSED: request(
        0x028c,
        { dwAID: u32, nCountSelectedChar: i32, ardwSelectedGID: array(4, u32) },
        { size: 46 },
    ),
    REQ_IS_VALID_CHARNAME: request(0x028d, { dwAID: u32, dwGID: u32, szCharName: str(24) }),
    REQ_CHANGE_CHARNAME: request(0x028f, { dwGID: u32 }),
    ENTER_CHECKBOT: request(0x07e5, { dwAID: u32, szStringInfo: text }),
    CHECKBOT: request(0x07e7, { length: always(u16, CHECKBOT_SIZE), dwAID: u32, szStringInfo: str(24) }),
    DELETE_CHAR3_RESERVED: request(0x0827, { GID: u32 }, ALSO_INCOMING),
    DELETE_CHAR3_CANCEL: request(0x082b, { GID: u32 }, ALSO_INCOMING),
    SELECT_ACCESSIBLE_MAPNAME: request(0x0841, { CharNum: u8, mapListNum: u8 }),
    PINCODE_CHECK: request(0x08b8, pin, ALSO_INCOMING),
    PINCODE_FIRST_PIN: request(0x08ba, pin, ALSO_INCOMING),
    PINCODE_CHANGE: request(
        0x08be,
        { AID: u32, OLD_PINCODE: secret(str(4)), NEW_PINCODE: secret(str(4)) },
        ALSO_INCOMING,
    ),
    PINCODE_REQUEST: request(0x08c5, { AID: u32 }, ALSO_INCOMING),
    CHARLIST_REQ: request(0x09a1, {}),
};

/**
 * A size counts the 2 bytes of the id, so one u8 makes 3, and -1 stands for a varying length. A
 * size can also be a function of the client date or a table by date: REQUEST_CHARACTER_PASSWORD
 * has 4 bytes at first and 8 from 20_061_207. Its dummyValue depends on the bytes that remain, not
 * on the date. In ACCEPT_ENTER_NEO_UNION the three slot numbers must be read exactly when they are
 * present. Otherwise charInfo, which takes the rest, would start 3 bytes off and its length would
 * no longer fit the records.
 */
export const HC = {
    ACCEPT_ENTER_NEO_UNION: reply(0x006b, -1, (r) => ({
        ...(since(20_100_413) && { TotalSlotNum: r.u8(), PremiumStartSlot: r.u8(), PremiumEndSlot: r.u8() }),
        dummy1_beginbilling: r.i8(),
        code: r.u32(),
        time1: r.u32(),
        time2: r.u32(),
        dummy2_endbilling: r.bin(7),
        charInfo: parseCharInfo(r),
    })),
    REFUSE_ENTER: reply(0x006c, 3, (r) => ({ ErrorCode: r.u8() })),
    ACCEPT_MAKECHAR_NEO_UNION: reply(0x006d, madeCharacterSize, readMadeCharacter),
    REFUSE_MAKECHAR: reply(0x006e, 3, (r) => ({ ErrorCode: r.u8() })),
    ACCEPT_DELETECHAR: reply(0x006f, 2),
    REFUSE_DELETECHAR: reply(0x0070, 3, (r) => ({ ErrorCode: r.u8() })),
    NOTIFY_ZONESVR: reply(0x0071, 28, readZoneServer),
    PING: reply(0x0187, 6, (r) => ({ AID: r.u32() })),
    BLOCK_CHARACTER: reply(0x020d, -1, (r) => ({ characterList: r.list(BLOCKED_CHARACTER) })),
    REQUEST_CHARACTER_PASSWORD: reply(0x023e, { 0: 4, 20_061_207: 8 }, (r) => ({
        Result: r.i16(),
        ...(r.remaining >= 4 && { dummyValue: r.u32() }),
    })),
    ACK_IS_VALID_CHARNAME: reply(0x028e, 4, (r) => ({ sResult: r.i16() })),
    ACK_CHANGE_CHARNAME: reply(0x0290, 4, (r) => ({ sResult: r.i16() })),
    REFUSE_SELECTCHAR: reply(0x02ca, 3, (r) => ({ ErrorCode: r.u8() })),
    CHARACTER_LIST: reply(0x0448, -1, (r) => ({ CharacterList: r.list(CHARACTER_SLOT) })),
    CHECKBOT: reply(0x07e8, -1, (r) => ({ img: r.bytes() })),
    CHECKBOT_RESULT: reply(0x07e9, 5, (r) => ({ Result: r.u8() })),
    DELETE_CHAR3_RESERVED: reply(0x0828, 14, (r) => ({ ...readDeletion(r), DeleteReservedDate: r.i32() })),
    DELETE_CHAR3: reply(0x082a, 10, readDeletion),
    DELETE_CHAR3_CANCEL: reply(0x082c, 10, readDeletion),
    ACCEPT_ENTER_NEO_UNION_HEADER: reply(0x082d, -1, (r) => ({
        TotalSlotNum: r.u8(),
        PremiumStartSlot: r.u8(),
        PremiumEndSlot: r.u8(),
        dummy1_beginbilling: r.i8(),
        code: r.i8(),
    })),
    NOTIFY_ACCESSIBLE_MAPNAME: reply(0x0840, -1),
    SECOND_PASSWD_LOGIN: reply(0x08b9, 12, (r) => ({ Seed: r.i32(), Aid: r.i32(), State: r.i16() })),
    ACCEPT_ENTER_NEO_UNION_LIST: reply(0x099d, -1, readCharacters),
    CHARLIST_NOTIFY: reply(0x09a0, 6, (r) => ({
        TotalCnt: r.i32(),
        ...(r.remaining >= 4 && { charSlots: r.i32() }),
    })),
    NOTIFY_ZONESVR2: reply(0x0ac5, 156, (r) => readServerText(r, readZoneServer(r))),
    ACCEPT_MAKECHAR: reply(0x0b6f, madeCharacterSize, readMadeCharacter),
    ACCEPT_ENTER_NEO_UNION_LIST2: reply(0x0b72, -1, readCharacters),
};

/**
 * The 2 bytes of the id and a 4-byte GID make 6.
 */
export const ZH = {
    MOVE_PVPWORLD: reply(0x0211, 6, (r) => ({ GID: r.u32() })),
};
