/*
 * Adds the packets for movement to the entries of units: requests to walk and turn, and replies
 * for moves, stops, jumps and units that vanish.
 */
import { i16, pos3, u8 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { reply } from '../layout/reply';
import { datedRequest } from '../layout/request';
import { entityEntries } from './entityEntries';

/** The map server's direction for each of the client's, which count the other way round. */
const SERVER_DIRECTIONS = [4, 3, 2, 1, 0, 7, 6, 5];

/**
 * Adding 8 before the remainder lets -1 count as 7, which is sent as 5. Below -8 the index would
 * be negative and find no entry.
 */
const turn = {
    headDir: i16,
    dir: { ...u8, write: (w, dir) => w.writeUChar(SERVER_DIRECTIONS[(dir + 8) % 8]) } satisfies typeof u8,
};

const readCell = (r: PacketReader) => ({ AID: r.u32(), xPos: r.i16(), yPos: r.i16() });

export const CZ = {
    REQUEST_MOVE: datedRequest({ dest: pos3 }, 0x035f),
    CHANGE_DIRECTION: datedRequest(turn, 0x0361),
};

/**
 * CHANGE_DIRECTION gives dir as it stands in the packet, without the conversion that the request
 * makes.
 */
export const ZC = {
    ...entityEntries,
    NOTIFY_VANISH: reply(0x0080, 7, (r) => ({ GID: r.u32(), type: r.u8() })),
    NOTIFY_MOVE: reply(0x0086, 16, (r) => ({ GID: r.u32(), MoveData: r.move6(), moveStartTime: r.u32() })),
    NOTIFY_PLAYERMOVE: reply(0x0087, 12, (r) => ({ moveStartTime: r.u32(), MoveData: r.move6() })),
    STOPMOVE: reply(0x0088, 10, readCell),
    CHANGE_DIRECTION: reply(0x009c, 9, (r) => ({ AID: r.u32(), headDir: r.i16(), dir: r.u8() })),
    HIGHJUMP: reply(0x01ff, 10, readCell),
    FASTMOVE: reply(0x08d2, 10, (r) => ({ AID: r.u32(), targetXpos: r.i16(), targetYpos: r.i16() })),
};
