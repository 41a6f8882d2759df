/*
 * Moves items between three places: the inventory (`body`), the account's storage and the cart.
 * `move` builds one request row for each direction and works through the `Place` interface: it
 * looks up both bags, checks, takes from one and puts into the other. `atStorage` and `withCart`
 * decide whether `getBag` yields a bag, so moves do nothing while the storage is closed or the
 * cart absent.
 */
import { packet } from '../../PacketWriter';
import { type RequestRow, subject } from '../../Subject';
import type { Account } from '../../world/Account';
import type { Bag } from '../../world/Bag';
import { describeAdded, describeBag, LIST_OWNER } from '../../world/itemLists';
import { createItem, type Item, isStackable } from '../../world/items';
import type { Player } from '../../world/Player';
import { NPC_JOBS } from '../townsfolk/guide';
import { equipment } from './equipment';

const CART_STATUS = 673;
const CART_WEIGHT_LIMIT = 80_000;
/** Items that a new player finds in the storage, as id and count. */
const WELCOME_GOODS = [
    [501, 10],
    [505, 3],
    [1116],
    [1201],
    [1204],
    [1701],
    [1750, 100],
    [2101],
    [2208],
    [2301],
    [4001],
    [11001],
];

/** A bag from or to which items are moved. It tells its player about each change. */
interface Place {
    /** Returns the bag, or undefined while the player can't reach it. */
    getBag(player: Player): Bag | undefined;
    take(player: Player, index: number, count: number): Item | undefined;
    put(player: Player, item: Item): void;
}

/**
 * A full bag still accepts a stackable item whose id it already holds, as that needs no new entry.
 */
const hasRoom = (bag: Bag, item: Item) => bag.items.length < bag.capacity || (isStackable(item) && bag.find(item.id));

const countStorage = ({ items, capacity }: Bag) => packet(0x00f2, 6).u16(items.length).u16(capacity);
const countCart = ({ items, capacity, weight }: Bag) =>
    packet(0x0121, 14).u16(items.length).u16(capacity).u32(weight).u32(CART_WEIGHT_LIMIT);

function createPlace(getBag: Place['getBag'], lostId: number, addedId: number, count: typeof countCart): Place {
    return {
        getBag,
        take(player, index, amount) {
            const bag = getBag(player);
            const taken = bag?.remove(index, amount);
            // Nothing is sent unless `remove` returned an item, so the client's counts follow the
            // bag.
            if (bag && taken) player.send(packet(lostId, 8).u16(index).u32(amount), count(bag));
            return taken;
        },
        put(player, item) {
            const bag = getBag(player);
            const entry = bag?.add(item);
            if (bag && entry) player.send(describeAdded(addedId, entry, item.count), count(bag));
        },
    };
}

function move(id: number, from: Place, to: Place): RequestRow<Player> {
    const answer: RequestRow<Player>[2] = (player, r) => {
        const [index, count] = [r.u16(), r.i32()];
        const item = from.getBag(player)?.at(index);
        const target = to.getBag(player);
        // Room is checked before `take`, because afterwards the item exists just in `taken` and
        // would be lost if the target refused it. Worn items stay where they are.
        const taken = item && !item.worn && target && hasRoom(target, item) && from.take(player, index, count);
        if (taken) to.put(player, taken);
    };
    return [id, 8, answer];
}

/** The storage, which the storekeeper or "@storage" opens, and the cart, which "@cart" brings. */
export const storage = subject((world) => {
    const atStorage = new WeakSet<Player>();
    const withCart = new WeakSet<Player>();
    const welcomed = new WeakSet<Account>();

    // Goes through the player's own `take` and `give` instead of `createPlace`, so no count packet
    // is sent from here.
    const body: Place = {
        getBag: (player) => player.inventory,
        take(player, index, count) {
            // Must come before `take`, while the index still leads to the item; the client would
            // otherwise not hear that it left the second set.
            world.use(equipment).unregister(player, player.inventory.at(index));
            return player.take(index, count);
        },
        put: (player, item) => void player.give(item.id, item.count, item),
    };
    const store = createPlace(
        (player) => (atStorage.has(player) ? player.account.storage : undefined),
        0x00f6,
        0x0b44,
        countStorage,
    );
    const cart = createPlace((player) => (withCart.has(player) ? player.cart : undefined), 0x0125, 0x0b45, countCart);

    function open(player: Player): void {
        const bag = player.account.storage;
        atStorage.add(player);
        player.send(...describeBag(bag, LIST_OWNER.STORAGE, 'Mill Storehouse'), countStorage(bag));
    }

    function welcome(player: Player): void {
        const { account } = player;
        // Runs once for each account, so its characters share the goods. They are added before
        // `open`, whose list then includes them.
        if (!welcomed.has(account)) for (const [id, count] of WELCOME_GOODS) account.storage.add(createItem(id, count));
        welcomed.add(account);
        open(player);
    }

    function close(player: Player): void {
        // `delete` is true just if the storage was open, so a second close sends nothing.
        if (atStorage.delete(player)) player.send(packet(0x00f8, 2));
    }

    function setCart(player: Player, hasCart: boolean): void {
        if (hasCart) withCart.add(player);
        else withCart.delete(player);
        const status = packet(0x0983, 29).u16(CART_STATUS).u32(player.id).u8(Number(hasCart));
        player.sendAround(status.zeros(8).i32(1, 0, 0)); // no end time; the first kind of cart
        if (hasCart) player.send(...describeBag(player.cart, LIST_OWNER.CART), countCart(player.cart));
        else player.send(packet(0x012b, 2));
    }

    world.spawn({ name: 'Storekeeper', job: NPC_JOBS.keeper, cell: [45, 49], direction: 4, talk: welcome });
    world.ready.on((player) => {
        // The cart outlasts a new `ready`, so its status and list are sent again; the storage has
        // to be opened anew.
        atStorage.delete(player);
        if (withCart.has(player)) setCart(player, true);
    });

    // `cart.take` is built on a closure rather than `this`, so it can be handed out by itself.
    return {
        open,
        setCart,
        takeFromCart: cart.take,
        requests: [
            move(0x0364, body, store),
            move(0x0365, store, body),
            move(0x0126, body, cart),
            move(0x0127, cart, body),
            move(0x0128, store, cart),
            move(0x0129, cart, store),
            [0x0193, 2, close],
            [0x012a, 2, (player) => setCart(player, false)],
        ],
        commands: { '@storage': welcome, '@cart': (player) => setCart(player, true) },
    };
});
