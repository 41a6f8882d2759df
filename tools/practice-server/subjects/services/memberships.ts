/*
 * Keeps a VIP flag and a monthly pass for each account and pays out the pass's rewards. The level
 * follows from the stored experience; a claim gathers the rewards of the levels not yet claimed,
 * on the free track and for VIPs also on the second one, and sends them by mail. Using the VIP
 * pass item sets the flag, which other subjects read through passOf.
 */
import { subject } from '../../Subject';
import { createItem } from '../../world/items';
import type { Player } from '../../world/Player';
import { MAX_ENTRIES, wodexMail } from '../commerce/wodexMail';
import { inventory } from '../items/inventory';
import { perAccount } from './perAccount';

export const VIP_PASS = 62021;
const VIP_DAYS = 30;
const LEVELS = 50;
const EXP_A_LEVEL = 100;
const FREE_ITEMS = [501, 512, 505, 909];
const VIP_ITEMS = [611, 505, 501];

/**
 * A count of 0 gives an empty list, which is why a repeated claim at the same level finds nothing
 * due.
 */
const levelsFrom = (first: number, count: number) => Array.from({ length: count }, (_, i) => first + i);
/**
 * The lists repeat by remainder: level 3 gives item 909 (3 % 4 = 3), and 1 + 3 = 4 of it.
 */
const freeReward = (level: number) => [FREE_ITEMS[level % FREE_ITEMS.length], 1 + (level % 5)] as const;
/**
 * Level 4 gives item 505 (4 % 3 = 1), and 5 + 1 = 6 of it.
 */
const vipReward = (level: number) => [VIP_ITEMS[level % VIP_ITEMS.length], 5 + (level % 3)] as const;

/** Turns the last claimed level into a bit for each claimed one, in two numbers. Rewards are claimed in order. */
const toWords = (claimed: number) => [Math.min(claimed, 25), Math.max(claimed - 25, 0)].map((bits) => 2 ** bits - 1);

/** VIP and the monthly pass. Claimed rewards come by mail. */
export const memberships = subject((world) => {
    const passOf = perAccount(() => ({ isVip: false, exp: 340, freeClaimed: 0, vipClaimed: 0 }));
    // A new record starts with 340 experience, which makes level 3. From 5000 on, the level stays
    // at 50.
    const levelOf = (player: Player) => Math.min(Math.floor(passOf(player).exp / EXP_A_LEVEL), LEVELS);

    function tellPass(player: Player): void {
        const { isVip, exp, freeClaimed, vipClaimed } = passOf(player);
        const season = new Date().toISOString().slice(0, 7).replace('-', '');
        const progress = [levelOf(player), exp, EXP_A_LEVEL, 12, Number(isVip)];
        const today = [1, 135, 42, 0, 20, 0];
        // The claimed levels are split after the 25th: 3 claimed gives the words 7 and 0, and 27
        // gives 33554431 and 3.
        player.tell(
            ['HVLBP', season, ...progress, ...today, ...toWords(freeClaimed), ...toWords(vipClaimed)].join('|'),
        );
        for (const page of levelsFrom(1, 5)) {
            // Page 2 begins with level 2 * 10 - 9 = 11 and ends with 20.
            const rows = levelsFrom(page * 10 - 9, 10).map((level) =>
                [...freeReward(level), ...vipReward(level)].join(),
            );
            player.tell(`HVLBPRewards|${page}|${rows.join(';')}`);
        }
    }

    function claim(player: Player): void {
        const pass = passOf(player);
        const level = levelOf(player);
        // With 1 level claimed and level 3 reached, this lists 2 and 3.
        const after = (claimed: number) => levelsFrom(claimed + 1, level - claimed);
        const due = [
            ...after(pass.freeClaimed).map(freeReward),
            ...(pass.isVip ? after(pass.vipClaimed) : []).map(vipReward),
        ];
        pass.freeClaimed = level;
        // Moves for VIPs only, so a player who becomes one later still gets the second track's
        // rewards from level 1 on.
        if (pass.isVip) pass.vipClaimed = level;
        const items = due.map(([id, count]) => createItem(id, count));
        const letter = {
            from: { name: 'Monthly pass' },
            to: player,
            title: 'Your rewards',
            text: 'Well earned!',
            zeny: 0,
        };
        // splice takes the items out of the array, so the loop ends once all are in letters of at
        // most MAX_ENTRIES. With nothing due, no letter is sent and the notice says 0.
        while (items.length > 0) world.use(wodexMail).deliver({ ...letter, items: items.splice(0, MAX_ENTRIES) });
        player.tell(`HVLBPNotice|${due.length}`);
    }

    function answerPass(player: Player, words: string): void {
        if (words === 'claim') claim(player);
        tellPass(player);
    }

    function tellVipStatus(player: Player, revision: string): void {
        player.tell(`HVLVIP|status|${revision}|${passOf(player).isVip ? `1|${VIP_DAYS}` : '0|0'}`);
    }

    world.use(inventory).used.on((player, id) => {
        if (id === VIP_PASS) passOf(player).isVip = true;
    });

    return {
        passOf,
        tellVipStatus,
        commands: {
            '@hvl_bp': answerPass,
            '@vip': (player) =>
                player.tell('VIP doubles card stamina and daily rewards, and opens the VIP pass track.'),
        },
    };
});
