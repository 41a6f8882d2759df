/*
 * Declares the packets for entering and leaving a map server, for moving to another map or server,
 * and for time, map properties and settings. Several replies exist in successive forms that add
 * bytes at the end, so their common start is read by a shared function and the newer ones append
 * to it. Each reader has to consume the fields in the order of the packet, since it works on a
 * single advancing position.
 */
import { i16, i32, secret, u8, u32 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { reply } from '../layout/reply';
import { datedRequest, request } from '../layout/request';
import { readAddress, readServerText } from '../layout/serverAddress';

const ALSO_INCOMING = { alsoIncoming: true };

/**
 * Reads 9 bytes, of which the packed position and direction take 3. With the id that is the 11 of
 * ACCEPT_ENTER. ACCEPT_ENTER2 adds a 2-byte font and has 13, and ACCEPT_ENTER3 adds one more byte
 * for `sex` and has 14.
 */
const readStart = (r: PacketReader) => ({
    startTime: r.u32(),
    PosDir: r.pos3(),
    xSize: r.u8(),
    ySize: r.u8(),
});

/**
 * Reads 16 + 2 + 2 + 6 = 26 bytes, so NPCACK_SERVERMOVE has 28 with its id. NPCACK_SERVERMOVE2 has
 * the same start and another 128 bytes for the address as text.
 */
const readServerMove = (r: PacketReader) => ({
    mapName: r.bin(16),
    xPos: r.i16(),
    yPos: r.i16(),
    addr: readAddress(r),
});

/**
 * Reads 7 bytes, which with the id fill the 9 of NOTIFY_UPDATECHAR. A field added here would also
 * have to fit that packet.
 */
const readCharacter = (r: PacketReader) => ({ GID: r.u32(), Style: r.i16(), Item: r.u8() });
/**
 * Serves three replies of 4 bytes that differ only in their id.
 */
const readType = (r: PacketReader) => ({ type: r.i16() });

/**
 * The fields are sent in the order in which they are listed. REQ_ACCOUNTNAME gives no id of its
 * own, whereas ENTER and REQUEST_TIME pass one after their fields. An empty field list makes a
 * request that carries no data.
 */
export const CZ = {
    ENTER: datedRequest({ AID: u32, GID: u32, AuthCode: secret(u32), clientTime: u32, Sex: u8 }, 0x0436),
    NOTIFY_ACTORINIT: request(0x007d, {}),
    REQUEST_TIME: datedRequest({ clientTime: u32 }, 0x0360),
    REQUEST_QUIT: request(0x0082, {}),
    RESTART: request(0x00b2, { type: u8 }),
    PING: request(0x0187, { AID: u32 }),
    REQ_DISCONNECT: request(0x018a, { type: i16 }),
    REQ_ACCOUNTNAME: datedRequest({ AID: u32 }),
    LESSEFFECT: request(0x021d, { isLess: i32 }),
    CONFIG: request(0x02d8, { Config: i32, Value: i32 }, ALSO_INCOMING),
    BLOCKING_PLAY_CANCEL: request(0x0447, {}),
    CLIENT_VERSION: request(0x044a, { clientVer: i32 }),
    HBT: request(0x0844, {}),
    PING_LIVE: request(0x0b1c, {}, ALSO_INCOMING),
};

/**
 * Each fixed size includes the 2-byte id, so it must grow with every field added: the
 * CONFIG_NOTIFY family goes from 3 to 6 by one flag at a time. MAPPROPERTY has no fixed size,
 * because its list takes all that follows `type`. In NPCACK_SERVERMOVE2 the argument
 * readServerMove(r) is evaluated before the call, so the reader already stands at the text when
 * readServerText starts. That function returns the finished packet, in which `addr` may come from
 * the text.
 */
export const ZC = {
    ACCEPT_ENTER: reply(0x0073, 11, readStart),
    REFUSE_ENTER: reply(0x0074, 3, (r) => ({ ErrorCode: r.u8() })),
    NOTIFY_INITCHAR: reply(0x0075, 11, readCharacter),
    NOTIFY_UPDATECHAR: reply(0x0076, 9, readCharacter),
    NOTIFY_UPDATEPLAYER: reply(0x0077, 5, (r) => ({ Style: r.i16(), Item: r.u8() })),
    NOTIFY_TIME: reply(0x007f, 6, (r) => ({ time: r.u32() })),
    ACCEPT_QUIT: reply(0x0083, 2),
    REFUSE_QUIT: reply(0x0084, 2),
    NPCACK_MAPMOVE: reply(0x0091, 22, (r) => ({ mapName: r.bin(16), xPos: r.i16(), yPos: r.i16() })),
    NPCACK_SERVERMOVE: reply(0x0092, 28, readServerMove),
    UNK1: reply(0x0096, 4, (r) => ({ unk: r.u16() })),
    RESTART_ACK: reply(0x00b3, 3, (r) => ({ type: r.u8() })),
    NOTIFY_MAPINFO: reply(0x0189, 4, readType),
    ACK_REQ_DISCONNECT: reply(0x018b, 4, (r) => ({ result: r.i16() })),
    UPDATE_MAPINFO: reply(0x0192, 24, (r) => ({
        xPos: r.i16(),
        yPos: r.i16(),
        type: r.i16(),
        mapName: r.bin(16),
    })),
    NOTIFY_MAPPROPERTY: reply(0x0199, 4, readType),
    NOTIFY_MAPPROPERTY2: reply(0x01d6, 4, readType),
    ACK_ACCOUNTNAME: reply(0x01e0, 30, (r) => ({ AID: r.u32(), name: r.str(24) })),
    LESSEFFECT: reply(0x021e, 6, (r) => ({ isLess: r.i32() })),
    AID: reply(0x0283, 6, (r) => ({ AID: r.u32() })),
    ISVR_DISCONNECT: reply(0x02d5, 2),
    CONFIG: reply(0x02d9, 10, (r) => ({ Config: r.i32(), Value: r.i32() })),
    CONFIG_NOTIFY: reply(0x02da, 3, (r) => ({ show_eq_flag: r.u8() })),
    MAPPROPERTY: reply(0x02e7, -1, (r) => ({ type: r.i16(), mapInfoTable: r.list(i32) })),
    ACCEPT_ENTER2: reply(0x02eb, 13, (r) => ({ ...readStart(r), font: r.i16() })),
    NOTIFY_FONT: reply(0x02ef, 8, (r) => ({ AID: r.u32(), font: r.i16() })),
    MAPPROPERTY_R2: reply(0x099b, 8, (r) => ({ type: r.i16(), flag: r.i32() })),
    ACCEPT_ENTER3: reply(0x0a18, 14, (r) => ({ ...readStart(r), font: r.i16(), sex: r.u8() })),
    CONFIG_NOTIFY2: reply(0x0a95, 4, (r) => ({ show_eq_flag: r.u8(), call_flag: r.u8() })),
    CONFIG_NOTIFY3: reply(0x0aa8, 5, (r) => ({
        show_eq_flag: r.u8(),
        call_flag: r.u8(),
        pet_autofeeding_flag: r.u8(),
    })),
    NPCACK_SERVERMOVE2: reply(0x0ac7, 156, (r) => readServerText(r, readServerMove(r))),
    CONFIG_NOTIFY4: reply(0x0adc, 6, (r) => ({
        show_eq_flag: r.u8(),
        call_flag: r.u8(),
        pet_autofeeding_flag: r.u8(),
        homunculus_autofeeding_flag: r.u8(),
    })),
    NOTIFY_ACTORINIT2: reply(0x0b1b, 2),
    PING_LIVE: reply(0x0b1d, 2),
};
