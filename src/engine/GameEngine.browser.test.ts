import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { useSampleGame } from '../../tools/testing/useSampleGame';
import { clock } from '../core/clock';
import { Client } from '../core/files/Client';
import type { CharacterInfo } from '../core/state/CharacterInfo';
import { ConfigStore } from '../core/state/ConfigStore';
import { PACKETVER } from '../core/state/PACKETVER';
import { Session } from '../core/state/Session';
import { spans } from '../core/state/spans';
import { DBManager } from '../db/DBManager';
import { getMessage } from '../db/lookups/messages';
import { Entity } from '../entities/Entity';
import { installArchiveHook } from '../launcher/online/installArchiveHook';
import { errorBox } from '../network/errorBox';
import type { GameSocket } from '../network/GameSocket';
import { NetworkManager } from '../network/NetworkManager';
import { PacketRegistry } from '../network/PacketRegistry';
import type { Incoming } from '../network/packets/layout/reply';
import { PACKET } from '../network/packets/PACKET';
import { friends } from '../player/company/friends';
import { ShortCutControls } from '../preferences/ShortCutControls';
import { InputBox } from '../ui/boxes/InputBox/InputBox';
import { pressBack } from '../ui/window/keyRouting';
import { compareHeights } from '../ui/window/layers';
import { UIManager } from '../ui/window/UIManager';
import { WindowLinks } from '../ui/window/WindowLinks';
import { CharCreate } from '../windows/login/CharCreate/CharCreate';
import { CharSelect } from '../windows/login/CharSelect/CharSelect';
import { readDroppedFiles } from '../windows/login/Intro/chosenFiles';
import { formatSavedSize, Intro } from '../windows/login/Intro/Intro';
import { PincodeWindow } from '../windows/login/PincodeWindow/PincodeWindow';
import { WinList } from '../windows/login/WinList/WinList';
import { WinLoading } from '../windows/login/WinLoading';
import { WinLogin } from '../windows/login/WinLogin/WinLogin';
import { CharEngine } from './characters/CharEngine';
import { leaveAccount } from './leaveAccount';
import { LoginEngine } from './login/LoginEngine';
import { readServerList } from './login/serverList';
import { MapEngine } from './map/MapEngine';

const { AC, HC, SC, ZC } = PACKET;

const WORLD = { ip: 0x0200_007f, port: 6121, name: 'Vale', usercount: 7, state: 0, property: 0 };
const ROWAN = { GID: 150_001, CharNum: 0, name: 'Rowan', job: 0, head: 1, sex: 1, lastMap: '' } as CharacterInfo;
/** Keys with which any seed encodes the digit 1 as 2, 2 as 3, and so on. */
const PIN_KEYS = { pinMultiplier: 0, pinAddend: 0 };

let sockets: (GameSocket & { address: string })[] = [];
let requests: object[] = [];

useSampleGame({ sprites: true, config: { transitionDuration: 1 } });

beforeAll(() => {
    errorBox.show = (text) => UIManager.showErrorBox(text);
    NetworkManager.setSocketFactory((host, port) => {
        const socket = { address: `${host}:${port}`, connected: true, send() {}, close: () => end(socket) };
        sockets.push(socket);
        return socket;
    });
});

beforeEach(() => {
    sockets = [];
    requests = [];
    vi.spyOn(console, 'log').mockReturnValue();
    vi.spyOn(NetworkManager, 'sendPacket').mockImplementation((request) => void requests.push(request));
});

afterEach(() => {
    leaveAccount();
    NetworkManager.close();
    while (listBoxes().length > 0) pressBox();
    vi.useRealTimers();
    vi.restoreAllMocks();
});

function end(socket: GameSocket): void {
    socket.connected = false;
    socket.onClose?.();
}

const receive = <T>(structure: Incoming<T>, fields: Partial<NoInfer<T>> = {}) =>
    PacketRegistry[structure.id!]!.callback!(fields);
const listBoxes = () => [...document.querySelectorAll('#WinMSG, #WinError, #WinPrompt')].map((box) => box.shadowRoot!);
const readBoxes = () => listBoxes().map((box) => box.querySelector('.text')?.textContent);
const pressBox = (button = 0) => listBoxes().at(-1)?.querySelectorAll<HTMLElement>('.btn')[button].click();
const lastRequest = () => ({ kind: requests.at(-1)?.constructor.name, ...requests.at(-1) });

