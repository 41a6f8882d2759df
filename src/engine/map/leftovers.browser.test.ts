import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { createChance } from '../../../tools/stories/hardUse/createChance';
import {
    ENDS_THE_STAY,
    type Filler,
    forgePacket,
    MOVES_THE_PLAYER,
    packCells,
    UNIT_FIELD,
} from '../../../tools/stories/hardUse/forgePacket';
import {
    findLeftovers,
    listShown,
    listValues,
    listWindowContents,
    watchPage,
} from '../../../tools/testing/listHoldings';
import { useHandlers } from '../../../tools/testing/useHandlers';
import { errorText } from '../../core/errorText';
import type { CharacterInfo } from '../../core/state/CharacterInfo';
import { PACKETVER } from '../../core/state/PACKETVER';
import { Session } from '../../core/state/Session';
import { EffectManager } from '../../effects/EffectManager';
import type { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { Hud } from '../../mobile/hud/Hud';
import { NetworkManager } from '../../network/NetworkManager';
import { PacketRegistry } from '../../network/PacketRegistry';
import { PacketReader } from '../../network/packets/layout/PacketReader';
import { sizeAt } from '../../network/packets/layout/reply';
import { PACKET } from '../../network/packets/PACKET';
import { getAudioContext } from '../../renderer/audio/getAudioContext';
import { Sound } from '../../renderer/audio/Sound';
import { Renderer } from '../../renderer/frame/Renderer';
import { LoadingScreen } from '../../renderer/screens/LoadingScreen';
import { MapScene } from '../../scene/MapScene';
import { Frame } from '../../ui/kit/Frame';
import { UIManager } from '../../ui/window/UIManager';
import { WindowLinks } from '../../ui/window/WindowLinks';
import { CharSelect } from '../../windows/login/CharSelect/CharSelect';
import { WinLogin } from '../../windows/login/WinLogin/WinLogin';
import { GameEngine } from '../GameEngine';
import { LoginEngine } from '../login/LoginEngine';
import { leaveScene } from '../titleScreen';
import { mapWindows } from './mapWindows';

const { AC, HC, SC, ZC } = PACKET;
const HOST = { ip: 0x01_00_00_7f, port: 5121 };
const WORLD = { ...HOST, name: 'Vale', usercount: 7, state: 0, property: 0 };
const SERVERS = ['vale', 'hill'].map((address) => ({ address, port: '6900', version: 55, packetver: 20_250_716 }));
const MARK = 'Leftover';
const [ACCOUNT, STRANGER, DRAUGHT] = [2_000_001, 900_001, 501];
/** How long to wait for sounds and answers that the last character requested and that come late. */
const LATE_MS = 200;
const EVERY_FEATURE = {
    enableMapName: true,
    enableCashShop: true,
    enableBank: true,
    enableRefineUI: true,
    enableCheckAttendance: true,
    enableAchievements: true,
};
/** Windows that are not checked: those outside a stay on a map, and those with settings for all characters. */
const NOT_OF_A_STAY = /^(Char(Select|Create)|Win(Login|List|Loading)|Intro|Pincode|\w+Option|ShortCuts|FPS|Replay)/;
/** Fields that the test types into. The names of the chat's tabs are left out, because they are a preference. */
const TYPED_FIELDS = ':is(input:not([type=checkbox], [type=radio], [type=file]), textarea):not(.tab input)';

const modules = import.meta.glob<object>(
    ['../../{player,entities,effects,controls,engine,scene,ai,mobile}/**/*.ts', '!../../**/*.test.ts'],
    { eager: true },
);

const stay = useHandlers([], { config: { ...EVERY_FEATURE, skipServerList: true } });
const listWindows = () => [...UIManager.components.values()].filter(({ name }) => !NOT_OF_A_STAY.test(name));

beforeEach(() => {
    vi.spyOn(NetworkManager, 'connect').mockImplementation((_host, _port, onConnected) => {
        onConnected(true);
        return () => {};
    });
    vi.spyOn(NetworkManager, 'setPing').mockReturnValue();
    vi.spyOn(NetworkManager, 'close').mockReturnValue();
    // Instead of loading a map, this only stops all sounds, as loading does.
    vi.spyOn(MapScene, 'setMap').mockImplementation(() => Sound.stop());
    // Skips the title screen, which would open the list of servers.
    vi.spyOn(LoadingScreen, 'setImage').mockReturnValue();
    vi.spyOn(LoadingScreen, 'setLoginBackground').mockImplementation((done) => done?.());
    WindowLinks.gameEngine = GameEngine;
    // The console is silenced: made-up items have no pictures, and handlers log made-up values.
    for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});

afterEach(() => vi.restoreAllMocks());

const WREN = { GID: 150_001, CharNum: 0, name: 'Wren', job: 0, head: 1, sex: 1, money: 0 };

/** Brings a new character, which has nothing yet, from the character select onto a map. */
function enter(): void {
    CharSelect.onConnectRequest(WREN as CharacterInfo);
    stay.receive(HC.NOTIFY_ZONESVR, { GID: 150_001, addr: HOST, mapName: 'meadow.gat' });
    stay.player = Session.Entity as Entity;
    stay.receive(ZC.ACCEPT_ENTER3, { PosDir: [7, 9, 0], sex: 2 });
    EffectManager.init(Renderer.getContext()!);
    MapScene.onLoad();
    mapWindows.append();
}

function logIn(): void {
    WinLogin.onConnectionRequest('player', 'meadow');
    stay.receive(AC.ACCEPT_LOGIN3, { AID: ACCOUNT, AuthCode: 6, Sex: 1, ServerList: [WORLD] });
    stay.receive(HC.ACCEPT_ENTER_NEO_UNION, { TotalSlotNum: 9, PremiumStartSlot: 0, charInfo: [] });
}

function enterServer(server = SERVERS[0]): void {
    leaveScene();
    LoginEngine.init(server);
    logIn();
}

function pressOk(box: string): void {
    document.querySelector(box)!.shadowRoot!.querySelector<HTMLElement>('.btn')!.click();
}

/** The ways to leave a map. Each one ends at the character select. */
const WAYS: Readonly<Record<string, () => void>> = {
    'character select': () => {
        stay.receive(ZC.RESTART_ACK, { type: 1 });
        stay.receive(HC.ACCEPT_ENTER_NEO_UNION, { TotalSlotNum: 9, PremiumStartSlot: 0, charInfo: [] });
    },
    exit: () => {
        stay.receive(ZC.ACCEPT_QUIT);
        enterServer();
    },
    'a lost connection': () => {
        NetworkManager.onDisconnect?.('Disconnected from Server.');
        pressOk('#WinError');
        enterServer();
    },
    'a ban': () => {
        stay.receive(SC.NOTIFY_BAN, { ErrorCode: 2 });
        pressOk('#WinError');
        logIn();
    },
    'another account': () => {
        WAYS['character select']();
        CharSelect.onExitRequest();
        logIn();
    },
    'another server': () => {
        stay.receive(ZC.ACCEPT_QUIT);
        for (const server of [SERVERS[1], SERVERS[0]]) enterServer(server);
    },
};

function openWindows(): void {
    for (const window of listWindows()) window.append();
}

function typeEverywhere(): void {
    for (const window of listWindows()) {
        for (const field of window.queryAll<HTMLInputElement>(TYPED_FIELDS)) {
            field.value = field.type === 'number' ? '77' : `${MARK} typed`;
            for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true }));
        }
    }
}

