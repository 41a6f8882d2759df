/*
 * Runs refining, grading and enchanting on an item named by its inventory index. For each craft
 * `open` has a packet that shows the window, and requests from the client then lead to an offer or
 * a try. A try finds the item with `findGear`, takes the cost with `pay`, and only then asks
 * `succeeds`, so a failed try still costs. The Smith's dialog and the commands share `open` and
 * `supply`.
 */
import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import type { Item } from '../../world/items';
import type { Player } from '../../world/Player';
import { dialogs, type Talk } from '../townsfolk/dialogs';
import { NPC_JOBS } from '../townsfolk/guide';

const SMITHY_GOODS = { ore: 1010, pureOre: 6225, blessing: 6635, shard: 7620, dust: 7621 } as const;
export const RUNES = { might: 4700, greatMight: 4701, wit: 4710 } as const;
const REFINED = { SUCCESS: 0, BROKEN: 1, DOWNGRADED: 2, KEPT: 3 } as const;

const { ore, pureOre, blessing, shard, dust } = SMITHY_GOODS;
const REFINE_FEES = new Map<number, number>([
    [ore, 50],
    [pureOre, 200],
]);
const MOST_REFINE = 10;
const ANNOUNCED_FROM = 7;
const MOST_GRADE = 4;
/**
 * With two units of dust the chance is 60 + 2 * 10 = 80 percent and the cost 2 * 2 = 4 dust,
 * besides two shards and 150 zeny.
 */
const GRADING = { chance: 60, fee: 150, shards: 2, dustPerUnit: 2, mostUnits: 3, bonus: 10 } as const;
const ENCHANT_GROUP = 1;
const ENCHANT_SLOTS = [3, 2];
const MSG_ENCHANTED = 3857;
const MSG_NOT_ENCHANTED = 3858;
const SUPPLIES = 10;
const PURSE = 2000;

/**
 * Refine 0 to 3 gives 100 percent, 4 gives 90 and 9 gives 40.
 */
const refineChance = ({ refine }: Item) => Math.min(130 - refine * 10, 100);

function findGear(player: Player, index: number): Item | undefined {
    const item = player.inventory.at(index);
    return item?.location && !item.worn && item.count === 1 ? item : undefined;
}

/** Takes the zeny and all these items, or nothing if the player lacks any of it. */
function pay(player: Player, zeny: number, goods: readonly (readonly [id: number, count: number])[]): boolean {
    // The checks come before the first change, so a refusal leaves zeny and goods untouched. A
    // count of 0 passes even for goods the player lacks, as when no blessings are used.
    if (player.zeny < zeny || goods.some(([id, count]) => player.inventory.countOf(id) < count)) return false;
    player.set({ zeny: player.zeny - zeny });
    for (const [id, count] of goods) player.take(player.inventory.find(id)?.index ?? 0, count);
    return true;
}

/**
 * An item that can't be refined further, or isn't found, still gets an answer, with no ores in it.
 */
function offerRefining(player: Player, index: number): void {
    const item = findGear(player, index);
    const offer = packet(0x0aa2, -1).u16(index).u8(1);
    if (item && item.refine < MOST_REFINE) {
        for (const [id, fee] of REFINE_FEES) offer.u32(id).u8(refineChance(item)).u32(fee);
    }
    player.send(offer);
}

function offerGrading(player: Player, index: number): void {
    const item = findGear(player, index);
    if (!item) return;
    const { chance, dustPerUnit, mostUnits, bonus, shards, fee } = GRADING;
    const offer = packet(0x0b5a, -1).u16(index);
    offer.u32(item.grade < MOST_GRADE ? chance : 0, dust, dustPerUnit, mostUnits, bonus, 0, 0);
    player.send(offer.u32(shard, shards, fee, 0).u8(0));
}

const open = {
    refining: (player: Player) => player.send(packet(0x0aa0, 2)),
    grading: (player: Player) => player.send(packet(0x0ae2, 7).u8(8).u32(0)),
    enchanting: (player: Player) => player.send(packet(0x0b9a, 11).u8(10).u32(ENCHANT_GROUP, 0)),
};

function supply(player: Player): void {
    for (const id of Object.values(SMITHY_GOODS)) player.give(id, SUPPLIES);
    // Raises zeny to 2000 but doesn't add to a larger purse: 500 becomes 2000, 3000 stays.
    player.set({ zeny: Math.max(player.zeny, PURSE) });
}

async function serve(talk: Talk): Promise<void> {
    talk.say('[Smith]', 'What shall it be?');
    const choice = await talk.menu('Refine', 'Raise a grade', 'Enchant', 'I need supplies');
    await talk.close('To the bench, then.');
    // The order must match the menu's. A choice outside the list calls nothing.
    [open.refining, open.grading, open.enchanting, supply][choice]?.(talk.player);
}

