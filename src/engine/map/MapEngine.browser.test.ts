import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { useHandlers } from '../../../tools/testing/useHandlers';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { clock } from '../../core/clock';
import { KeyState } from '../../core/input/KeyState';
import { MouseState } from '../../core/input/MouseState';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { getMessage } from '../../db/lookups/messages';
import { EFST_IDs } from '../../db/tables/skills/EFST_IDs';
import { requestAfterWalk, resumeOrder } from '../../entities/control/requestAfterWalk';
import { sendPickUp } from '../../entities/control/sendPickUp';
import { EntityManager } from '../../entities/EntityManager';
import { NetworkManager } from '../../network/NetworkManager';
import { PACKET } from '../../network/packets/PACKET';
import { createRequest } from '../../network/sendRequest';
import { bag } from '../../player/belongings/bag';
import { ChatType } from '../../player/chat/lineKinds';
import { homunculus, pet } from '../../player/company/companions';
import { character } from '../../player/status/character';
import { statuses } from '../../player/status/statuses';
import { Renderer } from '../../renderer/frame/Renderer';
import { MapScene } from '../../scene/MapScene';
import { UIManager } from '../../ui/window/UIManager';
import { Announce } from '../../windows/chat/Announce';
import { CaptchaAnswer } from '../../windows/events/captcha/CaptchaAnswer';
import { Equipment } from '../../windows/items/Equipment/Equipment';
import { WinStats } from '../../windows/status/WinStats/WinStats';
import { CharEngine } from '../characters/CharEngine';
import { GameEngine } from '../GameEngine';
import type { WhisperEventDetail } from '../handlers/social/WhisperHandlers';
import { leaveAccount } from '../leaveAccount';
import { leaveMap } from './leaveMap';
import { MapEngine } from './MapEngine';
import { mapWindows } from './mapWindows';
import { sendTalk } from './sendTalk';
import { onWalkInput, stopWalkRepeat } from './walkRequests';

const { CZ, ZC } = PACKET;
const LOOP_BACK = 0x01_00_00_7f;
const EVERY_FEATURE = {
    enableMapName: true,
    enableCashShop: true,
    enableBank: true,
    enableRefineUI: true,
    enableCheckAttendance: true,
    enableAchievements: true,
};

/** Packet handlers that were registered on the first entry. */
let hooked: { id?: number; name: string }[] = [];

function enterFirst(): void {
    const hooking = vi.spyOn(NetworkManager, 'hookPacket');
    MapEngine.needsUIVerUpdate = true;
    MapEngine.init(LOOP_BACK, 5121, 'meadow.gat');
    hooked = hooking.mock.calls.map(([structure]) => structure);
    hooking.mockRestore();
}

const stay = useHandlers([{ init: enterFirst }], { config: EVERY_FEATURE });

function answerAllPings(): void {
    stay.resume(); // forgets those of earlier tests
    stay.receive(ZC.NOTIFY_TIME);
}

beforeEach(() => {
    vi.spyOn(NetworkManager, 'connect').mockImplementation((_host, _port, onConnected) => {
        onConnected(true);
        return () => {};
    });
    vi.spyOn(NetworkManager, 'setPing').mockReturnValue();
    vi.spyOn(NetworkManager, 'close').mockReturnValue();
    vi.spyOn(MapScene, 'setMap').mockReturnValue();
    for (const engine of [GameEngine, CharEngine]) vi.spyOn(engine, 'reload').mockImplementation(leaveAccount);
    vi.spyOn(UIManager, 'showErrorBox').mockReturnValue(undefined as never);
});

afterEach(() => vi.restoreAllMocks());

