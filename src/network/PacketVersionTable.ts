/*
 * Tells requests in which form to write themselves at a client date: packet id, size and places of
 * the fields. The table is plain data, keyed by date and then by request name, and
 * installPacketVersions hands it to PACKETVER, so that must run before requests are built. For
 * example, ENTER of 20040713 has id 0x0072 and 39 bytes, with its five fields at 12, 22, 30, 34
 * and 38 and zeros in the gaps. An id can change its owner: from 20040726, 0x0072 belongs to
 * ITEM_THROW and ENTER moves to 0x007e.
 */
import { type DatedStructure, PACKETVER } from '../core/state/PACKETVER';
import { PACKET } from './packets/PACKET';

/**
 * The id, the size (-1 for variable) and the offset of each field. Offset 0 leaves a field out. A field without an
 * offset follows the one before it.
 */
type Layout = readonly [id: number, size: number, ...offsets: number[]];

/**
 * The layout of each request since a client date. A request keeps its last layout until it gets a new one. Code that
 * sends a request only names it; no other code compares dates to choose a form.
 */
export const PacketVersionTable: Readonly<Record<number, Readonly<Record<string, Layout>>>> = {
    0: {
        ENTER: [0x0072, 19],
        REQUEST_TIME: [0x007e, 6],
        REQUEST_MOVE: [0x0085, 5],
        REQUEST_ACT: [0x0089, 7],
        REQUEST_CHAT: [0x008c, -1],
        REQNAME: [0x0094, 6],
        CHANGE_DIRECTION: [0x009b, 5],
        ITEM_PICKUP: [0x009f, 6],
        ITEM_THROW: [0x00a2, 6],
        USE_ITEM: [0x00a7, 8],
        REQ_WEAR_EQUIP: [0x00a9, 6],
        MOVE_ITEM_FROM_BODY_TO_STORE: [0x00f3, 8],
        MOVE_ITEM_FROM_STORE_TO_BODY: [0x00f5, 8],
        CLOSE_STORE: [0x00f7, 2],
        REQ_JOIN_GROUP: [0x00fc, 6, 2, 0],
        USE_SKILL: [0x0113, 10],
        USE_SKILL_TOGROUND: [0x0116, 10],
        USE_SKILL_TOGROUNDMoreInfo: [0x0190, 90],
        REQNAME_BYGID: [0x0193, 6],
        REQ_ACCOUNTNAME: [0x01df, 6],
        REQ_ITEMREPAIR: [0x01fd, 4],
        SHORTCUT_KEY_CHANGE1: [0x02ba, 11, 0],
        REQ_SEND_WODEX: [0x09ec, -1, 4, 28, 52, 60, 62, 0],
        CHECK_RECEIVE_CHARACTER_NAME: [0x0a13, 26, 2, 0],
        SE_CASHSHOP_OPEN1: [0x0844, 2, 0],
        MAKE_CHAR: [0x0067, 37, 2, 26, 27, 28, 29, 30, 31, 32, 33, 35, 0, 0],
        DELETE_CHAR: [0x0068, 46, 2, 6, 0],
    },
    20_040_713: {
        ENTER: [0x0072, 39, 12, 22, 30, 34, 38],
    },
    20_040_726: {
        ITEM_THROW: [0x0072, 14, 5, 12],
        ENTER: [0x007e, 33, 12, 18, 24, 28, 32],
    },
    20_050_608: {
        ACK_STORE_PASSWORD: [0x023b, 36],
    },
    20_070_227: {
        PC_BUY_CASH_POINT_ITEM: [0x0288, 10],
    },
    20_070_507: {
        REQ_ITEMREPAIR: [0x01fd, 15],
    },
    20_090_818: {
        ITEMLISTWIN_RES: [0x07e4, -1],
    },
    20_100_303: {
        REQ_OPEN_BUYING_STORE: [0x0811, -1],
    },
    20_100_420: {
        REQ_CLOSE_BUYING_STORE: [0x0815, 2],
        REQ_CLICK_TO_BUYING_STORE: [0x0817, 6],
        REQ_TRADE_BUYING_STORE: [0x0819, -1],
    },
    20_100_601: {
        SEARCH_STORE_INFO: [0x0835, -1],
    },
    20_100_608: {
        SEARCH_STORE_INFO_NEXT_PAGE: [0x0838, 2],
        CLOSE_SEARCH_STORE_INFO: [0x083b, 2],
        SSILIST_ITEM_CLICK: [0x083c, 12],
    },
    20_100_803: {
        REMOVE_AID_SSO: [0x0843, 6],
        PC_BUY_CASH_POINT_ITEM: [0x0288, -1],
    },
    // Clients of 20100803 already ask for the birth date, but still send it in the older form.
    20_100_804: {
        DELETE_CHAR: [0x0829, 12, 2, 0],
    },
    20_101_124: {
        ENTER: [0x0436, 19],
        REQUEST_MOVE: [0x035f, 5],
        REQUEST_TIME: [0x0360, 6],
        CHANGE_DIRECTION: [0x0361, 5],
        ITEM_PICKUP: [0x0362, 6],
        ITEM_THROW: [0x0363, 6],
        MOVE_ITEM_FROM_BODY_TO_STORE: [0x0364, 8],
        MOVE_ITEM_FROM_STORE_TO_BODY: [0x0365, 8],
        USE_SKILL_TOGROUND: [0x0366, 10],
        USE_SKILL_TOGROUNDMoreInfo: [0x0367, 90],
        REQNAME: [0x0368, 6],
        REQNAME_BYGID: [0x0369, 6],
    },
    20_111_005: {
        USE_ITEM: [0x0439, 8],
    },
    20_120_307: {
        MAKE_CHAR: [0x0970, 31, 2, 0, 0, 0, 0, 0, 0, 26, 27, 29, 0, 0],
    },
    20_120_925: {
        REQ_WEAR_EQUIP: [0x0998, 8],
    },
    20_130_529: {
        REQ_JOIN_GROUP: [0x02c4, 26, 0],
    },
    20_130_626: {
        ENTER: [0x088c, 19],
        REQUEST_MOVE: [0x0437, 5],
        SEARCH_STORE_INFO: [0x0819, -1],
    },
    20_151_001: {
        MAKE_CHAR: [0x0a39, 36, 2, 0, 0, 0, 0, 0, 0, 26, 27, 29, 31, 35],
    },
    20_160_330: {
        REQ_SEND_WODEX: [0x0a6e, -1],
    },
    20_180_307: {
        ENTER: [0x0436, 19],
        REQUEST_MOVE: [0x035f, 5],
        REQUEST_CHAT: [0x00f3, -1],
        REQ_WEAR_EQUIP: [0x0998, 8],
        USE_ITEM: [0x0439, 8],
        USE_SKILL: [0x0438, 10],
        USE_SKILL_TOGROUND: [0x0366, 10],
        USE_SKILL_TOGROUNDMoreInfo: [0x0367, 90],
        REQUEST_ACT: [0x0437, 7],
        CLOSE_STORE: [0x0193, 2],
        ADD_FRIENDS: [0x0202, 26],
        ACK_REQ_ADD_FRIENDS: [0x0208, 14],
        COMMAND_MER: [0x022d, 5],
        ACK_STORE_PASSWORD: [0x023b, 36],
        MAIL_ADD_ITEM: [0x0247, 8],
        PC_BUY_CASH_POINT_ITEM: [0x0288, -1],
        PARTY_BOOKING_REQ_REGISTER: [0x0802, 18],
        PARTY_BOOKING_REQ_SEARCH: [0x0804, 14],
        PARTY_BOOKING_REQ_DELETE: [0x0806, 2],
        REQ_OPEN_BUYING_STORE: [0x0811, -1],
        REQ_CLOSE_BUYING_STORE: [0x0815, 2],
        REQ_CLICK_TO_BUYING_STORE: [0x0817, 6],
        REQ_TRADE_BUYING_STORE: [0x0819, -1],
        SEARCH_STORE_INFO: [0x0835, -1],
        SEARCH_STORE_INFO_NEXT_PAGE: [0x0838, 2],
        CLOSE_SEARCH_STORE_INFO: [0x083b, 2],
        SSILIST_ITEM_CLICK: [0x083c, 12],
    },
    20_190_522: {
        SHORTCUT_KEY_CHANGE1: [0x0b21, 13],
    },
    20_190_904: {
        USE_SKILL_TOGROUND: [0x0af4, 11],
        USE_SKILL_TOGROUNDMoreInfo: [0x0367, 31],
    },
    20_191_224: {
        SE_CASHSHOP_OPEN1: [0x0b6d, 6],
    },
    20_201_104: {
        CHECK_RECEIVE_CHARACTER_NAME: [0x0b97, 27],
    },
    20_210_630: {
        ENTER: [0x0436, 23, 2, 6, 10, 14, 22],
    },
};

