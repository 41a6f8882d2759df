import { type DatedStructure, PACKETVER } from '../core/state/PACKETVER';
import { PACKET } from './packets/PACKET';

/** Id, size (-1 for variable) and the offset of each field; without offsets the fields follow the id. */
type Layout = readonly [id: number, size: number, ...offsets: number[]];

/** The layouts of the client's dated requests from a client date on. A request keeps its last one. */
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
        REQ_JOIN_GROUP: [0x00fc, 6],
        USE_SKILL: [0x0113, 10],
        USE_SKILL_TOGROUND: [0x0116, 10],
        USE_SKILL_TOGROUNDMoreInfo: [0x0190, 90],
        REQNAME_BYGID: [0x0193, 6],
        REQ_ACCOUNTNAME: [0x01df, 6],
        REQ_ITEMREPAIR: [0x01fd, 4],
    },
    20040713: {
        ENTER: [0x0072, 39, 12, 22, 30, 34, 38],
    },
    20040726: {
        ITEM_THROW: [0x0072, 14, 5, 12],
        ENTER: [0x007e, 33, 12, 18, 24, 28, 32],
    },
    20050608: {
        ACK_STORE_PASSWORD: [0x023b, 36],
    },
    20070227: {
        PC_BUY_CASH_POINT_ITEM: [0x0288, 10],
    },
    20070507: {
        REQ_ITEMREPAIR: [0x01fd, 15],
    },
    20090818: {
        ITEMLISTWIN_RES: [0x07e4, -1],
    },
    20100303: {
        REQ_OPEN_BUYING_STORE: [0x0811, -1],
    },
    20100420: {
        REQ_CLOSE_BUYING_STORE: [0x0815, 2],
        REQ_CLICK_TO_BUYING_STORE: [0x0817, 6],
        REQ_TRADE_BUYING_STORE: [0x0819, -1],
    },
    20100601: {
        SEARCH_STORE_INFO: [0x0835, -1],
    },
    20100608: {
        SEARCH_STORE_INFO_NEXT_PAGE: [0x0838, 2],
        CLOSE_SEARCH_STORE_INFO: [0x083b, 2],
        SSILIST_ITEM_CLICK: [0x083c, 12],
    },
    20100803: {
        REMOVE_AID_SSO: [0x0843, 6],
        PC_BUY_CASH_POINT_ITEM: [0x0288, -1],
    },
    20101124: {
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
    20111005: {
        USE_ITEM: [0x0439, 8],
    },
    20120925: {
        REQ_WEAR_EQUIP: [0x0998, 8],
    },
    20130626: {
        ENTER: [0x088c, 19],
        REQUEST_MOVE: [0x0437, 5],
        SEARCH_STORE_INFO: [0x0819, -1],
    },
    20180307: {
        REQUEST_TIME2: [0x0360, 6],
        CHANGE_DIRECTION2: [0x0361, 5],
        ITEM_PICKUP2: [0x0362, 6],
        ITEM_THROW2: [0x0363, 6],
        MOVE_ITEM_FROM_BODY_TO_STORE2: [0x0364, 8],
        MOVE_ITEM_FROM_STORE_TO_BODY2: [0x0365, 8],
        REQNAME2: [0x0368, 6],
        REQNAME_BYGID2: [0x0369, 6],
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
        PARTY_JOIN_REQ: [0x02c4, 26],
        COMMAND_MER: [0x022d, 5],
        ACK_STORE_PASSWORD: [0x023b, 36],
        MAIL_ADD_ITEM: [0x0247, 8],
        PC_BUY_CASH_POINT_ITEM: [0x0288, -1],
        ITEMLISTWIN_RES: [0x07e4, -1],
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
    20190904: {
        USE_SKILL_TOGROUNDMoreInfo: [0x0367, 31],
    },
};

/** Gives every dated request its layouts, in ascending order of date. */
export function installPacketVersions(): void {
    const requests: Readonly<Record<string, DatedStructure | undefined>> = PACKET.CZ;
    for (const [date, layouts] of Object.entries(PacketVersionTable)) {
        for (const [name, layout] of Object.entries(layouts)) {
            const structure = requests[name];
            if (structure) PACKETVER.addSupport(Number(date), [[structure, ...layout]]);
        }
    }
}
