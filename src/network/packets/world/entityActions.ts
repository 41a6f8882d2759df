/*
 * Describes packets for the actions, names, looks, states and effects of units, in both
 * directions. CZ holds requests as lists of fields, and ZC holds replies as an id, a size and a
 * function that turns the bytes into an object. Each read moves the reader on, and an object
 * literal evaluates its properties in order, so the order of the properties is the order of the
 * bytes. A size counts the 2 bytes of the packet id; where it is a table, each key is the client
 * date from which that size holds.
 */
import { knownName, u8, u32 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { reply } from '../layout/reply';
import { datedRequest, request } from '../layout/request';
import { since } from '../layout/since';

/**
 * These fields take 100 bytes: 4 for AID and 4 times 24 for the names. With the packet id that is
 * the 102 of ACK_REQNAMEALL. ACK_REQNAMEALL2 reads TitleID after them, which gives 106, so a new
 * field here would shift TitleID and break both sizes.
 */
const readNames = (r: PacketReader) => ({
    AID: r.u32(),
    CName: r.str(24),
    PName: r.str(24),
    GName: r.str(24),
    RName: r.str(24),
});

/**
 * Shared by three effect replies. NOTIFY_EFFECT3 reads numdata after these 8 bytes.
 */
const readEffect = (r: PacketReader) => ({ AID: r.u32(), effectID: r.i32() });

/**
 * One byte for each element, 9 in all. They end MONSTER_INFO: 2 bytes for the packet id, 18 for
 * the fields before them and 9 here make 29.
 */
const readElements = (r: PacketReader) => ({
    water: r.u8(),
    earth: r.u8(),
    fire: r.u8(),
    wind: r.u8(),
    poison: r.u8(),
    saint: r.u8(),
    dark: r.u8(),
    mental: r.u8(),
    undead: r.u8(),
});

/**
 * The order of the fields is the order in which they are sent. A request made with datedRequest
 * can be given an id for a client date through PACKETVER.addSupport.
 */
export const CZ = {
    REQUEST_ACT: datedRequest({ targetGID: u32, action: u8 }, 0x0437),
    REQNAME: datedRequest({ AID: u32 }, 0x0368),
    PKMODE_CHANGE: request(0x0138, { isTurnOn: u8 }),
    REQNAME_BYGID: datedRequest({ GID: u32 }, 0x0369),
    SHIFT: request(0x01bb, { CharacterName: knownName() }),
    STANDING_RESURRECTION: request(0x0292, {}),
};

/**
 * NOTIFY_ACT3 has one byte more than NOTIFY_ACT2 before the count: skip(1) gives no value, so ??
 * goes on to read the count. SPRITE_CHANGE2 asks since() on each read, so its two values are
 * signed 16-bit numbers before 20181121 and unsigned 32-bit ones from then on: 2 + 4 + 1 + 2 + 2 =
 * 11 bytes become 2 + 4 + 1 + 4 + 4 = 15. The size table and these widths must change together.
 */
export const ZC = {
    NOTIFY_ACT: reply(0x008a, 29, (r) => ({
        GID: r.u32(),
        targetGID: r.u32(),
        startTime: r.u32(),
        attackMT: r.i32(),
        attackedMT: r.i32(),
        damage: r.i16(),
        count: r.i16(),
        action: r.u8(),
        leftDamage: r.i16(),
    })),
    NOTIFY_ACT_POSITION: reply(0x008b, 23, (r) => ({
        GID: r.u32(),
        targetGID: r.u32(),
        startTime: r.u32(),
        xPos: r.i16(),
        yPos: r.i16(),
        damage: r.i16(),
        count: r.i16(),
        action: r.u8(),
    })),
    ATTACK_FAILURE_FOR_DISTANCE: reply(0x0139, 16, (r) => ({
        targetAID: r.u32(),
        targetXPos: r.i16(),
        targetYPos: r.i16(),
        xPos: r.i16(),
        yPos: r.i16(),
        currentAttRange: r.i16(),
    })),
    ACTION_FAILURE: reply(0x013b, 4, (r) => ({ errorCode: r.i16() })),
    NOTIFY_ACT2: reply(0x02e1, 33, (r) => ({
        GID: r.u32(),
        targetGID: r.u32(),
        startTime: r.u32(),
        attackMT: r.i32(),
        attackedMT: r.i32(),
        damage: r.i32(),
        count: r.i16(),
        action: r.u8(),
        leftDamage: r.i32(),
    })),
    NOTIFY_ACT3: reply(0x08c8, 34, (r) => ({
        GID: r.u32(),
        targetGID: r.u32(),
        startTime: r.u32(),
        attackMT: r.i32(),
        attackedMT: r.i32(),
        damage: r.i32(),
        count: r.skip(1) ?? r.i16(),
        action: r.u8(),
        leftDamage: r.i32(),
    })),

    ENTRY_ACK: reply(0x008f, 6, (r) => {
        // This structure reads the packet's own id as its header, because 6 bytes have no room for another.
        r.position = 0;
        // After the step back, the first two bytes are the packet id and AID follows at position
        // 2.
        return { Header: r.i16(), AID: r.i32() };
    }),
    ACK_REQNAME: reply(0x0095, 30, (r) => ({ AID: r.u32(), CName: r.str(24) })),
    ACK_REQNAME_BYGID: reply(0x0194, 30, (r) => ({ GID: r.u32(), CName: r.str(24) })),
    ACK_REQNAMEALL: reply(0x0195, 102, readNames),
    ACK_REQNAMEALL2: reply(0x0a30, 106, (r) => ({ ...readNames(r), TitleID: r.u32() })),
    ACK_REQNAMEALL3: reply(0x0adf, 58, (r) => ({
        AID: r.u32(),
        GID: r.u32(),
        CName: r.str(24),
        Title: r.str(24),
    })),
    ACK_REQNAME_BYGID2: reply(0x0af7, 32, (r) => ({ flag: r.u16(), GID: r.u32(), CName: r.str(24) })),

    SPRITE_CHANGE: reply(0x00c3, 8, (r) => ({ GID: r.u32(), type: r.u8(), value: r.u8() })),
    STATE_CHANGE: reply(0x0119, 13, (r) => ({
        AID: r.u32(),
        bodyState: r.i16(),
        healthState: r.i16(),
        effectState: r.i16(),
        isPKModeON: r.u8(),
    })),
    RESURRECTION: reply(0x0148, 8, (r) => ({ AID: r.u32(), type: r.i16() })),
    NOTIFY_EFFECT: reply(0x019b, 10, readEffect),
    SPRITE_CHANGE2: reply(0x01d7, { 0: 11, 20_181_121: 15 }, (r) => ({
        GID: r.u32(),
        type: r.u8(),
        value: since(20_181_121) ? r.u32() : r.i16(),
        value2: since(20_181_121) ? r.u32() : r.i16(),
    })),
    NOTIFY_EFFECT2: reply(0x01f3, 10, readEffect),
    STATE_CHANGE3: reply(0x0229, 15, (r) => ({
        AID: r.u32(),
        bodyState: r.i16(),
        healthState: r.i16(),
        effectState: r.i32(),
        isPKModeON: r.u8(),
    })),
    NOTIFY_EFFECT3: reply(0x0284, 14, (r) => ({ ...readEffect(r), numdata: r.i32() })),
    COSTUME_SPRITE_CHANGE: reply(0x0820, 11, (r) => ({ GID: r.u32(), type: r.u8(), value: r.i32() })),

    MONSTER_INFO: reply(0x018c, 29, (r) => ({
        job: r.i16(),
        level: r.i16(),
        size: r.i16(),
        hp: r.i32(),
        def: r.i16(),
        raceType: r.i16(),
        mdefPower: r.i16(),
        property: r.i16(),
        propertyTable: readElements(r),
    })),
    NOTIFY_MONSTER_HP: reply(0x0977, 14, (r) => ({ AID: r.u32(), hp: r.u32(), maxhp: r.u32() })),
    HP_INFO_TINY: reply(0x0a36, 7, (r) => ({ GID: r.u32(), hp: r.u8() })),
};
