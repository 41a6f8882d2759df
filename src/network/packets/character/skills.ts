/*
 * Defines the byte layouts of the packets about skills, casts, units on the ground, warp points
 * and shortcuts, with `CZ` for sending and `ZC` for receiving. A reply pairs an id and a size with
 * a reader, and the size counts the two bytes of the id; -1 stands for a variable length. Readers
 * take fields from one `PacketReader` in the order in which their properties are written, so
 * moving a property or a spread changes which bytes it gets. Newer forms of a packet spread a
 * shared reader first and then read what was added.
 */
import { ConfigStore } from '../../../core/state/ConfigStore';
import { bin, byDate, group, i8, i16, i32, str, u16, u32 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { datedRequest, request } from '../layout/request';
import { readSkill, readSkillUpdate, SKILL } from './skillRecords';

/** The game-rules mode. It is read once: choosing another server later doesn't change the packet layouts. */
const RENEWAL = Boolean(ConfigStore.get('renewal', false));

const ALSO_INCOMING = { alsoIncoming: true };
/** The size of the newer answer to using a skill, whose item id and number are wider. */
const WIDE_USE_ACK = 14;
/**
 * The number of bytes after the monster's name in `STARSKILL`. The name takes the rest of the packet, which was shorter
 * at first.
 */
const STAR_TAIL_BYTES = 6;

/**
 * A map name fills 16 bytes. `WARPLIST` has room for exactly four, 2 + 2 + 4 × 16 = 68 bytes,
 * while `WARPLIST2` is a list of variable length.
 */
const MAP_NAME = bin(16);
/**
 * A shortcut takes 1 + 4 + 2 = 7 bytes. The shortcut lists have fixed sizes that follow from this,
 * such as 2 + 27 × 7 = 191 and 2 + 38 × 7 = 268, so a changed width here breaks four packets.
 */
const SHORTCUT = record((r) => ({ isSkill: r.i8(), ID: r.u32(), count: r.i16() }));
/**
 * One delay takes 6 bytes. The same reader serves the packet with a single delay, 8 bytes with the
 * id, and the entries of the list.
 */
const POST_DELAY = record((r) => ({ SKID: r.u16(), DelayTM: r.u32() }));

/**
 * `level2` follows the 13 bytes of `readSkill`, which makes 15, or 17 with the id of the packet.
 */
const readSkill2 = (r: PacketReader) => ({ ...readSkill(r), level2: r.i16() });
const SKILL2 = record(readSkill2);

/**
 * A skill with its 24-byte name takes 37 bytes, so these packets have 39. The skill is put under
 * `data`, as in `ADD_SKILL2` and `ADD_SKILL3`, which lack the name.
 */
const readNewSkill = (r: PacketReader) => ({ data: SKILL.read(r) });

/**
 * These 22 bytes begin three packets. With the id they make up all 24 bytes of `USESKILL_ACK`; the
 * later forms append 1 byte (25) or 1 + 4 bytes (29).
 */
const readCast = (r: PacketReader) => ({
    AID: r.u32(),
    targetID: r.u32(),
    xPos: r.i16(),
    yPos: r.i16(),
    SKID: r.u16(),
    property: r.u32(),
    delayTime: r.u32(),
});

/**
 * The first 12 bytes of the five `SKILL_ENTRY` packets. What follows differs in width as well as
 * in fields: `job` has one byte up to `SKILL_ENTRY3` and four from `SKILL_ENTRY4` on, and `range`
 * shrinks from two bytes to one.
 */
const readUnit = (r: PacketReader) => ({
    AID: r.u32(),
    creatorAID: r.u32(),
    xPos: r.i16(),
    yPos: r.i16(),
});

const readSpirits = (r: PacketReader) => ({ AID: r.u32(), num: r.i16() });

/**
 * Both requests for using a skill on the ground start with these 8 bytes; the second one puts its
 * text after them.
 */
const groundSkillUse = { selectedLevel: i16, SKID: u16, xPos: i16, yPos: i16 };
/**
 * The sending counterpart of `SHORTCUT`. Names, order and widths have to stay the same in both.
 */
const shortcut = group({ isSkill: i8, ID: u32, count: i16 });

/**
 * The order of the fields is the order of the bytes sent. `request` ties a packet to one id,
 * whereas `datedRequest` makes it depend on the client date; `USE_SKILL_TOGROUNDMoreInfo` names no
 * id here at all.
 */
export const CZ = {
    UPGRADE_SKILLLEVEL: request(0x0112, { SKID: u16 }),
    USE_SKILL: datedRequest({ selectedLevel: i16, SKID: u16, targetID: u32 }, 0x0438),
    USE_SKILL_TOGROUND: datedRequest(groundSkillUse, 0x0af4),
    USE_SKILL_TOGROUNDMoreInfo: datedRequest({ ...groundSkillUse, contents: byDate(20_190_904, str(21), str(80)) }),
    CANCEL_LOCKON: request(0x0118, {}),
    SELECT_WARPPOINT: request(0x011b, { SKID: u16, mapName: str(16) }),
    REMEMBER_WARPPOINT: request(0x011d, {}),
    SELECTAUTOSPELL: request(0x01ce, { SKID: i32 }),
    AGREE_STARPLACE: request(0x0254, { which: i8 }),
    SKILL_SELECT_RESPONSE: request(0x0443, { why: i32, SKID: u16 }, ALSO_INCOMING),
    SHORTCUT_KEY_CHANGE1: datedRequest({ tab: i16, Index: u16, ShortCutKey: shortcut }, 0x0b21),
};

/**
 * Forms that look alike can't share a reader if a width or the order differs. `NOTIFY_SKILL2` has
 * 33 bytes instead of 31 because `damage` grew from 2 to 4, and `level` did the same in
 * `USE_SKILL2`. `SKILL_SCALE` is as long as `NOTIFY_GROUNDSKILL` but has `AID` before `SKID`.
 */
export const ZC = {
    SKILLINFO_LIST: reply(0x010f, -1, (r) => ({ skillList: r.list(SKILL) })),
    SKILLINFO_LIST2: reply(0x0b32, -1, (r) => ({ skillList: r.list(SKILL2) })),
    SKILLINFO_UPDATE: reply(0x010e, 11, readSkillUpdate),
    SKILLINFO_UPDATE2: reply(0x07e1, 15, readSkill),
    SKILLINFO_UPDATE3: reply(0x0b33, 17, readSkill2),
    ADD_SKILL: reply(0x0111, 39, readNewSkill),
    AUTORUN_SKILL: reply(0x0147, 39, readNewSkill),
    ADD_SKILL2: reply(0x0b2a, 15, (r) => ({ data: readSkill(r) })),
    ADD_SKILL3: reply(0x0b31, 17, (r) => ({ data: readSkill2(r) })),
    SKILLINFO_DELETE: reply(0x0441, 4, (r) => ({ SKID: r.u16() })),

    ACK_TOUSESKILL: reply(0x0110, { 0: 10, [RENEWAL ? 20_180_704 : 20_181_121]: WIDE_USE_ACK }, (r) => {
        // The length of the received packet decides, not the client date, so an answer is read
        // correctly even if its form doesn't match the date.
        const isWide = r.packetLength >= WIDE_USE_ACK;
        // The width of `NUM` also decides where `itemId` starts: 6 bytes into a narrow packet, 8
        // bytes into a wide one. Callers get the same five properties from both.
        return {
            SKID: r.u16(),
            NUM: isWide ? r.i32() : r.i16(),
            itemId: isWide ? r.u32() : r.u16(),
            result: r.u8(),
            cause: r.u8(),
        };
    }),
    NOTIFY_SKILL: reply(0x0114, 31, (r) => ({
        SKID: r.u16(),
        AID: r.u32(),
        targetID: r.u32(),
        startTime: r.u32(),
        attackMT: r.i32(),
        attackedMT: r.i32(),
        damage: r.i16(),
        level: r.i16(),
        count: r.i16(),
        action: r.u8(),
    })),
    NOTIFY_SKILL2: reply(0x01de, 33, (r) => ({
        SKID: r.u16(),
        AID: r.u32(),
        targetID: r.u32(),
        startTime: r.u32(),
        attackMT: r.i32(),
        attackedMT: r.i32(),
        damage: r.i32(),
        level: r.i16(),
        count: r.i16(),
        action: r.u8(),
    })),
    NOTIFY_SKILL_POSITION: reply(0x0115, 35, (r) => ({
        SKID: r.u16(),
        AID: r.u32(),
        targetID: r.u32(),
        startTime: r.u32(),
        attackMT: r.i32(),
        attackedMT: r.i32(),
        xPos: r.i16(),
        yPos: r.i16(),
        damage: r.i16(),
        level: r.i16(),
        count: r.i16(),
        action: r.u8(),
    })),
    NOTIFY_GROUNDSKILL: reply(0x0117, 18, (r) => ({
        SKID: r.u16(),
        AID: r.u32(),
        level: r.i16(),
        xPos: r.i16(),
        yPos: r.i16(),
        startTime: r.u32(),
    })),
    SKILL_SCALE: reply(0x0a41, 18, (r) => ({
        AID: r.u32(),
        SKID: r.u16(),
        level: r.i16(),
        xPos: r.i16(),
        yPos: r.i16(),
        startTime: r.u32(),
    })),
    USE_SKILL: reply(0x011a, 15, (r) => ({
        SKID: r.u16(),
        level: r.i16(),
        targetAID: r.u32(),
        srcAID: r.u32(),
        result: r.u8(),
    })),
    USE_SKILL2: reply(0x09cb, 17, (r) => ({
        SKID: r.u16(),
        level: r.i32(),
        targetAID: r.u32(),
        srcAID: r.u32(),
        result: r.u8(),
    })),
    USESKILL_ACK: reply(0x013e, 24, readCast),
    USESKILL_ACK2: reply(0x07fb, 25, (r) => ({ ...readCast(r), isDisposable: r.u8() })),
    USESKILL_ACK3: reply(0x0b1a, 29, (r) => ({ ...readCast(r), disposable: r.u8(), attackMT: r.u32() })),
    SKILLMSG: reply(0x0215, 6, (r) => ({ MsgNo: r.i32() })),
    SKILL_UPDATE: reply(0x01ac, 6, (r) => ({ AID: r.u32() })),
    DISPEL: reply(0x01b9, 6, (r) => ({ AID: r.u32() })),

    SKILL_ENTRY: reply(0x011f, 16, (r) => ({ ...readUnit(r), job: r.u8(), isVisible: r.u8() })),
    SKILL_ENTRY2: reply(0x01c9, 97, (r) => ({
        ...readUnit(r),
        job: r.u8(),
        isVisible: r.u8(),
        isContens: r.u8(),
        msg: r.str(80),
    })),
    SKILL_ENTRY3: reply(0x08c7, -1, (r) => ({
        ...readUnit(r),
        job: r.u8(),
        range: r.i16(),
        isVisible: r.u8(),
        isContens: r.u8(),
        msg: r.str(80),
    })),
    SKILL_ENTRY4: reply(0x099f, -1, (r) => ({
        ...readUnit(r),
        job: r.u32(),
        range: r.i8(),
        isVisible: r.u8(),
        msg: r.text(),
    })),
    SKILL_ENTRY5: reply(0x09ca, -1, (r) => ({
        ...readUnit(r),
        job: r.u32(),
        range: r.i8(),
        isVisible: r.u8(),
        level: r.u8(),
        msg: r.text(),
    })),
    SKILL_DISAPPEAR: reply(0x0120, 6, (r) => ({ AID: r.u32() })),

    SKILL_POSTDELAY: reply(0x043d, 8, POST_DELAY.read),
    SKILL_POSTDELAY_LIST: reply(0x043e, -1, (r) => ({ delayList: r.list(POST_DELAY) })),
    COMBODELAY: reply(0x01d2, 10, (r) => ({ AID: r.u32(), delayTime: r.u32() })),

    AUTOSPELLLIST: reply(0x01cd, 30, (r) => ({ SKID: r.times(7, i32) })),
    AUTOSPELLLIST2: reply(0x0afb, -1, (r) => ({ SKID: r.list(i32) })),
    SKILL_SELECT_REQUEST: reply(0x0442, -1, (r) => ({ why: r.i32(), SKID: r.list(u16) })),
    DEVOTIONLIST: reply(0x01cf, 28, (r) => ({ myAID: r.u32(), AID: r.times(5, u32), range: r.i16() })),
    SPIRITS: reply(0x01d0, 8, readSpirits),
    SPIRITS2: reply(0x01e1, 8, readSpirits),
    MILLENNIUMSHIELD: reply(0x0440, 10, (r) => ({ AID: r.u32(), num: r.i16(), state: r.i16() })),
    BLADESTOP: reply(0x01d1, 14, (r) => ({ srcAID: r.u32(), destAID: r.u32(), flag: r.i32() })),
    STARSKILL: reply(0x020e, { 0: 24, 20_051_010: 32 }, (r) => ({
        monsterName: r.str(r.remaining - STAR_TAIL_BYTES),
        monsterID: r.i32(),
        star: r.u8(),
        result: r.u8(),
    })),
    STARPLACE: reply(0x0253, 3, (r) => ({ which: r.i8() })),

    WARPLIST: reply(0x011c, 68, (r) => ({ SKID: r.u16(), mapName: r.times(4, MAP_NAME) })),
    WARPLIST2: reply(0x0abe, -1, (r) => ({ SKID: r.u16(), mapName: r.list(MAP_NAME) })),
    ACK_REMEMBER_WARPPOINT: reply(0x011e, 3, (r) => ({ errorCode: r.u8() })),

    SHORTCUT_KEY_LIST: reply(0x02b9, 191, (r) => ({ ShortCutKey: r.times(27, SHORTCUT) })),
    SHORTCUT_KEY_LIST_V2: reply(0x07d9, 268, (r) => ({ ShortCutKey: r.times(38, SHORTCUT) })),
    SHORTCUT_KEY_LIST_V3: reply(0x0a00, 269, (r) => {
        // The byte before the shortcuts is passed over and not returned: 2 + 1 + 38 × 7 = 269.
        // Without this step the shortcuts would be read one byte too early.
        r.skip(1);
        return { ShortCutKey: r.times(38, SHORTCUT) };
    }),
    SHORTCUT_KEY_LIST_V4: reply(0x0b20, 271, (r) => ({
        rotate: r.u8(),
        tab: r.u16(),
        ShortCutKey: r.times(38, SHORTCUT),
    })),
};
