/*
 * Describes the bytes of chat, chat room, announcement and state change packets, with one table
 * for what the client sends and one for what it receives. A request lists its fields, and the
 * values set on an instance are written in that order. A reply pairs an id and a size with a
 * function that takes values from a PacketReader. Each read moves the reader on, so the order of
 * properties in an object literal is the order of the bytes.
 */
import { i16, i32, knownName, secret, signedLine, str, text, textAndZero, u8, u32 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { datedRequest, request } from '../layout/request';

const WHISPERER = record((r) => ({ name: r.str(24) }));
/**
 * A record takes 28 bytes. ENTER_ROOM passes no count to r.list, so the bytes after the room id
 * decide the number of members: 56 bytes are two.
 */
const ROOM_MEMBER = record((r) => ({ role: r.u32(), name: r.str(24) }));

/**
 * Reads a private message with or without a flag between name and text. Nothing in the packet
 * tells which form it has, so the next four bytes are tried as the flag.
 */
function readWhisper(r: PacketReader): { sender: string; isAdmin?: number; msg: string } {
    const sender = r.str(24);
    // Fewer than four bytes cannot hold the flag. Without this check, a text such as 'hi' would
    // make the next read run past the end of the packet.
    if (r.remaining < 4) return { sender, msg: r.text() };
    const isAdmin = r.i32();
    // Older servers don't send this field. The bytes read here then belong to the text.
    if (isAdmin !== 0 && isAdmin !== 1) r.position -= 4;
    // The text starts after a flag of 0 or 1, and otherwise right after the name. With 'hello',
    // the bytes of 'hell' make a number far above 1, so all five letters are read as text.
    return { sender, isAdmin, msg: r.text() };
}

/**
 * The fixed part takes 13 bytes and the title is whatever remains, so a new field has to go before
 * the title.
 */
const readRoom = (r: PacketReader) => ({
    AID: r.u32(),
    roomID: r.u32(),
    maxcount: r.i16(),
    curcount: r.i16(),
    type: r.u8(),
    title: r.text(),
});

/**
 * The title has no length of its own and must stay last. Creating and changing a room share these
 * fields, so an edit here alters both requests.
 */
const room = { size: i16, type: u8, passwd: secret(str(8)), title: text };

/**
 * The entries made with request() have a fixed id. REQUEST_CHAT has none here: its id and size
 * come from the table that PACKETVER.addSupport fills for a client date.
 */
export const CZ = {
    REQUEST_CHAT: datedRequest({ msg: signedLine }),
    WHISPER: request(0x0096, { receiver: knownName(), msg: textAndZero }),
    REQ_EMOTION: request(0x00bf, { type: u8 }),
    REQ_USER_COUNT: request(0x00c1, {}),
    SETTING_WHISPER_PC: request(0x00cf, { name: knownName(), type: u8 }),
    SETTING_WHISPER_STATE: request(0x00d0, { type: u8 }),
    REQ_WHISPER_LIST: request(0x00d3, {}),
    MONSTER_TALK: request(0x01cb, { GID: u32, stateId: u8, skillId: u8, arg1: u8 }),
    BATTLEFIELD_CHAT: request(0x02db, { msg: text }),

    CREATE_CHATROOM: request(0x00d5, room),
    REQ_ENTER_ROOM: request(0x00d9, { roomID: u32, passwd: secret(str(8)) }),
    CHANGE_CHATROOM: request(0x00de, room),
    REQ_ROLE_CHANGE: request(0x00e0, { role: u32, name: knownName() }),
    REQ_EXPEL_MEMBER: request(0x00e2, { name: knownName() }),
    EXIT_ROOM: request(0x00e3, {}),
};

/**
 * A positive size includes the two bytes of the id: ACK_WHISPER has 3 for one byte of data. A size
 * of -1 marks a packet that carries its own length. Where sizes are listed by date, one reader has
 * to fit them all: TALKBOX_CHATCONTENTS takes the bytes up to the end, 80 or 21 of them. The
 * MSG_STATE_CHANGE forms that have a state begin with the index, and the two without it begin with
 * AID.
 */
export const ZC = {
    NOTIFY_CHAT: reply(0x008d, -1, (r) => ({ GID: r.u32(), msg: r.text() })),
    NOTIFY_PLAYERCHAT: reply(0x008e, -1, (r) => ({ msg: r.text() })),
    WHISPER: reply(0x0097, -1, readWhisper),
    WHISPER2: reply(0x09de, -1, (r) => ({
        senderGID: r.u32(),
        sender: r.str(24),
        isAdmin: r.u8(),
        msg: r.text(),
    })),
    ACK_WHISPER: reply(0x0098, 3, (r) => ({ result: r.u8() })),
    ACK_WHISPER2: reply(0x09df, 7, (r) => ({ result: r.u8(), unknown: r.u32() })),
    EMOTION: reply(0x00c0, 7, (r) => ({ GID: r.u32(), type: r.u8() })),
    EMOTION_SUCCESS: reply(0x0bea, 10, (r) => ({ GID: r.u32(), packID: r.u16(), emoteID: r.u16() })),
    EMOTION_FAIL: reply(0x0beb, 7),
    USER_COUNT: reply(0x00c2, 6, (r) => ({ count: r.i32() })),
    SETTING_WHISPER_PC: reply(0x00d1, 4, (r) => ({ type: r.u8(), result: r.u8() })),
    SETTING_WHISPER_STATE: reply(0x00d2, 4, (r) => ({ type: r.u8(), result: r.u8() })),
    WHISPER_LIST: reply(0x00d4, -1, (r) => ({ wisperList: r.list(WHISPERER) })),
    TALKBOX_CHATCONTENTS: reply(0x0191, { 0: 86, 20_190_904: 27 }, (r) => ({ AID: r.u32(), contents: r.binToEnd() })),
    MONSTER_TALK: reply(0x01cc, 9, (r) => ({ GID: r.u32(), stateId: r.u8(), skillId: r.u8(), arg1: r.u8() })),
    NPC_CHAT: reply(0x02c1, -1, (r) => ({
        accountID: r.u32(),
        color: r.u32(), // red is the lowest byte
        msg: r.text(),
    })),
    BATTLEFIELD_CHAT: reply(0x02dc, -1, (r) => ({ accountID: r.u32(), name: r.str(24), msg: r.text() })),

    BROADCAST: reply(0x009a, -1, (r) => ({ msg: r.text() })),
    BROADCAST2: reply(0x01c3, -1, (r) => ({
        fontColor: r.u32(), // blue is the lowest byte; 0 for none
        fontType: r.i16(),
        fontSize: r.i16(),
        fontAlign: r.i16(),
        fontY: r.i16(),
        msg: r.text(),
    })),
    BROADCAST4: reply(0x081f, -1, (r) => ({
        PakcetType: r.i16(),
        Msgtype: r.u8(),
        ColorRGB: r.u32(),
        msg: r.text(),
    })),
    MSG: reply(0x0291, 4, (r) => ({ msg: r.u16() })),
    FORMATSTRING_MSG: reply(0x02c2, -1, (r) => ({ msg: r.u16(), value: r.text() })),
    MSG_VALUE: reply(0x07e2, 8, (r) => ({ msg: r.u16(), value: r.i32() })),
    MSG_SKILL: reply(0x07e6, 8, (r) => ({ SKID: r.u16(), MSGID: r.i32() })),
    MSG_COLOR: reply(0x09cd, 8, (r) => ({
        msg: r.u16(),
        color: r.u32(), // red is the lowest byte; 0 for the default colour
    })),
    BROADCAST_ITEMREFINING_RESULT: reply(0x0ada, { 0: 30, 20_181_121: 32 }, (r) => ({
        charName: r.str(24),
        itemId: r.itemId(),
        refineLevel: r.i8(),
        status: r.i8(),
    })),
    GRADE_ENCHANT_BROADCAST_RESULT: reply(0x0b5e, 33, (r) => ({
        char_name: r.str(24),
        itemId: r.u32(),
        grade: r.i16(),
        status: r.i8(),
    })),

    ACK_CREATE_CHATROOM: reply(0x00d6, 3, (r) => ({ result: r.u8() })),
    ROOM_NEWENTRY: reply(0x00d7, -1, readRoom),
    DESTROY_ROOM: reply(0x00d8, 6, (r) => ({ roomID: r.u32() })),
    REFUSE_ENTER_ROOM: reply(0x00da, 3, (r) => ({ result: r.u8() })),
    ENTER_ROOM: reply(0x00db, -1, (r) => ({ roomID: r.u32(), memberList: r.list(ROOM_MEMBER) })),
    MEMBER_NEWENTRY: reply(0x00dc, 28, (r) => ({ curcount: r.i16(), name: r.str(24) })),
    MEMBER_EXIT: reply(0x00dd, 29, (r) => ({ curcount: r.i16(), name: r.str(24), type: r.u8() })),
    CHANGE_CHATROOM: reply(0x00df, -1, readRoom),
    ROLE_CHANGE: reply(0x00e1, 30, (r) => ({ role: r.u32(), name: r.str(24) })),

    MSG_STATE_CHANGE: reply(0x0196, 9, (r) => ({ index: r.i16(), AID: r.u32(), state: r.u8() })),
    MSG_STATE_CHANGE2: reply(0x043f, 25, (r) => ({
        index: r.i16(),
        AID: r.u32(),
        state: r.u8(),
        RemainMS: r.u32(),
        val: r.times(3, i32),
    })),
    MSG_STATE_CHANGE3: reply(0x08ff, 24, (r) => ({
        AID: r.u32(),
        index: r.i16(),
        RemainMS: r.u32(),
        val: r.times(3, i32),
    })),
    MSG_STATE_CHANGE4: reply(0x0983, 29, (r) => ({
        index: r.i16(),
        AID: r.u32(),
        state: r.u8(),
        TotalMS: r.u32(),
        RemainMS: r.u32(),
        val: r.times(3, i32),
    })),
    MSG_STATE_CHANGE5: reply(0x0984, 28, (r) => ({
        AID: r.u32(),
        index: r.i16(),
        TotalMS: r.u32(),
        RemainMS: r.u32(),
        val: r.times(3, i32),
    })),
};