function logIn(settings = {}, isReachable = true): void {
    LoginEngine.init({ address: 'account', port: '6900', version: 55, packetver: 20_250_716, ...settings });
    WinLogin.onConnectionRequest('player', 'meadow');
    sockets.at(-1)?.onComplete?.(isReachable);
}

function enterWorld(settings: Record<string, unknown> = {}): void {
    logIn({ skipServerList: true, ...settings });
    const isOld = Number(settings.packetver) < 20_170_315;
    receive(isOld ? AC.ACCEPT_LOGIN : AC.ACCEPT_LOGIN3, { AID: 5, AuthCode: 6, Sex: 1, ServerList: [WORLD] });
    sockets.at(-1)?.onComplete?.(true);
    receive(HC.ACCEPT_ENTER_NEO_UNION, { TotalSlotNum: 9, PremiumStartSlot: 0, charInfo: [{ ...ROWAN }] });
}

describe('the login', () => {
    test.each([
        [AC.REFUSE_LOGIN_R2, 1, () => getMessage(267)],
        [AC.REFUSE_LOGIN, 6, () => 'This account is blocked until $& 2031.'],
        [AC.REFUSE_LOGIN_EX, 77, () => getMessage(9)],
        [AC.REFUSE_LOGIN_USA, 5214, () => getMessage(3328)],
        [AC.LOGIN_TAREN_REFUSE2, 101, () => 'This account is blocked until $& 2031.'],
        [SC.NOTIFY_BAN, 7, () => getMessage(3)],
    ])('refusal %# is shown once, and Enter leads back to the login window', async (structure, ErrorCode, getText) => {
        logIn();
        receive<object>(structure, { ErrorCode, blockDate: '$& 2031' });
        expect([readBoxes(), sockets[0].connected]).toEqual([[getText()], false]);
        await userEvent.keyboard('{Enter}');
        expect([readBoxes(), WinLogin.isShown, sockets.length]).toEqual([[], true, 1]);
    });

    test("a server that can't be reached, or hangs up during the login, gives message 1, also after a return from the characters", () => {
        enterWorld();
        LoginEngine.reload();
        for (const isReachable of [false, true]) {
            WinLogin.onConnectionRequest('player', 'meadow');
            sockets.at(-1)?.onComplete?.(isReachable);
            if (isReachable) end(sockets.at(-1)!);
            expect(readBoxes()).toEqual([getMessage(1)]);
            pressBox();
            expect(WinLogin.isShown).toBe(true);
        }
    });

    test("a ban on the map leaves nothing in the next character's windows", () => {
        enterWorld();
        Session.Playing = true;
        friends.setFriends([{ AID: 2, GID: 3, Name: 'Hazel' }]);
        receive(SC.NOTIFY_BAN, { ErrorCode: 2 });
        expect(friends.entries, 'before the player has read the message').toHaveLength(1);
        pressBox();
        expect([friends.entries, Session.Playing, WinLogin.isShown]).toEqual([[], false, true]);
    });

    test('worlds are listed as text and chosen by key', async () => {
        logIn({ forceUseAddress: true });
        const closed = { ...WORLD, name: '<b>x</b>', state: 1, property: 1, port: 6122 };
        receive(AC.ACCEPT_LOGIN3, { AID: 5, AuthCode: 6, Sex: 1, userLevel: 0, ServerList: [WORLD, closed] });
        expect(WinList.queryAll('.row').map((row) => row.textContent)).toEqual([
            'Vale (7 playing)',
            '[New] <b>x</b>: closed for repairs',
        ]);
        await userEvent.keyboard('{ArrowUp}{ArrowDown}{ArrowDown}{Enter}');
        sockets[1].onComplete?.(true);
        expect([sockets[1].address, Session.ServerName]).toEqual(['account:6122', '<b>x</b>']);
        expect(lastRequest()).toMatchObject({ kind: 'CH.ENTER', AID: 5, AuthCode: 6, Sex: 1, clientType: 1 });
    });

    test("a server's own automatic login happens once", () => {
        const server = { address: 'account', port: 6900, packetver: 20_250_716, autoLogin: ['player', 'meadow'] };
        LoginEngine.init(server);
        LoginEngine.init(server);
        expect([sockets.length, WinLogin.isShown]).toEqual([1, true]);
    });

    test.each([0, 'auto'])(
        'a server whose packetver is %j takes the common date, not that of the last server',
        (packetver) => {
            const common = PACKETVER.value;
            LoginEngine.init({ address: 'first', port: 6900, packetver: 20_180_620 });
            LoginEngine.init({ address: 'second', port: 6900, packetver });
            expect([PACKETVER.setValue, WinLogin.isShown]).toEqual([common, true]);
        },
    );

    test('a server whose files have just been loaded ends the span of the last one', () => {
        const servers = ['first', 'second'].map((address) => ({ address, port: 6900, packetver: 20_250_716 }));
        LoginEngine.init(servers[0]);
        const answer = vi.fn();
        const answerLate = spans.server.bind(answer);
        LoginEngine.setLoadedServer(servers[1]);
        LoginEngine.init(servers[1]);
        answerLate();
        expect(answer).not.toHaveBeenCalled();
    });

    test('a server list file is read past stray characters; a broken one has no servers', () => {
        const file = `ï»¿<?xml version="1.0"?><clientinfo><connection><display>A</display><renewal>TRUE</renewal>
            <yellow><admin>7</admin></yellow><aid><admin>8</admin></aid></connection>
            <connection><port>1</port><renewal>yes</renewal></connection></clientinfo>`;
        expect(readServerList(file)).toMatchObject([
            { display: 'A', port: '', renewal: true, adminList: [7, 8] },
            { display: '', port: '1', renewal: false, adminList: [] },
        ]);
        expect(readServerList(file.slice(0, -5))).toEqual([]);
    });
});