describe('all handler groups', () => {
    test('no packet is hooked twice', () => {
        const twice = hooked.filter(({ id }, at) => hooked.findIndex((other) => other.id === id) !== at);
        expect(hooked).toContain(ZC.NOTIFY_VANISH);
        expect(twice.map(({ name }) => name)).toEqual([]);
    });

    test.each([
        ['nobody', () => {}],
        ['a monster', (id: number) => stay.addUnit(id)],
        ['the player', (id: number) => Object.assign(stay.player, { GID: id })],
        ['nobody, and there is no player', () => Object.assign(Session, { Entity: undefined })],
    ])('no handler throws at zeros or unknown ids that name %s', { timeout: 120_000 }, (_, place) => {
        const faults = stay.findThrowingHandlers((id) => {
            EntityManager.free();
            Object.assign(stay.player, { GID: 1 });
            place(id);
        });
        expect(faults).toEqual([]);
    });
});

describe('entering', () => {
    test('a move to another server enters the map anew, hooks no packet twice, and loads even a map of the same name', () => {
        const hooking = vi.spyOn(NetworkManager, 'hookPacket');
        MapScene.currentMap = 'meadow.gat';
        stay.receive(ZC.NPCACK_SERVERMOVE, { mapName: 'meadow.gat', addr: { ip: LOOP_BACK, port: 5122 } });
        expect(NetworkManager.connect).toHaveBeenCalledWith('127.0.0.1', 5122, expect.anything(), true);
        expect(stay.sent(CZ.ENTER2)).toMatchObject([{ AID: Session.AID, GID: Session.GID }]);
        expect([MapScene.currentMap, hooking.mock.calls]).toEqual(['', []]);
    });

    test('the player stands where the server says, and has only what that server tells', () => {
        const status = { AID: Number(stay.player.GID), index: EFST_IDs.ILLUSION, state: 1, RemainMS: 60_000 };
        stay.receive(ZC.MSG_STATE_CHANGE2, status);
        expect([stay.player.isHallucinating, statuses.active.size]).toEqual([true, 1]);
        Object.assign(Session, { mercId: 4, pet: { friendly: 1000 }, requestCashShop: true });
        stay.receive(ZC.ACCEPT_ENTER3, { PosDir: [7, 9, 0], sex: 2 });
        MapScene.onLoad();
        expect(stay.player).toMatchObject({ sex: 1, position: { 0: 7, 1: 9 } });
        expect([Session.mercId, Session.pet, statuses.active.size]).toEqual([0, {}, 0]);
        expect(stay.player.isHallucinating).toBe(false);
        stay.receive(ZC.NPCACK_MAPMOVE, { mapName: 'orchard.gat' });
        MapScene.onLoad();
        const counts = [CZ.NOTIFY_ACTORINIT, CZ.PC_CASH_POINT_ITEMLIST].map((request) => stay.sent(request).length);
        expect(counts).toEqual([2, 1]);
    });

    test('packets about the player that arrive while a map loads are not lost', () => {
        const status = { AID: Number(stay.player.GID), index: EFST_IDs.ILLUSION };
        stay.receive(ZC.MSG_STATE_CHANGE, { ...status, state: 1 });
        expect(stay.player.isHallucinating).toBe(true);
        stay.receive(ZC.NPCACK_MAPMOVE, { mapName: 'orchard.gat' });
        EntityManager.free();
        stay.receive(ZC.MSG_STATE_CHANGE, { ...status, state: 0 });
        stay.receive(ZC.SPRITE_CHANGE2, { GID: status.AID, type: 3, value: 3 });
        expect([stay.player.isHallucinating, stay.player.accessory]).toEqual([false, 3]);
    });

    test('statuses that ran out while the connection was lost are over', () => {
        const AID = Number(stay.player.GID);
        for (const [index, RemainMS] of [
            [EFST_IDs.ILLUSION, 2000],
            [EFST_IDs.BERSERK, 9000],
        ]) {
            stay.receive(ZC.MSG_STATE_CHANGE2, { AID, index, state: 1, RemainMS });
        }
        const items = [501, 512].map((ITID, index) => ({ index, ITID, type: 0, count: 3 }));
        const tellItems = (ItemInfo: typeof items) => {
            stay.receive(ZC.SPLIT_SEND_ITEMLIST_SET, { invType: 0 });
            stay.receive(ZC.SPLIT_SEND_ITEMLIST_NORMAL, { invType: 0, ItemInfo: ItemInfo as never });
            stay.receive(ZC.SPLIT_SEND_ITEMLIST_RESULT, { invType: 0 });
        };
        tellItems(items);
        const now = clock.now();
        vi.spyOn(clock, 'now').mockReturnValue(now + 5000);
        stay.resume();
        tellItems(items.slice(1));
        expect([stay.player.isHallucinating, [...statuses.active.keys()]]).toEqual([false, [EFST_IDs.BERSERK]]);
        expect(bag.listAll().map(({ ITID }) => ITID)).toEqual([512]);
    });

    test("the server's rates are announced once a stay, and a captcha stays until it is answered", () => {
        const announce = vi.spyOn(Announce, 'show').mockReturnValue();
        spans.stay.end();
        Object.assign(Session, { Entity: stay.player, ratesInfo: 'Twice the drops' });
        CaptchaAnswer.setImage(new Uint8Array(3));
        CaptchaAnswer.setData(3, 60);
        for (const mapName of ['orchard.gat', 'meadow.gat']) {
            CaptchaAnswer.remove();
            stay.receive(ZC.NPCACK_MAPMOVE, { mapName });
            MapScene.onLoad();
            mapWindows.append();
            expect([announce.mock.calls.length, CaptchaAnswer.isShown]).toEqual([1, true]);
        }
        stay.receive(ZC.CLOSE_MACRO_DETECTOR, { status: 1 });
        CaptchaAnswer.remove();
        mapWindows.append();
        expect(CaptchaAnswer.isShown).toBe(false);
    });

    test('a dash ends with the map on which it began', () => {
        stay.player.fastMoveTo(30, 30);
        stay.receive(ZC.NPCACK_MAPMOVE, { mapName: 'orchard.gat', xPos: 7, yPos: 9 });
        MapScene.onLoad();
        stay.player.walkProcess();
        expect(stay.player).toMatchObject({ walk: { isFastMoving: false }, position: { 0: 7, 1: 9 } });
    });

    test("the server's clock is taken as half a round trip old, but not from an answer that a stall has delayed", () => {
        const warn = vi.spyOn(console, 'warn').mockReturnValue();
        const now = vi.spyOn(clock, 'now').mockReturnValue(Renderer.tick);
        MapEngine.init(LOOP_BACK, 5121, 'meadow.gat');
        const ping = () => vi.mocked(NetworkManager.setPing).mock.lastCall?.[0]?.();
        const answer = (time: number) => () => stay.receive(ZC.NOTIFY_TIME, { time });
        const measure = (...steps: readonly [at: number, act: () => void][]) => {
            for (const [at, act] of steps) {
                now.mockReturnValue(Renderer.tick + at);
                act();
            }
            return [Session.ping.value, Session.serverTick];
        };
        expect(measure([10_000, ping], [10_080, answer(5000)])).toEqual([80, 5040]);
        expect(stay.requests.slice(1)).toMatchObject([{ clientTime: 10_000 }]);
        // Each answer belongs to the oldest ping that is on its way.
        const overlapping = measure([11_000, ping], [11_060, ping], [11_100, answer(6010)], [11_180, answer(6080)]);
        expect(overlapping).toEqual([120, 6140]);
        expect(warn).not.toHaveBeenCalled();
        // However long a stall lasts, the answers come one after the other at its end.
        const stalled = measure([12_000, ping], [18_000, ping], [20_000, answer(7010)], [20_000, answer(13_010)]);
        expect(stalled).toEqual([120, 6140]);
        // The client asks again until two answers agree. So a line that has become slow is soon known.
        expect(measure([20_600, answer(15_260)])).toEqual([120, 6140]);
        expect(measure([21_220, answer(15_870)])).toEqual([620, 16_180]);
        // That the server has left a ping unanswered shows when it has answered a later one.
        measure([30_000, ping], [40_000, ping], [40_620, answer(35_270)], [41_240, answer(35_890)]);
        expect(measure([50_000, ping], [50_620, answer(45_270)])).toEqual([620, 45_580]);
    });

    test('the line is measured as soon as the first map has loaded, but not in a recording, which answers no pings', () => {
        spans.server.end();
        Object.assign(Session, { Entity: stay.player, Playing: true });
        stay.receive(ZC.NPCACK_MAPMOVE, { mapName: 'orchard.gat' });
        MapScene.onLoad();
        expect(stay.sent(CZ.REQUEST_TIME)).toHaveLength(1);
        Session.replayMeta = {};
        MapScene.onLoad();
        expect(stay.sent(CZ.REQUEST_TIME)).toHaveLength(1);
        Session.replayMeta = undefined;
    });

    test('only a companion that has come along to the next map is kept', () => {
        const [PET, HOMUNCULUS] = [70, 71];
        answerAllPings();
        pet.arrive(PET);
        homunculus.arrive(HOMUNCULUS);
        const listOwn = () => [pet.unitId, homunculus.unitId];
        stay.receive(ZC.NPCACK_MAPMOVE, { mapName: 'orchard.gat' });
        MapScene.onLoad();
        expect(listOwn(), 'before the server has sent the units').toEqual([PET, HOMUNCULUS]);
        stay.addUnit(HOMUNCULUS);
        stay.receive(ZC.NOTIFY_TIME);
        expect(listOwn()).toEqual([0, HOMUNCULUS]);
    });
});

