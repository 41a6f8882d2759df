/*
 * Two stories flood a running client with made-up packets and check that the player can still go
 * on. Both enter the game through the same helper, which lists the packet kinds that the client
 * has handlers for and builds a forger that fills their fields with mostly plausible values. The
 * first story sends bursts of packets that keep the player in the game, then repairs the character
 * and makes it walk one step after each round. The second sends single packets that may end the
 * stay and waits until the page offers some way on. Choices come from a chance seeded with SEED.
 */
import { expect } from 'vitest';
import { PACKETVER } from '../../../src/core/state/PACKETVER';
import { type Cell, packet } from '../../practice-server/PacketWriter';
import { DEFAULT_SETTINGS } from '../../practice-server/settings';
import { monsters } from '../../practice-server/subjects/battle/monsters';
import { MAPS, START_CELL } from '../../practice-server/world/maps';
import type { Stage } from '../helper/Stage';
import { story } from '../helper/story';
import type { Visitor } from '../helper/Visitor';
import { type Chance, createChance } from './createChance';
import {
    ENDS_THE_STAY,
    type Filler,
    forgePacket,
    type Kind,
    MOVES_THE_PLAYER,
    packCells,
    UNIT_FIELD,
} from './forgePacket';
import { IS_LONG, runSize, SEED } from './runSize';
import { DUE_COMPLAINTS, Target } from './Target';

const ROUNDS = runSize(1, 20);
const BURSTS_A_ROUND = runSize(12, 20);
/**
 * Multiplied with the two numbers above, this gives 1 × 12 × 250 = 3,000 packets in a short run
 * and 20 × 20 × 250 = 100,000 in a long one.
 */
const PACKETS_A_BURST = 250;

/**
 * The player is given one of each, so that a random item id often names something in the bag. The
 * length of this list also bounds the random bag indexes.
 */
const ITEMS = [501, 512, 611, 613, 909, 1116, 1201, 1701, 1750, 2101, 2208, 2301, 4001, 9001, 23101, 23102, 23103];
/** Ids of units that exist only in the random packets. */
const STRANGERS = [900_001, 900_002, 900_003, 900_004];
/**
 * These lie at the limits of signed and unsigned numbers of one, two and four bytes, where a wrong
 * sign or width shows first.
 */
const EDGES = [-1, -2, 0x7f, 0x80, 0xff, 0x7fff, 0x8000, 0xffff, 0x7fffffff, 0x80000000];
/**
 * Some of these are awkward for JavaScript itself: `$&` has a meaning in the replacement text of
 * `replace`, and `__proto__` and `constructor` are found on plain objects that were never given
 * such keys.
 */
const TEXTS = [
    '',
    ' ',
    'Rowan',
    'Hazel',
    'Rowan : hello',
    'a:b::',
    '^FF0000%s%d$&',
    '__proto__',
    'constructor',
    '../x',
];
const LINKS = ['<ITEML>0</ITEML>', '<ITEM>a<INFO>501</INFO></ITEM>', '<NAVI>a<INFO>,,</INFO></NAVI>', 'HVLBPNotice|9'];
const JOBS = [0, 1, 7, 23, 45, 111, 139, 1002, 1288, 4008, 4054, 4218, 4252, 6001, 6017];

const BOX_BUTTONS = '#WinMSG .btn, #WinPrompt .btn:last-child';
/**
 * `:visible` is an extension of Playwright, not CSS. This selector works in a locator but not in
 * `querySelectorAll`.
 */
const CLOSE_BUTTONS = ':is(button, ui-button):is(.close, [class*="-close"], [aria-label^="Close"]):visible';
/** The answer that ends a captcha. The player can't close its window. */
const CAPTCHA_PASSED = packet(0x0a5d, 6).u32(2);
/** A type of cell on which everybody can walk. */
const FREE_CELL = 0;
const WAYS_ON =
    ':is(#WinMSG .btn, #WinError .btn, input.user, .wo-character-primary, #WinList, #PincodeWindow):visible';

