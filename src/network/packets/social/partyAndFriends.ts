/*
 * Defines the bytes of packets about parties, party booking, friends, clans, couples and adoption.
 * Plain requests list their fields in the order of sending, and replies read theirs in the order
 * of their properties. Three requests have forms that differ in more than the id: for them, a
 * build function asks layoutOf for the id and size in force at the client date, picks the fields
 * that fit that size and hands them to buildPacket. Replies with several versions are put together
 * from small shared readers. A change in such a reader moves the bytes of each packet that uses
 * it, so their sizes have to be checked together.
 */
import type { DatedRequest } from '../../../core/state/PACKETVER';
import { readSlot, readSlot32 } from '../items/itemRecords';
import {
    array,
    type Fields,
    group,
    i8,
    i16,
    i32,
    knownName,
    signedLine,
    str,
    u8,
    u32,
    type ValuesOf,
} from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { buildPacket, customRequest, datedRequest, layoutOf, request } from '../layout/request';

const ALSO_INCOMING = { alsoIncoming: true };

/** The sizes that tell the forms of a request apart. The function that builds it chooses its fields by them. */
const SHORT_FRIEND_ANSWER = 11;
/**
 * Made up of 2 bytes for the id, 2 for the level, 2 for the map and 12 for six jobs.
 */
const BOOKING_WITH_JOBS = 18;
/**
 * Made up of the id, Level, MapID, LastIndex and ResultCount: 2 + 2 + 2 + 4 + 2.
 */
const SEARCH_WITHOUT_JOB = 12;

/**
 * Takes 46 bytes. MEMBER2 calls read() of this record and finds its own 4 bytes behind them.
 */
const MEMBER = record((r) => ({
    AID: r.u32(),
    characterName: r.str(24),
    mapName: r.bin(16),
    role: r.u8(),
    state: r.u8(),
}));
const MEMBER2 = record((r) => ({ ...MEMBER.read(r), class_: r.i16(), baseLevel: r.i16() }));
/**
 * GID stands between AID and the name, so MEMBER cannot be reused. A record has 54 bytes, and
 * class_ is unsigned here but signed in MEMBER2.
 */
const MEMBER3 = record((r) => ({
    AID: r.u32(),
    GID: r.u32(),
    characterName: r.str(24),
    mapName: r.bin(16),
    role: r.u8(),
    state: r.u8(),
    class_: r.u16(),
    baseLevel: r.i16(),
}));
/**
 * ADD_FRIENDS_LIST also reads one of these after its result: 2 + 2 + 32 = 36 bytes.
 */
const FRIEND = record((r) => ({ AID: r.u32(), GID: r.u32(), Name: r.str(24) }));
/**
 * A field and not a record, because r.times takes the same kind of field that requests are built
 * from.
 */
const CLAN_NAME = str(24);

/**
 * Reads the 69 bytes that the four versions of ADD_MEMBER_TO_GROUP share. They differ in the ids
 * and levels before this part and in the item rules after it: the first has 2 + 8 + 69 = 79 bytes,
 * the last 2 + 16 + 69 + 2 = 89.
 */
const readPlaceAndNames = (r: PacketReader) => ({
    xPos: r.i16(),
    yPos: r.i16(),
    state: r.u8(),
    groupName: r.str(24),
    characterName: r.str(24),
    mapName: r.bin(16),
});

const readItemRules = (r: PacketReader) => ({ ItemPickupRule: r.u8(), ItemDivisionRule: r.u8() });

const readInvitation = (r: PacketReader) => ({ GRID: r.u32(), groupName: r.str(24) });

/**
 * Both directions of the search, for a party and for a member, answer with these 52 bytes.
 */
const readSeeker = (r: PacketReader) => ({
    Name: r.str(24),
    Job: r.u32(),
    Level: r.u32(),
    mapName: r.bin(16),
    Option: r.u32(),
});

/**
 * Gives each of the six jobs its own key, while BOOKING puts the same 12 bytes into one array.
 * Code written for one of these results cannot take the other.
 */
