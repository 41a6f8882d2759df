/*
 * Runs a direct trade between two players, from the request through the offers to the exchange or
 * the cancellation. An asked player's acceptance turns the pending entry in `askers` into two
 * mirrored `Side` records, one for each trader. Offers are taken only while a side is 'offering';
 * each player then concludes, and after both have concluded each agrees. The second agreement
 * checks both sides and calls `end`, which hands the goods over or back. Offered items exist only
 * in their `Side` meanwhile, so a trade has to finish through `end`, whereas zeny stays with its
 * owner until then.
 */
import { type PacketWriter, packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import { writeCards, writeOptions } from '../../world/itemFields';
import { createItem, type Item } from '../../world/items';
import { Player } from '../../world/Player';

const NAME_BYTES = 24;
/**
 * An offer with this index is about zeny, and its count is then the amount.
 */
const ZENY_INDEX = 0;
const MAX_ITEMS = 10;
const ANSWER = { TOO_FAR: 0, NOBODY_THERE: 1, BUSY: 2, ACCEPTED: 3, REFUSED: 4 };
const OFFER = { TAKEN: 0, TOO_HEAVY: 1, REFUSED: 2 };
const EXCHANGE = { DONE: 0, FAILED: 1 };

/** The half of an open trade that belongs to one player. */
interface Side {
    readonly player: Player;
    readonly partner: Player;
    /** The offered items. As in the client, they leave the inventory until the trade ends. */
    readonly items: Item[];
    /**
     * Only promised, not deducted, until the trade ends. A later offer replaces the amount instead
     * of adding to it.
     */
    zeny: number;
    /**
     * Moves forward only. A side that has concluded can't change its offer any more.
     */
    step: 'offering' | 'concluded' | 'agreed';
}

const describeAnswer = (result: number, partner?: Player) =>
    packet(0x01f5, 9)
        .u8(result)
        .u32(partner?.characterId ?? 0)
        .i16(partner?.level ?? 0);

function describeOffer(item: Item): PacketWriter {
    const w = packet(0x0b42, 62).u32(item.id).u8(item.type).i32(item.count);
    writeOptions(writeCards(w.u8(Number(item.isIdentified)).u8(Number(item.isDamaged)), item), item);
    return w.u32(item.location).u16(item.look).u8(item.refine).u8(item.grade);
}

function handOut(items: readonly Item[], receiver: Player): void {
    for (const item of items) receiver.give(item.id, item.count, item);
}

function offerZeny(side: Side, amount: number): number {
    if (amount < 0 || amount > side.player.zeny) return OFFER.REFUSED;
    side.zeny = amount;
    // The partner hears of zeny through the item packet, under the item id 0.
    side.partner.send(describeOffer(createItem(0, amount)));
    return OFFER.TAKEN;
}

function offerItem({ player, partner, items }: Side, index: number, count: number): number {
    const held = player.inventory.at(index);
    if (!held || held.worn || items.length >= MAX_ITEMS) return OFFER.REFUSED;
    // Items offered earlier count too, since they haven't reached the partner yet. With 2 pieces
    // of weight 100 on offer, 3 more of weight 50 make 350; a partner at 1700 of 2000 would reach
    // 2050, which is too heavy.
    const weight = items.reduce((sum, item) => sum + item.weight * item.count, held.weight * count);
    if (partner.weight + weight > partner.maxWeight) return OFFER.TOO_HEAVY;
    // Taken out only after the checks, so an offer refused by them leaves the inventory as it was.
    const taken = player.inventory.remove(index, count);
    if (!taken) return OFFER.REFUSED;
    items.push(taken);
    partner.send(describeOffer(taken));
    return OFFER.TAKEN;
}

/**
 * Zeny is compared again because it was only promised and may have been spent since. Each offered
 * entry is counted as one new place: 98 held and 3 offered don't fit a capacity of 100.
 */
const canDeliver = ({ player, partner: { inventory }, items, zeny }: Side) =>
    zeny <= player.zeny && inventory.items.length + items.length <= inventory.capacity;

/** The direct trade between two players. */
export const trades = subject((world) => {
    /** For each player who was asked for a trade, the one who has asked. */
    const askers = new Map<Player, Player>();
    const sides = new Map<Player, Side>();

    // Returns undefined when nothing stands in the way. TOO_FAR is 0, so callers must compare with
    // undefined and not test for truth.
    function findObstacle(asker: Player, asked: Player): number | undefined {
        if (!asker.isOnMap || !asked.isOnMap || asker.map !== asked.map) return ANSWER.TOO_FAR;
        return sides.has(asker) || sides.has(asked) ? ANSWER.BUSY : undefined;
    }

    function ask(asker: Player, asked: Player | undefined): void {
        const obstacle = asked && asked !== asker ? findObstacle(asker, asked) : ANSWER.NOBODY_THERE;
        if (obstacle !== undefined) asker.send(describeAnswer(obstacle));
        if (obstacle !== undefined || !asked) return;
        // A newer request to the same player replaces the older one.
        askers.set(asked, asker);
        asked.send(packet(0x01f4, 32).text(asker.name, NAME_BYTES).u32(asker.characterId).i16(asker.level));
    }

    function answer(asked: Player, choice: number): void {
        const asker = askers.get(asked);
        if (!asker) return;
        // Removed before anything else, so that one request can be answered only once.
        askers.delete(asked);
        // The obstacles are checked again, as either player may have moved or begun another trade
        // since the request. `??` keeps a TOO_FAR of 0, where `||` would turn it into an
        // acceptance.
        const result = choice === ANSWER.ACCEPTED ? (findObstacle(asker, asked) ?? choice) : ANSWER.REFUSED;
        const tell = (player: Player, partner: Player) => {
            if (result === ANSWER.ACCEPTED)
                sides.set(player, { player, partner, items: [], zeny: 0, step: 'offering' });
            player.send(describeAnswer(result, partner));
        };
        tell(asker, asked);
        tell(asked, asker);
    }

    function offer(player: Player, index: number, count: number): void {
        const side = sides.get(player);
        // Stays refused if the player has no trade or has already concluded.
        let result = OFFER.REFUSED;
        if (side?.step === 'offering') {
            result = index === ZENY_INDEX ? offerZeny(side, count) : offerItem(side, index, count);
        }
        player.send(packet(0x00ea, 5).i16(index).u8(result));
    }

    function conclude(player: Player): void {
        const side = sides.get(player);
        if (side?.step !== 'offering') return;
        side.step = 'concluded';
        player.send(packet(0x00ec, 3).u8(0));
        side.partner.send(packet(0x00ec, 3).u8(1));
    }

    /** The two sides of the player's trade; none while the player doesn't trade. */
    const bothSides = (player: Player) =>
        [...sides.values()].filter((side) => side.player === player || side.partner === player);

    // Works on a list made beforehand, so deleting from `sides` in the loop is harmless. An empty
    // list does nothing, which lets `cancel` be called for a player without a trade.
    function end(both: readonly Side[], isExchanged: boolean, notice: PacketWriter): void {
        for (const { player, partner, items, zeny } of both) {
            sides.delete(player);
            handOut(items, isExchanged ? partner : player);
            if (!isExchanged) continue;
            // Both balances are read anew in each round, so the two transfers add up. If A has
            // 1000 and offers 300 while B has 500 and offers 100, they stand at 700 and 800 after
            // A's round and at 800 and 700 after B's.
            player.set({ zeny: player.zeny - zeny });
            partner.set({ zeny: partner.zeny + zeny });
        }
        // A second loop, so that the weights are sent after both sides' items have moved.
        for (const { player } of both) {
            player.sendFigures('weight');
            player.send(notice);
        }
    }

    function agree(player: Player): void {
        const side = sides.get(player);
        const both = bothSides(player);
        if (!side || both.some(({ step }) => step === 'offering')) return;
        side.step = 'agreed';
        // The first to agree waits here; the second one's agreement carries out the trade.
        if (both.some(({ step }) => step !== 'agreed')) return;
        const isPossible = both.every(canDeliver);
        end(both, isPossible, packet(0x00f0, 3).u8(isPossible ? EXCHANGE.DONE : EXCHANGE.FAILED));
    }

    const cancel = (player: Player) => end(bothSides(player), false, packet(0x00ee, 2));

    // Without this, the partner would stay busy with a player who is gone, and the items on offer
    // would remain in the `Side`.
    world.removed.on((unit) => {
        if (unit instanceof Player) cancel(unit);
    });

    return {
        requests: [
            [0x00e4, 6, (player, r) => ask(player, world.findPlayer(r.u32()))],
            [0x00e6, 3, (player, r) => answer(player, r.u8())],
            [0x00e8, 8, (player, r) => offer(player, r.i16(), r.i32())],
            [0x00eb, 2, conclude],
            [0x00ed, 2, cancel],
            [0x00ef, 2, agree],
        ],
    };
});
