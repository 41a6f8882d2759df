import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import type { Account } from '../../world/Account';
import type { Player } from '../../world/Player';

const DEPOSIT = { id: 0x09a8, tooLittle: 2 };
const WITHDRAWAL = { id: 0x09aa, tooLittle: 1 };

/** A bank in which each account has its own balance. */
export const bank = subject(() => {
    const balances = new WeakMap<Account, number>();
    const balanceOf = ({ account }: Player) => balances.get(account) ?? 0;

    /** A withdrawal is a deposit with a negative amount. */
    function deposit(player: Player, amount: number, answer: typeof DEPOSIT): void {
        const isCovered = amount <= player.zeny && balanceOf(player) + amount >= 0;
        if (isCovered) {
            balances.set(player.account, balanceOf(player) + amount);
            player.set({ zeny: player.zeny - amount });
        }
        player.send(
            packet(answer.id, 16)
                .u16(isCovered ? 0 : answer.tooLittle)
                .u64(balanceOf(player))
                .u32(player.zeny),
        );
    }

    return {
        balanceOf,
        requests: [
            [0x09b6, 6, (player) => player.send(packet(0x09b7, 4).u16(0))],
            [0x09b8, 6, (player) => player.send(packet(0x09b9, 4).u16(0))],
            [0x09ab, 6, (player) => player.send(packet(0x09a6, 12).u64(balanceOf(player)).u16(0))],
            [0x09a7, 10, (player, r) => deposit(player, r.skip(4).i32(), DEPOSIT)],
            [0x09a9, 10, (player, r) => deposit(player, -r.skip(4).i32(), WITHDRAWAL)],
        ],
    };
});
