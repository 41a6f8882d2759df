import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';

const PRIZES = [501, 512, 505, 909, 611, 1750, 2208, 1201];
const SERIAL = 1;
/** Shares no factor with the number of prizes, so that each has its turn. */
const STRIDE = 3;

/** A wheel that costs nothing and gives nothing. */
export const roulette = subject(() => {
    let slot = 0;

    function open(player: Player): void {
        const prizes = packet(0x0a1c, -1).zeros(2).u32(SERIAL);
        for (const [position, itemId] of PRIZES.entries()) prizes.u16(0, position, itemId, 1);
        player.send(prizes, packet(0x0a1a, 25).u8(0).i32(SERIAL).u8(0, slot).u32(0, 1, 2, 3));
    }

    function spin(player: Player): void {
        slot = (slot + STRIDE) % PRIZES.length;
        player.send(packet(0x0a20, 23).u8(0).u16(0, slot).u32(0, 1, 2, 3));
    }

    return {
        requests: [
            [0x0a19, 2, open],
            [0x0a1d, 2, (player) => player.send(packet(0x0a1e, 3).u8(0))],
            [0x0a1f, 2, spin],
        ],
    };
});
