/*
 * Plays written recordings through `ReplayPlayer` in a browser and checks what reaches the game,
 * such as entities, items, windows, chat and sockets. The tests build a file, load it and drive it
 * with a clock of their own: `systemTime` returns `now`, which within a test moves only through
 * `pass`, so recorded time can be checked to the millisecond. `playUntil` brings a recording to a
 * given state, and `skipMapLoads` spares a test the loading of real maps. The hooks give every
 * test a new player and fail it if an error box was shown.
 */
import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { type PacketWriter, packet } from '../../tools/practice-server/PacketWriter';
import { ORCHARD } from '../../tools/sample-game/art/land/groundPlans';
import { RECORDED, replayEvent, sampleRecording, sayLine, showUnit } from '../../tools/sample-game/sampleRecording';
import { ByteWriter } from '../../tools/sample-game/writers/ByteWriter';
import {
    type ContainerPlan,
    type ReplayPlan,
    writeRecordedItem,
    writeReplay,
} from '../../tools/sample-game/writers/writeReplay';
import { takeShot, useSampleGame } from '../../tools/testing/useSampleGame';
import { clock } from '../core/clock';
import { ConfigStore } from '../core/state/ConfigStore';
import { PACKETVER } from '../core/state/PACKETVER';
import { Session } from '../core/state/Session';
import { DBManager } from '../db/DBManager';
import { EFST_IDs } from '../db/tables/skills/EFST_IDs';
import { CharEngine } from '../engine/characters/CharEngine';
import { GameEngine } from '../engine/GameEngine';
import { leaveAccount } from '../engine/leaveAccount';
import { mapWindows } from '../engine/map/mapWindows';
import { EntityManager } from '../entities/EntityManager';
import { getPlayer } from '../entities/getPlayer';
import { startWindows } from '../launcher/startWindows';
import { NetworkManager } from '../network/NetworkManager';
import { bag } from '../player/belongings/bag';
import { cart } from '../player/belongings/cart';
import { storage } from '../player/belongings/storage';
import { chatLog } from '../player/chat/chatLog';
import { party } from '../player/company/party';
import { questLog } from '../player/quests/questLog';
import { hotkeys } from '../player/skills/hotkeys';
import { character } from '../player/status/character';
import { BGM } from '../renderer/audio/BGM';
import { Renderer } from '../renderer/frame/Renderer';
import { MapScene } from '../scene/MapScene';
import type { GUIComponent } from '../ui/window/GUIComponent';
import { UIManager } from '../ui/window/UIManager';
import { ChatBox } from '../windows/chat/ChatBox/ChatBox';
import { PetInformations } from '../windows/companions/PetInformations/PetInformations';
import { Inventory } from '../windows/items/Inventory/Inventory';
import { ItemInfo } from '../windows/items/ItemInfo/ItemInfo';
import { Storage } from '../windows/items/Storage/Storage';
import { Navigation } from '../windows/navigation/Navigation/Navigation';
import { Escape } from '../windows/options/Escape/Escape';
import { StatusIcons } from '../windows/status/StatusIcons/StatusIcons';
import { ReplayWindowName } from './playback/recordedWindows';
import { ReplayPlayer } from './ReplayPlayer';

const DATE = 20_250_716;
/**
 * Each plan is a container type followed by its records as pairs of id and value. Here 965 names
 * the map, 967 and 968 give the start cell, and 1010 holds the id that the player's entity gets.
 */
const ON_MEADOW: ContainerPlan[] = [
    [2, [965, RECORDED.map], [967, 44], [968, 44]],
    [3, [1010, RECORDED.wren]],
];

let player: ReplayPlayer;
let now = 0;
let lines: string[];

useSampleGame({ sprites: true });
beforeAll(() => {
    PACKETVER.value = DATE;
    startWindows();
});

beforeEach(() => {
    player = new ReplayPlayer();
    lines = [];
    // Tests move `now` ahead faster than real time passes. Taking the larger value keeps the clock
    // from going back between two tests.
    now = Math.max(now, Date.now());
    vi.spyOn(clock, 'systemTime').mockImplementation(() => now);
    vi.spyOn(UIManager, 'showErrorBox');
    // Vitest calls a function returned from here as clean-up after the test, so what `onLine`
    // returns must be passed on.
    return chatLog.onLine(({ text }) => lines.push(text));
});