/**
 * Chooses the values of fields. Most are values that the client knows, because purely random ones would fail at the
 * first look-up.
 */
function createFiller(chance: Chance, units: readonly number[]): Filler {
    const { below, pick, oneIn } = chance;
    // Picks a range first and a number second, so small values are common. A plain draw from 32
    // bits would fall below 1200 about once in 3.6 million tries.
    const anyNumber = () => pick([below(2), below(4), below(12), below(64), below(1200), pick(EDGES), below(2 ** 32)]);
    // Seven of eight coordinates fall between 36 and 51, around the monsters that `enter` places
    // at 40 to 42. The rest may lie anywhere from 0 to 1023.
    const near = () => (oneIn(8) ? pick([0, 1023, below(1024)]) : 36 + below(16));
    const cell = (): Cell => [near(), near()];
    // The first pattern that matches a field's name decides, so the order counts when a name fits
    // several. The values are functions, because each field needs a new draw.
    const likely: readonly (readonly [RegExp, () => number])[] = [
        [UNIT_FIELD, () => pick([units[0], pick(units), pick(STRANGERS)])],
        [/ITID|item_?id|nameid|^card/i, () => pick(ITEMS)],
        [/index|idx/i, () => below(2 + ITEMS.length)],
        [/SKID|skill_?id/i, () => pick([below(60), below(540), 2000 + below(600), 5000 + below(500)])],
        [/^[xy](Pos)?$/, near],
        [/job/i, () => pick(JOBS)],
        [/objecttype/, () => below(15)],
        [/effectID/i, () => below(1200)],
        [/state/i, () => pick([0, 1, 2 ** below(32)])],
    ];
    // A text field gets noise, a link or the name of the map in one case of five each, and one of
    // TEXTS in the other two. The noise has no zero byte. A number whose name is known, such as
    // `ITID`, gets a fitting value five times in six and any number otherwise. A field without a
    // name mostly gets no value from here.
    return ({ type, name, size }) => {
        if (type === 'cell') return packCells(cell());
        if (type === 'move') return packCells(cell(), cell());
        if (type === 'text') {
            const noise = Uint8Array.from({ length: size }, () => 1 + below(255));
            return pick([noise, pick(TEXTS), pick(TEXTS), pick(LINKS), `${MAPS.meadow}.gat`]);
        }
        if (!name && !oneIn(10)) return undefined;
        const known = likely.find(([names]) => names.test(name));
        return known && !oneIn(6) ? known[1]() : anyNumber();
    };
}

async function enter(stage: Stage, chance: Chance) {
    stage.tolerate(...DUE_COMPLAINTS);
    const rowan = await stage.play('Rowan', { screen: 'tallPhone' });
    for (const id of ITEMS) rowan.player.give(id, 1);
    for (const x of [40, 41, 42]) stage.world.use(monsters).spawn({ cell: [x, 40] });
    const target = new Target(rowan);
    // Must come after the monsters have spawned, because the ids of units are copied here once.
    // The player's own id stands first, since the filler picks `units[0]` more often than the
    // others.
    const fill = createFiller(chance, [rowan.player.id, rowan.player.characterId, ...stage.world.units.keys()]);
    const hooked = await target.watchHandlers();
    // Forges one packet of each kind as a trial and drops the kinds for which none can be made.
    // The stories set PACKETVER before this, because the client date decides which kinds those
    // are.
    const kinds = hooked.filter((kind) => kind.length !== 0 && forgePacket(kind, chance, fill));
    const forge = (kind: Kind, filler = fill) => forgePacket(kind, chance, filler) ?? expect.unreachable(kind.name);
    return { rowan, target, hooked, kinds, fill, forge };
}

/**
 * Undoes the effects of random packets, which may kill, freeze or slow the character or open windows. Then lets the
 * character walk.
 */
