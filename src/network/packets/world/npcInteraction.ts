/*
 * Describes the packets of a talk with an NPC, and some that show images, sounds or effects. A
 * request in `CZ` lists its fields with their types, and a reply in `ZC` pairs an id and a size
 * with a function that takes values from a `PacketReader`. The reader moves on with each call, so
 * the order of the properties is the order of the bytes and must not be changed for looks. The
 * size is -1 for the replies that end in a text of varying length.
 */
import { i32, textAndZero, u8, u32 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { reply } from '../layout/reply';
import { request } from '../layout/request';

/** The size of an NPC's packet before the client of 20071127. It has no object type then, and so one byte less. */
const STANDENTRY_WITHOUT_TYPE = 41;

/**
 * With the two bytes of the id this makes the 6 bytes that the replies using it declare.
 */
const readNpc = (r: PacketReader) => ({ NAID: r.u32() });
/**
 * The text must be read last: it has no length of its own, and ends at a zero byte or with the
 * packet.
 */
const readNpcText = (r: PacketReader) => ({ NAID: r.u32(), msg: r.text() });

/**
 * The fields are written in the order given here. `msg` brings its own closing zero byte, which
 * the packet's length includes, so callers pass the bare text.
 */
export const CZ = {
    CONTACTNPC: request(0x0090, { NAID: u32, type: u8 }),
    REQ_NEXT_SCRIPT: request(0x00b9, { NAID: u32 }),
    CHOOSE_MENU: request(0x00b8, {
        NAID: u32,
        num: u8, // counted from 1; 255 cancels
    }),
    INPUT_EDITDLG: request(0x0143, { NAID: u32, value: i32 }),
    INPUT_EDITDLGSTR: request(0x01d5, { NAID: u32, msg: textAndZero }),
    CLOSE_DIALOG: request(0x0146, { NAID: u32 }),
    CLOSE_WINDOW: request(0x035e, {}),
    PROGRESS: request(0x02f1, {}),
};

/**
 * Sizes include the two bytes of the id: `SHOW_IMAGE` has 2 + 16 + 1 = 19. A reply without a
 * reading function, such as `PROGRESS_CANCEL`, has nothing after its id. Where the size depends on
 * the client's date, a table gives it from each date on. The NPC entry looks at the length of the
 * packet itself to decide about `objecttype`; spreading `false` adds no property and reads no
 * byte, so that GID then comes first.
 */
export const ZC = {
    SAY_DIALOG: reply(0x00b4, -1, readNpcText),
    WAIT_DIALOG: reply(0x00b5, 6, readNpc),
    CLOSE_DIALOG: reply(0x00b6, 6, readNpc),
    MENU_LIST: reply(0x00b7, -1, readNpcText),
    OPEN_EDITDLG: reply(0x0142, 6, readNpc),
    OPEN_EDITDLGSTR: reply(0x01d4, 6, readNpc),
    CLOSE_SCRIPT: reply(0x08d6, 6, readNpc),
    NPCACK_ENABLE: reply(0x0093, 2),

    SHOW_IMAGE: reply(0x0145, 19, (r) => ({ imageName: r.bin(16), type: r.u8() })),
    SHOW_IMAGE2: reply(0x01b3, 67, (r) => ({ imageName: r.bin(64), type: r.u8() })),
    SHOWDIGIT: reply(0x01b1, 7, (r) => ({ type: r.u8(), value: r.i32() })),
    COMPASS: reply(0x0144, 23, (r) => ({
        NAID: r.u32(),
        type: r.i32(),
        xPos: r.i32(),
        yPos: r.i32(),
        id: r.u8(),
        color: r.u32(),
    })),
    PROGRESS: reply(0x02f0, 10, (r) => ({
        color: r.u32(), // blue is the lowest byte; 0 for the default colour
        time: r.u32(), // in seconds
    })),
    PROGRESS_CANCEL: reply(0x02f2, 2),
    SOUND: reply(0x01d3, 35, (r) => ({ fileName: r.bin(24), act: r.u8(), term: r.u32(), NAID: r.u32() })),
    PLAY_NPC_BGM: reply(0x07fe, 26, (r) => ({ Bgm: r.bin(24) })),
    SHOWSCRIPT: reply(0x08b3, -1, (r) => ({ GID: r.u32(), msg: r.text() })),
    NPCSPRITE_CHANGE: reply(0x01b0, 11, (r) => ({ GID: r.u32(), type: r.u8(), value: r.u32() })),
    NPC_SHOWEFST_UPDATE: reply(0x028a, 18, (r) => ({
        AID: r.u32(),
        effectState: r.i32(),
        clevel: r.i32(),
        showEFST: r.i32(),
    })),

    NOTIFY_STANDENTRY_NPC: reply(0x007c, { 0: 41, 20_071_127: 42, 20_090_617: 44 }, (r) => ({
        ...(r.packetLength > STANDENTRY_WITHOUT_TYPE && { objecttype: r.u8() }),
        GID: r.u32(),
        speed: r.i16(),
        bodyState: r.i16(),
        healthState: r.i16(),
        effectState: r.i16(),
        head: r.i16(),
        weapon: r.i16(),
        accessory: r.i16(),
        job: r.i16(), // comes after the looks, unlike in other entries
        shield: r.i16(),
        accessory2: r.i16(),
        accessory3: r.i16(),
        headpalette: r.i16(),
        bodypalette: r.i16(),
        headDir: r.i16(),
        isPKModeON: r.u8(),
        sex: r.u8(),
        PosDir: r.pos3(),
        xSize: r.u8(),
        ySize: r.u8(),
    })),
};