/** Gives all requests their layouts, in ascending order of date. */
export function installPacketVersions(): void {
    // The table names requests without their group, so both groups are merged into one lookup. CZ
    // is spread last and wins if a name stands in both. MAKE_CHAR and DELETE_CHAR, for instance,
    // are found through CH.
    const requests: Readonly<Record<string, DatedStructure | undefined>> = { ...PACKET.CH, ...PACKET.CZ };
    // JavaScript lists whole-number keys in ascending order wherever they stand in the literal, so
    // a new date needs no particular place in the table. The keys arrive as text, 20_040_713 as
    // "20040713", and are turned back into numbers below.
    for (const [date, layouts] of Object.entries(PacketVersionTable)) {
        // A request that a date does not name gets no call for it and keeps its earlier layout. A
        // return to an old form must therefore be written out: REQUEST_MOVE lists 0x035f again at
        // 20180307, or the 0x0437 of 20130626 would stay in use.
        for (const [name, layout] of Object.entries(layouts)) {
            // A name found in neither group gives undefined, and its layout is passed over without
            // a message. A misspelt name thus leaves the request in its previous form; the test of
            // this table reports such names.
            const structure = requests[name];
            // Registers one row at a time, with the structure put before its layout: the row for
            // ITEM_THROW at 20040726 becomes the structure, 0x0072, 14, 5 and 12.
            if (structure) PACKETVER.addSupport(Number(date), [[structure, ...layout]]);
        }
    }
}
