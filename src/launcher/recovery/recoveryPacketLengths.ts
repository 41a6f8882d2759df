import { createLengthTable } from '../../network/PacketLengthTable';
import { init as lengthsOf2025 } from '../../Packets/packets2025_len_main';
import { CREDENTIAL_BYTES, RECOVERY_CREDENTIAL, RECOVERY_QUERY, RECOVERY_REQUEST } from './recoveryPackets';

/** The client date whose packets the map server uses, whatever date is configured. */
const CLIENT_DATE = 20_250_716;
const VARIABLE = -1;
const UNKNOWN = 0;

/**
 * Lengths that differ from those in the client date's table. A packet that only lacks its length gets it in that table, in
 * `src/Packets`.
 */
const OWN_LENGTHS: readonly (readonly [id: number, length: number])[] = [
    [0x0064, 55],
    [0x0069, VARIABLE],
    [0x006d, 149],
    [0x0073, UNKNOWN],
    [0x007f, 6],
    [0x008a, UNKNOWN],
    [0x00b2, 3],
    [0x00f3, VARIABLE],
    [0x018a, 4],
    [0x0282, 284],
    [0x02eb, 13],
    [0x07d9, 268],
    [0x08c8, 34],
    [0x0ac2, VARIABLE],
    [0x0ac3, 2],
    [RECOVERY_QUERY, 16],
    [RECOVERY_CREDENTIAL, CREDENTIAL_BYTES],
    [RECOVERY_REQUEST, UNKNOWN],
];

let lengths: Int32Array | undefined;

/** The length of every frame of a map connection by its id: -1 where the frame says it, 0 where it is unknown. */
export function recoveryPacketLengths(): Int32Array {
    if (!lengths) {
        lengths = createLengthTable(lengthsOf2025(CLIENT_DATE), CLIENT_DATE);
        for (const [id, length] of OWN_LENGTHS) lengths[id] = length;
    }
    return lengths;
}
