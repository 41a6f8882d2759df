import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { packet } from '../../tools/practice-server/PacketWriter';
import { RECORDED, replayEvent, sampleRecording, sayLine } from '../../tools/sample-game/sampleRecording';
import {
    type ContainerPlan,
    type ReplayPlan,
    writeRecordedItem,
    writeReplay,
} from '../../tools/sample-game/writers/writeReplay';
import { takeShot, useSampleGame } from '../../tools/testing/useSampleGame';
import { clock } from '../core/clock';
import { PACKETVER } from '../core/state/PACKETVER';
import { Session } from '../core/state/Session';
import { DBManager } from '../db/DBManager';
import { EntityManager } from '../entities/EntityManager';
import { getPlayer } from '../entities/getPlayer';
import { startWindows } from '../launcher/startWindows';
import { Renderer } from '../renderer/frame/Renderer';
import { MapScene } from '../scene/MapScene';
import { isWindowShown } from '../ui/kit/isWindowShown';
import { UIManager } from '../ui/window/UIManager';
import { ChatBox } from '../windows/chat/ChatBox/ChatBox';
import { PetInformations } from '../windows/companions/PetInformations/PetInformations';
import { CartItems } from '../windows/items/CartItems/CartItems';
import { Equipment } from '../windows/items/Equipment/Equipment';
import { Inventory } from '../windows/items/Inventory/Inventory';
import { Storage } from '../windows/items/Storage/Storage';
import { QuestLog } from '../windows/quests/Quest/QuestLog';
import { ShortCut } from '../windows/skills/ShortCut/ShortCut';
import { PartyFriends } from '../windows/social/PartyFriends/PartyFriends';
import { ReplayPlayer } from './ReplayPlayer';

const DATE = 20_250_716;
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
    now = Math.max(now, Date.now());
    vi.spyOn(clock, 'now').mockImplementation(() => now);
    vi.spyOn(UIManager, 'showErrorBox');
    return ChatBox.onLine((text) => lines.push(text));
});

afterEach(() => {
    player.stop();
    Renderer.stop();
    expect(UIManager.showErrorBox).not.toHaveBeenCalled();
    vi.restoreAllMocks();
});

const nextFrame = () => new Promise(requestAnimationFrame);
const load = (plan: ReplayPlan) => player.load(new Blob([writeReplay(plan)]));
const countDraughts = () => Inventory.getItemById(501)?.count;

/** Lets the wall clock and the player go on by one step. */
async function pass(ms: number): Promise<void> {
    now += ms;
    await nextFrame();
    await nextFrame();
}

async function playUntil(state: ReplayPlayer['_state']): Promise<void> {
    player.start();
    while (player._state !== state) await pass(player._state === 'LOADING_MAP' ? 100 : 0);
}

/** For tests that don't look at the map: it is there a frame after it was asked for, and is not drawn. */
function skipMapLoads(): void {
    vi.spyOn(MapScene, 'setMap').mockImplementation(() => {
        UIManager.removeComponents();
        MapScene.loading = true;
        requestAnimationFrame(() => {
            MapScene.loading = false;
            MapScene.onLoad();
        });
    });
}

test('the sample recording plays on the meadow, pauses, hurries, ends and plays again', {
    timeout: 240_000,
}, async () => {
    const sockets = vi.spyOn(window, 'WebSocket');
    await player.load(new Blob([sampleRecording()]));
    await playUntil('PLAYING_PACKET_STREAM');
    expect(getPlayer()).toMatchObject({
        clevel: 7,
        str_bonus: -1,
        position: { 0: 44, 1: 44 },
        life: { hp: 58, sp: 17 },
    });
    expect([countDraughts(), Equipment.getEquippedItem(4)?.ITID, ShortCut.findHotkey(1)?.ID]).toEqual([5, 1201, 512]);
    expect([Session.hasParty, PartyFriends.isGroupMember('Bram')]).toEqual([true, true]);
    expect(EntityManager.get(RECORDED.bram)?.display.name).toBe('Bram');
    expect(QuestLog.quests.get(7001)).toMatchObject({ title: 'Thistles Again', active: 1 });

    await pass(0);
    await pass(999);
    await expect.poll(() => getPlayer()?.position[0]).toBe(46);
    expect(EntityManager.get(RECORDED.monster)).toBeNull();
    await takeShot('replay-start');
    await pass(1);
    expect(EntityManager.get(RECORDED.monster)?.job).toBe(1002);

    player.pause();
    await pass(30_000);
    player.setSpeed(4);
    player.resume();
    await pass(249);
    expect(lines).toEqual([]);
    await pass(501);
    expect(lines).toEqual(['Bram : Mind the thistles!']);
    expect([isWindowShown(Inventory), Inventory._host?.style.left, Inventory._host?.style.top]).toEqual([
        true,
        '40px',
        '230px',
    ]);
    await takeShot('replay-middle');

    await pass(1000);
    expect([player._state, player.socket, countDraughts()]).toEqual(['REPLAY_FINISHED', undefined, 4]);

    await playUntil('PLAYING_PACKET_STREAM');
    expect([countDraughts(), EntityManager.get(RECORDED.monster)]).toEqual([5, null]);
    expect(sockets).not.toHaveBeenCalled();
});