const readJobs = (r: PacketReader) => ({
    Job1: r.i16(),
    Job2: r.i16(),
    Job3: r.i16(),
    Job4: r.i16(),
    Job5: r.i16(),
    Job6: r.i16(),
});

const readBooking = (r: PacketReader) => ({ Index: r.u32(), CharName: r.str(24), ExpireTime: r.i32() });

/**
 * An entry has 32 + 2 + 2 + 12 = 48 bytes. PARTY_BOOKING_NOTIFY_INSERT carries the same bytes for
 * a single entry, hence its size of 50.
 */
const BOOKING = record((r) => ({
    ...readBooking(r),
    Detail: { Level: r.i16(), MapID: r.i16(), Job: r.times(6, i16) },
}));

const readSuitor = (r: PacketReader) => ({ AID: r.u32(), GID: r.u32(), name: r.str(24) });

/**
 * Reads a clan followed by two runs of names that have no mark between them.
 */
function readClan(r: PacketReader) {
    // These 70 bytes are read into a constant first, because the lists need both counts before
    // they can start.
    const clan = {
        clanId: r.i32(),
        name: r.str(24),
        master: r.str(24),
        territory: r.str(16),
        allyCount: r.u8(),
        antagonistCount: r.u8(),
    };
    // The allies have to be read first. With counts of 2 and 1, the next 48 bytes are allies and
    // the 24 after them an antagonist; with the two lines swapped, names would land in the wrong
    // list while the size still fits.
    return {
        ...clan,
        allyList: r.times(clan.allyCount, CLAN_NAME),
        antagonistList: r.times(clan.antagonistCount, CLAN_NAME),
    };
}

const itemRules = { ItemPickupRule: u8, ItemDivisionRule: u8 };
/**
 * Takes 12 bytes however many jobs are given: [3, 4] is sent as 3, 4 and four zeros.
 */
const jobs = array(6, i16);
const proposalAnswer = { AID: u32, GID: u32, answer: i32 };

/**
 * Result is listed in its wide form, and buildFriendAnswer swaps in a narrower field where the
 * size asks for it.
 */
const friendAnswer = { ReqAID: u32, ReqGID: u32, Result: i32 };
/**
 * Holds what a caller can set, not what is sent: Job and Notice never travel together. The two
 * constants below are the forms that do.
 */
const registration = { RegisterInfo: group({ Level: i16, MapID: i16, Job: jobs, Notice: str(37) }) };
const registeredJobs = { RegisterInfo: group({ Level: i16, MapID: i16, Job: jobs }) };
const registeredText = { RegisterInfo: group({ Level: i16, Notice: str(37) }) };
/**
 * Lists the longest form in the order of sending. buildSearch derives the shorter ones from it by
 * leaving fields out.
 */
const search = { Level: i16, MapID: i16, Job: i16, LastIndex: u32, ResultCount: i16 };

/**
 * Joins the values of a request with the type that layoutOf works on, so a builder can use one
 * object for both.
 */
type Dated<F extends Fields> = ValuesOf<F> & DatedRequest;

/**
 * Builds the answer to someone who wants to be a friend, with the result in one byte or in four. A
 * Result of 3 ends the packet of 11 bytes with 3, and the packet of 14 bytes with 3, 0, 0, 0.
 */
function buildFriendAnswer(values: Dated<typeof friendAnswer>) {
    // What follows the size in a layout are offsets. They are passed on to buildPacket, which the
    // other two builders call without any.
    const [, id, size, ...offsets] = layoutOf(values);
    const Result = size === SHORT_FRIEND_ANSWER ? i8 : i32;
    // Result replaces a key that the spread has already set, so it keeps its third place. The
    // order of the keys decides the order of the bytes.
    return buildPacket(id, { ...friendAnswer, Result }, values, size, offsets);
}

/**
 * Builds an entry for the list of parties that look for members. It holds the wanted jobs or, in the newer form, a
 * text.
 */
function buildRegistration(values: Dated<typeof registration>) {
    const [, id, size] = layoutOf(values);
    // Only the exact size leads to the form with jobs. Any other gets the text, for example 41 = 2
    // + 2 + 37.
    if (size === BOOKING_WITH_JOBS) return buildPacket(id, registeredJobs, values, size);
    return buildPacket(id, registeredText, values, size);
}

