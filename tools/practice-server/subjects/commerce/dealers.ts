import { packet } from '../../PacketWriter';
import type { RequestReader } from '../../RequestReader';
import { noAnswer, subject } from '../../Subject';
import { createItem, type Item } from '../../world/items';
import type { Player } from '../../world/Player';
import { dialogs } from '../townsfolk/dialogs';
import { NPC_JOBS } from '../townsfolk/guide';
import { cashShop } from './cashShop';

const PURCHASE = { DONE: 0, NO_ZENY: 1, TOO_HEAVY: 2, NOT_LISTED: 4, EXCHANGED: 12, NO_CURRENCY: 14 } as const;
const TOO_FEW_POINTS = 6;
const STOCK = 999;

const GOODS = [501, 505, 512, 611, 1201, 1701, 1750, 2101, 2301].map((id) => createItem(id));
const MARKET_GOODS = [512, 1204, 2208, 11001].map((id) => createItem(id));

interface Barter {
    readonly id: number;
    readonly zeny: number;
    readonly currencies: readonly (readonly [id: number, amount: number])[];
}

/**
 * Goods that the pedlar barters. Requests name them by their index here. The plain barter window lists only those that
 * cost no zeny.
 */
const BARTERS: readonly Barter[] = [
    { id: 505, zeny: 0, currencies: [[512, 2]] },
    { id: 2208, zeny: 0, currencies: [[909, 5]] },
    {
        id: 4001,
        zeny: 100,
        currencies: [
            [909, 3],
            [512, 1],
        ],
    },
];

type Order = readonly [id: number, count: number];

const sumUp = (orders: readonly Order[], field: 'price' | 'weight') =>
    orders.reduce((sum, [id, count]) => sum + createItem(id)[field] * count, 0);

function readCountFirst(r: RequestReader): Order {
    const count = r.u16();
    return [r.u32(), count];
}

function sellTo(player: Player, orders: readonly Order[], goods: typeof GOODS): number {
    if (!orders.every(([id, count]) => count > 0 && goods.some((good) => good.id === id))) return PURCHASE.NOT_LISTED;
    if (sumUp(orders, 'price') > player.zeny) return PURCHASE.NO_ZENY;
    if (sumUp(orders, 'weight') > player.maxWeight - player.weight) return PURCHASE.TOO_HEAVY;
    player.set({ zeny: player.zeny - sumUp(orders, 'price') });
    for (const order of orders) player.deliver(...order);
    return PURCHASE.DONE;
}

function buyFrom(player: Player, r: RequestReader): void {
    for (const [index, count] of r.list(() => [r.u16(), r.u16()])) {
        const sold = !player.inventory.at(index)?.worn && player.take(index, count);
        if (sold) player.set({ zeny: player.zeny + (sold.price >> 1) * count });
    }
    player.send(packet(0x00cb, 3).u8(0));
}

function sellAtMarket(player: Player, r: RequestReader): void {
    const orders = r.list((): Order => [r.u32(), r.i32()]);
    const result = sellTo(player, orders, MARKET_GOODS);
    const receipt = packet(0x0b4e, -1).u16(0);
    receipt.list(orders, (w, [id, count]) =>
        w
            .u32(id)
            .u16(count & 0xffff)
            .u32(createItem(id).price),
    );
    player.send(result === PURCHASE.DONE ? receipt : packet(0x00ca, 3).u8(result));
}

/** Without a `payment` that the player has named, the first stacks of the currencies are taken. */
function exchange(player: Player, index: number, count: number, payment?: Item): number {
    const { inventory } = player;
    const barter = BARTERS[index];
    if (!barter || count < 1) return PURCHASE.NOT_LISTED;
    if (barter.zeny * count > player.zeny) return PURCHASE.NO_ZENY;
    const dues = barter.currencies.map(([id, amount]) => ({
        id,
        amount: amount * count,
        stack: payment ?? inventory.find(id),
    }));
    if (dues.some(({ id, amount, stack }) => stack?.id !== id || stack.count < amount)) return PURCHASE.NO_CURRENCY;
    for (const { amount, stack } of dues) player.take(stack?.index ?? 0, amount);
    player.set({ zeny: player.zeny - barter.zeny * count });
    player.deliver(barter.id, count);
    return PURCHASE.EXCHANGED;
}

function tellExchanges(player: Player, results: readonly number[]): void {
    player.send(packet(0x00ca, 3).u8(results.find((result) => result !== PURCHASE.EXCHANGED) ?? PURCHASE.EXCHANGED));
}

function barterPlainly(player: Player, r: RequestReader): void {
    const orders = r.list(() => ({ count: r.skip(4).u32(), payment: player.inventory.at(r.u16()), index: r.u32() }));
    tellExchanges(
        player,
        orders.map(({ index, count, payment }) => exchange(player, index, count, payment)),
    );
}