afterEach(() => {
    player.stop();
    Renderer.stop();
    // Has to come before the mocks are restored, since the check works only on a spy.
    expect(UIManager.showErrorBox).not.toHaveBeenCalled();
    vi.restoreAllMocks();
});

const nextFrame = () => new Promise(requestAnimationFrame);
const load = (plan: ReplayPlan) => player.load(new Blob([writeReplay(plan)]));
const countDraughts = () => bag.carried.findById(501)?.count;

/** Lets the wall clock and the player go on by one step. */
async function pass(ms: number): Promise<void> {
    now += ms;
    // One frame isn't enough: the callback of the test may run before that of the player within
    // the same frame. By the second one, everything that was waiting for the first has run.
    await nextFrame();
    await nextFrame();
}

async function playUntil(state: ReplayPlayer['_state']): Promise<void> {
    player.start();
    // Outside map loading the steps are 0 ms long, so recorded time stands still. Waiting for
    // `REPLAY_FINISHED` therefore suits only recordings whose packets are all due at 0.
    while (player._state !== state) await pass(player._state === 'LOADING_MAP' ? 100 : 0);
}

/**
 * Replaces the loading of maps in tests that don't look at them: a map is ready one frame after the request and is
 * never drawn.
 */
function skipMapLoads(): void {
    // The requested name is ignored, so any map counts as found. The request removes all
    // components, which is why the map's windows are appended again at the end.
    vi.spyOn(MapScene, 'setMap').mockImplementation(() => {
        UIManager.removeComponents();
        MapScene.loading = true;
        requestAnimationFrame(() => {
            MapScene.loading = false;
            MapScene.onLoad();
            mapWindows.append();
        });
    });
}

test('the sample recording plays on the meadow, pauses, hurries, ends and plays again', {
    timeout: 240_000,
}, async () => {
    // Watches from the start, because the last expectation covers both runs.
    const sockets = vi.spyOn(window, 'WebSocket');
    await player.load(new Blob([sampleRecording()]));
    await playUntil('PLAYING_PACKET_STREAM');
    expect(getPlayer()).toMatchObject({
        clevel: 7,
        str_bonus: -1,
        position: { 0: 44, 1: 44 },
        life: { hp: 58, sp: 17 },
    });
    expect([countDraughts(), bag.worn.get(4)?.ITID, hotkeys.find(1)?.ID]).toEqual([5, 1201, 512]);
    expect([Session.hasParty, party.has('Bram')]).toEqual([true, true]);
    expect(EntityManager.get(RECORDED.bram)?.display.name).toBe('Bram');
    expect(questLog.get(7001)).toMatchObject({ title: 'Thistles Again', active: 1 });

    // Recorded time stands at 0 and then at 999. The monster is due at 1000, so it must be missing
    // until one more millisecond has passed.
    await pass(0);
    await pass(999);
    await expect.poll(() => getPlayer()?.position[0]).toBe(46);
    expect(EntityManager.get(RECORDED.monster)).toBeNull();
    await takeShot('replay-start');
    await pass(1);
    expect(EntityManager.get(RECORDED.monster)?.job).toBe(1002);

    // Half a minute of wall time must neither move the renderer during the pause nor count as
    // recorded time afterwards.
    player.pause();
    const { tick } = Renderer;
    await pass(30_000);
    expect(Renderer.tick).toBe(tick);
    player.setSpeed(4);
    player.resume();
    // At speed 4, 249 ms count as 996 and take recorded time from 1000 to 1996. The next 501 ms
    // bring it to 4000, and the chat line falls in between.
    await pass(249);
    expect(lines).toEqual([]);
    await pass(501);
    expect(lines).toEqual(['Bram : Mind the thistles!']);
    expect([Inventory.isShown, Inventory._host?.style.left, Inventory._host?.style.top]).toEqual([
        true,
        '40px',
        '230px',
    ]);
    await takeShot('replay-middle');

    // At speed 4 this adds 9000 ms, so the state is checked 13 seconds into the recording.
    await pass(2250);
    expect([countDraughts(), getPlayer()?.life.hp, EntityManager.get(RECORDED.monster)]).toEqual([4, 49, null]);
    player.setSpeed(8);
    while (player._state !== 'REPLAY_FINISHED') await pass(100);
    expect([MapScene.currentMap, player.socket, clock.pace]).toEqual([`${ORCHARD.name}.gat`, undefined, 1]);
    expect(lines.at(-1)).toBe('Bram : Good night, Wren.');

    // A second start restores the initial data: the used draught is back, and the monster has yet
    // to appear.
    await playUntil('PLAYING_PACKET_STREAM');
    expect([countDraughts(), EntityManager.get(RECORDED.monster)]).toEqual([5, null]);
    expect(sockets).not.toHaveBeenCalled();
});

