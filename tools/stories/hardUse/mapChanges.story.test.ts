import { expect } from 'vitest';
import { castle } from '../../practice-server/subjects/battle/castle';
import { effects } from '../../practice-server/subjects/battle/effects';
import { learning } from '../../practice-server/subjects/battle/learning';
import { loot } from '../../practice-server/subjects/battle/loot';
import { monsters } from '../../practice-server/subjects/battle/monsters';
import { dealers } from '../../practice-server/subjects/commerce/dealers';
import { storage } from '../../practice-server/subjects/items/storage';
import { PASSAGES } from '../../practice-server/subjects/presence/passages';
import { createItem } from '../../practice-server/world/items';
import { MAPS } from '../../practice-server/world/maps';
import { story } from '../helper/story';
import type { Visitor } from '../helper/Visitor';
import { type Chance, createChance } from './createChance';
import { expectNoGrowth, watchLeftovers } from './leftovers';
import { FAST_MOTION, skipTime } from './pageTime';
import { runSize, SEED } from './runSize';

/**
 * The number of map changes before the last count of leftovers, and before the first. Both are even, so that the counts
 * are taken on the same map.
 */
const CHANGES = runSize(4, 100);
const FIRST_COUNT = runSize(2, 10);
/** The time by which the clock is put forward on each map. A hundred such times are an hour. */
const STAY_MS = 36_000;
const PLACES = [PASSAGES.toOtherServer.to, PASSAGES.toOrchard.to];
const [EMBER_DART, MEND] = [19, 28];
const [DRAUGHT, DOWN] = [501, 909];
const GROUND_UNITS = [128, 131, 141, 158];
const MISSION_KILLS = 5;
const OFTEN = { interval: 20 };

/**
 * Lets the player fight, cast a spell, pick up loot and drink a draught. One monster is still fighting when the player
 * leaves the map.
 */
async function fight(visitor: Visitor, chance: Chance): Promise<() => void> {
    const { player } = visitor;
    const { world, map, cell } = player;
    const spawn = (dx: number, maxHp: number) =>
        world.use(monsters).spawn({ map, cell: [cell[0] + dx, cell[1]], maxHp, drops: [DOWN], exp: 0 });
    const [prey, foe, box] = [spawn(1, 1), spawn(-1, 5000), world.use(castle).placeBox(player)];
    const takeAway = GROUND_UNITS.map((type, at) =>
        world.use(effects).layGroundUnit(player, type, [cell[0] + at, cell[1] + 2]),
    );
    world.use(effects).setSpheres(player, 1 + chance.below(5));
    player.set({ hp: player.maxHp, sp: player.maxSp });
    player.give(DRAUGHT);
    foe.say('Grr');

    await visitor.until(({ EntityManager }, id) => Boolean(EntityManager.get(id)?.gr2Model?.screenRect), box.id);
    await visitor.read(({ CZ, sendRequest }, id) => sendRequest(CZ.REQUEST_ACT, { targetGID: id, action: 7 }), prey.id);
    const { lying } = world.use(loot);
    await expect.poll(() => lying.size, OFTEN).toBe(1);
    await visitor.read(
        ({ CZ, Inventory, bag, sendRequest }, [ITAID, draught]) => {
            const entry = bag.carried.findById(draught);
            if (entry) Inventory.useItem(entry);
            sendRequest(CZ.ITEM_PICKUP, { ITAID });
        },
        [[...lying.keys()][0], DRAUGHT],
    );
    await expect.poll(() => lying.size + player.inventory.countOf(DRAUGHT), OFTEN).toBe(0);
    // The client lets no spell begin while the last blow is still being dealt.
    const cast = async () => {
        const spell = map === MAPS.meadow ? [EMBER_DART, foe.id] : [MEND, player.id];
        await visitor.read(({ skillRequests }, [skill, target]) => skillRequests.useOnTarget(skill, 1, target), spell);
        return player.sp;
    };
    await expect.poll(cast, { interval: 200 }).toBeLessThan(player.maxSp);
    foe.hurt(1, player); // not earlier, because the monster's blows would interrupt the cast
    return () => {
        for (const remove of takeAway) remove();
        world.use(effects).setSpheres(player, 0);
        for (const unit of [foe, box]) world.remove(unit);
    };
}

/**
 * Opens and closes all windows of the menu. Windows that the server opens stay open, for the change of map to close.
 */
async function useWindows(visitor: Visitor, chance: Chance, change: number): Promise<void> {
    const { player, page } = visitor;
    await visitor.read(async ({ WINDOW_ENTRIES, openWindowEntry, bag, toggleItemDetails }, start) => {
        const entries = WINDOW_ENTRIES.filter(({ key }) => key !== 'option');
        for (const { key } of [...entries.slice(start), ...entries.slice(0, start)]) {
            openWindowEntry(key);
            await new Promise(requestAnimationFrame);
            openWindowEntry(key);
        }
        toggleItemDetails(bag.carried.entries[0]);
    }, chance.below(12));
    player.world.use(storage).open(player);
    await page.locator('#Storage .content').waitFor();
    if (change % 2) player.world.use(dealers).open(player, 'Market');
    else player.world.unit('Guide').talk?.(player, player.world.unit('Guide'));
    await page
        .locator(change % 2 ? '#NpcStore .content' : '#NpcBox .next')
        .first()
        .waitFor();
}

story(`${CHANGES} changes of map with fights and windows leave nothing behind, seed ${SEED}`, async (stage) => {
    const { world } = stage;
    const chance = createChance(SEED);
    const player = world.player('Rowan');
    player.maxHp = player.maxSp = 500;
    for (const id of [DOWN, 1201, 2301])
        for (const bag of [player.inventory, player.account.storage]) bag.add(createItem(id));
    const rowan = await stage.visit(FAST_MOTION);
    await watchLeftovers(rowan);
    await rowan.play(player);
    for (const key of ['AL_HEAL', 'MG_FIREBOLT']) world.use(learning).teach(player, key, 1);
    // The first hunts fill the log of missions, which is meant to stay.
    for (let kill = 0; kill < MISSION_KILLS; kill++)
        world.use(monsters).spawn({ maxHp: 1, drops: [], exp: 0 }).hurt(1, player);

    let change = 0;
    async function travel(changes: number): Promise<void> {
        for (let left = changes; left > 0; left--) {
            change++;
            const clearAway = await fight(rowan, chance);
            await useWindows(rowan, chance, change);
            await skipTime(rowan.page, STAY_MS);
            const place = PLACES[change % 2];
            if (change === 1 || chance.oneIn(4)) player.moveToOtherServer(place);
            else player.warp(place);
            clearAway();
            await rowan.untilOnMap(place.map);
        }
    }

    await travel(FIRST_COUNT);
    await expectNoGrowth(rowan, () => travel(CHANGES - FIRST_COUNT));
});
