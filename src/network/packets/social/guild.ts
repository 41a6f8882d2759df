/*
 * Defines the bytes of the guild packets: requests as ordered lists of fields, replies as
 * functions that read one value after the other. Where a reply exists in several versions, they
 * often share a common reader and add their differences around an object spread. The spread reads
 * at the place where it stands, so moving it among the properties also moves it among the bytes.
 * Some versions carry less data and fill the gap with a substitute value, which keeps the keys of
 * the result alike. The packet id selects the version, while BAN and CHANGE_GUILD2 also vary with
 * the client date.
 */
import { SKILL } from '../character/skillRecords';
import { bytes, group, i32, knownName, list, secret, signedLine, str, u32 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { request } from '../layout/request';
import { since } from '../layout/since';

/** The size, without the id, of the packet that names the player's guild and also has its master's id. */
const MEMBERSHIP2_BYTES = 45;

/**
 * ADD_RELATED_GUILD reads the same 32 bytes but has its own keys, with guildname instead of
 * guildName, so an edit here does not reach it.
 */
const RELATED_GUILD = record((r) => ({ relation: r.i32(), GDID: r.i32(), guildName: r.str(24) }));
const GUILD = record((r) => ({
    guildname: r.str(24),
    guildLevel: r.i32(),
    guildMemberSize: r.i32(),
    guildRanking: r.i32(),
}));
const MEMBER_POSITION = record((r) => ({ AID: r.i32(), GID: r.i32(), positionID: r.i32() }));
const POSITION_NAME = record((r) => ({ positionID: r.i32(), posName: r.str(24) }));

/**
 * Reads 16 bytes. They are the whole of a POSITION record and the start of a NAMED_POSITION, where
 * the name follows them.
 */
const readPosition = (r: PacketReader) => ({
    positionID: r.i32(),
    right: r.i32(),
    ranking: r.i32(),
    payRate: r.i32(),
});
const POSITION = record(readPosition);
const NAMED_POSITION = record((r) => ({ ...readPosition(r), posName: r.str(24) }));

/**
 * Reads the 30 bytes that the three member records below begin with. MEMBER adds 74 to them,
 * MEMBER2 adds 4 and MEMBER3 adds 28.
 */
const readMember = (r: PacketReader) => ({
    AID: r.u32(),
    GID: r.u32(),
    HeadType: r.i16(),
    HeadPalette: r.i16(),
    Sex: r.i16(),
    Job: r.i16(),
    Level: r.i16(),
    MemberExp: r.i32(),
    CurrentState: r.i32(),
    GPositionID: r.i32(),
});
/**
 * ACK_GUILD_MEMBER_INFO holds exactly one of these: 104 bytes and the id make its 106. MEMBER_ADD
 * spells out the same layout under other keys, so a change of the bytes has to be made there as
 * well.
 */
const MEMBER = record((r) => ({ ...readMember(r), Memo: r.str(50), CharName: r.str(24) }));
/**
 * The empty strings read nothing. They give the result the keys Memo and CharName although the
 * packet has neither.
 */
const MEMBER2 = record((r) => ({ ...readMember(r), LastLogin: r.i32(), Memo: '', CharName: '' }));
/**
 * LastLogin has to be read before the name, and only the memo is a substitute here.
 */
const MEMBER3 = record((r) => ({ ...readMember(r), LastLogin: r.i32(), CharName: r.str(24), Memo: '' }));

/**
 * The date is checked at each read and not once at load time, because PACKETVER can change in
 * between. Spreading false adds no key, so from 20100803 on the result has no account at all, and
 * a record shrinks from 88 bytes to 64.
 */
const BAN = record((r) => ({
    charname: r.str(24),
    ...(!since(20_100_803) && { account: r.str(24) }),
    reason: r.str(40),
}));
/**
 * Identifies the member by GID alone. The empty charname takes no bytes, so a record has 44.
 */
const BAN2 = record((r) => ({ GID: r.u32(), reason: r.str(40), charname: '' }));
/**
 * The name is last here but first in BAN, so the two cannot share a reader.
 */
const BAN3 = record((r) => ({ GID: r.u32(), reason: r.str(40), charname: r.str(24) }));

/**
 * Reads 68 bytes: eleven numbers of four bytes and a name of 24. The versions of GUILD_INFO all
 * start with them.
 */
const readGuild = (r: PacketReader) => ({
    GDID: r.i32(),
    level: r.i32(),
    userNum: r.i32(),
    maxUserNum: r.i32(),
    userAverageLevel: r.i32(),
    exp: r.i32(),
    maxExp: r.i32(),
    point: r.i32(),
    honor: r.i32(),
    virtue: r.i32(),
    emblemVersion: r.i32(),
    guildname: r.str(24),
});
/**
 * Reads 108 bytes, which with the id make the 110 of GUILD_INFO. GUILD_INFO2 has zeny after them
 * and so 114.
 */
const readGuild1 = (r: PacketReader) => ({ ...readGuild(r), masterName: r.str(24), manageLand: r.bin(16) });
/**
 * Reads 92 bytes without a name for the master, which with the id make the 94 of GUILD_INFO3.
 * GUILD_INFO4 has the name after them: 94 + 24 = 118.
 */
const readGuild3 = (r: PacketReader) => ({
    ...readGuild(r),
    manageLand: r.str(16),
    zeny: r.i32(),
    masterAID: r.i32(),
});

/**
 * Reads 41 bytes, all that UPDATE_GDID has after its id. UPDATE_GDID2 needs 4 more for masterGID
 * and checks for all 45 before the first read, so a shorter packet gives an empty object and not
 * half a membership.
 */
const readMembership = (r: PacketReader) => ({
    GDID: r.u32(),
    emblemVersion: r.i32(),
    right: r.i32(),
    isMaster: r.u8(),
    InterSID: r.i32(),
    GName: r.str(24),
});

const readNotice = (r: PacketReader) => ({ subject: r.str(60), notice: r.str(120) });
/**
 * Serves the answers that name the character. The two whose names end in DELNAME have a GID
 * instead, in opposite places: ACK_LEAVE_GUILD_DELNAME starts with it and ACK_BAN_GUILD_DELNAME
 * ends with it. Both have 46 bytes, so a mix-up would not show in the size.
 */
const readDeparture = (r: PacketReader) => ({ charName: r.str(24), reasonDesc: r.str(40) });

/**
 * Leaving and expelling send the same fields and differ in the packet id alone.
 */
const departure = { GDID: u32, AID: i32, GID: i32, reasonDesc: str(40) };
/**
 * One record of a list. No count is sent, so the packet's length tells the number of records: 16
 * bytes for one member, 28 for two.
 */
const memberPosition = group({ AID: i32, GID: i32, positionID: i32 });
const position = group({ positionID: i32, right: i32, ranking: i32, payRate: i32, posName: knownName() });

/**
 * The fields without a fixed size, such as img, memberInfo and msg, are each alone in their
 * request. Their end is the end of the packet, so nothing could be told apart after them.
 */
export const CZ = {
    REQ_GUILD_MENUINTERFACE: request(0x014d, {}),
    REQ_GUILD_MENU: request(0x014f, { Type: i32 }),
    REQ_GUILD_EMBLEM_IMG: request(0x0151, { GDID: i32 }),
    REGISTER_GUILD_EMBLEM_IMG: request(0x0153, { img: bytes }),
    REQ_ADD_NEW_EMBLEM: request(0x0b46, { GDID: u32, version: u32 }),
    REQ_CHANGE_MEMBERPOS: request(0x0155, { memberInfo: list(memberPosition) }),
    REQ_OPEN_MEMBER_INFO: request(0x0157, { AID: i32 }),
    REQ_LEAVE_GUILD: request(0x0159, departure),
    REQ_BAN_GUILD: request(0x015b, departure),
    REQ_DISORGANIZE_GUILD: request(0x015d, { key: secret(knownName(40)) }),
    REG_CHANGE_GUILD_POSITIONINFO: request(0x0161, { memberList: list(position) }),
    REQ_MAKE_GUILD: request(0x0165, { GID: u32, GName: str(24) }),
    REQ_JOIN_GUILD: request(0x0168, { AID: u32, MyAID: u32, MyGID: u32 }),
    REQ_JOIN_GUILD2: request(0x0916, { name: knownName() }),
    JOIN_GUILD: request(0x016b, { GDID: u32, answer: i32 }),
    GUILD_NOTICE: request(0x016e, { GDID: u32, subject: str(60), notice: str(120) }),
    REQ_ALLY_GUILD: request(0x0170, { AID: u32, MyAID: u32, MyGID: u32 }),
    ALLY_GUILD: request(0x0172, { otherAID: u32, answer: i32 }),
    REQ_HOSTILE_GUILD: request(0x0180, { AID: u32 }),
    REQ_DELETE_RELATED_GUILD: request(0x0183, { OpponentGDID: u32, Relation: i32 }),
    REQ_GUILD_MEMBER_INFO: request(0x0175, { GID: i32 }),
    GUILD_CHAT: request(0x017e, { msg: signedLine }),
    GUILD_ZENY: request(0x01b7, { zeny: i32 }),
};

/**
 * An optional value can be found by r.remaining if it comes last. CHANGE_GUILD2 has 8 bytes of
 * data before 20190619 and 12 from then on, so after two numbers either 0 or 4 remain, and AID is
 * read in the second case. CHANGE_GUILD starts with AID and has a version of two bytes, so it
 * needs its own reader. ACK_OPEN_MEMBER_INFO has no reader because its 2 bytes are the id.
 */
export const ZC = {
    ACK_GUILD_MENUINTERFACE: reply(0x014e, 6, (r) => ({ guildMemuFlag: r.i32() })),
    MYGUILD_BASIC_INFO: reply(0x014c, -1, (r) => ({ relatedGuildList: r.list(RELATED_GUILD) })),
    GUILD_INFO: reply(0x0150, 110, readGuild1),
    GUILD_INFO2: reply(0x01b6, 114, (r) => ({ ...readGuild1(r), zeny: r.i32() })),
    GUILD_INFO3: reply(0x0a84, 94, (r) => {
        // The result is kept because masterAID goes into two keys. Another r.i32() in its place
        // would read past the 92 bytes of data.
        const guild = readGuild3(r);
        // This version of the packet has no name, so the windows show the master's account id instead.
        return { ...guild, masterName: guild.masterAID };
    }),
    GUILD_INFO4: reply(0x0b7b, 118, (r) => ({ ...readGuild3(r), masterName: r.str(24) })),
    GUILD_AGIT_INFO: reply(0x0b27, -1, (r) => ({ castle_list: r.text() })),
    GUILD_EMBLEM_IMG: reply(0x0152, -1, (r) => ({ GDID: r.i32(), emblemVersion: r.i32(), img: r.bytes() })),
    GUILD_NOTICE: reply(0x016f, 182, readNotice),
    GUILD_CHAT: reply(0x017f, -1, (r) => ({ msg: r.text() })),
    GUILD_SKILLINFO: reply(0x0162, -1, (r) => ({ skillPoint: r.i16(), skillList: r.list(SKILL) })),
    GUILD_ZENY_ACK: reply(0x01b8, 3, (r) => ({ ret: r.u8() })),

    MEMBERMGR_INFO: reply(0x0154, -1, (r) => ({ memberInfo: r.list(MEMBER) })),
    MEMBERMGR_INFO2: reply(0x0aa5, -1, (r) => ({ memberInfo: r.list(MEMBER2) })),
    MEMBERMGR_INFO3: reply(0x0b7d, -1, (r) => ({ memberInfo: r.list(MEMBER3) })),
    ACK_GUILD_MEMBER_INFO: reply(0x0176, 106, (r) => ({ Info: MEMBER.read(r) })),
    MEMBER_ADD: reply(0x0182, 106, (r) => ({
        Info: {
            AID: r.i32(),
            GID: r.i32(),
            head: r.i16(),
            headPalette: r.i16(),
            sex: r.i16(),
            job: r.i16(),
            level: r.i16(),
            contributionExp: r.i32(),
            currentState: r.i32(),
            positionID: r.i32(),
            intro: r.str(50),
            charname: r.str(24),
        },
    })),
    ACK_OPEN_MEMBER_INFO: reply(0x0158, 2),
    ACK_REQ_CHANGE_MEMBERS: reply(0x0156, -1, (r) => ({ memberInfo: r.list(MEMBER_POSITION) })),
    UPDATE_CHARSTAT: reply(0x016d, 14, (r) => ({ AID: r.u32(), GID: r.u32(), status: r.i32() })),
    UPDATE_CHARSTAT2: reply(0x01f2, 20, (r) => ({
        AID: r.u32(),
        GID: r.u32(),
        status: r.i32(),
        sex: r.i16(),
        head: r.i16(),
        headPalette: r.i16(),
    })),
    NOTIFY_POSITION_TO_GUILDM: reply(0x01eb, 10, (r) => ({ AID: r.u32(), xPos: r.i16(), yPos: r.i16() })),
    GUILD_MEMBER_MAP_CHANGE: reply(0x01ec, 26, (r) => ({ GDID: r.u32(), AID: r.u32(), mapName: r.bin(16) })),

    POSITION_INFO: reply(0x0160, -1, (r) => ({ memberInfo: r.list(POSITION) })),
    POSITION_ID_NAME_INFO: reply(0x0166, -1, (r) => ({ memberList: r.list(POSITION_NAME) })),
    ACK_CHANGE_GUILD_POSITIONINFO: reply(0x0174, -1, (r) => ({ memberList: r.list(NAMED_POSITION) })),

    RESULT_MAKE_GUILD: reply(0x0167, 3, (r) => ({ result: r.u8() })),
    ACK_DISORGANIZE_GUILD_RESULT: reply(0x015e, 6, (r) => ({ reason: r.i32() })),
    ACK_DISORGANIZE_GUILD: reply(0x015f, 42, (r) => ({ reasonDesc: r.str(40) })),
    ACK_REQ_JOIN_GUILD: reply(0x0169, 3, (r) => ({ answer: r.u8() })),
    REQ_JOIN_GUILD: reply(0x016a, 30, (r) => ({ GDID: r.u32(), guildName: r.str(24) })),
    UPDATE_GDID: reply(0x016c, 43, readMembership),
    UPDATE_GDID2: reply(0x02f7, 47, (r) => ({
        ...(r.remaining >= MEMBERSHIP2_BYTES && { ...readMembership(r), masterGID: r.u32() }),
    })),
    CHANGE_GUILD: reply(0x01b4, 12, (r) => ({ AID: r.u32(), GDID: r.u32(), emblemVersion: r.u16() })),
    CHANGE_GUILD2: reply(0x0b1f, { 0: 10, 20_190_619: 14 }, (r) => ({
        GDID: r.u32(),
        emblemVersion: r.u32(),
        ...(r.remaining >= 4 && { AID: r.u32() }),
    })),
    CHANGE_GUILD3: reply(0x0b47, 14, (r) => ({ GDID: r.u32(), emblemVersion: r.u32(), AID: r.u32() })),

    ACK_LEAVE_GUILD: reply(0x015a, 66, readDeparture),
    ACK_LEAVE_GUILD_DELNAME: reply(0x0a83, 46, (r) => ({ GID: r.u32(), reasonDesc: r.str(40) })),
    ACK_BAN_GUILD: reply(0x015c, 90, (r) => ({ ...readDeparture(r), account: r.str(24) })),
    ACK_BAN_GUILD_SSO: reply(0x0839, 66, readDeparture),
    ACK_BAN_GUILD_DELNAME: reply(0x0a82, 46, (r) => ({ reasonDesc: r.str(40), GID: r.u32() })),
    BAN_LIST: reply(0x0163, -1, (r) => ({ banList: r.list(BAN) })),
    BAN_LIST2: reply(0x0a87, -1, (r) => ({ banList: r.list(BAN2) })),
    BAN_LIST3: reply(0x0b7c, -1, (r) => ({ banList: r.list(BAN3) })),

    OTHER_GUILD_LIST: reply(0x0164, -1, (r) => ({ guildList: r.list(GUILD) })),
    REQ_ALLY_GUILD: reply(0x0171, 30, (r) => ({ otherAID: r.u32(), guildName: r.str(24) })),
    ACK_REQ_ALLY_GUILD: reply(0x0173, 3, (r) => ({ answer: r.u8() })),
    ACK_REQ_HOSTILE_GUILD: reply(0x0181, 3, (r) => ({ result: r.u8() })),
    ADD_RELATED_GUILD: reply(0x0185, 34, (r) => ({
        Info: { relation: r.i32(), GDID: r.i32(), guildname: r.str(24) },
    })),
    DELETE_RELATED_GUILD: reply(0x0184, 10, (r) => ({ OpponentGDID: r.u32(), Relation: r.i32() })),
};