test('a broken packet costs a log line, a change of server loses nothing, and markup stays text', async () => {
    skipMapLoads();
    const errors = vi.spyOn(console, 'error').mockReturnValue();
    const markup = '<img src=x>';
    // All payloads are due at 0. The second one has an intact chat packet behind a broken one, and
    // that line must still get through. The two lines after the change of server show that the
    // stream goes on.
    const stream = [
        sayLine(1, 'cut short').finish().slice(0, -3),
        [...packet(0x09ff, -1).finish(), ...sayLine(1, 'behind a broken one').finish()],
        replayEvent(902).u16(0).text('longer than its bytes').finish().slice(0, -1),
        replayEvent(902).u16(0),
        replayEvent(909).u16(25),
        packet(0x0092, 28).text('new_zone03.gat', 16).u16(5, 5).u8(127, 0, 0, 1).u16(5122),
        sayLine(1, markup),
        replayEvent(902).u16(0).text(markup),
    ];
    await load({ containers: ON_MEADOW, stream: stream.map((payload) => [0, payload]) });
    await playUntil('REPLAY_FINISHED');
    await pass(0);
    expect(lines).toEqual(['behind a broken one', markup, markup]);
    // Only two payloads raise an error; the other unusable ones are passed over without one.
    expect(errors.mock.calls.map(([text]) => text)).toEqual(Array(2).fill('[Replay] Packet injection error:'));
    // Both checks are needed: the first proves that the line is displayed at all, the second that
    // it didn't become an element.
    expect(ChatBox.getRoot()?.textContent).toContain(markup);
    expect(ChatBox.queryAll('img[src="x"]')).toEqual([]);
});

test('a recording whose file is cut short plays up to there, and says so', async () => {
    skipMapLoads();
    player.onFinished = vi.fn();
    const file = writeReplay({ containers: ON_MEADOW, stream: ['whole', 'cut'].map((line) => [0, sayLine(1, line)]) });
    // The missing byte belongs to the payload of `cut`. The parser drops that whole record and
    // sets `isCutShort`, and `onFinished` has to receive `true`.
    await player.load(new Blob([file.slice(0, -1)]));
    await playUntil('REPLAY_FINISHED');
    expect(lines).toEqual(['whole']);
    expect(player.onFinished).toHaveBeenCalledExactlyOnceWith(true);
});