test('a broken packet costs a log line, a change of server loses nothing, and markup stays text', async () => {
    skipMapLoads();
    const errors = vi.spyOn(console, 'error').mockReturnValue();
    const markup = '<img src=x>';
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
    expect(errors.mock.calls.map(([text]) => text)).toEqual(Array(2).fill('[Replay] Packet injection error:'));
    expect(ChatBox.getRoot()?.textContent).toContain(markup);
    expect(ChatBox.queryAll('img[src="x"]')).toEqual([]);
});

test('the initial data outlives a step that fails, and a closed inventory keeps its items', async () => {
    skipMapLoads();
    const errors = vi.spyOn(console, 'error').mockReturnValue();
    vi.spyOn(CartItems, 'addItem').mockImplementation(() => {
        throw new Error('The cart has overturned');
    });
    const draughts = writeRecordedItem(0, 501, 3);
    const name = [0x8c, 0x63, 0xb0, 0xa1];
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
    expect([isWindowShown(Inventory), countDraughts(), isWindowShown(Storage)]).toEqual([false, 3, false]);
    expect(Storage.removeItem(2, 1)?.ITID).toBe(501);
    expect(Session).toMatchObject({ petId: 77, pet: { name: 'Burr' }, homunId: 78, mercId: 79 });
    expect(isWindowShown(PetInformations)).toBe(true);
    expect(getPlayer()?.display.name).toBe('똠가');
});

test('an old client date gets the account id first, and a far start cell is kept within ten bits', async () => {
    vi.spyOn(MapScene, 'setMap').mockReturnValue();
    PACKETVER.value = 20_060_101;
    await load({ containers: [[2, [967, 5000], [968, 200]], ON_MEADOW[1]], stream: [[0, 0]] });
    player.start();
    await expect.poll(() => MapScene.setMap).toHaveBeenCalledWith('prontera.rsw');
    MapScene.onLoad();
    expect(getPlayer()).toMatchObject({ GID: RECORDED.wren, position: { 0: 1023, 1: 200 } });
});

test('stop ends the wait for the tables and a connection that is under way, and start leaves one loop', async () => {
    skipMapLoads();
    await load({ containers: ON_MEADOW, stream: [[0, 0]] });
    onTestFinished(() => void Object.assign(DBManager, { isLoaded: true, startedLazyInit: false }));
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'requestAnimationFrame', 'cancelAnimationFrame'] });
    onTestFinished(() => void vi.useRealTimers());
    Object.assign(DBManager, { isLoaded: false, startedLazyInit: true });
    player.start();
    player.stop();
    DBManager.isLoaded = true;
    vi.advanceTimersByTime(1000);
    expect([player._state, player.socket]).toEqual(['IDLE', undefined]);

    player.start();
    const { socket: first } = player;
    player.start();
    player.stop();
    const ticks = vi.spyOn(player, 'tick');
    vi.advanceTimersByTime(1000);
    expect([first?.connected, ticks.mock.calls]).toEqual([false, []]);
});

test('what cannot be played is refused', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const keystream = { deriveKeys: () => [1, 2] as const, wordAt: () => 0x5a5a5a5a };
    await expect(load({ containers: ON_MEADOW, stream: [[0, 0]], keystream })).rejects.toThrow(/keystream .* missing/);
    expect(() => player.start()).toThrow('No replay loaded');
    await expect(load({ containers: ON_MEADOW })).rejects.toThrow('The replay contains no recorded packets');
    for (const speed of [0, -1, Number.NaN, Number.POSITIVE_INFINITY]) {
        expect(() => player.setSpeed(speed)).toThrow(RangeError);
    }
    expect(player.speed).toBe(1);
});
