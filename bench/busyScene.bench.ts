import { SKID } from '../src/db/tables/skills/SKID';
import { type Cell, packet } from '../tools/practice-server/PacketWriter';
import { effects } from '../tools/practice-server/subjects/battle/effects';
import { isFree, MAPS, START_CELL } from '../tools/practice-server/world/maps';
import { UNIT_TYPE, type Unit } from '../tools/practice-server/world/Unit';
import type { World } from '../tools/practice-server/world/World';
import type { Game } from '../tools/stories/helper/probe';
import { Stage } from '../tools/stories/helper/Stage';
import { setup } from '../tools/stories/helper/setUpStories';

// The script, style and layout time of a frame of the built game on a slowed processor, while a crowd fights among
// effects under the HUD and the chat runs. The yardstick is the same crowd standing on the same map: no packets, no
// effects, and every window taken off the page. Where the machine cannot keep up 30 frames a second, each frame has
// more packets to handle and takes longer, so the figure at full speed is given too.
// All the time of the page's thread, with painting and layers, is printed beside it.
// A second figure compares with the same crowd fighting: blows and steps with their numbers, flashes, sounds and life
// bars, but no skills, ground effects, chat or windows.

const UNITS = 100;
const EFFECTS = 30;
const SLOWDOWN = 4;
const ROUNDS = 3;
const BLOCK_MS = 2000;
/** The time until the fight is in full swing: from then on, as many speech bubbles vanish as appear. */
const FIGHT_BEGUN_MS = 5000;
/** After this time, the last numbers and effects have ended. */
const FIGHT_OVER_MS = 2000;
const WORK = ['ScriptDuration', 'RecalcStyleDuration', 'LayoutDuration'];

/** Milliseconds between two actions of the crowd. Each unit acts once a second. */
const DEED_MS = 1000 / UNITS;
const DEEDS_A_STEP = 7;
const CHAT_LINE_MS = 250;
const PLAYER_HURT_MS = 500;
/** The ground effects of the fight: a portal, a sanctuary, a wall of ice and a song. */
const GROUND_TYPES = [128, 131, 141, 158];
/**
 * Each of these skills is used once a second, and its effect lasts about a second. So about one effect of each is
 * always running. All other effects of the fight are ground effects.
 */
const ATTACK_SKILLS = [
    SKID.MG_SOULSTRIKE,
    SKID.MG_FIREBALL,
    SKID.MG_LIGHTNINGBOLT,
    SKID.AC_DOUBLE,
    SKID.KN_PIERCE,
    SKID.WZ_METEOR,
    SKID.WZ_JUPITEL,
    SKID.WZ_FROSTNOVA,
    SKID.AS_SONICBLOW,
    SKID.PR_TURNUNDEAD,
];
const ATTACKS_A_SECOND = ATTACK_SKILLS.length;
const PLAIN_BLOW = 0;

function spawnCrowd(world: World): Unit[] {
    const cells = Array.from({ length: 15 * 11 }, (_, i): Cell => {
        return [START_CELL[0] - 7 + (i % 15), START_CELL[1] - 5 + Math.floor(i / 15)];
    }).filter((cell) => isFree(MAPS.meadow, cell));
    return Array.from({ length: UNITS }, (_, i) => {
        const kind = i % 2 ? { type: UNIT_TYPE.MONSTER, job: 1002 } : { type: UNIT_TYPE.PLAYER, job: 0 };
        const cell = cells[Math.floor((i * cells.length) / UNITS)];
        return world.spawn({ ...kind, name: `Fighter ${i}`, cell, maxHp: 100_000 });
    });
}

/** Starts the fight. Returns the functions that end it. */
function startFight(world: World, crowd: readonly Unit[]) {
    const player = world.player('Rowan');
    const startedAt = world.tick;
    /** Calls `act` at an interval. On a busy machine the server's timers run late, so missed calls are made up for. */
    const every = (intervalMs: number, act: (turn: number) => void) => {
        let turn = 0;
        return world.every(intervalMs, () => {
            while (turn < (world.tick - startedAt) / intervalMs) act(turn++);
        });
    };
    const unitOf = (turn: number) => crowd[turn % UNITS];
    const foeOf = (turn: number) => crowd[(turn % UNITS) ^ 1];
    const endDeeds = every(DEED_MS, (turn) => {
        const [unit, foe, damage] = [unitOf(turn), foeOf(turn), 1 + (turn % 300)];
        if (turn % DEEDS_A_STEP === 0) return unit.walkTo(foe.cell);
        unit.sendAround(unit.describeAction(PLAIN_BLOW, foe.id, damage));
        // Only monsters lose life, because the server doesn't tell players the life of other players.
        if (foe.type === UNIT_TYPE.MONSTER) foe.hurt(damage);
    });
    const ends = [
        every(1000 / ATTACKS_A_SECOND, (turn) => {
            const w = packet(0x01de, 33)
                .u16(ATTACK_SKILLS[turn % ATTACKS_A_SECOND])
                .u32(unitOf(turn * 14).id, foeOf(turn * 14).id, world.tick);
            player.send(w.i32(400, 300, 70).u16(1, 1).u8(6));
        }),
        every(CHAT_LINE_MS, (turn) => unitOf(turn * 2).say(`this is line ${turn} of a long fight`)),
        every(PLAYER_HURT_MS, (turn) => player.set({ hp: player.maxHp - (turn % 10) })),
        ...Array.from({ length: EFFECTS - ATTACKS_A_SECOND }, (_, i) =>
            world.use(effects).layGroundUnit(player, GROUND_TYPES[i % GROUND_TYPES.length], unitOf(i * 5).cell),
        ),
    ];
    const endTheRest = () => {
        for (const end of ends) end();
    };
    return { endDeeds, endTheRest };
}