describe('walking', () => {
    const press = (x: number, y: number) => {
        Object.assign(MouseState.world, { x, y });
        onWalkInput();
    };
    const listGoals = () => stay.sent(CZ.REQUEST_MOVE2).map(({ dest }) => dest[0]);

    test('a press that comes too soon waits while it is held, and is then repeated until it is let go', () => {
        press(25, 20);
        stay.pass(100);
        press(26, 20);
        stopWalkRepeat();
        press(27, 20);
        stay.pass(99);
        expect(listGoals()).toEqual([25]);
        stay.pass(1);
        stay.pass(500);
        stopWalkRepeat();
        stay.pass(500);
        expect(listGoals()).toEqual([25, 27, 27]);

        // While the joystick leads the character, a finger on the map requests only the cell that it has tapped.
        const joystick = vi.spyOn(MobileUI, 'isJoystickPushed', 'get').mockReturnValue(true);
        press(28, 20);
        stay.pass(100);
        press(29, 20);
        stay.pass(1500);
        expect(listGoals().slice(3)).toEqual([28, 29]);
        joystick.mockReturnValue(false);
        stay.pass(500);
        stopWalkRepeat();
        expect(listGoals().slice(3)).toEqual([28, 29, 29]);
    });

    test('a player who sits only turns', () => {
        stay.player.setAction({ action: stay.player.ACTION.SIT });
        press(25, 20);
        expect(stay.requests).toEqual([expect.any(CZ.CHANGE_DIRECTION2)]);
    });
});