test('the initial data outlives a step that fails, and a closed inventory keeps its items', async () => {
    skipMapLoads();
    const errors = vi.spyOn(console, 'error').mockReturnValue();
    // Makes one step of the initial data throw. The single logged error and the expectations on
    // storage, companions and name show that the other steps still run.
    vi.spyOn(cart, 'setItems').mockImplementation(() => {
        throw new Error('The cart has overturned');
    });
    const draughts = writeRecordedItem(0, 501, 3);
    // Two bytes for each of the two syllables in the name expected at the end.
    const name = [0x8c, 0x63, 0xb0, 0xa1];
    // In container 22, the packet has 2 + 4 + 4 + 20 = 30 bytes including its id, and `slice(2)`
    // takes the id off. The two events in the stream open window 3 and close it again.
    await load({
        containers: [
            ...ON_MEADOW,
            [8, [4510, draughts], [4516, draughts], [4701, draughts]],
            [9, [5301, 77], [5303, 'Burr'], [5305, 1002], [5101, 78], [5201, 79]],
            [22, [13002, packet(0, 30).u32(RECORDED.wren).bytes(name).zeros(20).finish().slice(2)]],
        ],
        stream: [909, 914].map((code) => [0, replayEvent(code).u16(3)]),
    });
    await playUntil('REPLAY_FINISHED');
    expect(errors.mock.calls.map(([text]) => text)).toEqual(['[Replay] Initial data error:']);
    expect([Inventory.isShown, countDraughts(), Storage.isShown]).toEqual([false, 3, false]);
    expect(storage.take(2, 1)?.ITID).toBe(501);
    expect(Session).toMatchObject({ petId: 77, pet: { name: 'Burr' }, homunId: 78, mercId: 79 });
    expect(PetInformations.isShown).toBe(true);
    expect(getPlayer()?.display.name).toBe('똠가');
});

test('the events show an item, choose a target, change the music and the route, or are only logged', async () => {
    skipMapLoads();
    ConfigStore.set('development', true);
    onTestFinished(() => ConfigStore.set('development', false));
    const log = vi.spyOn(console, 'log').mockReturnValue();
    const readRoute = () => Navigation.query('.target-coordinates').textContent;
    // Each step pairs an event with a reading and the value expected right after it. The target
    // 12,34 comes from container 24 below. The empty music name at the end must leave the music as
    // it was.
    const steps: [event: PacketWriter, read: () => unknown, expected: unknown][] = [
        [replayEvent(910).u16(9), readRoute, '12,34'], // too short: the recorded target stays
        [replayEvent(910).u16(1, 2), readRoute, '1,2'],
        [replayEvent(911).u16(3, 4), readRoute, '3,4'],
        [replayEvent(912).u16(5, 6), readRoute, '5,6'],
        [replayEvent(901).u32(501), () => ItemInfo.isShown && ItemInfo.uid, 501],
        [replayEvent(903).u32(RECORDED.wren), () => getPlayer()?.target?.GID, RECORDED.wren],
        [replayEvent(903).u32(0), () => getPlayer()?.target, null],
        [replayEvent(906).text('bgm\\08.mp3'), () => BGM.filename, '08.mp3'],
        [replayEvent(906).text(''), () => BGM.filename, '08.mp3'],
    ];
    const logged = [
        [replayEvent(904).text('mill.gat', 16), 'SET_MAP_INFO: mill.gat'],
        [replayEvent(905).text('mill.gat', 16), 'MAP_TRANSITION: mill.gat'],
        [replayEvent(907).text('Day one'), 'SET_SESSION_TEXT: Day one'],
        [replayEvent(908), 'Unhandled subOpCode: 908'],
        [replayEvent(913).u16(3, 7), 'WINDOW_ACTION: win=3, action=7'],
    ] as const;
    // Added before `load`, because the stream is made from the complete list of steps.
    for (const [event, line] of logged) {
        steps.push([event, () => log.mock.calls.some(([text]) => text === `[ReplayEvent] ${line}`), true]);
    }
    await load({
        containers: [...ON_MEADOW, [24, [8011, 12], [8012, 34], [8023, 1]]],
        stream: steps.map(([event], index) => [index * 100, event]),
    });
    await playUntil('PLAYING_PACKET_STREAM');
    for (const [index, [, read, expected]] of steps.entries()) {
        // The event at `index` is due at `index * 100`, so each reading comes after its own event
        // and before the next.
        await pass(index === 0 ? 0 : 100);
        expect(read(), `event ${index}`).toBe(expected);
    }
    // The one call belongs to the start of the recording. Events 904 and 905 carry a map name but
    // must not load a map.
    expect(MapScene.setMap).toHaveBeenCalledOnce();
});

