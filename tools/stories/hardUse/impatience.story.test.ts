import { expect } from 'vitest';
import { packet } from '../../practice-server/PacketWriter';
import { bank } from '../../practice-server/subjects/commerce/bank';
import { cashShop } from '../../practice-server/subjects/commerce/cashShop';
import { classicMail } from '../../practice-server/subjects/commerce/classicMail';
import { dealers } from '../../practice-server/subjects/commerce/dealers';
import { wodexMail } from '../../practice-server/subjects/commerce/wodexMail';
import { pets } from '../../practice-server/subjects/companions/pets';
import { smithy } from '../../practice-server/subjects/items/smithy';
import type { Stage } from '../helper/Stage';
import { story } from '../helper/story';
import type { Visitor } from '../helper/Visitor';
import { compareBelongings } from './compareBelongings';
import { type Chance, createChance } from './createChance';
import { FAST_MOTION } from './pageTime';
import { IS_LONG, runSize, SEED } from './runSize';

declare global {
    /** What the chat box has told as an error. */
    var complaints: string[];
}

const [DRAUGHT, APPLE, DOWN, BREAD_KNIFE, CARVING_KNIFE] = [501, 512, 909, 1201, 1204];
const [WHETSTONE, POLISHING_KIT] = [23_101, 23_103];
/** What a thistleback can become once it is as fond of its owner as this. */
const EMBERBACK = [1002, 9003];
const DEVOTED = 1000;
const FIRST_BOX_BUTTON = '#WinPrompt .btn >> nth=0';
const PURSE = 100_000;
const MOST_PRESSES = 3;
const LONGEST_GAP_MS = 120;
const LATEST_MS = IS_LONG ? 4000 : 400;
/** For so long a window waits for an answer that doesn't come. */
const SILENCE_MS = 9000;
const ROUNDS = runSize(1, 12);

/** What may become of the answer, after it has been late. */
const FATES = ['once', 'twice', 'never'] as const;

/** Something that must happen once, however often its buttons are pressed. */
interface Deed {
    /** The ids of the request, and of the answer that only tells how it went. */
    readonly ids: readonly [request: number, answer: number];
    /** Brings the player before the first button. */
    prepare(hand: Hand): Promise<unknown>;
    readonly buttons: readonly string[];
    /** Closes what is left open. */
    readonly close?: string;
    /** What else the server and the window must agree on. */
    check?(hand: Hand): Promise<void>;
}

/** Works the windows by events, which cost no frames. */
class Hand {
    readonly visitor: Visitor;
    readonly world: Stage['world'];

    constructor(visitor: Visitor, world: Stage['world']) {
        this.visitor = visitor;
        this.world = world;
    }

    get player() {
        return this.visitor.player;
    }

    async press(...selectors: string[]): Promise<void> {
        for (const selector of selectors) await this.visitor.page.locator(selector).first().dispatchEvent('click');
    }

    /** In one step: a window may close by itself at any time. */
    async pressIfSeen(selector: string): Promise<void> {
        const buttons = this.visitor.page.locator(selector);
        await buttons.evaluateAll((all: HTMLElement[]) => all.find((button) => button.checkVisibility())?.click());
    }

    fill(selector: string, text: string): Promise<void> {
        return this.visitor.page.locator(selector).fill(text, { force: true });
    }

    /** Puts things into a shop's basket; the box that asks how many stands for all but single ones. */
    async choose(row: string, amount?: number): Promise<void> {
        await this.visitor.page.locator(`#NpcStore ${row}`).first().dispatchEvent('dblclick');
        if (amount === undefined) return;
        await this.fill('#inputbox input', String(amount));
        await this.press('#inputbox ui-button');
    }

    async deal(choice: number): Promise<void> {
        const dealer = this.world.unit('Dealer');
        dealer.talk?.(this.player, dealer);
        await this.press(`#WinDeal .btn >> nth=${choice}`);
    }

    /** Presses as often as the button can be seen. */
    async pressOften(selector: string, chance: Chance): Promise<void> {
        const isDouble = chance.oneIn(2);
        const presses = Array.from({ length: 2 + chance.below(MOST_PRESSES - 1) }, (_, place) => ({
            gapMs: place && chance.below(LONGEST_GAP_MS),
            detail: isDouble ? place + 1 : 1,
        }));
        const button = this.visitor.page.locator(selector).first();
        await button.evaluate(async (element, plan) => {
            for (const { gapMs, detail } of plan) {
                await new Promise((done) => setTimeout(done, gapMs));
                if (!element.checkVisibility()) return;
                element.dispatchEvent(new MouseEvent('click', { bubbles: true, composed: true, detail }));
            }
        }, presses);
    }
}

/** It comes and goes on the server's word, and still waits when a last transfer has had no answer. */
async function openBank({ visitor }: Hand): Promise<void> {
    await visitor.page.locator('#Bank .deposit').waitFor({ state: 'detached' });
    await visitor.read(({ openWindowEntry }) => openWindowEntry('bank'));
    await visitor.page.locator('#Bank .deposit').waitFor();
    await visitor.page.locator('#Bank [aria-busy="true"]').first().waitFor({ state: 'detached' });
}