/** Builds the search for parties that look for members. Its shortest form has no field for the map. */
function buildSearch(values: Dated<typeof search>) {
    const [, id, size] = layoutOf(values);
    // Takes the first three fields out, so that rest keeps LastIndex and ResultCount in their
    // order. The shorter forms then put Level, and MapID where it fits, in front again.
    const { Level, MapID, Job, ...rest } = search;
    // A size of 14 has room for map and job, 12 for the map alone and 10 for neither. The checks
    // go from the longest form down, so what reaches the last line is smaller than 12.
    if (size > SEARCH_WITHOUT_JOB) return buildPacket(id, search, values, size);
    if (size === SEARCH_WITHOUT_JOB) return buildPacket(id, { Level, MapID, ...rest }, values, size);
    return buildPacket(id, { Level, ...rest }, values, size);
}

/**
 * The entries made with datedRequest and customRequest depend on the client date for their layout,
 * and the custom ones bring their own builder. JOIN_COUPLE and JOIN_BABY send the same fields
 * under different ids. ADD_FRIENDS needs no builder because its one field does not vary with the
 * size.
 */
export const CZ = {
    MAKE_GROUP: request(0x00f9, { groupName: str(24) }),
    MAKE_GROUP2: request(0x01e8, { groupName: str(24), ...itemRules }),
    REQ_JOIN_GROUP: datedRequest({ AID: i32, CharName: knownName() }, 0x02c4),
    JOIN_GROUP: request(0x00ff, { GRID: u32, answer: i32 }),
    PARTY_JOIN_REQ_ACK: request(0x02c7, { GRID: u32, bAccept: u8 }),
    REQ_LEAVE_GROUP: request(0x0100, {}),
    REQ_EXPEL_GROUP_MEMBER: request(0x0103, { AID: u32, characterName: knownName() }),
    CHANGE_GROUP_MASTER: request(0x07da, { AID: u32 }),
    CHANGE_GROUPEXPOPTION: request(0x0102, { expOption: u32 }),
    GROUPINFO_CHANGE_V2: request(0x07d7, { expOption: u32, ...itemRules }, ALSO_INCOMING),
    PARTY_CONFIG: request(0x02c8, { bRefuseJoinMsg: u8 }),
    REQUEST_CHAT_PARTY: request(0x0108, { msg: signedLine }),
    SEEK_PARTY: request(0x07dc, { Option: u32 }),
    SEEK_PARTY_MEMBER: request(0x07de, { Job: u32, Level: u32, mapName: str(16), Option: u32 }),

    PARTY_BOOKING_REQ_REGISTER: customRequest(registration, buildRegistration, 0x0802),
    PARTY_BOOKING_REQ_SEARCH: customRequest(search, buildSearch),
    PARTY_BOOKING_REQ_DELETE: datedRequest({}),
    PARTY_BOOKING_REQ_UPDATE: request(0x0808, { Job: jobs }),

    ADD_FRIENDS: datedRequest({ name: knownName() }),
    ACK_REQ_ADD_FRIENDS: customRequest(friendAnswer, buildFriendAnswer),
    DELETE_FRIENDS: request(0x0203, { AID: u32, GID: u32 }),

    CLAN_CHAT: request(0x098d, { msg: signedLine }, ALSO_INCOMING),

    JOIN_COUPLE: request(0x01e3, proposalAnswer),
    REQ_JOIN_COUPLE: request(0x01e5, { AID: u32 }),
    JOIN_BABY: request(0x01f7, proposalAnswer),
    REQ_JOIN_BABY: request(0x01f9, { AID: u32 }),
    DORIDORI: request(0x01e7, {}),
    CHOPOKGI: request(0x01ed, {}),
};