test.each([
    ['hi', ChatType.PUBLIC, false, CZ.REQUEST_CHAT],
    ['%hi', ChatType.PUBLIC, false, CZ.REQUEST_CHAT_PARTY],
    ['%hi', ChatType.PARTY, false, CZ.REQUEST_CHAT],
    ['hi', ChatType.PUBLIC, true, CZ.REQUEST_CHAT_PARTY],
    ['$hi', ChatType.PUBLIC, false, CZ.GUILD_CHAT],
    ['hi', ChatType.CLAN, false, CZ.CLAN_CHAT],
])('"%s" typed into the chat, on channel %i, with Ctrl held: %s', (line, type, CTRL, Channel) => {
    KeyState.CTRL = CTRL;
    onTestFinished(() => {
        KeyState.CTRL = false;
    });
    sendTalk('', line, type);
    expect(stay.sent(Channel)).toMatchObject([{ msg: 'Rowan : hi' }]);
});

test('a line that is typed while the connection is lost is not sent, and the player is told', () => {
    vi.spyOn(NetworkManager, 'isRestoring', 'get').mockReturnValueOnce(true);
    sendTalk('Hazel', 'Wait for me');
    expect([stay.requests, stay.texts]).toEqual([[], [expect.stringContaining('Not sent')]]);
});