/** Removes speech bubbles and windows from the page. Returns the windows' names. */
function removeWindows({ EntityManager, UIManager }: Game): string[] {
    EntityManager.forEach((unit) => {
        unit.dialog.remove();
    });
    const shown = [...UIManager.components.values()].filter((part) => part._host?.isConnected);
    for (const part of shown) part.remove();
    return shown.map(({ name }) => name);
}

function appendWindows({ UIManager }: Game, names: readonly string[]): void {
    for (const name of names) UIManager.getComponent(name).append();
}

function countFrames({ Renderer }: Game, ms: number): Promise<number> {
    let frames = 0;
    const count = () => void frames++;
    Renderer.render(count);
    return new Promise((done) => setTimeout(done, ms)).then(() => {
        Renderer.stop(count);
        return frames;
    });
}

const median = (values: readonly number[]) => values.toSorted((a, b) => a - b)[values.length >> 1];

const tearDown = setup();
const stage = new Stage();
try {
    await stage.open();
    const screen = { width: 844, height: 390, hasTouch: true };
    const rowan = await stage.play('Rowan', { screen, graphics: { quality: 10, fpslimit: 30 }, isTimed: true });
    // Nothing is drawn. Drawing in software would slow the frames, and so change how many packets each one handles.
    await rowan.read(({ GraphicsDevice: { gl } }) => {
        Object.assign(gl!, { drawArrays() {}, drawArraysInstanced() {}, drawElements() {} });
    });
    const browser = await rowan.page.context().newCDPSession(rowan.page);
    // Measures the processor time of the page's thread, so that other work on the machine hardly counts.
    await browser.send('Performance.enable', { timeDomain: 'threadTicks' });
    const readTimes = async () => {
        const { metrics } = await browser.send('Performance.getMetrics');
        const sum = (names: readonly string[]) =>
            metrics.reduce((ms, { name, value }) => ms + (names.includes(name) ? value * 1000 : 0), 0);
        return { work: sum(WORK), all: sum(['TaskDuration']) };
    };
    const timeFrames = async (slowdown: number) => {
        await browser.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
        const before = await readTimes();
        const frames = await rowan.read(countFrames, BLOCK_MS);
        const after = await readTimes();
        const [frameMs, threadMs] = (['work', 'all'] as const).map((kind) => (after[kind] - before[kind]) / frames);
        await browser.send('Emulation.setCPUThrottlingRate', { rate: 1 });
        const parts = await rowan.read(({ EffectManager }) => EffectManager.mobileStats().active);
        return { frameMs, threadMs, rate: (frames * 1000) / BLOCK_MS, parts };
    };
    const timeScene = async (settleMs: number) => {
        await rowan.page.waitForTimeout(settleMs);
        return { 'full speed': await timeFrames(1), slowed: await timeFrames(SLOWDOWN) };
    };
    const crowd = spawnCrowd(stage.world);
    const timeRound = async () => {
        const { endDeeds, endTheRest } = startFight(stage.world, crowd);
        const busy = await timeScene(FIGHT_BEGUN_MS);
        endTheRest();
        await rowan.page.waitForTimeout(FIGHT_OVER_MS / 2);
        const windows = await rowan.read(removeWindows);
        const fighting = await timeScene(FIGHT_OVER_MS / 2);
        endDeeds();
        const alone = await timeScene(FIGHT_OVER_MS);
        await rowan.read(appendWindows, windows);
        return { busy, fighting, alone };
    };

    const rounds: Awaited<ReturnType<typeof timeRound>>[] = [];
    while (rounds.length < ROUNDS) rounds.push(await timeRound());
    for (const speed of ['slowed', 'full speed'] as const) {
        const ratioTo = (scene: 'alone' | 'fighting') =>
            median(rounds.map((round) => round.busy[speed].frameMs / round[scene][speed].frameMs)).toFixed(2);
        const ratio = ratioTo('fighting');
        console.log(`Busy scene, ${speed}: a frame takes ${ratio} times that of the same units fighting (at most 2)`);
        console.log(`  without effects, HUD and chat, and ${ratioTo('alone')} times that of ${UNITS} units at rest`);
        for (const scene of ['busy', 'fighting', 'alone'] as const) {
            const [frameMs, threadMs, rate, parts] = (['frameMs', 'threadMs', 'rate', 'parts'] as const).map((figure) =>
                median(rounds.map((round) => round[scene][speed][figure])),
            );
            const times = `${frameMs.toFixed(1)} ms, ${threadMs.toFixed(1)} ms in all`;
            console.log(`  ${scene}: ${times}, ${rate} frames a second, ${parts} parts of effects`);
        }
    }
    const faults = await stage.listFaults();
    if (faults.length > 0) throw new Error(faults.join('\n'));
} finally {
    await stage.close();
    tearDown();
}
