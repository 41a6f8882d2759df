import { expect } from 'vitest';
import { packet } from '../../../practice-server/PacketWriter';
import { bank } from '../../../practice-server/subjects/commerce/bank';
import { cashShop } from '../../../practice-server/subjects/commerce/cashShop';
import { dealers } from '../../../practice-server/subjects/commerce/dealers';
import { storage } from '../../../practice-server/subjects/items/storage';
import { createItem } from '../../../practice-server/world/items';
import type { Game } from '../../helper/probe';
import { type Deeds, FIRST_BOX_BUTTON } from './Deed';
import type { Hand } from './Hand';

const [APPLE, BREAD_KNIFE] = [512, 1201];
const STORE_CLOSE = '#NpcStore [data-close]';
const NAME_BYTES = 80;
/** Number of slots in the shop that a player opens. */
const SLOTS = 5;

/**
 * Opens the bank. The server's answers open and close its window, which may still be waiting for the answer to an
 * earlier transfer.
 */
async function openBank({ visitor }: Hand): Promise<void> {
    await visitor.page.locator('#Bank .deposit').waitFor({ state: 'detached' });
    await visitor.read(({ openWindowEntry }) => openWindowEntry('bank'));
    await visitor.page.locator('#Bank .deposit').waitFor();
    await visitor.page.locator('#Bank [aria-busy="true"]').first().waitFor({ state: 'detached' });
}

/** The guest sells apples out of a cart. */
async function visitStall({ visitor, world, guest }: Hand): Promise<void> {
    world.use(storage).setCart(guest.player, true);
    const apples = guest.player.cart.find(APPLE) ?? guest.player.cart.add(createItem(APPLE, 100));
    const terms = packet(0x01b2, -1).text('Apples', NAME_BYTES).u8(1);
    guest.client.send(terms.u16(apples?.index ?? 0, 10).u32(50));
    await guest.client.next(0x0b40);
    await visitor.read(({ CZ, sendRequest }, AID) => sendRequest(CZ.REQ_BUY_FROMMC, { AID }), guest.player.id);
}

/** The guest buys apples. */
async function visitBuyer({ visitor, guest }: Hand): Promise<void> {
    guest.player.set({ zeny: 10_000 });
    guest.client.send(packet(0x0811, -1).u32(5000).u8(1).text('Apples?', NAME_BYTES).u32(APPLE).u16(10).u32(50));
    await guest.client.next(0x0813);
    const visit = ({ CZ, sendRequest }: Game, makerAID: number) =>
        sendRequest(CZ.REQ_CLICK_TO_BUYING_STORE, { makerAID });
    await visitor.read(visit, guest.player.id);
}

export const shopDeeds: Deeds = {
    deposit: {
        ids: [0x09a7, 0x09a8],
        async prepare(hand) {
            await openBank(hand);
            await hand.fill('#Bank .amount', '1,000');
        },
        buttons: ['#Bank .deposit'],
        close: '#Bank .close',
        async check({ visitor, world, player }) {
            const told = `${world.use(bank).balanceOf(player).toLocaleString('en')}z`;
            await expect.poll(() => visitor.page.locator('#Bank .inbank').textContent()).toBe(told);
        },
    },
    withdrawal: {
        ids: [0x09a9, 0x09aa],
        async prepare(hand) {
            await openBank(hand);
            await hand.fill('#Bank .amount', '500');
        },
        buttons: ['#Bank .withdraw'],
        close: '#Bank .close',
    },
    'purchase from a dealer': {
        ids: [0x00c8, 0x00ca],
        async prepare(hand) {
            await hand.deal(0);
            await hand.choose('.InputWindow .item', 2);
        },
        buttons: ['#NpcStore .buy'],
        close: STORE_CLOSE,
    },
    sale: {
        ids: [0x00c9, 0x00cb],
        async prepare(hand) {
            const knife = hand.player.give(BREAD_KNIFE);
            await hand.deal(1);
            await hand.choose(`.InputWindow [data-index="${knife?.index}"]`);
        },
        buttons: ['#NpcStore .sell'],
        close: STORE_CLOSE,
    },
    'purchase at a market': {
        ids: [0x09d6, 0x0b4e],
        async prepare(hand) {
            hand.world.use(dealers).open(hand.player, 'Market');
            await hand.choose('.InputWindow .item', 2);
        },
        buttons: ['#NpcStore .buy'],
        close: STORE_CLOSE,
    },
    barter: {
        ids: [0x0b0f, 0x00ca],
        async prepare(hand) {
            hand.player.give(APPLE, 8);
            hand.world.use(dealers).open(hand.player, 'Barter');
            await hand.choose('.InputWindow .item', 1);
        },
        buttons: ['#NpcStore .buy'],
        close: STORE_CLOSE,
    },
    'purchase for points': {
        ids: [0x0288, 0x0289],
        async prepare(hand) {
            hand.world.use(dealers).open(hand.player, 'Points');
            await hand.choose('.InputWindow .item', 1);
        },
        buttons: ['#NpcStore .buy'],
        close: STORE_CLOSE,
    },
    'cash purchase': {
        ids: [0x0848, 0x0849],
        prepare: (hand) => hand.press('#CashShopIcon ui-button', '#CashShop [data-id="501"] .add'),
        buttons: ['#CashShop .buy', FIRST_BOX_BUTTON],
        close: '#CashShop .close',
        async check({ visitor, world, player }) {
            const told = String(world.use(cashShop).pointsOf(player).cash);
            await expect.poll(() => visitor.page.locator('#CashShop .points').textContent()).toBe(told);
        },
    },
    "purchase from a player's stall": {
        ids: [0x0801],
        async prepare(hand) {
            await visitStall(hand);
            await hand.choose('.InputWindow .item', 2);
        },
        buttons: ['#NpcStore .buy'],
        close: STORE_CLOSE,
    },
    "sale to a player's buying store": {
        ids: [0x0819],
        async prepare(hand) {
            hand.player.give(APPLE, 4);
            await visitBuyer(hand);
            await hand.choose('.AvailableItemsWindow .item', 2);
        },
        buttons: ['#NpcStore .sell'],
        close: STORE_CLOSE,
    },
    'buying store': {
        ids: [0x0811, 0x0813],
        async prepare(hand) {
            hand.player.give(APPLE, 4);
            hand.player.send(packet(0x0810, 3).u8(SLOTS));
            await hand.visitor.page.locator('#Vending .InputWindow .item').first().dispatchEvent('dblclick');
            for (const number of ['3', '20']) {
                await hand.fill('#inputbox input', number);
                await hand.press('#inputbox ui-button');
            }
            await hand.fill('#Vending .shopname', 'Apples?');
        },
        buttons: ['#Vending .ok'],
        close: '#VendingShop .end',
    },
};