async function setFreeAndWalk(rowan: Visitor, target: Target): Promise<void> {
    const { player, page } = rowan;
    // The second argument of `packet` is the length of the whole packet, with two bytes for its
    // id: here 2 + 4 = 6, and below 2 + 4 + 9 = 15. Whoever adds a field must raise it.
    player.send(packet(0x0283, 6).u32(player.id));
    player.warp({ map: MAPS.meadow, cell: START_CELL });
    await target.feed([]);
    // `untilOnMap` can't be used: a question may block presses on the map, and the character may be hidden.
    await expect.poll(() => player.isOnMap).toBe(true);
    // The controls come back after a change of map together with the windows that were left open.
    await rowan.until(({ MapScene, MobileUI }) => !MapScene.isAwaited && MobileUI.__active);
    // Sends the server's own figures again, because random packets may have overwritten the
    // client's copies.
    player.sendFigures('speed', 'maxHp', 'hp');
    player.send(packet(0x0229, 15).u32(player.id).zeros(9), packet(0x0148, 8).u32(player.id).u16(0), CAPTCHA_PASSED);
    await target.feed([]);
    // A window may open while the others close, so all are closed twice.
    for (let go = 0; go < 2; go++) {
        // Clicks from within the page, because Playwright's own click would wait for a button that
        // another window covers.
        await page.locator(`${BOX_BUTTONS}, ${CLOSE_BUTTONS}`).evaluateAll((buttons) => {
            for (const button of buttons) (button as HTMLElement).click();
        });
        await target.untilDrawn();
    }
    // One diagonal step from the cell to which the warp has brought the character, so only the
    // start and the goal have to be freed.
    const goal: Cell = [START_CELL[0] + 1, START_CELL[1] - 1];
    // Random packets may have blocked cells of the map. A warp within the map doesn't load it anew, so the blocked
    // cells are freed here.
    player.send(...[START_CELL, goal].map(([x, y]) => packet(0x0192, 24).u16(x, y, FREE_CELL).zeros(16)));
    await rowan.walkTo(goal).catch(async (cause) => {
        // Gathers what could hold the character back, for the error message. The position and the
        // path are copied into plain arrays, so that they appear as lists in the JSON.
        const state = await rowan.read(({ getPlayer, EntityManager, Session, MapScene, findCellPoint }, [x, y]) => {
            const { objecttype, job, action, animation, position, walk, pose, state } = getPlayer()!;
            const { speed, index, total, isHeldUp, isFastMoving } = walk;
            const point = findCellPoint(x, y);
            return {
                pressed: document.elementFromPoint(point.x, point.y)?.id,
                unit: { objecttype, job, action, animation, position: [...position], isFallen: pose.isFallen },
                walk: { speed, index, total, isHeldUp, isFastMoving, path: [...walk.path.subarray(0, total)] },
                states: [state.bodyState, state.healthState, state.effectState],
                isListed: Boolean(EntityManager.find((entity) => entity === getPlayer())),
                isFrozen: Session.FreezeUI,
                map: { isLoading: MapScene.loading, isAwaited: MapScene.isAwaited },
            };
        }, goal);
        throw new Error(`The character does not walk: ${JSON.stringify({ ...state, onServer: player.cell })}`, {
            cause,
        });
    });
}

