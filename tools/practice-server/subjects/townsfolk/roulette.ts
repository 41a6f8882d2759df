import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';

const PRIZES = [501, 512, 505, 909, 611, 1750, 2208, 1201];
const SERIAL = 1;
/** Coins that each player has at first. */
const COINS = 100;
/** The step from one prize to the next. It shares no factor with their number, so that each prize has its turn. */
const STRIDE = 3;

/** A roulette that takes a bronze coin for each spin but has no prizes. */
export const roulette = subject(() => {
    const coins = new Map<Player, number>();
    const coinsOf = (player: Player) => coins.get(player) ?? COINS;
    let slot = 0;

    function open(player: Player): void {
        const prizes = packet(0x0a1c, -1).zeros(2).u32(SERIAL);
        for (const [position, itemId] of PRIZES.entries()) prizes.u16(0, position, itemId, 1);
        player.send(prizes, packet(0x0a1a, 25).u8(0).i32(SERIAL).u8(0, slot).u32(0, 0, 0, coinsOf(player)));
    }

    function spin(player: Player): void {
        const isPaid = coinsOf(player) > 0;
        if (isPaid) {
            coins.set(player, coinsOf(player) - 1);
            slot = (slot + STRIDE) % PRIZES.length;
        }
        player.send(packet(0x0a20, 23).u8(Number(!isPaid)).u16(0, slot).u32(0, 0, 0, coinsOf(player)));
    }

    return {
        coinsOf,
        requests: [
            [0x0a19, 2, open],
            [0x0a1d, 2, (player) => player.send(packet(0x0a1e, 3).u8(0))],
            [0x0a1f, 2, spin],
        ],
    };
});