const listGoods = () =>
    packet(0x0b77, -1).list(GOODS, (w, { id, price, type, look, location }) =>
        w.u32(id, price, price).u8(type).u16(look).u32(location),
    );

const listSellable = ({ inventory }: Player) =>
    packet(0x00c7, -1).list(
        inventory.items.filter(({ worn }) => !worn),
        (w, { index, price }) => w.u16(index).u32(price >> 1, price >> 1),
    );

const listMarket = () =>
    packet(0x0b7a, -1).list(MARKET_GOODS, (w, { id, type, price, weight, location }) =>
        w.u32(id).u8(type).u32(price, STOCK).u16(weight).u32(location),
    );

const listBarters = () =>
    packet(0x0b78, -1).list([...BARTERS.entries()], (w, [index, { id, zeny, currencies }]) => {
        const { type, weight, look, location } = createItem(id);
        if (zeny === 0)
            w.u32(id)
                .u8(type)
                .u32(STOCK, ...currencies[0], weight, index)
                .u16(look)
                .u32(location);
    });

const listExtendedBarters = () =>
    packet(0x0b79, -1)
        .u32(BARTERS.length)
        .list([...BARTERS.entries()], (w, [index, { id, zeny, currencies }]) => {
            const { type, weight, look, location } = createItem(id);
            w.u32(id).u16(type).u32(STOCK, weight, index, zeny).u16(look).u32(location, currencies.length, 0);
            for (const [currency, amount] of currencies)
                w.u32(currency).u16(0).u32(amount).u16(createItem(currency).type);
        });

/**
 * The dealer, who buys and sells for zeny, and the pedlar, who has a market, two barter windows and goods for points.
 */
export const dealers = subject((world) => {
    const pointsOf = (player: Player) => world.use(cashShop).pointsOf(player);

    function listForPoints(player: Player) {
        const { cash, free } = pointsOf(player);
        const list = packet(0x0287, -1).u32(cash, free);
        return list.list(MARKET_GOODS, (w, { id, price, type }) => w.u32(price, price).u8(type).u32(id));
    }

    function sellForPoints(player: Player, r: RequestReader): void {
        const orders = r.skip(6).list(() => readCountFirst(r));
        const points = pointsOf(player);
        const canPay = sumUp(orders, 'price') <= points.cash;
        if (canPay) {
            points.cash -= sumUp(orders, 'price');
            for (const order of orders) player.deliver(...order);
        }
        player.send(
            packet(0x0289, 12)
                .u32(points.cash, points.free)
                .u16(canPay ? 0 : TOO_FEW_POINTS),
        );
    }

    const counters = {
        Market: listMarket,
        Barter: listBarters,
        'Finer barter': listExtendedBarters,
        Points: listForPoints,
    };
    const open = (player: Player, counter: keyof typeof counters) => player.send(counters[counter](player));

    world.spawn({
        name: 'Dealer',
        job: NPC_JOBS.dealer,
        cell: [42, 49],
        direction: 4,
        talk: (player, dealer) => player.send(packet(0x00c4, 6).u32(dealer.id)),
    });
    world.spawn({
        name: 'Pedlar',
        job: NPC_JOBS.dealer,
        cell: [39, 49],
        direction: 4,
        talk: world.use(dialogs).script(async (talk) => {
            talk.say('Zeny, goods or points: I take them all.');
            const names = Object.keys(counters) as (keyof typeof counters)[];
            const counter = names[await talk.menu(...names)];
            await talk.close('Have a look, then.');
            open(talk.player, counter);
        }),
    });

    function sell(player: Player, r: RequestReader): void {
        const orders = r.list(() => readCountFirst(r));
        player.send(packet(0x00ca, 3).u8(sellTo(player, orders, GOODS)));
    }

    return {
        open,
        requests: [
            [0x00c5, 7, (player, r) => player.send(r.skip(4).u8() === 0 ? listGoods() : listSellable(player))],
            [0x00c8, -1, sell],
            [0x00c9, -1, buyFrom],
            [0x09d6, -1, sellAtMarket],
            [0x0b0f, -1, barterPlainly],
            [
                0x0b57,
                -1,
                (player, r) =>
                    tellExchanges(
                        player,
                        r.list(() => exchange(player, r.skip(4).u32(), r.u32())),
                    ),
            ],
            [0x0288, -1, sellForPoints],
            [0x09d4, 2, noAnswer],
            [0x09d8, 2, noAnswer],
            [0x0b12, 2, noAnswer],
            [0x0b58, 2, noAnswer],
        ],
    };
});