const openMail = ({ visitor }: Hand) => visitor.read(({ openWindowEntry }) => openWindowEntry('mail'));
const STORE_CLOSE = '#NpcStore [data-close]';
/** A title of its own for each letter to oneself. */
const nameNext = (letters: readonly unknown[]) => `Tea ${letters.length + 1}`;
const titleRow = (window: string, letters: readonly { readonly title: string }[]) =>
    `${window} .subject:text-is("${letters[0]?.title}")`;

const DEEDS: Readonly<Record<string, Deed>> = {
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
    refinement: {
        ids: [0x0aa3, 0x0188],
        async prepare(hand) {
            const { open, luck } = hand.world.use(smithy);
            const knife = hand.player.give(BREAD_KNIFE);
            luck.push(true);
            open.refining(hand.player);
            await hand.visitor.page.locator('#Refine .mat_0').waitFor();
            await hand.visitor.read(({ Refine, Inventory }, index) => {
                Refine.onRequestItemRefine(Inventory.getItemByIndex(index)!);
            }, knife?.index ?? 0);
            await hand.press('#Refine .mat_0 .icon');
        },
        buttons: ['#Refine .refine_enabled'],
        close: '#Refine .cancel',
    },
    grading: {
        ids: [0x0b5b, 0x0b5d],
        async prepare(hand) {
            const { open, luck } = hand.world.use(smithy);
            const knife = hand.player.give(CARVING_KNIFE);
            luck.push(true);
            open.grading(hand.player);
            await hand.visitor.page.locator('#EnchantGrade .start_grade').waitFor();
            await hand.visitor.read(({ EnchantGrade, Inventory }, index) => {
                EnchantGrade.onRequestItemEnchantGrade(Inventory.getItemByIndex(index)!);
            }, knife?.index ?? 0);
            // The slot is there before its material.
            await hand.press('#EnchantGrade .material_slot1 > *');
        },
        buttons: ['#EnchantGrade .start_grade', FIRST_BOX_BUTTON],
        close: '#EnchantGrade .big_close_btn',
    },
    enchantment: {
        ids: [0x0b9c, 0x0b9f],
        async prepare(hand) {
            hand.player.give(CARVING_KNIFE);
            hand.world.use(smithy).open.enchanting(hand.player);
            const choices = [
                '.entry:has-text("Carving") >> nth=-1',
                '[data-action="perfect"]',
                '.entry:has-text("Wit")',
            ];
            await hand.press(...choices.map((choice) => `#Enchant ${choice}`));
        },
        buttons: ['#Enchant .action_button'],
        close: '#Enchant .close',
    },
    reform: {
        ids: [0x0b91, 0x0b92],
        async prepare(hand) {
            const { player } = hand;
            const knife = player.give(BREAD_KNIFE);
            for (const id of [DOWN, APPLE, WHETSTONE]) player.give(id, 2);
            player.send(packet(0x0b8f, 6).u32(WHETSTONE));
            await hand.press(`#ItemReform .item[data-index="${knife?.index}"]`);
        },
        buttons: ['#ItemReform .reform_enabled'],
        close: '#ItemReform .cancel',
    },
    upgrade: {
        ids: [0x0ab6, 0x0ab7],
        async prepare(hand) {
            for (const id of [BREAD_KNIFE, POLISHING_KIT]) hand.player.give(id);
            hand.player.send(packet(0x0ab4, 6).u32(POLISHING_KIT));
            await hand.press('#LaphineUpg .available_mat_list .item', '#LaphineUpg .submit_button_enabled');
        },
        buttons: ['#LaphineUpg .make_enabled'],
        close: '#LaphineUpg [data-close]',
    },
    evolution: {
        ids: [0x09fb, 0x09fc],
        async prepare({ visitor, world, player }) {
            player.give(DRAUGHT, 4);
            Object.assign(world.use(pets).summon(player), { intimacy: DEVOTED });
            await visitor.until(({ Session, PetInformations }, devoted) => {
                PetInformations.reqPetDetails();
                return Session.pet.friendly === devoted;
            }, DEVOTED);
            await visitor.read(({ PetInformations }, [job, egg]) => PetInformations.reqEvolution(job, egg), EMBERBACK);
        },
        buttons: ['#PetEvolution .evolve'],
        close: '#PetEvolution .close',
    },
    meal: {
        ids: [0x01a1, 0x01a3],
        async prepare({ visitor, player }) {
            player.give(APPLE, 3);
            await visitor.read(({ PetInformations }) => {
                for (let press = 0; press < 3; press++) PetInformations.reqPetFeed();
            });
        },
        buttons: [FIRST_BOX_BUTTON],
    },
    letter: {
        ids: [0x0a6e, 0x09ed],
        async prepare(hand) {
            await openMail(hand);
            await hand.press('#Wodex .write');
            await hand.visitor.page.locator('#WriteWodex .confirm').waitFor();
            await hand.fill('#WriteWodex .name', 'Rowan');
            await hand.press('#WriteWodex .confirm');
            await hand.visitor.page.locator('#WriteWodex .balloon').waitFor();
            await hand.fill('#WriteWodex .subject', nameNext(hand.world.use(wodexMail).lettersOf(hand.player)));
            await hand.fill('#WriteWodex .zeny', '100');
        },
        buttons: ['#WriteWodex .send'],
        close: '#Wodex .close',
    },
    "letter's zeny": {
        ids: [0x09f1, 0x09f2],
        async prepare(hand) {
            await openMail(hand);
            await hand.press(titleRow('#Wodex', hand.world.use(wodexMail).lettersOf(hand.player)));
            await hand.visitor.page.locator('#ReadWodex .take-zeny').waitFor();
        },
        buttons: ['#ReadWodex .take-zeny'],
        close: '#Wodex .close',
    },
    'classic letter': {
        ids: [0x0248, 0x0249],
        async prepare(hand) {
            hand.world.use(classicMail).open(hand.player);
            await hand.press('#Mail .to-compose');
            await hand.fill('#Mail .header', nameNext(hand.world.use(classicMail).lettersOf(hand.player)));
            await hand.fill('#Mail .to', 'Rowan');
            await hand.press('#Mail .enter-zeny');
            await hand.fill('#Mail .zeny', '100');
            await hand.press('#Mail .confirm-zeny');
        },
        buttons: ['#Mail .send'],
        close: '#Mail .close',
    },
    "classic letter's zeny": {
        ids: [0x0244, 0x0245],
        async prepare(hand) {
            hand.world.use(classicMail).open(hand.player);
            await hand.press(titleRow('#Mail', hand.world.use(classicMail).lettersOf(hand.player)));
            await hand.visitor.page.locator('#ReadMail .carried.filled').waitFor();
        },
        buttons: ['#ReadMail .carried'],
        close: '#Mail .close',
    },
};