test('every window of a recording opens and closes, and recorded names stay text in them', async () => {
    skipMapLoads();
    const markup = '<img src=x>';
    const name = (w: ByteWriter) => w.text(markup, 24);
    // The window events carry an index into `ReplayWindowName`. Event 909 opens every window at 0,
    // and event 914 closes every one at 100.
    await load({
        containers: [
            [2, [964, markup], [965, RECORDED.map]],
            ON_MEADOW[1],
            [
                7,
                [4014, markup],
                [4015, name(new ByteWriter().u32(RECORDED.bram)).text(markup, 16).zeros(2)],
                [4016, name(new ByteWriter().u32(RECORDED.bram).u32(1))],
            ],
            [9, [5301, 77], [5303, markup], [5101, 78], [5102, markup], [5201, 79], [5202, markup]],
        ],
        stream: [909, 914].flatMap((code, turn) =>
            ReplayWindowName.map((_, index) => [turn * 100, replayEvent(code).u16(index)] as const),
        ),
    });
    await playUntil('PLAYING_PACKET_STREAM');
    await pass(0);
    const findWindow = (name: string) => UIManager.getComponent(name);
    const listNames = (test: (window: GUIComponent) => unknown) =>
        ReplayWindowName.filter((name) => test(findWindow(name)));
    expect(listNames((window) => !window.isShown)).toEqual([]);
    expect(listNames((window) => window.queryAll('img[src="x"]').length)).toEqual([]);
    // Proves that a recorded name is really on display. Otherwise the empty list of images above
    // could simply mean that no window showed a name.
    expect(listNames((window) => window.getRoot()?.textContent?.includes(markup))).toContain('PartyFriends');
    await pass(100);
    expect(listNames(({ isShown }) => isShown)).toEqual([]);
});

test('the stream goes on from the recorded statuses and limits, and a second start begins anew', async () => {
    skipMapLoads();
    const countIcons = () => StatusIcons.query('#StatusIcons').childElementCount;
    // These packets are due at 100, while an event that is only logged takes time 0. The first
    // `playUntil` therefore stops before them.
    const stream = [
        packet(0x0196, 9).u16(EFST_IDs.FOOD_BASICHIT).u32(RECORDED.wren).u8(1),
        packet(0x00b0, 8).u16(24).u32(1500), // weight
        packet(0x00b1, 8).u16(1).u32(150), // base experience
        sayLine(1, 'A good meal'),
    ];
    await load({
        containers: [
            ON_MEADOW[0],
            [3, [1010, RECORDED.wren], [1018, 400]],
            [4, [2018, 21_000]],
            [18, [19011, EFST_IDs.KAUPE]],
        ],
        stream: [[0, replayEvent(908)], ...stream.map((payload) => [100, payload] as const)],
    });
    await playUntil('PLAYING_PACKET_STREAM');
    await pass(100);
    // One icon comes from container 18 and one from the stream. Likewise the limits 21,000 and 400
    // are recorded, while the values 1500 and 150 arrive as packets.
    await expect.poll(countIcons).toBe(2);
    expect(character.figures).toMatchObject({
        weight: { value: 1500, max: 21_000 },
        bexp: { value: 150, max: 400 },
    });

    // Recorded time is at 0 again, so only the recorded status has an icon, and the chat of the
    // first run must be gone.
    await playUntil('PLAYING_PACKET_STREAM');
    await expect.poll(countIcons).toBe(1);
    expect(ChatBox.getRoot()?.textContent).not.toContain('A good meal');
});

test('an old client date gets the account id first, and a far start cell is kept within ten bits', async () => {
    // This mock never reports a loaded map, so the test calls `onLoad` itself once the request was
    // made.
    vi.spyOn(MapScene, 'setMap').mockReturnValue();
    PACKETVER.value = 20_060_101;
    // Without a record 965 the player asks for `prontera`. The 5000 exceeds ten bits and becomes
    // 1023, while 200 stays. The stream needs at least one record, because a recording without
    // packets is refused.
    await load({ containers: [[2, [967, 5000], [968, 200]], ON_MEADOW[1]], stream: [[0, 0]] });
    player.start();
    await expect.poll(() => MapScene.setMap).toHaveBeenCalledWith('prontera.rsw');
    MapScene.onLoad();
    expect(getPlayer()).toMatchObject({ GID: RECORDED.wren, position: { 0: 1023, 1: 200 } });
});