describe('the characters', () => {
    function askToDelete(): void {
        CharSelect.query('.finaldelete').click();
        pressBox();
        InputBox.query<HTMLInputElement>('input').value = '20000102';
    }

    test.each([
        [20_100_803, true, { kind: 'CH.DELETE_CHAR', key: '20000102' }],
        [20_180_123, true, { kind: 'CH.DELETE_CHAR', Birth: '000102' }],
        [20_180_124, false, { kind: 'CH.DELETE_CHAR', Birth: '000102' }],
    ])('the deletion of a character with packet version %d', async (packetver, hasCountdown, request) => {
        enterWorld({ packetver });
        askToDelete();
        InputBox.query('ui-button').click();
        expect(readBoxes()).toEqual(hasCountdown ? ['The character is deleted in 10 seconds.'] : []);
        expect(lastRequest().kind === request.kind).toBe(!hasCountdown);
        vi.spyOn(clock, 'now').mockImplementation(() => Date.now() + 10_000);
        await expect.poll(lastRequest).toMatchObject({ ...request, GID: ROWAN.GID });
        expect(document.querySelector('.win_popup_overlay, #WinMSG')).toBeNull();
    });

    test('a late answer removes the character that it names, though another has been asked about since', () => {
        enterWorld();
        askToDelete();
        InputBox.query('ui-button').click();
        CharSelect.addCharacter({ ...ROWAN, GID: 150_002, CharNum: 1, name: 'Wren' });
        CharSelect.selectSlot(1);
        for (const _press of [1, 2]) CharSelect.query('.delete').click();
        expect(requests.filter((request) => request instanceof PACKET.CH.DELETE_CHAR3_RESERVED)).toHaveLength(1);
        receive(HC.DELETE_CHAR3, { GID: ROWAN.GID, Result: 1 });
        expect([...CharSelect.characters.values()].map(({ name }) => name)).toEqual(['Wren']);
    });

    test('at 20100803 a refusal keeps the character, whatever its code, and an acceptance removes it', () => {
        enterWorld({ packetver: 20_100_803 });
        askToDelete();
        receive(HC.REFUSE_DELETECHAR, { ErrorCode: 1 });
        expect(CharSelect.characters.size).toBe(1);
        askToDelete();
        receive(HC.ACCEPT_DELETECHAR);
        expect(CharSelect.characters.size).toBe(0);
    });

    test.each([
        ['a click beside it', () => document.querySelector<HTMLElement>('.win_popup_overlay')?.click()],
        ['a return to the login', () => LoginEngine.reload()],
    ])('the question for the birth date ends with %s', (_name, leave) => {
        enterWorld();
        askToDelete();
        leave();
        expect(document.querySelector('.win_popup_overlay, #WinPrompt, #InputBox')).toBeNull();
        expect(lastRequest().kind).toBe('CH.ENTER');
    });

    test.each([
        ['enters the map once the tables are there', 500, () => {}, 1, []],
        ['ends when the player has left', 500, () => LoginEngine.reload(), 0, []],
        ['gives up after a minute', 60_000, () => {}, 0, ['Failed loading databases, please restart the game']],
    ])('the wait for the database %s', (_name, waitMs, meanwhile, entries, boxes) => {
        enterWorld();
        vi.useFakeTimers();
        const enterMap = vi.spyOn(MapEngine, 'init').mockReturnValue();
        vi.spyOn(DBManager, 'lazyInit').mockResolvedValue();
        DBManager.isLoaded = false;
        receive(HC.NOTIFY_ZONESVR2, { GID: ROWAN.GID, mapName: 'meadow.gat', addr: { ip: 1, port: 2 } });
        vi.advanceTimersByTime(waitMs);
        meanwhile();
        DBManager.isLoaded = true;
        vi.advanceTimersByTime(1000);
        expect(enterMap.mock.calls).toEqual(Array(entries).fill([1, 2, 'meadow.gat']));
        expect(readBoxes()).toEqual(boxes);
        vi.spyOn(CharEngine, 'reload').mockReturnValue();
    });
});