story(
    `the character walks after ${ROUNDS * BURSTS_A_ROUND * PACKETS_A_BURST} random packets (seed ${SEED})`,
    async (stage) => {
        PACKETVER.value = DEFAULT_SETTINGS.clientDate;
        const chance = createChance(SEED);
        const { rowan, target, hooked, kinds, fill, forge } = await enter(stage, chance);
        const staying = kinds.filter(({ name }) => !ENDS_THE_STAY.test(name) && !MOVES_THE_PLAYER.test(name));
        const moving = kinds.filter(({ name }) => MOVES_THE_PLAYER.test(name));
        const toRealMap: Filler = (field) =>
            field.type === 'text' ? `${chance.pick(Object.values(MAPS))}.gat` : fill(field);
        // Without this, the story could pass although hardly any kind of packet could be forged.
        expect(staying.length).toBeGreaterThan(hooked.length * 0.8);

        // Runs on through all bursts and rounds, so each kind has its first turn once in the
        // story, not once a round.
        let sent = 0;
        for (let round = 0; round < ROUNDS; round++) {
            for (let burst = 0; burst < BURSTS_A_ROUND; burst++) {
                // Sends each kind of packet once, then random kinds.
                const next = () => forge(staying[sent++] ?? chance.pick(staying));
                // In a short run, the burst with index 9 of 0 to 11 gets a change of map in front,
                // which makes 251 packets, and two more bursts follow. `sent` leaves this extra
                // packet out. The next round takes the next kind of move.
                const packets = Array.from({ length: PACKETS_A_BURST }, next);
                // The packets after this one arrive while a map is loading.
                if (burst === BURSTS_A_ROUND - 3)
                    packets.unshift(forge(moving[(round + SEED) % moving.length], toRealMap));
                await target.feed(packets);
                await target.untilDrawn();
            }
            await setFreeAndWalk(rowan, target);
            if (IS_LONG) console.log(`Walks after ${sent} packets, at ${Math.round(performance.now() / 1000)} s`);
        }
        const left = hooked.filter((kind) => !kinds.includes(kind)).map(({ name }) => name);
        if (IS_LONG)
            console.log(`${sent} packets of ${staying.length} kinds. Not at this client date: ${left.join(' ')}`);
    },
    { report: () => {} }, // the client's answers to made-up packets are no faults
);

story(
    `a random packet that ends the stay leaves a way on (seed ${SEED})`,
    async (stage) => {
        PACKETVER.value = DEFAULT_SETTINGS.clientDate;
        const chance = createChance(SEED);
        const { rowan, target, kinds, forge } = await enter(stage, chance);
        const { page } = rowan;
        const named = (name: string) => kinds.find((kind) => kind.name === name) ?? expect.unreachable(name);
        // All packets are forged here, even if a short run then tries only one of them.
        const ending = new Map(
            kinds.filter(({ name }) => ENDS_THE_STAY.test(name)).map((kind) => [kind.name, forge(kind)]),
        );
        ending.set(
            'an unknown map',
            forge(named('ZC.NPCACK_MAPMOVE'), ({ type }) => (type === 'text' ? 'nowhere.gat' : 1)),
        );
        ending.set('a packet shorter than its fields', Buffer.from(packet(named('ZC.WHISPER2').id, -1).finish()));
        stage.tolerate(/WebSocket connection to|\/userconfig\/load|nowhere/); // made-up addresses, tokens and maps
        // A packet that the map connection can't cut or read ends it, with a message.
        stage.tolerate(
            /^\[Recovery\] The map connection ends (RangeError: ZC.WHISPER2|Error: Unsupported network frame)/,
        );

        const tried = IS_LONG ? [...ending] : [chance.pick([...ending])];
        for (const [name, bytes] of tried) {
            // The first packet finds the page as `enter` left it. Each later one needs a new
            // start, and a reload also removes the watched handlers from the page.
            if (name !== tried[0][0]) {
                await page.reload();
                await rowan.play();
                await target.watchHandlers();
            }
            const mark = target.send([bytes]);
            // Either something visible leads on, or the game simply continues. The second case
            // counts only once the page has reached this packet's mark. Otherwise it would be true
            // at once, before the packet had any effect.
            const hasWayOn = async () =>
                (await page.locator(WAYS_ON).or(page.getByText('Could not load this map')).count()) > 0 ||
                // Some packets end the stay only with certain values.
                rowan.read(
                    ({ Session, MapScene, MobileUI }, sent) =>
                        globalThis.lastMark === sent && Session.Playing && !MapScene.loading && MobileUI.__active,
                    mark,
                );
            await expect.poll(hasWayOn, { message: name }).toBe(true);
        }
        if (IS_LONG) console.log(`${tried.length} ways to end the stay`);
    },
    { report: () => {} },
);
