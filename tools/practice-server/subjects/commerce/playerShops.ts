import { type PacketWriter, packet } from '../../PacketWriter';
import type { RequestReader } from '../../RequestReader';
import { subject } from '../../Subject';
import { writeCards, writeOptions } from '../../world/itemFields';
import { createItem, type Item } from '../../world/items';
import type { Player } from '../../world/Player';
import { storage } from '../items/storage';

const SLOTS = 5;
const NAME_BYTES = 80;
const REFUSAL = { NO_ZENY: 1, TOO_FEW: 4, NOT_WANTED: 6, BUYER_IS_SHORT: 7 } as const;

interface Offer {
    /** The offered item. In a vending store, this is the entry of the cart. */
    readonly item: Item;
    count: number;
    readonly price: number;
}

interface Shop {
    readonly owner: Player;
    readonly name: string;
    readonly offers: readonly Offer[];
    /** The most zeny that a buying store spends. A vending store has no limit. */
    limit?: number;
}

const isBuying = ({ limit }: Shop) => limit !== undefined;
const inStock = ({ offers }: Shop) => offers.filter(({ count }) => count > 0);

const describeSign = (shop: Shop) =>
    packet(isBuying(shop) ? 0x0814 : 0x0131, 86)
        .u32(shop.owner.id)
        .text(shop.name, NAME_BYTES);

function writeItem(w: PacketWriter, item: Item): PacketWriter {
    w.u8(item.type).u32(item.id).u8(Number(item.isIdentified), Number(item.isDamaged));
    return writeOptions(writeCards(w, item), item);
}

const writeWanted = (w: PacketWriter, { item, count, price }: Offer) =>
    w.u32(price).u16(count).u8(item.type).u32(item.id);

const writeOffered = (w: PacketWriter, { item, count, price }: Offer) =>
    writeItem(w.u32(price).u16(count, item.index), item).u32(item.location).u16(item.look).u8(item.refine, item.grade);

const setUpVending = (player: Player) => player.send(packet(0x012d, 4).u16(SLOTS));

function pay(payer: Player, payee: Player, zeny: number): void {
    payer.set({ zeny: payer.zeny - zeny });
    payee.set({ zeny: payee.zeny + zeny });
}

function sellToBuyer(seller: Player, shop: Shop, index: number, count: number): void {
    const id = seller.inventory.at(index)?.id ?? 0;
    const offer = shop.offers.find(({ item }) => item.id === id);
    const refuse = (result: number) => seller.send(packet(0x0824, 8).u16(result).u32(id));
    if (!offer || count > offer.count) refuse(REFUSAL.NOT_WANTED);
    else if (offer.price * count > Math.min(shop.limit ?? 0, shop.owner.zeny)) refuse(REFUSAL.BUYER_IS_SHORT);
    else if (seller.take(index, count)) {
        offer.count -= count;
        shop.limit = (shop.limit ?? 0) - offer.price * count;
        shop.owner.give(id, count);
        pay(shop.owner, seller, offer.price * count);
    }
}

/** Vending stores and buying stores. "@vend" and "@buy" stand for the two skills. */
export const playerShops = subject((world) => {
    const shops = new Map<number, Shop>();

    function open(shop: Shop, ownList: PacketWriter): void {
        shops.set(shop.owner.id, shop);
        shop.owner.send(ownList);
        shop.owner.sendAround(describeSign(shop));
    }

    function close(owner: Player): void {
        const shop = shops.get(owner.id);
        shops.delete(owner.id);
        if (shop) owner.sendAround(packet(isBuying(shop) ? 0x0816 : 0x0132, 6).u32(owner.id));
    }

    function openVending(owner: Player, r: RequestReader): void {
        const [name, isMeant] = [r.text(NAME_BYTES), r.u8()];
        const rows = r.list(() => ({ item: owner.cart.at(r.u16()), count: r.u16(), price: r.u32() }));
        const offers = rows.flatMap(({ item, ...terms }) =>
            item && terms.count <= item.count ? { item, ...terms } : [],
        );
        const ownList = packet(0x0b40, -1).u32(owner.id);
        ownList.list(offers, (w, { item, count, price }) =>
            writeItem(w.u32(price).u16(item.index, count), item).u8(item.refine, item.grade),
        );
        if (isMeant) open({ owner, name, offers }, ownList);
    }

    function openBuying(owner: Player, r: RequestReader): void {
        const [limit, isMeant, name] = [r.u32(), r.u8(), r.text(NAME_BYTES)];
        const offers = r.list(() => ({ item: createItem(r.u32()), count: r.u16(), price: r.u32() }));
        if (isMeant)
            open({ owner, name, offers, limit }, packet(0x0813, -1).u32(owner.id, limit).list(offers, writeWanted));
    }

    /** Shows a shop to a visitor. The owner's id also serves as the shop's. */
    function visit(visitor: Player, r: RequestReader): void {
        const id = r.u32();
        const shop = shops.get(id);
        if (!shop || shop.owner === visitor) return;
        const list = packet(isBuying(shop) ? 0x0818 : 0x0b3d, -1).u32(id, id);
        if (isBuying(shop)) list.u32(shop.limit ?? 0);
        visitor.send(list.list(inStock(shop), isBuying(shop) ? writeWanted : writeOffered));
    }

    function buyFromVendor(buyer: Player, { owner, offers }: Shop, count: number, index: number): void {
        const offer = offers.find(({ item }) => item.index === index);
        const zeny = (offer?.price ?? 0) * count;
        const isCovered = zeny <= buyer.zeny;
        const sold = offer && count <= offer.count && isCovered && world.use(storage).takeFromCart(owner, index, count);
        if (!sold) {
            buyer.send(
                packet(0x0135, 7)
                    .u16(index, count)
                    .u8(isCovered ? REFUSAL.TOO_FEW : REFUSAL.NO_ZENY),
            );
            return;
        }
        offer.count -= count;
        buyer.give(sold.id, count, sold);
        pay(buyer, owner, zeny);
        owner.send(
            packet(0x09e5, 18)
                .u16(index, count)
                .u32(buyer.characterId, Math.floor(Date.now() / 1000), zeny),
        );
    }

    const trade =
        (deal: (visitor: Player, shop: Shop, r: RequestReader) => void) => (visitor: Player, r: RequestReader) => {
            const shop = shops.get(r.u32());
            if (shop) r.skip(4).list(() => deal(visitor, shop, r));
        };

    world.ready.on(close);
    world.left.on(close);
    world.seen.on((unit, viewer) => {
        const shop = shops.get(unit.id);
        if (shop) viewer.send(describeSign(shop));
    });

    return {
        setUpVending,
        requests: [
            [0x01b2, -1, openVending],
            [0x012e, 2, close],
            [0x0130, 6, visit],
            [0x0801, -1, trade((buyer, shop, r) => buyFromVendor(buyer, shop, r.u16(), r.u16()))],
            [0x0811, -1, openBuying],
            [0x0815, 2, close],
            [0x0817, 6, visit],
            [0x0819, -1, trade((seller, shop, r) => sellToBuyer(seller, shop, r.u16(), r.skip(2).u16()))],
        ],
        commands: {
            '@vend': setUpVending,
            '@buy': (player) => player.send(packet(0x0810, 3).u8(SLOTS)),
        },
    };
});
