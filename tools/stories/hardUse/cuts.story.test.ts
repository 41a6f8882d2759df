/*
 * A player's connection is cut after random numbers of bytes while the page moves, drops, uses and
 * picks up items, and after each round the belongings on both sides must be equal. Each round
 * orders its cuts, makes requests until they have happened, and then either waits for the
 * resumption or logs in again. All choices come from one seeded source for each line, so a seed
 * repeats the same choices. The first round differs from the rest, because the credential is held
 * back until the first connection closes.
 */
import { expect } from 'vitest';
import { loot } from '../../practice-server/subjects/battle/loot';
import { storage } from '../../practice-server/subjects/items/storage';
import { recovery } from '../../practice-server/subjects/presence/recovery';
import { createItem } from '../../practice-server/world/items';
import type { Stage } from '../helper/Stage';
import { story } from '../helper/story';
import type { Visitor } from '../helper/Visitor';
import { compareBelongings } from './compareBelongings';
import { type Chance, createChance } from './createChance';
import { FAST_MOTION, hurryWaits, skipTime } from './pageTime';
import { IS_LONG, runSize, SEED } from './runSize';

declare global {
    // Holds the stage that the page's last recovery event told. It lives on the page, where a
    // listener sets it and each round clears it.
    var recoveryStage: string | undefined;
}

const LINES = IS_LONG ? ['TCP', 'WebSocket'] : ['TCP'];
/**
 * The cuts are shared out among the lines: 1000 cuts on two lines are 500 for each, while 12 on
 * one line stay 12.
 */
const CUTS = runSize(12, 1000) / LINES.length;
/** Most bytes before a cut: about six requests and their answers, or a resumption with its lists. */
const MOST_BYTES = { requests: 60, answers: 900 };
const CREDENTIAL = 0x0cf2;
const RECOVERY_MS = 120_000;
const OFTEN = { interval: 10 };
/**
 * Pairs of item id and count. Every pair is put into the inventory, the cart and the storage, so
 * that moves in all directions have something to take from the start.
 */
const GOODS = [[501, 30], [512, 30], [909, 40], [1750, 200], [1201], [1116], [2101], [2301]];
const [DRAUGHT, APPLE] = [501, 512];

/** Events that can come with a cut, each once in this many cuts. Every run begins with one of each. */
const TWISTS = { 'cut again while resuming': 4, 'a question is closed meanwhile': 20, cancelled: 100, 'too late': 100 };
/**
 * The additional twist isn't a key of `TWISTS`, because it can't be drawn later: it needs the held
 * credential, which exists in the first round alone.
 */
type Twist = keyof typeof TWISTS | 'before the first credential';

/** Makes random requests that a player could make, with the items that the client shows. */
function handleThings(visitor: Visitor, chance: Chance): Promise<void> {
    const lying = [...visitor.player.world.use(loot).lying.keys()];
    // Three requests with three rolls each: what to do, with which entry, and with how much of it.
    // They are drawn here because the function below runs on the page and can't reach `chance`.
    const deeds = Array.from({ length: 3 }, () => [chance.roll(), chance.roll(), chance.roll()]);
    return visitor.read(
        ({ Inventory, bag, cart, storage, itemRequests, CZ, sendRequest }, plan) => {
            for (const [what, which, share] of plan.deeds) {
                // A roll of 0.5 in a list of 8 gives index 4. An empty list gives undefined, and
                // then the callers send nothing for it.
                const choose = <T>(list: readonly T[]): T | undefined => list[Math.floor(which * list.length)];
                const handle = (list: typeof bag.carried.entries, request: (index: number, count: number) => void) => {
                    const entry = choose(list);
                    // Rounding up keeps the count at 1 or more for any roll above 0: a share of
                    // 0.25 of 30 pieces asks for 8.
                    if (entry) request(entry.index, Math.ceil(share * (entry.count ?? 1)));
                };
                const lists = { Inventory: bag.carried, Storage: storage, CartItems: cart.items };
                const move = (from: keyof typeof lists, to: keyof typeof lists) =>
                    handle(lists[from].entries, (index, count) => itemRequests.move(from, to, index, count));
                const [ITAID, carried] = [choose(plan.lying), choose(bag.carried.entries)];
                // Picking up and using stand here twice, which doubles their chance to 2 in 10.
                const choices = [
                    () => ITAID && sendRequest(CZ.ITEM_PICKUP, { ITAID }),
                    () => ITAID && sendRequest(CZ.ITEM_PICKUP, { ITAID }),
                    () => carried && Inventory.useItem(carried),
                    () => carried && Inventory.useItem(carried),
                    () => handle(bag.carried.entries, itemRequests.drop),
                    () => move('Inventory', 'Storage'),
                    () => move('Storage', 'Inventory'),
                    () => move('Inventory', 'CartItems'),
                    () => move('CartItems', 'Inventory'),
                    () => itemRequests.unequip(bag.worn.findOn(choose([2, 16, 32]) ?? 0)?.index ?? 0),
                ];
                // A roll of 0.55 gives index 5, the move from the inventory to the storage. The
                // list holds functions, so nothing but the chosen request is made.
                choices[Math.floor(what * choices.length)]();
            }
        },
        { deeds, lying },
    );
}

