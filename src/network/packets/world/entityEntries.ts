/*
 * Reads the packets that show a unit, whether it stands, appears, acts or moves, into plain
 * objects. Small readers take one run of fields each, larger ones spread them together in byte
 * order, and a reply adds what its own packet has besides. Properties are evaluated from top to
 * bottom and move the same reader on, so moving a line or a spread changes what the later fields
 * get. A fixed size must equal the sum of the fields plus 2 bytes for the packet id. Widths that
 * depend on the client date are chosen by since() while reading.
 */
import type { PacketReader } from '../layout/PacketReader';
import { reply } from '../layout/reply';
import { since } from '../layout/since';

/** The size of two old packets before the client of 20071127. They have no object type then, and so one byte less. */
const STANDENTRY_WITHOUT_TYPE = 54;
/**
 * A NOTIFY_MOVEENTRY3 packet of 64 bytes has no object type, and one of 65 or 69 bytes has it. The
 * reply compares the length of the packet and not the date.
 */
const MOVEENTRY3_WITHOUT_TYPE = 64;

/**
 * 12 bytes, for the first and second forms. Only effectState differs from readStates, which gives
 * it 4 bytes instead of 2.
 */
const readStates16 = (r: PacketReader) => ({
    speed: r.i16(),
    bodyState: r.i16(),
    healthState: r.i16(),
    effectState: r.i16(),
    job: r.i16(),
    head: r.i16(),
});

/**
 * 14 bytes, with effectState in 32 bits: a value such as 0x10000 would not fit in the 16 bits of
 * readStates16. Used from the third form on, except where a reply reads the states itself.
 */
const readStates = (r: PacketReader) => ({
    speed: r.i16(),
    bodyState: r.i16(),
    healthState: r.i16(),
    effectState: r.i32(),
    job: r.i16(),
    head: r.i16(),
});

/**
 * The packet has a shield only from client date 20181121. Before that, spreading false adds
 * nothing, so the object has no shield property at all and the run takes 6 bytes instead of 10.
 * These 4 bytes are why the sizes of the second, third and fourth forms grow at that date, such as
 * from 54 to 58 in NOTIFY_STANDENTRY2.
 */
const readHands = (r: PacketReader) => ({
    weapon: r.i32(),
    ...(since(20_181_121) && { shield: r.i32() }),
    accessory: r.i16(),
});

/**
 * Takes the same bytes as readHands, but the result has a shield at every date: before 20181121 it
 * is 0 and nothing is read for it. Used by the sixth form.
 */
const readWeaponAndShield = (r: PacketReader) => ({
    weapon: r.i32(),
    shield: since(20_181_121) ? r.i32() : 0,
    accessory: r.i16(),
});

/**
 * 10 bytes in five fields. In moving entries moveStartTime comes before this run, and from the
 * sixth form on Robe comes right after it, so neither can be part of it.
 */
const readHeadgear = (r: PacketReader) => ({
    accessory2: r.i16(),
    accessory3: r.i16(),
    headpalette: r.i16(),
    bodypalette: r.i16(),
    headDir: r.i16(),
});

/**
 * For the first and second forms. virtue has 16 bits here and 32 in readGuild, which makes this
 * run 12 bytes long and the other 14. Taking the wrong one would move the fields after it by 2
 * bytes.
 */
const readGuild16 = (r: PacketReader) => ({
    GUID: r.u32(),
    GEmblemVer: r.i16(),
    honor: r.i16(),
    virtue: r.i16(),
    isPKModeON: r.u8(),
    sex: r.u8(),
});

/**
 * For the third form and later ones. The wider virtue here and the wider effectState in readStates
 * together make the 4 bytes between NOTIFY_STANDENTRY2 with 54 and NOTIFY_STANDENTRY3 with 58.
 */
const readGuild = (r: PacketReader) => ({
    GUID: r.u32(),
    GEmblemVer: r.i16(),
    honor: r.i16(),
    virtue: r.i32(),
    isPKModeON: r.u8(),
    sex: r.u8(),
});

