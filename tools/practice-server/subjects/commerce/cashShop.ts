import { packet } from '../../PacketWriter';
import type { RequestReader } from '../../RequestReader';
import { noAnswer, subject } from '../../Subject';
import { createItem } from '../../world/items';
import type { Player } from '../../world/Player';
import { memberships, VIP_PASS } from '../services/memberships';
import { perAccount } from '../services/perAccount';

const RESULT = { DONE: 0, TOO_FEW_POINTS: 2, NOT_LISTED: 3, SOLD_OUT: 9 } as const;
/** The items of each tab, by id. Each costs as many points as its price in zeny. */
const TABS = [
    [501, 505, 512, 611, 1116, 1201, 1204, 1701, 2101, 2301],
    [505, 2208],
    [4001],
    [],
    [1116, 2101],
    [11001, VIP_PASS],
];
/** An item that each account can buy only a few times. */
const LIMITED = { id: 4001, limit: 3 };

interface Points {
    /** Points to spend in the cash shop. The phone's item shop calls them "carried tokens". */
    cash: number;
    free: number;
    wallet: number;
    limitedLeft: number;
    /** All transfers and charges, the oldest first. */
    readonly ledger: string[];
}

const listTab = (ids: readonly number[], tab: number) =>
    packet(0x08ca, -1)
        .u16(ids.length, tab)
        .list(ids, (w, id) => w.u32(id, createItem(id).price));

/** The cash shop, and the wallet and stock that the phone's item shop asks for by "@hvlmobileshop". */
export const cashShop = subject((world) => {
    const pointsOf = perAccount<Points>(() => ({
        cash: 1000,
        free: 100,
        wallet: 5000,
        limitedLeft: LIMITED.limit,
        ledger: [],
    }));

    const sendLists = (player: Player) => player.send(...TABS.map(listTab));

    function open(player: Player, tab: number): void {
        const { cash, free } = pointsOf(player);
        sendLists(player);
        player.send(packet(0x0b6e, 14).u32(cash, free, tab));
    }

    function sell(player: Player, r: RequestReader): void {
        const points = pointsOf(player);
        let freeToUse = Math.min(r.skip(2).u32(), points.free);

        function sellLine(id: number, count: number, tab: number): number {
            const price = createItem(id).price * count;
            const free = Math.min(freeToUse, price);
            if (!TABS[tab]?.includes(id)) return RESULT.NOT_LISTED;
            if (id === LIMITED.id && count > points.limitedLeft) return RESULT.SOLD_OUT;
            if (price - free > points.cash) return RESULT.TOO_FEW_POINTS;
            freeToUse -= free;
            points.free -= free;
            points.cash -= price - free;
            if (id === LIMITED.id) points.limitedLeft -= count;
            points.ledger.push(`${count} of ${id} for ${price}`);
            player.deliver(id, count);
            return RESULT.DONE;
        }

        for (const [id, count, tab] of r.list(() => [r.u32(), r.u32(), r.u16()])) {
            const result = sellLine(id, count, tab);
            player.send(packet(0x0849, 16).u32(id).u16(result).u32(points.cash, points.free));
        }
    }

    function answerPhone(player: Player, words: string): void {
        const [command, ...numbers] = words.split(' ');
        if (command === 'vip') {
            world.use(memberships).tellVipStatus(player, numbers[0]);
            return;
        }
        const points = pointsOf(player);
        const nonce = numbers.at(-1);
        const amount = command === 'withdraw' ? Number(numbers[0]) : 0;
        const isDone = amount >= 0 && amount <= points.wallet;
        if (isDone) Object.assign(points, { wallet: points.wallet - amount, cash: points.cash + amount });
        if (isDone && amount > 0) points.ledger.push(`transfer of ${amount}`);
        player.tell(['HVLShop', command, nonce, Number(isDone), points.wallet, points.cash].join('|'));
        player.tell(['HVLShopStock', nonce, LIMITED.id, points.limitedLeft, LIMITED.limit].join('|'));
    }

    return {
        pointsOf,
        requests: [
            [0x08c9, 2, sendLists],
            [0x0844, 2, (player) => open(player, 0)],
            [0x0b6d, 6, (player, r) => open(player, r.u32())],
            [0x0848, -1, sell],
            [0x084a, 2, noAnswer],
        ],
        commands: { '@hvlmobileshop': answerPhone },
    };
});