test('after a lost connection, the player is told which lines the server may not have got', () => {
    const whispers: string[] = [];
    const hear = ({ detail }: CustomEvent<WhisperEventDetail>) => void whispers.push(`${detail.error} ${detail.text}`);
    window.addEventListener('hvl-whisper', hear, { once: true });
    answerAllPings();
    sendTalk('', 'Over here');
    stay.receive(ZC.NOTIFY_TIME);
    sendTalk('', '%Wait for me');
    sendTalk('Hazel', 'Soon');
    for (let loss = 0; loss < 2; loss++) stay.resume();
    expect([stay.texts, whispers]).toEqual([
        ['(Hazel) : This may not have arrived: Soon', 'This may not have arrived: Wait for me'],
        ['This may not have arrived. Soon'],
    ]);
});

test('an item that has come is not asked for again, and the refusal of a second request for it is not told', () => {
    const [FREE, OWNED] = [8, 9];
    answerAllPings();
    const pickUp = (ITAID: number) => createRequest(CZ.ITEM_PICKUP, { ITAID });
    for (const ITAID of [FREE, FREE, OWNED]) sendPickUp(pickUp(ITAID));
    requestAfterWalk(pickUp(FREE), [30, 20]);
    const told = [0, 1, 1].map((result) => {
        stay.receive(ZC.ITEM_PICKUP_ACK8, { ITID: 501, count: 1, result });
        if (result === 0) stay.receive(ZC.ITEM_DISAPPEAR, { ITAID: FREE });
        stay.receive(ZC.NOTIFY_TIME);
        return stay.texts.length;
    });
    expect([Session.moveAction, told, stay.texts[1]]).toEqual([undefined, [1, 1, 2], 'You cannot pick that up.']);
});

test('the joystick, when released, does not lead back to an item that somebody else has taken', () => {
    requestAfterWalk(createRequest(CZ.ITEM_PICKUP, { ITAID: 9 }), [30, 20]);
    resumeOrder();
    stay.receive(ZC.ITEM_DISAPPEAR, { ITAID: 9 });
    resumeOrder();
    expect(stay.sent(CZ.REQUEST_MOVE)).toHaveLength(2);
});

describe('leaving', () => {
    test("the next character finds neither this one's title, nor its guild, nor its larger bag", () => {
        const read = () => [
            Equipment.queryAll('.title-option.selected')[0]?.dataset.title === '0',
            WinStats.query('.guildname').textContent,
            bag.limit,
        ];
        Equipment.setTitle(1000);
        character.update({ guild: 'Lanterns' });
        stay.receive(ZC.EXTEND_BODYITEM_SIZE, { type: 20 });
        expect(read()).toEqual([false, 'Lanterns', 120]);
        stay.receive(ZC.RESTART_ACK, { type: 1 });
        expect(read()).toEqual([true, '', 100]);
    });

    test('a quit that the server refuses still leads out after a second, and only once', () => {
        leaveMap.requestQuit();
        stay.receive(ZC.REFUSE_QUIT);
        stay.pass(999);
        expect(stay.texts).toEqual([getMessage(502)]);
        expect(GameEngine.reload).not.toHaveBeenCalled();
        stay.pass(1);
        stay.receive(ZC.ACCEPT_QUIT);
        expect(GameEngine.reload).toHaveBeenCalledOnce();
    });

    test('a request to quit is dropped when the player has reached the character select in the meantime', () => {
        leaveMap.requestQuit();
        stay.receive(ZC.RESTART_ACK, { type: 1 });
        stay.pass(2000);
        expect(CharEngine.reload).toHaveBeenCalledOnce();
        expect(GameEngine.reload).not.toHaveBeenCalled();
    });
});