/**
 * The place of a unit that is not walking: 3 packed bytes for the cell and the direction, then two
 * sizes, 5 bytes in all. Cell 150, 200 with direction 0 reads as [150, 200, 0].
 */
const readPlace = (r: PacketReader) => ({ PosDir: r.pos3(), xSize: r.u8(), ySize: r.u8() });
/**
 * Takes the position of readPlace in moving entries, with 8 bytes instead of 5. The 6 packed ones
 * give two cells and two small numbers, as in [150, 200, 151, 204, 8, 8].
 */
const readMove = (r: PacketReader) => ({ MoveData: r.move6(), xSize: r.u8(), ySize: r.u8() });
/**
 * Used from the fourth form on. The replies before it read clevel alone, because their packets
 * have no font.
 */
const readLevel = (r: PacketReader) => ({ clevel: r.i16(), font: r.i16() });
/**
 * hp comes before maxhp here. NOTIFY_MOVEENTRY10 and NOTIFY_MOVEENTRY11 have them the other way
 * round and read them on their own; this reader would swap the two values there.
 */
const readLife = (r: PacketReader) => ({ hp: r.i32(), maxhp: r.i32(), isBoss: r.u8() });

/** Reads the first form of an entry up to the sex, without the object type. */
const readFirst = (r: PacketReader) => ({
    GID: r.u32(),
    ...readStates16(r),
    weapon: r.i16(),
    accessory: r.i16(),
    shield: r.i16(),
    ...readHeadgear(r),
    ...readGuild16(r),
});

/**
 * As long as readFirst before 20181121, namely 44 bytes, but weapon takes 4 of them and no 16-bit
 * shield follows the accessory. From that date on readHands adds the 32-bit shield, which makes
 * 48.
 */
const readSecond = (r: PacketReader) => ({
    GID: r.u32(),
    ...readStates16(r),
    ...readHands(r),
    ...readHeadgear(r),
    ...readGuild16(r),
});

/** Reads the third and fourth forms of an entry. */
const readThird = (r: PacketReader) => ({
    GID: r.u32(),
    ...readStates(r),
    ...readHands(r),
    ...readHeadgear(r),
    ...readGuild(r),
});

/**
 * Shared by the moving entries of the third and fourth forms. It can't build on readThird, because
 * moveStartTime stands between the hands and the headgear. Before 20181121 it takes 60 bytes: with
 * 2 for the packet id and 2 for clevel that is the 64 of NOTIFY_MOVEENTRY3, and with 2 for the id,
 * 1 for the object type and 4 for the level it is the 67 of NOTIFY_MOVEENTRY4.
 */
const readThirdMove = (r: PacketReader) => ({
    GID: r.u32(),
    ...readStates(r),
    ...readHands(r),
    moveStartTime: r.u32(),
    ...readHeadgear(r),
    ...readGuild(r),
    ...readMove(r),
});

/**
 * Starts with the object type and ends with the place, so the replies add only the state, the
 * level and the name. Weapon and accessory are read directly because this form has no shield at
 * any date; readHands would take 4 bytes too many from 20181121 on.
 */
const readFifth = (r: PacketReader) => ({
    objecttype: r.u8(),
    GID: r.u32(),
    ...readStates(r),
    weapon: r.i32(),
    accessory: r.i16(),
    ...readHeadgear(r),
    ...readGuild(r),
    ...readPlace(r),
});

/**
 * Differs from readFifth in two ways: it has a shield, and Robe stands between the headgear and
 * the guild. NOTIFY_MOVEENTRY6 needs moveStartTime in the middle of this run, so it repeats the
 * steps instead of calling this reader.
 */
const readSixth = (r: PacketReader) => ({
    objecttype: r.u8(),
    GID: r.u32(),
    ...readStates(r),
    ...readWeaponAndShield(r),
    ...readHeadgear(r),
    Robe: r.i16(),
    ...readGuild(r),
    ...readPlace(r),
});