/** The cuts of one player's connection, and their results. */
class CutRun {
    /**
     * `cuts` is the sum of `requests` and `answers`. A round with two cuts adds two there but one
     * to `resumed`, so `resumed` and `ended` together can be less than `cuts`.
     */
    readonly tally = { cuts: 0, requests: 0, answers: 0, resumed: 0, ended: 0 };
    private readonly chance: Chance;
    private readonly stage: Stage;
    private readonly visitor: Visitor;

    constructor(stage: Stage, visitor: Visitor, chance: Chance) {
        this.stage = stage;
        this.visitor = visitor;
        this.chance = chance;
    }

    /**
     * Plays one round, with one cut or two, up to the point where both sides agree again. The
     * connection has to be up at the start, and it is up again at the end, so rounds can follow
     * each other.
     */
    async cut(twist?: Twist): Promise<void> {
        const { visitor, chance } = this;
        const { player, page } = visitor;
        const { goDown, sendCredential } = player.world.use(recovery);
        // These two twists need the recovery to be down before the cut happens, or the page could
        // resume before the button is pressed or the time is over.
        const comeUp = twist === 'cancelled' || twist === 'too late' ? goDown() : undefined;
        if (twist === 'a question is closed meanwhile') await this.askUntilNotice();
        // Without this, `restored` from the round before would end the wait below too early.
        await page.evaluate('recoveryStage = undefined');
        // Both cuts are ordered before any request is made, so that the second can fall into the
        // resumption after the first.
        const cuts = [this.orderCut(), ...(twist === 'cut again while resuming' ? [this.orderCut()] : [])];
        player.connection?.closed.on(() => this.changeUnseen());
        // A cut is counted in bytes, so there must be traffic until its number is reached. Every
        // poll makes three more requests, also while the connection is down.
        const playOn = async () => {
            await handleThings(visitor, chance);
            return cuts.every(({ hasHappened }) => hasHappened);
        };
        await expect.poll(playOn, { interval: 1 }).toBe(true);

        if (comeUp) await page.locator('#hvl-recovery').waitFor();
        if (twist === 'cancelled') await visitor.press('text=Cancel reconnect');
        if (twist === 'too late') await skipTime(page, RECOVERY_MS);
        // Here the old session is lost for good. The page must say so, and a new login has to
        // bring the belongings back.
        if (comeUp || twist === 'before the first credential') {
            await page.getByText('Disconnected from Server.').waitFor();
            comeUp?.();
            await this.logInAgain();
            sendCredential(player);
            this.tally.ended++;
        } else {
            // The server has to be ready first, then the page: its recovery is complete, and the
            // mouse works on the map again.
            await expect.poll(() => player.isOnMap && !player.connection?.isCut, OFTEN).toBe(true);
            await visitor.until(({ MouseState }) => recoveryStage === 'restored' && MouseState.intersect);
            this.tally.resumed++;
        }
        await this.check(`after cut ${this.tally.cuts}, ${twist ?? 'a plain one'}`);
    }