/** Refining, grading and enchanting. A test decides the next tries by pushing true or false onto `luck`. */
export const smithy = subject((world) => {
    const luck: boolean[] = [];
    // `??` lets a pushed false count as a failure; chance decides only when `luck` is empty. At
    // 100 percent that draw can't fail, as `Math.random()` stays below 1.
    const succeeds = (percent: number) => luck.shift() ?? Math.random() * 100 < percent;

    function refine(player: Player, index: number, oreId: number, blessings: number): void {
        const item = findGear(player, index);
        const fee = REFINE_FEES.get(oreId);
        if (
            !item ||
            !fee ||
            !pay(player, fee, [
                [oreId, 1],
                [blessing, blessings],
            ])
        )
            return;
        // Blessings take precedence: with them a failure keeps the item as it is, otherwise pure
        // ore lowers it by one and plain ore breaks it.
        const failure = blessings ? REFINED.KEPT : oreId === pureOre ? REFINED.DOWNGRADED : REFINED.BROKEN;
        const result = succeeds(refineChance(item)) ? REFINED.SUCCESS : failure;
        if (result === REFINED.SUCCESS) item.refine++;
        if (result === REFINED.DOWNGRADED) item.refine = Math.max(item.refine - 1, 0);
        player.send(packet(0x0188, 8).u16(result, index, item.refine));
        // Uses the refine after the try, and failures count too: a break at 7 is announced, a drop
        // from 7 to 6 isn't.
        if (item.refine >= ANNOUNCED_FROM) {
            const isSuccess = Number(result === REFINED.SUCCESS);
            world.sendToAll(packet(0x0ada, 32).text(player.name, 24).u32(item.id).u8(item.refine, isSuccess));
        }
        // Stays last because the packets above still read the item. A surviving item gets a new
        // offer with its present chance.
        if (result === REFINED.BROKEN) player.take(index);
        else offerRefining(player, index);
    }

    function grade(player: Player, index: number, units: number): void {
        const item = findGear(player, index);
        const { chance, fee, shards, dustPerUnit, bonus } = GRADING;
        if (!item || item.grade >= MOST_GRADE) return;
        if (
            !pay(player, fee, [
                [shard, shards],
                [dust, units * dustPerUnit],
            ])
        )
            return;
        const isSuccess = succeeds(chance + units * bonus);
        if (isSuccess) Object.assign(item, { grade: item.grade + 1, refine: 0 });
        player.send(packet(0x0b5d, 10).u16(index, item.grade).u32(Number(!isSuccess)));
        if (isSuccess) world.sendToAll(packet(0x0b5e, 33).text(player.name, 24).u32(item.id).u16(item.grade).u8(1));
    }

    /** Enchants an item in the given slots, or else in the next free one. */
    function enchant(player: Player, index: number, rune: number, fee: number, shards: number, slots?: number[]): void {
        const item = findGear(player, index);
        // Without given slots this is the first empty one, slot 3 before slot 2, or an empty list
        // when both are filled, which ends the try before payment.
        const changed = slots ?? ENCHANT_SLOTS.filter((slot) => !item?.cards[slot]).slice(0, 1);
        const isDone = item && changed.length > 0 && pay(player, fee, [[shard, shards]]) && succeeds(100);
        // Keeps the other cards. Rune 0 empties the changed slots, which is how request 0x0b9e
        // clears both.
        if (isDone) item.cards = [0, 1, 2, 3].map((slot) => (changed.includes(slot) ? rune : (item.cards[slot] ?? 0)));
        player.send(packet(0x0b9f, 10).u32(isDone ? MSG_ENCHANTED : MSG_NOT_ENCHANTED, isDone ? rune : 0));
    }

    const anyRune = () => (Math.random() < 0.5 ? RUNES.might : RUNES.wit);
    const closed = () => {};
    world.spawn({ name: 'Smith', job: NPC_JOBS.keeper, cell: [53, 54], talk: world.use(dialogs).script(serve) });

    // Arguments are evaluated from left to right, so the reads from `r` must stand in the order of
    // the packet's fields.
    return {
        requests: [
            [0x0aa1, 4, (player, r) => offerRefining(player, r.u16())],
            [0x0aa3, 9, (player, r) => refine(player, r.u16(), r.u32(), r.u8())],
            [0x0aa4, 2, closed],
            [0x0b59, 4, (player, r) => offerGrading(player, r.u16())],
            [0x0b5b, 14, (player, r) => grade(player, r.u16(), r.skip(5).u32())],
            [0x0b5c, 2, closed],
            [0x0b9b, 12, (player, r) => enchant(player, r.skip(8).u16(), anyRune(), 100, 1)],
            [0x0b9c, 16, (player, r) => enchant(player, r.skip(8).u16(), r.u32(), 300, 2)],
            [0x0b9d, 14, (player, r) => enchant(player, r.skip(8).u16(), RUNES.greatMight, 200, 1, [r.u16()])],
            [0x0b9e, 12, (player, r) => enchant(player, r.skip(8).u16(), 0, 50, 0, ENCHANT_SLOTS)],
            [0x0ba0, 2, closed],
        ],
        commands: { '@refine': open.refining, '@grade': open.grading, '@enchant': open.enchanting, '@ores': supply },
        luck,
        open,
        supply,
    };
});