test('`stop` ends the wait for the tables and a connection that is still opening, and after `start` only one loop runs', async () => {
    skipMapLoads();
    await load({ containers: ON_MEADOW, stream: [[0, 0]] });
    onTestFinished(() => void Object.assign(DBManager, { isLoaded: true, startedLazyInit: false }));
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'requestAnimationFrame', 'cancelAnimationFrame'] });
    onTestFinished(() => void vi.useRealTimers());
    // `start` now finds the tables still loading and has to wait. When they are ready after
    // `stop`, the player must stay idle.
    Object.assign(DBManager, { isLoaded: false, startedLazyInit: true });
    player.start();
    player.stop();
    DBManager.isLoaded = true;
    vi.advanceTimersByTime(1000);
    expect([player._state, player.socket]).toEqual(['IDLE', undefined]);

    player.start();
    const { socket: first } = player;
    // Starts again without a `stop` in between. The single `stop` that follows has to end both
    // runs: the first socket must not connect, and no loop may tick.
    player.start();
    player.stop();
    const ticks = vi.spyOn(player, 'tick');
    vi.advanceTimersByTime(1000);
    expect([first?.connected, ticks.mock.calls]).toEqual([false, []]);
});

test('recorded time waits for a map, and one that is missing keeps no other recording from playing', {
    timeout: 240_000,
}, async () => {
    // Wall time goes on by 100 ms a round, also while a map is loading.
    const until = async (isThere: () => unknown) => {
        while (!isThere()) await pass(100);
    };
    player.onFailed = vi.fn();
    await load({ containers: [[2, [965, 'nowhere']], ON_MEADOW[1]], stream: [[0, 0]] });
    player.start();
    await until(() => vi.mocked(player.onFailed).mock.calls.length > 0);
    expect(player.onFailed).toHaveBeenCalledWith('The map "nowhere" is missing from the game files, or damaged.');

    const warp = packet(0x0091, 22).text(`${RECORDED.map}.gat`, 16).u16(44, 44);
    const walk = packet(0x0087, 12).u32(0).move([44, 44], [46, 44]);
    await load({
        containers: [[2, [965, ORCHARD.name], [967, 44], [968, 44]], ON_MEADOW[1]],
        stream: [
            [0, warp],
            [1, showUnit(5, RECORDED.monster, 1002, 'Thistleback', [48, 45])],
            [1000, sayLine(1, 'A second later')],
            [2000, warp],
            [2001, walk],
        ],
    });
    await playUntil('PLAYING_PACKET_STREAM');
    // This wait may take many rounds, but recorded time has to stay at 0. So 1 ms later the
    // monster due at 1 is there without the chat line, and another 999 ms bring the line due at
    // 1000.
    await until(() => MapScene.currentMap === `${RECORDED.map}.gat` && !MapScene.loading);
    await pass(1);
    expect([EntityManager.get(RECORDED.monster)?.job, lines]).toEqual([1002, []]);
    await pass(999);
    expect(lines).toEqual(['A second later']);
    // Reaches the second warp at 2000. The walk due 1 ms later must not get lost while the map is
    // being entered.
    await pass(1000);
    await until(() => getPlayer()?.position[0] === 46);
});