    /** Checks that both sides have the same belongings. This opens the storage, which stays open. */
    async check(title: string): Promise<void> {
        const { player } = this.visitor;
        player.world.use(storage).open(player);
        await compareBelongings(this.visitor, title);
    }

    private orderCut() {
        // The limit is drawn below 60 bytes for requests and below 900 for answers, so a cut can
        // fall within a packet as well as between two.
        const direction = this.chance.pick(['requests', 'answers'] as const);
        this.tally.cuts++;
        this.tally[direction]++;
        return this.stage.server.mishaps.cutAfter(direction, this.chance.below(MOST_BYTES[direction]));
    }

    /** Changes the player's belongings on the server while the connection is down. */
    private changeUnseen(): void {
        // The extra zeny makes the two sides differ after every closed connection, so the check
        // can't pass with what the page knew before. The two items are refilled when they have run
        // out, which keeps later rounds supplied.
        const { player } = this.visitor;
        player.zeny++;
        for (const id of [DRAUGHT, APPLE]) if (!player.inventory.find(id)) player.inventory.add(createItem(id, 20));
    }

    private askUntilNotice(): Promise<void> {
        // Opens a box that asks for an amount, and closes it by a click beside it at the next
        // recovery event. The timeout lets the other listeners of that event finish first.
        return this.visitor.read(({ askAmount }) => {
            askAmount(2, () => {});
            const beside = document.querySelector<HTMLElement>('.win_popup_overlay');
            addEventListener('hvl-zozoziva-recovery', () => setTimeout(() => beside?.click()), { once: true });
        });
    }

    private async logInAgain(): Promise<void> {
        const { visitor } = this;
        const { user, password } = visitor.player.account.settings;
        await visitor.page.keyboard.press('Enter');
        await visitor.logIn(user, password);
        await visitor.enterAs(visitor.player);
    }
}

for (const [at, line] of LINES.entries()) {
    story(
        `${CUTS} cuts of the ${line} line leave the belongings as the server has them, seed ${SEED}`,
        async (stage) => {
            const { world, server } = stage;
            // Each line gets its own sequence, which the seed still repeats.
            const chance = createChance(SEED + at);
            const player = world.player('Rowan');
            for (const [id, count] of GOODS) {
                for (const bag of [player.inventory, player.cart, player.account.storage])
                    bag.add(createItem(id, count));
            }
            // The hold has to be in place before the player enters, or the credential would
            // already be on its way. The first closed connection releases it.
            const release = server.mishaps.hold(CREDENTIAL);
            const rowan = await stage.play('Rowan', { ...FAST_MOTION, isPhoneApp: line === 'TCP' });
            player.connection?.closed.on(release);
            world.use(storage).setCart(player, true);
            await hurryWaits(rowan.page);
            await rowan.page.evaluate(() =>
                addEventListener('hvl-zozoziva-recovery', (event) => {
                    globalThis.recoveryStage = (event as CustomEvent<{ stage: string }>).detail.stage;
                }),
            );

            const run = new CutRun(stage, rowan, chance);
            const twists = Object.keys(TWISTS) as (keyof typeof TWISTS)[];
            await run.check('at the start');
            await run.cut('before the first credential');
            for (const twist of twists) await run.cut(twist);
            // The fixed rounds above make 6 cuts, as one of them has two. For each further round
            // the twists are tried in order and the first hit wins; without a hit the cut is a
            // plain one. A double cut at the end can exceed the number by one.
            while (run.tally.cuts < CUTS) await run.cut(twists.find((twist) => chance.oneIn(TWISTS[twist])));
            // Both windows lie over the cell that is pressed next. That of the daily reward opens when a resumption is cut
            // right after the server has told about the reward, and stays until the next login.
            await rowan.read(({ Storage, CheckAttendance }) => {
                Storage.onClosePressed();
                CheckAttendance.hide();
            });
            // A last walk shows that the player can still act after all the cuts.
            await rowan.walkTo([45, 45]);
            console.log(`${line}: ${JSON.stringify(run.tally)}`);
        },
    );
}