describe('the way to the map', () => {
    beforeEach(() => {
        WindowLinks.gameEngine = { reload: leaveAccount };
    });

    function choose(): void {
        enterWorld();
        Session.Entity = new Entity(ROWAN);
        DBManager.isLoaded = true;
        receive(HC.NOTIFY_ZONESVR2, { GID: ROWAN.GID, mapName: 'meadow.gat', addr: { ip: 1, port: 5121 } });
    }
    const answer = (socket: GameSocket, isOpen: boolean) => {
        socket.connected = isOpen;
        socket.onComplete?.(isOpen);
    };

    test.each([true, false])(
        'a map server changes nothing once the character server has hung up (it opens: %s)',
        (isOpen) => {
            choose();
            const [, characterServer, mapServer] = sockets;
            end(characterServer);
            expect(readBoxes()).toEqual(['Disconnected from Server.']);
            pressBox();
            answer(mapServer, isOpen);
            expect([mapServer.connected, Session.Playing, readBoxes(), lastRequest().kind]).toEqual([
                ...[false, false, []],
                'CH.ENTER',
            ]);
        },
    );

    test.each([
        { way: 'the character select', key: 80, leave: () => receive(ZC.RESTART_ACK, { type: 1 }) },
        { way: 'the title screen', key: 81, leave: () => leaveAccount() },
    ])('keys that were changed on the map are saved on the way to $way', ({ key, leave }) => {
        const forms: [path: string, account: unknown][] = [];
        vi.spyOn(globalThis, 'fetch').mockImplementation(async (path, { body } = {}) => {
            if (body instanceof FormData) forms.push([String(path), body.get('AID')]);
            return new Response('{}');
        });
        choose();
        answer(sockets[2], true);
        Session.WebToken = 'token';
        ShortCutControls.ShortCuts.F1_1!.cust = { key };
        leave();
        leaveAccount();
        expect(forms).toEqual([['/userconfig/save', '5']]);
    });

    test('a refusal of the map server is shown once, and its OK button leads out of the game', () => {
        choose();
        answer(sockets[2], true);
        expect(Session.Playing).toBe(true);
        receive(ZC.REFUSE_ENTER, { ErrorCode: 0 });
        end(sockets[2]);
        expect(readBoxes()).toEqual([getMessage(9)]);
        pressBox();
        expect([readBoxes(), Session.Playing, sockets.length]).toEqual([[], false, 3]);
    });
});

test('"Back" closes a message and the character creation, but leaves no screen before the map', () => {
    enterWorld();
    expect([pressBack(), CharSelect.isShown]).toEqual([false, true]);
    CharSelect.onCreateRequest(1);
    expect([pressBack(), CharCreate.isShown, CharSelect.isShown]).toEqual([true, false, true]);
    LoginEngine.reload();
    WinLogin.onConnectionRequest('player', 'wrong');
    receive(AC.REFUSE_LOGIN, { ErrorCode: 1 });
    expect([readBoxes().length, pressBack(), readBoxes().length]).toEqual([1, true, 0]);
    expect([pressBack(), WinLogin.isShown]).toEqual([false, true]);
});