/**
 * One reader can serve two sizes if the extra value is last and r.remaining is asked before it is
 * read. ITEM_PICKUP_PARTY2 has nothing left after RefiningLevel at 32 bytes and one byte, the
 * grade, at 33. FRIENDS_STATE has 0 or 24 bytes left after the state, so Name is a key of the
 * longer form alone. In ITEM_PICKUP_PARTY no field is optional: the 10 bytes between 22 and 32
 * come from wider item ids in ITID and slot.
 */
export const ZC = {
    ACK_MAKE_GROUP: reply(0x00fa, 3, (r) => ({ result: r.u8() })),
    GROUP_LIST: reply(0x00fb, -1, (r) => ({ groupName: r.str(24), groupInfo: r.list(MEMBER) })),
    GROUP_LIST2: reply(0x0a44, -1, (r) => ({ groupName: r.str(24), groupInfo: r.list(MEMBER2) })),
    GROUP_LIST3: reply(0x0ae5, -1, (r) => ({ groupName: r.str(24), groupInfo: r.list(MEMBER3) })),
    ACK_REQ_JOIN_GROUP: reply(0x00fd, 27, (r) => ({ characterName: r.str(24), answer: r.u8() })),
    REQ_JOIN_GROUP: reply(0x00fe, 30, readInvitation),
    PARTY_JOIN_REQ_ACK: reply(0x02c5, 30, (r) => ({ characterName: r.str(24), answer: r.i32() })),
    PARTY_JOIN_REQ: reply(0x02c6, 30, readInvitation),
    ADD_MEMBER_TO_GROUP: reply(0x0104, 79, (r) => ({ AID: r.u32(), role: r.u32(), ...readPlaceAndNames(r) })),
    ADD_MEMBER_TO_GROUP2: reply(0x01e9, 81, (r) => ({
        AID: r.u32(),
        role: r.u32(),
        ...readPlaceAndNames(r),
        ...readItemRules(r),
    })),
    ADD_MEMBER_TO_GROUP3: reply(0x0a43, 85, (r) => ({
        AID: r.u32(),
        GID: r.u32(),
        role: r.u32(),
        ...readPlaceAndNames(r),
        ...readItemRules(r),
    })),
    ADD_MEMBER_TO_GROUP4: reply(0x0ae4, 89, (r) => ({
        AID: r.u32(),
        GID: r.u32(),
        role: r.u32(),
        class_: r.i16(),
        baseLevel: r.i16(),
        ...readPlaceAndNames(r),
        ...readItemRules(r),
    })),
    DELETE_MEMBER_FROM_GROUP: reply(0x0105, 31, (r) => ({
        AID: r.u32(),
        characterName: r.str(24),
        result: r.u8(),
    })),
    CHANGE_GROUP_MASTER: reply(0x07fc, 10, (r) => ({ OldMasterAID: r.u32(), NewMasterAID: r.u32() })),
    GROUPINFO_CHANGE: reply(0x0101, 6, (r) => ({ expOption: r.u32() })),
    REQ_GROUPINFO_CHANGE_V2: reply(0x07d8, 8, (r) => ({ expOption: r.u32(), ...readItemRules(r) })),
    PARTY_CONFIG: reply(0x02c9, 3, (r) => ({ bRefuseJoinMsg: r.u8() })),
    NOTIFY_HP_TO_GROUPM: reply(0x0106, 10, (r) => ({ AID: r.u32(), hp: r.i16(), maxhp: r.i16() })),
    NOTIFY_HP_TO_GROUPM_R2: reply(0x080e, 14, (r) => ({ AID: r.u32(), hp: r.i32(), maxhp: r.i32() })),
    NOTIFY_POSITION_TO_GROUPM: reply(0x0107, 10, (r) => ({ AID: r.u32(), xPos: r.i16(), yPos: r.i16() })),
    GROUP_ISALIVE: reply(0x0ab2, 7, (r) => ({ AID: r.u32(), isDead: r.i8() })),
    NOTIFY_CHAT_PARTY: reply(0x0109, -1, (r) => ({ AID: r.u32(), msg: r.text() })),
    ITEM_PICKUP_PARTY: reply(0x02b8, { 0: 22, 20_181_121: 32 }, (r) => ({
        accountID: r.u32(),
        ITID: r.itemId(),
        IsIdentified: r.u8(),
        IsDamaged: r.u8(),
        RefiningLevel: r.u8(),
        slot: readSlot(r),
        location: r.u16(),
        type: r.u8(),
    })),
    ITEM_PICKUP_PARTY2: reply(0x0b67, { 0: 32, 20_191_224: 33 }, (r) => ({
        AID: r.u32(),
        ITID: r.u32(),
        IsIdentified: r.u8(),
        IsDamaged: r.u8(),
        slot: readSlot32(r),
        location: r.u16(),
        itemType: r.u8(),
        RefiningLevel: r.u8(),
        ...(r.remaining > 0 && { grade: r.u8() }),
    })),
    SEEK_PARTY: reply(0x07dd, 54, readSeeker),
    SEEK_PARTY_MEMBER: reply(0x07df, 54, readSeeker),

    PARTY_BOOKING_ACK_REGISTER: reply(0x0803, 4, (r) => ({ Result: r.i16() })),
    PARTY_BOOKING_ACK_SEARCH: reply(0x0805, -1, (r) => ({ IsExistMoreResult: r.u8(), Info: r.list(BOOKING) })),
    PARTY_BOOKING_ACK_DELETE: reply(0x0807, 4, (r) => ({ Result: r.i16() })),
    PARTY_BOOKING_NOTIFY_INSERT: reply(0x0809, 50, (r) => ({
        Info: { ...readBooking(r), Detail: { Level: r.i16(), MapID: r.i16(), ...readJobs(r) } },
    })),
    PARTY_BOOKING_NOTIFY_UPDATE: reply(0x080a, 18, (r) => ({ Index: r.u32(), ...readJobs(r) })),
    PARTY_BOOKING_NOTIFY_DELETE: reply(0x080b, 6, (r) => ({ Index: r.u32() })),

    FRIENDS_LIST: reply(0x0201, -1, (r) => ({ friendList: r.list(FRIEND) })),
    // The length of this packet's later version is a guess: 24 bytes for a name are added, as in similar packets.
    FRIENDS_STATE: reply(0x0206, { 0: 11, 20_180_315: 35 }, (r) => ({
        AID: r.u32(),
        GID: r.u32(),
        State: r.u8(),
        ...(r.remaining >= 24 && { Name: r.str(24) }),
    })),
    REQ_ADD_FRIENDS: reply(0x0207, 34, (r) => ({ ReqAID: r.u32(), ReqGID: r.u32(), Name: r.str(24) })),
    ADD_FRIENDS_LIST: reply(0x0209, 36, (r) => ({ Result: r.i16(), ...FRIEND.read(r) })),
    DELETE_FRIENDS: reply(0x020a, 10, (r) => ({ AID: r.u32(), GID: r.u32() })),

    NOTIFY_CLAN_CONNECTINFO: reply(0x0988, 6, (r) => ({ membersOnline: r.i16(), membersTotal: r.i16() })),
    ACK_CLAN_LEAVE: reply(0x0989, 2),
    CLANINFO: reply(0x098a, -1, readClan),
    NOTIFY_CLAN_CHAT: reply(0x098e, -1, (r) => ({ memberName: r.str(24), message: r.text() })),

    // In spite of its name, this packet has nothing to do with couples: it tells one of the character's stats.
    COUPLESTATUS: reply(0x0141, 14, (r) => ({
        statusType: r.u32(),
        defaultStatus: r.i32(),
        plusStatus: r.i32(),
    })),
    REQ_COUPLE: reply(0x01e2, 34, readSuitor),
    START_COUPLE: reply(0x01e4, 2),
    COUPLENAME: reply(0x01e6, 26, (r) => ({ CoupleName: r.str(24) })),
    CONGRATULATION: reply(0x01ea, 6, (r) => ({ AID: r.u32() })),
    REQ_BABY: reply(0x01f6, 34, readSuitor),
    START_BABY: reply(0x01f8, 2),
    DIVORCE: reply(0x0205, 26, (r) => ({ name: r.str(24) })),
    BABYMSG: reply(0x0216, 6, (r) => ({ MsgNo: r.i32() })),
};