/** Calls the handler of every hooked packet with texts, numbers and ids that can be recognised later. */
function receiveEverything(seed: number): string[] {
    const chance = createChance(seed);
    const { pick } = chance;
    const fill: Filler = ({ type, name }) => {
        if (type === 'cell') return packCells([20, 20]);
        if (type === 'move') return packCells([20, 20], [21, 21]);
        if (type === 'text') return `${MARK} ${seed}`;
        if (!name || /count|len/i.test(name)) return undefined;
        if (/ITID|item_?id/i.test(name)) return DRAUGHT;
        return UNIT_FIELD.test(name) ? pick([ACCOUNT, STRANGER]) : pick([1, 2, 5, 77]);
    };
    return PacketRegistry.flatMap((entry, id) => {
        if (!entry?.callback || ENDS_THE_STAY.test(entry.name) || MOVES_THE_PLAYER.test(entry.name)) return [];
        const { name, Struct, callback } = entry;
        const length = sizeAt(Struct.size ?? -1, PACKETVER.value);
        const bytes = forgePacket({ id, name, length }, chance, fill);
        if (!bytes) return [];
        const reader = new PacketReader(new ArrayBuffer(0));
        reader.open(bytes, 0, bytes.length, length < 0 ? 4 : 2, name);
        try {
            callback(reader.read(Struct));
            return [];
        } catch (error) {
            return `${name}: ${errorText(error)}`;
        }
    });
}