test.each([
    ['to the character select', packet(0x00b3, 3).u8(1)],
    ['out of the game', packet(0x0083, 2)],
    ['off the server', packet(0x018b, 4).u16(0)],
])('a recorded way %s ends the recording, and afterwards the game uses its own sockets again', async (_, wayOut) => {
    skipMapLoads();
    // Gives a socket that never connects and notes each host and port asked for.
    const createSocket = vi.fn(() => ({ connected: false, send() {}, close() {} }));
    onTestFinished(() => void NetworkManager.setSocketFactory());
    NetworkManager.setSocketFactory(createSocket);
    // The address is packed with its lowest byte first: 0x7f becomes the leading 127 and 0x02 the
    // last number.
    CharEngine.init({ ip: 0x0200_007f, port: 6121 });
    const title = vi.spyOn(GameEngine, 'reload').mockImplementation(leaveAccount);
    player.onFinished = vi.fn(leaveAccount);
    // They share their packet ids with two of the ways out but carry another code, and must not
    // end the recording.
    const refusals = [packet(0x00b3, 3).u8(0), packet(0x018b, 4).u16(1)];
    const stream = [replayEvent(908), ...refusals, sayLine(1, 'Bye'), wayOut, sayLine(1, 'The rest')];
    // `i && 100` gives 0 for the first payload and 100 for all others.
    await load({ containers: ON_MEADOW, stream: stream.map((payload, i) => [i && 100, payload]) });
    await playUntil('PLAYING_PACKET_STREAM');
    await pass(100);
    // `Bye` is sent just before the way out and `The rest` just after it, so `Bye` has to stay the
    // last line.
    expect([player._state, lines.at(-1), Session.Playing]).toEqual(['REPLAY_FINISHED', 'Bye', false]);
    expect([title, player.onFinished].map((way) => vi.mocked(way).mock.calls.length)).toEqual([0, 1]);
    // The finished player is stopped only after this new connection was made and must leave it
    // alone. The 20 steps that follow give a stray connection time to show up.
    NetworkManager.connect('next', 6900, () => {});
    player.stop();
    for (let frames = 0; frames < 20; frames++) await pass(100);
    // Exactly two calls, one before and one after the recording: the playback itself never used
    // this factory.
    expect(createSocket.mock.calls).toEqual([
        ['127.0.0.2', 6121],
        ['next', 6900],
    ]);
});

test('"Character select" leads out of a recording that has ended', async () => {
    skipMapLoads();
    const title = vi.spyOn(GameEngine, 'reload').mockImplementation(leaveAccount);
    await load({ containers: ON_MEADOW, stream: [[0, sayLine(1, 'The end')]] });
    await playUntil('REPLAY_FINISHED');
    // This way out goes through `GameEngine.reload`, unlike a recorded one, which is left to
    // `onFinished`.
    Escape.onCharSelectionRequest();
    expect([title.mock.calls.length, Session.Playing]).toEqual([1, false]);
});

test('a recording ends the one before it, whose player then leaves it alone', async () => {
    skipMapLoads();
    const plan = (line: string): ReplayPlan => ({
        containers: ON_MEADOW,
        stream: [[0, replayEvent(908)], ...[100, 200].map((time) => [time, sayLine(1, `${line} ${time}`)] as const)],
    });
    await load(plan('old'));
    await playUntil('PLAYING_PACKET_STREAM');
    // The old player isn't stopped before the new one starts. Its first line is due at 100 as
    // well, so it would turn up in `lines` if it still ran.
    const old = player;
    player = new ReplayPlayer();
    await load(plan('new'));
    await playUntil('PLAYING_PACKET_STREAM');
    await pass(100);
    // Stopping the replaced player must not end the new recording, whose second line is still due.
    old.stop();
    await pass(100);
    expect([lines, player._state]).toEqual([['new 100', 'new 200'], 'REPLAY_FINISHED']);
});

test('a recording that cannot be played is refused', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    // The file is scrambled with a keystream that the player doesn't have. A record length of 4
    // then reads as 0x5a5a5a5e, far beyond the container, so no record is found. `lacksKeystream`
    // in the parser looks for this.
    const keystream = { deriveKeys: () => [1, 2] as const, wordAt: () => 0x5a5a5a5a };
    await expect(load({ containers: ON_MEADOW, stream: [[0, 0]], keystream })).rejects.toThrow('scrambled');
    // A refused recording isn't kept, so there is nothing to start.
    expect(() => player.start()).toThrow('No replay loaded');
    await expect(load({ containers: ON_MEADOW })).rejects.toThrow('The replay contains no recorded packets');
    PACKETVER.value = 20_060_101;
    await expect(player.load(new Blob([sampleRecording()]))).rejects.toThrow('the client of this server (20060101)');
    PACKETVER.value = DATE;
    for (const speed of [0, -1, Number.NaN, Number.POSITIVE_INFINITY]) {
        expect(() => player.setSpeed(speed)).toThrow(RangeError);
    }
    // None of the refused speeds may have been stored.
    expect(player.speed).toBe(1);
});