/** Reads the seventh to ninth forms of an entry. */
const readSeventh = (r: PacketReader) => ({
    objecttype: r.u8(),
    GID: r.u32(),
    ...readStates(r),
    weapon: r.i32(),
    accessory: r.i16(),
    ...readHeadgear(r),
    Robe: r.i16(),
    ...readGuild(r),
    ...readPlace(r),
});

/**
 * Like readSeventh, with AID after GID. This form has no shield, whereas the eleventh has one that
 * is 0 before 20181121. NOTIFY_MOVEENTRY10 can't use this reader, since moveStartTime falls inside
 * the run and some of its fields, such as head and Robe, are unsigned.
 */
const readTenth = (r: PacketReader) => ({
    objecttype: r.u8(),
    GID: r.u32(),
    AID: r.u32(),
    ...readStates(r),
    weapon: r.i32(),
    accessory: r.i16(),
    ...readHeadgear(r),
    Robe: r.i16(),
    ...readGuild(r),
    ...readPlace(r),
});

/** Packets for units that come into view. Their form has changed many times; each client date uses one of them. */
export const entityEntries = {
    NOTIFY_STANDENTRY: reply(0x0078, { 0: 54, 20_071_127: 55 }, (r) => ({
        ...(r.packetLength > STANDENTRY_WITHOUT_TYPE && { objecttype: r.u8() }),
        ...readFirst(r),
        ...readPlace(r),
        state: r.u8(),
        clevel: r.i16(),
    })),
    NOTIFY_NEWENTRY: reply(0x0079, 53, (r) => ({ ...readFirst(r), ...readPlace(r), clevel: r.i16() })),
    NOTIFY_ACTENTRY: reply(0x007a, 58, (r) => ({
        ...readFirst(r),
        ...readPlace(r),
        action: r.u8(),
        actStartTime: r.u32(),
        clevel: r.i16(),
    })),
    NOTIFY_MOVEENTRY: reply(0x007b, 60, (r) => ({
        GID: r.u32(),
        ...readStates16(r),
        weapon: r.i16(),
        accessory: r.i16(),
        moveStartTime: r.u32(),
        shield: r.i16(),
        ...readHeadgear(r),
        ...readGuild16(r),
        ...readMove(r),
        clevel: r.i16(),
    })),

    NOTIFY_STANDENTRY2: reply(0x01d8, { 0: 54, 20_181_121: 58 }, (r) => ({
        ...readSecond(r),
        ...readPlace(r),
        state: r.u8(),
        clevel: r.i16(),
    })),
    NOTIFY_NEWENTRY2: reply(0x01d9, { 0: 53, 20_181_121: 57 }, (r) => ({
        ...readSecond(r),
        ...readPlace(r),
        clevel: r.i16(),
    })),
    NOTIFY_MOVEENTRY2: reply(0x01da, { 0: 60, 20_181_121: 64 }, (r) => ({
        GID: r.u32(),
        ...readStates16(r),
        ...readHands(r),
        moveStartTime: r.u32(),
        ...readHeadgear(r),
        ...readGuild16(r),
        ...readMove(r),
        clevel: r.i16(),
    })),

    NOTIFY_STANDENTRY3: reply(0x022a, { 0: 58, 20_181_121: 62 }, (r) => ({
        ...readThird(r),
        ...readPlace(r),
        state: r.u8(),
        clevel: r.i16(),
    })),
    NOTIFY_NEWENTRY3: reply(0x022b, { 0: 57, 20_181_121: 61 }, (r) => ({
        ...readThird(r),
        ...readPlace(r),
        clevel: r.i16(),
    })),
    NOTIFY_MOVEENTRY3: reply(0x022c, { 0: 64, 20_071_127: 65, 20_181_121: 69 }, (r) => ({
        ...(r.packetLength > MOVEENTRY3_WITHOUT_TYPE && { objecttype: r.u8() }),
        ...readThirdMove(r),
        clevel: r.i16(),
    })),

    NOTIFY_MOVEENTRY4: reply(0x02ec, { 0: 67, 20_181_121: 71 }, (r) => ({
        objecttype: r.u8(),
        ...readThirdMove(r),
        ...readLevel(r),
    })),
    NOTIFY_NEWENTRY4: reply(0x02ed, { 0: 59, 20_181_121: 63 }, (r) => ({
        ...readThird(r),
        ...readPlace(r),
        ...readLevel(r),
    })),
    NOTIFY_STANDENTRY4: reply(0x02ee, { 0: 60, 20_181_121: 64 }, (r) => ({
        ...readThird(r),
        ...readPlace(r),
        state: r.u8(),
        ...readLevel(r),
    })),

    NOTIFY_MOVEENTRY5: reply(0x07f7, -1, (r) => ({
        objecttype: r.u8(),
        GID: r.u32(),
        ...readStates(r),
        weapon: r.i32(),
        accessory: r.i16(),
        moveStartTime: r.u32(),
        ...readHeadgear(r),
        ...readGuild(r),
        ...readMove(r),
        ...readLevel(r),
        name: r.text(),
    })),
    NOTIFY_NEWENTRY5: reply(0x07f8, -1, (r) => ({ ...readFifth(r), ...readLevel(r), name: r.text() })),
    NOTIFY_STANDENTRY5: reply(0x07f9, -1, (r) => ({
        ...readFifth(r),
        state: r.u8(),
        ...readLevel(r),
        name: r.text(),
    })),

    NOTIFY_MOVEENTRY6: reply(0x0856, -1, (r) => ({
        objecttype: r.u8(),
        GID: r.u32(),
        ...readStates(r),
        ...readWeaponAndShield(r),
        moveStartTime: r.u32(),
        ...readHeadgear(r),
        Robe: r.i16(),
        ...readGuild(r),
        ...readMove(r),
        ...readLevel(r),
        name: r.str(24),
    })),
    NOTIFY_NEWENTRY6: reply(0x0857, -1, (r) => ({
        ...readSixth(r),
        state: r.u8(),
        ...readLevel(r),
        name: r.text(),
    })),
    NOTIFY_STANDENTRY6: reply(0x0858, -1, (r) => ({ ...readSixth(r), ...readLevel(r), name: r.text() })),

    NOTIFY_NEWENTRY7: reply(0x090f, -1, (r) => ({
        ...readSeventh(r),
        ...readLevel(r),
        ...readLife(r),
        name: r.text(),
    })),
    NOTIFY_MOVEENTRY8: reply(0x0914, -1, (r) => ({
        objecttype: r.u8(),
        GID: r.u32(),
        ...readStates(r),
        weapon: r.i32(),
        accessory: r.i16(),
        moveStartTime: r.u32(),
        ...readHeadgear(r),
        Robe: r.i16(),
        ...readGuild(r),
        ...readMove(r),
        ...readLevel(r),
        ...readLife(r),
        name: r.text(),
    })),
    NOTIFY_STANDENTRY9: reply(0x0915, -1, (r) => ({
        ...readSeventh(r),
        state: r.u8(),
        ...readLevel(r),
        ...readLife(r),
        name: r.text(),
    })),

    NOTIFY_MOVEENTRY10: reply(0x09db, -1, (r) => ({
        objecttype: r.u8(),
        GID: r.u32(),
        AID: r.u32(),
        speed: r.i16(),
        bodyState: r.i16(),
        healthState: r.i16(),
        effectState: r.i32(),
        job: r.i16(),
        head: r.u16(),
        weapon: r.u32(),
        accessory: r.u16(),
        moveStartTime: r.u32(),
        accessory2: r.u16(),
        accessory3: r.u16(),
        headpalette: r.i16(),
        bodypalette: r.i16(),
        headDir: r.i16(),
        Robe: r.u16(),
        ...readGuild(r),
        ...readMove(r),
        ...readLevel(r),
        maxhp: r.i32(),
        hp: r.i32(),
        isBoss: r.u8(),
        name: r.text(),
    })),
    NOTIFY_NEWENTRY10: reply(0x09dc, -1, (r) => ({
        ...readTenth(r),
        ...readLevel(r),
        ...readLife(r),
        name: r.text(),
    })),
    NOTIFY_STANDENTRY10: reply(0x09dd, -1, (r) => ({
        ...readTenth(r),
        state: r.u8(),
        ...readLevel(r),
        ...readLife(r),
        body: r.i16(),
        name: r.text(),
    })),

    // Current servers send these packets all the time. For speed, they read every field directly.
    NOTIFY_MOVEENTRY11: reply(0x09fd, -1, (r) => ({
        objecttype: r.u8(),
        GID: r.u32(),
        AID: r.u32(),
        speed: r.i16(),
        bodyState: r.i16(),
        healthState: r.i16(),
        effectState: r.i32(),
        job: r.i16(),
        head: r.u16(),
        weapon: r.u32(),
        shield: since(20_181_121) ? r.u32() : 0,
        accessory: r.u16(),
        moveStartTime: r.u32(),
        accessory2: r.u16(),
        accessory3: r.u16(),
        headpalette: r.i16(),
        bodypalette: r.i16(),
        headDir: r.i16(),
        Robe: r.u16(),
        GUID: r.u32(),
        GEmblemVer: r.i16(),
        honor: r.i16(),
        virtue: r.i32(),
        isPKModeON: r.u8(),
        sex: r.u8(),
        MoveData: r.move6(),
        xSize: r.u8(),
        ySize: r.u8(),
        clevel: r.i16(),
        font: r.i16(),
        maxhp: r.i32(),
        hp: r.i32(),
        isBoss: r.u8(),
        body: r.u16(),
        name: r.text(),
    })),
    NOTIFY_NEWENTRY11: reply(0x09fe, -1, (r) => ({
        objecttype: r.u8(),
        GID: r.u32(),
        AID: r.u32(),
        speed: r.i16(),
        bodyState: r.i16(),
        healthState: r.i16(),
        effectState: r.i32(),
        job: r.i16(),
        head: r.i16(),
        weapon: r.i32(),
        shield: since(20_181_121) ? r.i32() : 0,
        accessory: r.i16(),
        accessory2: r.i16(),
        accessory3: r.i16(),
        headpalette: r.i16(),
        bodypalette: r.i16(),
        headDir: r.i16(),
        Robe: r.i16(),
        GUID: r.u32(),
        GEmblemVer: r.i16(),
        honor: r.i16(),
        virtue: r.i32(),
        isPKModeON: r.u8(),
        sex: r.u8(),
        PosDir: r.pos3(),
        xSize: r.u8(),
        ySize: r.u8(),
        clevel: r.i16(),
        font: r.i16(),
        hp: r.i32(),
        maxhp: r.i32(),
        isBoss: r.u8(),
        body: r.i16(),
        name: r.text(),
    })),
    NOTIFY_STANDENTRY11: reply(0x09ff, -1, (r) => ({
        objecttype: r.u8(),
        GID: r.u32(),
        AID: r.u32(),
        speed: r.i16(),
        bodyState: r.i16(),
        healthState: r.i16(),
        effectState: r.i32(),
        job: r.i16(),
        head: r.i16(),
        weapon: r.i32(),
        shield: since(20_181_121) ? r.i32() : 0,
        accessory: r.i16(),
        accessory2: r.i16(),
        accessory3: r.i16(),
        headpalette: r.i16(),
        bodypalette: r.i16(),
        headDir: r.i16(),
        Robe: r.i16(),
        GUID: r.u32(),
        GEmblemVer: r.i16(),
        honor: r.i16(),
        virtue: r.i32(),
        isPKModeON: r.u8(),
        sex: r.u8(),
        PosDir: r.pos3(),
        xSize: r.u8(),
        ySize: r.u8(),
        state: r.u8(),
        clevel: r.i16(),
        font: r.i16(),
        hp: r.i32(),
        maxhp: r.i32(),
        isBoss: r.u8(),
        body: r.i16(),
        name: r.text(),
    })),
};