/** Waits for what comes late, and for the frames that show it. On a busy machine, these come later still. */
async function settle(): Promise<void> {
    await new Promise((resolve) => setTimeout(resolve, LATE_MS));
    for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
}

function lookAround(page: ReturnType<typeof watchPage>) {
    const listMarks = (holder: object) => listValues(holder).filter((line) => line.includes(MARK));
    return new Map([
        ...listWindowContents(listWindows()),
        [
            'the page',
            [...document.body.children].flatMap((child) => [child.id || child.className, ...listShown(child)]),
        ],
        ['timers, listeners and sounds', page.list()],
        ['effects', [`${EffectManager.mobileStats().active} run`]],
        ['storage', Object.entries(localStorage).flatMap(([key, value]) => (value.includes(MARK) ? [key] : []))],
        ['Session', listValues({ ...Session, Entity: undefined, serverTick: 0, ping: 0 })],
        ['the focus', [String(EntityManager.getFocusEntity()?.GID)]],
        ...listWindows().map((window) => [`${window.name}'s fields`, listMarks(window)] as const),
        ...Object.entries(modules).map(([path, exported]) => [path, listMarks({ ...exported })] as const),
    ]);
}

test.each(Object.keys(WAYS).map((name, at) => ({ name, seed: at + 1 })))(
    'after $name the next character finds nothing of the last one',
    async ({ name, seed }) => {
        const leave = WAYS[name];
        // The pointer is where the last test has left it. A transparent layer keeps it from hovering over anything.
        const shield = document.body.appendChild(document.createElement('div'));
        shield.style.cssText = `position: fixed; inset: 0; z-index: ${2 ** 31 - 1}`;
        onTestFinished(() => shield.remove());
        // Some parts are created at their first use and then stay. They must exist before the comparison.
        getAudioContext();
        Hud.message('');
        Hud.openDialog('', '');
        Hud.closeDialog();
        const page = watchPage();
        // Opens everything once before the comparison, so that only received and typed content can differ.
        enterServer();
        enter();
        openWindows();
        leave();
        enter();
        await settle();
        const before = lookAround(page);
        openWindows();
        const faults = receiveEverything(seed);
        openWindows();
        typeEverywhere();
        EntityManager.setFocusEntity(stay.addUnit(STRANGER + 1));
        expect(EffectManager.mobileStats().active).toBeGreaterThan(0);
        // Some windows store for all characters that they are open, so they are closed before leaving.
        for (const window of listWindows()) {
            if ('frame' in window && window.frame instanceof Frame && window.frame.storesShow) window.hide();
        }
        leave();
        enter();
        await settle();
        const leftovers = findLeftovers(before, lookAround(page));
        page.stop();
        expect([...faults, ...leftovers]).toEqual([]);
    },
);