test.each([
    ['a list', () => receive(HC.ACCEPT_ENTER_NEO_UNION_LIST2, { charInfo: [{ ...ROWAN }] })],
    ['an empty list', () => receive(HC.ACCEPT_ENTER_NEO_UNION_LIST, { charInfo: [] })],
    ['an entry with the characters', () => receive(HC.ACCEPT_ENTER_NEO_UNION, { charInfo: [] })],
    ['silence', () => vi.advanceTimersByTime(8000)],
])('an account whose characters are still to come creates none before %s', (_name, end) => {
    vi.useFakeTimers();
    enterWorld();
    receive(HC.ACCEPT_ENTER_NEO_UNION_HEADER, { TotalSlotNum: 9, PremiumStartSlot: 0 });
    const isCreating = () => {
        CharSelect.createCharacter();
        return CharCreate.isShown;
    };
    expect(isCreating()).toBe(false);
    end();
    expect(isCreating()).toBe(true);
});

test('characters that come late close the creation of another one in a taken slot', () => {
    vi.useFakeTimers();
    enterWorld();
    receive(HC.ACCEPT_ENTER_NEO_UNION_HEADER, { TotalSlotNum: 9, PremiumStartSlot: 0 });
    vi.advanceTimersByTime(8000);
    const screens = [5, ROWAN.CharNum].map((slot) => {
        CharSelect.onCreateRequest(slot);
        receive(HC.ACCEPT_ENTER_NEO_UNION_LIST2, { charInfo: [{ ...ROWAN }] });
        return [CharCreate.isShown, CharSelect.isShown];
    });
    expect(screens).toEqual([
        [true, false],
        [false, true],
    ]);
});

test('a character is created only once, and a late answer does not bring back the character select', () => {
    enterWorld();
    CharSelect.onCreateRequest(1);
    const make = () => CharCreate.query('.make').click();
    make();
    make();
    expect(requests).toHaveLength(3);
    CharCreate.onExitRequest();
    CharSelect.onConnectRequest({ ...ROWAN });
    receive(HC.ACCEPT_MAKECHAR, { charinfo: { ...ROWAN, GID: 150_002, CharNum: 1 } });
    expect([CharSelect.isShown, WinLoading.isShown]).toEqual([false, true]);
});

describe('the PIN', () => {
    const ask = (State: number) => receive(HC.SECOND_PASSWD_LOGIN, { State, Seed: -5 });

    function enter(pin: string, button: string): void {
        for (const digit of pin) PincodeWindow.query(`[data-digit="${digit}"]`).click();
        expect(PincodeWindow.query(button).hidden).toBe(false);
        PincodeWindow.query(button).click();
    }

    test('three wrong PINs lead to the login, and the buttons work at the next visit', () => {
        enterWorld(PIN_KEYS);
        ask(1);
        for (let failures = 0; failures < 3; failures++) {
            expect([CharSelect.isEnabled, PincodeWindow.isShown]).toEqual([false, true]);
            enter('0012', '.ok');
            expect(lastRequest()).toMatchObject({ kind: 'CH.PINCODE_CHECK', PINCODE: '1123' });
            ask(8);
            // The message box lies above the keypad, and after the last wrong PIN above the login window.
            expect(readBoxes()).toEqual([getMessage(1892)]);
            PincodeWindow.focus();
            expect(compareHeights(listBoxes()[0].host as HTMLElement, PincodeWindow._host!)).toBeLessThan(0);
        }
        expect(WinLogin.isShown).toBe(true);
        expect(document.querySelector('.win_popup_overlay')).toBeNull();
        enterWorld();
        expect(CharSelect.isEnabled).toBe(true);
    });

    test('after a refused first PIN, the next one is sent as a first PIN too', () => {
        enterWorld(PIN_KEYS);
        ask(2);
        expect(PincodeWindow.query('.change').hasAttribute('disabled'), 'there is no PIN to change yet').toBe(true);
        enter('1111', '.ok');
        ask(5);
        enter('1357', '.ok');
        expect(lastRequest()).toMatchObject({ kind: 'CH.PINCODE_FIRST_PIN', PINCODE: '2468' });
        expect(readBoxes()).toEqual([getMessage(1893)]);
        ask(0);
        expect(readBoxes()).toEqual([getMessage(1889)]);
        expect([CharSelect.isEnabled, PincodeWindow.isShown]).toEqual([true, false]);
        // A box that nobody has closed does not freeze the map.
        UIManager.removeComponents();
        expect(readBoxes()).toEqual([]);
    });

    test.each([1, 3])('a change after state %d asks for the old PIN, then twice for the new one', (state) => {
        enterWorld(PIN_KEYS);
        ask(state);
        if (state === 1) enter('77', '.change');
        else pressBox();
        enter('123', '.next');
        enter('1234', '.next');
        enter('1234', '.next');
        enter('', '.reset');
        enter('5678', '.next');
        enter('5679', '.ok');
        expect([readBoxes(), lastRequest().kind]).toEqual([Array(3).fill(getMessage(1887)), 'CH.ENTER']);
        enter('', '.reset');
        enter('5678', '.ok');
        expect(lastRequest()).toMatchObject({ kind: 'CH.PINCODE_CHANGE', OLD_PINCODE: '2345', NEW_PINCODE: '6789' });
    });

    test('an early OK sends nothing, and after a wrong old PIN the right one counts', () => {
        enterWorld(PIN_KEYS);
        const change = (old: string) => {
            enter(old, '.next');
            enter('5678', '.next');
            enter('5678', '.ok');
        };
        ask(1);
        enter('1234', '.ok');
        const sent = requests.length;
        PincodeWindow.query('.ok').click();
        expect(requests).toHaveLength(sent);
        ask(8);
        enter('', '.change');
        change('1233');
        ask(8);
        change('1234');
        expect(lastRequest()).toMatchObject({ kind: 'CH.PINCODE_CHANGE', OLD_PINCODE: '2345', NEW_PINCODE: '6789' });
        expect(requests).toHaveLength(sent + 2);
    });

    test('without the PIN constants a message names the missing settings, even when the server then hangs up', () => {
        enterWorld();
        ask(1);
        end(sockets[1]);
        expect([readBoxes(), PincodeWindow.isShown]).toEqual([[expect.stringMatching(/pinMult.*pinAddend/)], false]);
    });
});

