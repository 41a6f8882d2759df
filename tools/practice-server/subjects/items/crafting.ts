/*
 * Sets cards into items, forges two kinds of blades and buys items that a player hands over.
 * Nothing is remembered between requests: an offer only lists what the client may choose from, and
 * the choice arrives later as a request of its own. `insertCard` therefore looks up both items
 * again and repeats the test that `offerCardTargets` used.
 */
import { packet } from '../../PacketWriter';
import type { RequestReader } from '../../RequestReader';
import { subject } from '../../Subject';
import { ITEM_TYPE, type Item } from '../../world/items';
import type { Player } from '../../world/Player';

const HAMMER = 613;
const HARVEST_BLADE = 1116;
const BREAD_KNIFE = 1201;
const STAR_CRUMB = 1000;
const EMBER_STONE = 994;
const FORGED = 255;
const FIRE = 3;
const STRENGTH_OF_A_CRUMB = 1280;
const MAX_CARDS = 4;

/**
 * Locations are bit masks, and one shared bit is enough: an item at 2 takes a card for 34, since 2
 * & 34 is 2.
 */
const takesCard = (item: Item, card: Item) =>
    item !== card && !item.worn && item.location & card.location && item.cards.length < MAX_CARDS;

function offerCardTargets(player: Player, cardIndex: number): void {
    const card = player.inventory.at(cardIndex);
    if (card?.type !== ITEM_TYPE.CARD) return;
    const targets = player.inventory.items.filter((item) => takesCard(item, card));
    player.send(packet(0x017b, -1).list(targets, (w, { index }) => w.u16(index)));
}

/** Sets a card into an item. The client takes the card out of its list by itself. */
function insertCard(player: Player, cardIndex: number, itemIndex: number): void {
    const [card, item] = [player.inventory.at(cardIndex), player.inventory.at(itemIndex)];
    const fits = card?.type === ITEM_TYPE.CARD && item && takesCard(item, card);
    if (fits) {
        item.cards = [...item.cards, card.id];
        player.inventory.remove(cardIndex, 1);
    }
    // The last byte is 0 for success and 1 for failure.
    player.send(packet(0x017d, 7).u16(itemIndex).u16(cardIndex).u8(Number(!fits)));
}

function offerForging(player: Player): void {
    player.send(packet(0x018d, -1).list([HARVEST_BLADE, BREAD_KNIFE], (w, id) => w.u32(id).zeros(12)));
}

/** Makes an item. The client has taken the materials out of its list already. */
function forge(player: Player, id: number, materials: readonly number[]): void {
    if (id !== HARVEST_BLADE && id !== BREAD_KNIFE) return;
    // The filter does the taking: it removes one piece for each material listed and keeps those
    // that were really removed. A material named twice is taken twice.
    const used = materials.filter((material) =>
        player.inventory.remove(player.inventory.find(material)?.index ?? 0, 1),
    );
    const crumbs = used.filter((material) => material === STAR_CRUMB).length;
    // Two crumbs and an ember stone give 2 * 1280 + 3 = 2563. Multiples of 1280 leave the low byte
    // free for the element.
    const power = crumbs * STRENGTH_OF_A_CRUMB + (used.includes(EMBER_STONE) ? FIRE : 0);
    // The maker's id is split into 16-bit halves, the lower first: 150000 becomes 18928 and 2.
    // These values fill all four card places, so `takesCard` refuses a forged item.
    player.give(id, 1, { cards: [FORGED, power, player.characterId & 0xffff, player.characterId >>> 16] });
    player.send(packet(0x018f, 8).u16(0).u32(id));
}

function buyOffered(player: Player, r: RequestReader): void {
    // The first number is read only to get past it. If the second is 0, nothing is bought.
    const [, isAgreed] = [r.u32(), r.u32()];
    while (isAgreed && r.remaining > 0) {
        // Each round reads an index and then a count, in that order.
        const taken = player.take(r.u16(), r.u16());
        // Pays for the pieces actually taken: 3 at a price of 50 bring 150 zeny.
        if (taken) player.set({ zeny: player.zeny + taken.count * taken.price });
    }
}

/** Setting cards, forging with the Smith's Hammer, and "@exchange", which buys whatever is handed over. */
export const crafting = subject(() => ({
    requests: [
        [0x0439, 8, (player, r) => player.inventory.at(r.u16())?.id === HAMMER && offerForging(player)],
        [0x017a, 4, (player, r) => offerCardTargets(player, r.u16())],
        [0x017c, 6, (player, r) => insertCard(player, r.u16(), r.u16())],
        [0x018e, 18, (player, r) => forge(player, r.u32(), [r.u32(), r.u32(), r.u32()])],
        [0x07e4, -1, buyOffered],
    ],
    commands: { '@exchange': (player) => player.send(packet(0x07e3, 6).u32(0)) },
}));