async function tryPatience({ server }: Stage, hand: Hand, deed: Deed, fate: string, chance: Chance): Promise<void> {
    const { player, visitor } = hand;
    const [request, answer] = deed.ids;
    const countRequests = () => server.received(request, player).length;
    await visitor.page.evaluate('complaints = []');
    await deed.prepare(hand);
    const sentBefore = countRequests();

    const answers: Buffer[] = [];
    if (fate === 'never') server.mishaps.drop(answer);
    const release = server.mishaps.hold((bytes) => {
        if (bytes.length > 1 && bytes.readUInt16LE() === answer) answers.push(Buffer.from(bytes));
        return true;
    });
    try {
        for (const button of deed.buttons) await hand.pressOften(button, chance);
        // A second question about the same thing would be answered as well.
        while (await visitor.page.locator('#WinPrompt').count()) await hand.press(FIRST_BOX_BUTTON);
        await expect.poll(countRequests).toBeGreaterThan(sentBefore);
        await visitor.page.waitForTimeout(chance.below(LATEST_MS));
    } finally {
        release();
    }
    if (fate === 'twice') player.send(...answers);

    // What only the answer tells is news until the window opens again.
    if (fate !== 'never') await deed.check?.(hand);
    await hand.pressIfSeen('#WinMSG .btn');
    if (deed.close) await hand.pressIfSeen(deed.close);
    expect(countRequests() - sentBefore).toBe(1);
    await compareBelongings(visitor, 'belongings');
    expect(await visitor.page.evaluate(() => complaints)).toEqual([]);
}

story(`whoever presses twice pays once, seed ${SEED}`, async (stage) => {
    const chance = createChance(SEED);
    const rowan = await stage.play('Rowan', FAST_MOTION);
    const hand = new Hand(rowan, stage.world);
    const { player } = rowan;
    await rowan.read(({ ChatBox }) => {
        ChatBox.onLine((text, type) => {
            if (type & ChatBox.TYPE.ERROR) complaints.push(text);
        });
    });

    const failures: string[] = [];
    for (let round = 0; round < ROUNDS; round++) {
        let wasSilent = false;
        for (const { index, count, worn } of [...player.inventory.items]) if (!worn) player.take(index, count);
        stage.world.use(smithy).supply(player);
        player.set({ zeny: PURSE });
        Object.assign(stage.world.use(cashShop).pointsOf(player), { cash: 1000 });
        for (const [name, deed] of Object.entries(DEEDS)) {
            const fate = chance.pick(FATES);
            wasSilent ||= fate === 'never';
            await tryPatience(stage, hand, deed, fate, chance).catch((error) =>
                failures.push(`${name}, answered ${fate}: ${error.message}`),
            );
        }
        if (wasSilent && round < ROUNDS - 1) await rowan.page.waitForTimeout(SILENCE_MS);
    }
    expect(failures).toEqual([]);
    expect(stage.world.use(wodexMail).lettersOf(player)).toHaveLength(ROUNDS);
    expect(stage.world.use(classicMail).lettersOf(player)).toHaveLength(ROUNDS);
});