describe('the game files', () => {
    test.each([
        [1_048_576, '1024.00 KiB saved'],
        [1_048_577, '1.00 MiB saved'],
        [1_073_741_824, '1024.00 MiB saved'],
    ])('%d saved bytes', (bytes, text) => expect(formatSavedSize(bytes)).toBe(text));

    test("a folder that is dropped alone is the game's folder", async () => {
        const file = (fullPath: string) => ({ fullPath, file: (give: (f: File) => void) => give(new File([], 'x')) });
        const createReader = () => {
            const portions = [[file('/A/data/x')], [file('/A/y')], []];
            return { readEntries: (give: (entries: unknown) => void) => give(portions.shift()) };
        };
        const folder = { name: 'A', isDirectory: true, createReader };
        const drop = async (...entries: object[]) => {
            const items = entries.map((entry) => ({ webkitGetAsEntry: () => entry }));
            return (await readDroppedFiles({ items } as unknown as DataTransfer)).map(({ fullPath }) => fullPath);
        };
        expect(await drop(folder)).toEqual(['data/x', 'y']);
        expect(await drop(folder, file('/b'))).toEqual(['A/data/x', 'A/y', 'b']);
    });

    test('servers that the player types in are saved and configured', () => {
        ConfigStore.setServer({});
        Intro.append();
        for (const button of ['.show-settings', '.add', '.add', '[value="serverlist"]']) Intro.query(button).click();
        Intro.query<HTMLInputElement>('[name="address"]').value = 'no.port';
        for (const button of ['.save', '.show-settings', '.save']) Intro.query(button).click();
        const servers = ConfigStore.get<object[]>('servers', []);
        expect(servers).toMatchObject([
            { address: 'no.port' },
            { display: 'Server 1', address: '127.0.0.1', port: 6900 },
        ]);
        expect(servers[0]).not.toHaveProperty('port');
        expect(JSON.parse(localStorage.getItem('Window')!).serverlist).toEqual(servers);
    });

    test('a broken archive stops the start-up with its message', async () => {
        vi.spyOn(console, 'error').mockReturnValue();
        const outcome = await new Promise((resolve) => {
            Client.onFilesLoaded = () => resolve('went on');
            installArchiveHook(Client, ConfigStore, () => [new File(['junk'], 'data.dpk')], resolve, resolve);
            void Client.init([]);
        });
        expect(outcome).toBe('Only 0 of 1 game archives could be opened. Select the complete archives again.');
    });
});
