import { afterEach, expect, test, vi } from 'vitest';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { setScreen, takeShot } from '../../../../tools/testing/useSampleGame';
import { KeyState } from '../../../core/input/KeyState';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { LoadedTables } from '../../../db/state/LoadedTables';
import { PACKET } from '../../../network/packets/PACKET';
import { bag } from '../../../player/belongings/bag';
import { party } from '../../../player/company/party';
import { Renderer } from '../../../renderer/frame/Renderer';
import { mapState } from '../../../renderer/map/mapState';
import { InputBox } from '../../../ui/boxes/InputBox/InputBox';
import { loadInterfacePicture } from '../../../ui/elements/interfacePictures';
import { overlap } from '../../../ui/window/findPlaceBeside';
import { UIManager } from '../../../ui/window/UIManager';
import { ChatBox } from '../../../windows/chat/ChatBox/ChatBox';
import { SlashCommands } from '../../../windows/chat/commands/SlashCommands';
import { Emoticons } from '../../../windows/chat/Emoticons/Emoticons';
import { ShortCuts } from '../../../windows/chat/ShortCuts/ShortCuts';
import { PetEvolution } from '../../../windows/companions/PetEvolution/PetEvolution';
import { ItemInfo } from '../../../windows/items/ItemInfo/ItemInfo';
import { MapName } from '../../../windows/navigation/MapName/MapName';
import { MiniMap } from '../../../windows/navigation/MiniMap/MiniMap';
import { Navigation } from '../../../windows/navigation/Navigation/Navigation';
import { WorldMap } from '../../../windows/navigation/WorldMap/WorldMap';
import { NpcBox } from '../../../windows/npcs/NpcBox';
import { NpcMenu } from '../../../windows/npcs/NpcMenu';
import { offerWarpPlaces } from '../skills/offerWarpPlaces';
import { NpcHandlers } from './NpcHandlers';

const { CZ, ZC } = PACKET;
const NAID = 77;
const MEADOW = 'new_zone01.gat';
const HOSTILE = '<img src=x onerror=alert(1)>';

const stay = useHandlers([NpcHandlers, { init: () => PetEvolution.hookResult() }], { config: { enableMapName: true } });

afterEach(() => {
    vi.restoreAllMocks();
    vi.unstubAllGlobals();
    NpcHandlers.interceptor = undefined;
    Navigation.clear();
});

/** Presses a key. Returns whether the game has used it. */
const press = (keyCode: number, more?: KeyboardEventInit) =>
    !window.dispatchEvent(new KeyboardEvent('keydown', { keyCode, cancelable: true, ...more }));
const fire = (element: Element, type: string) => element.dispatchEvent(new MouseEvent(type, { bubbles: true }));
const texts = (elements: Element[]) => elements.map(({ textContent }) => textContent);
const say = (msg: string) => stay.receive(ZC.SAY_DIALOG, { NAID, msg });

test.each([
    [640, 360],
    [360, 640],
])("at %i x %i, the details of an item in an NPC's words cover none of his buttons", async (width, height) => {
    await setScreen(width, height);
    Object.assign(getItemInfo(1201), { identifiedDescriptionName: 'Sharp.\n'.repeat(40) });
    say('Take a <ITEM>Knife<INFO>1201</INFO></ITEM> with you.');
    stay.receive(ZC.MENU_LIST, { NAID, msg: 'Thanks:No' });
    fire(NpcBox.query('.item-link'), 'click');
    await takeShot('npc-item');
    const [details, ...buttons] = [ItemInfo._host!, NpcBox.query('.buttons'), NpcMenu._host!].map((element) =>
        element.getBoundingClientRect(),
    );
    expect(details.height).toBeGreaterThan(140);
    expect(buttons.map((box) => overlap(details, box))).toEqual([false, false]);
});

test('a conversation by keys: lines add up until they are read, and markup stays text', () => {
    say(`^ff0000red ${HOSTILE}`);
    say('^12345 stays');
    expect(texts(NpcBox.queryAll('.line'))).toEqual([`red ${HOSTILE}`, '^12345 stays']);
    expect(press(KeyState.SPACE)).toBe(false);
    stay.receive(ZC.WAIT_DIALOG, { NAID });
    expect([press(KeyState.ESCAPE), press(KeyState.SPACE)]).toEqual([false, true]);
    say('second');
    stay.receive(ZC.CLOSE_SCRIPT, { NAID: NAID + 1 });
    expect(texts(NpcBox.queryAll('.line'))).toEqual(['second']);

    stay.receive(ZC.MENU_LIST, { NAID, msg: `one::${HOSTILE}:` });
    expect(texts(NpcMenu.queryAll('.row'))).toEqual(['one', HOSTILE]);
    for (const key of [KeyState.UP, KeyState.DOWN, KeyState.DOWN, KeyState.ENTER]) press(key);
    stay.receive(ZC.OPEN_EDITDLGSTR, { NAID });
    InputBox.query<HTMLInputElement>('input').value = 'north';
    press(KeyState.ENTER);
    stay.receive(ZC.CLOSE_DIALOG, { NAID });
    press(KeyState.ESCAPE);
    expect(stay.requests).toMatchObject([{ NAID }, { NAID, num: 2 }, { NAID, msg: 'north' }, { NAID }]);
    expect([stay.sent(CZ.CLOSE_DIALOG).length, NpcBox.isShown, NpcBox.ownerID]).toEqual([1, false, 0]);
});

test.each([
    [844, 390],
    [640, 180],
    [390, 422],
])('at %i x %i neither the choices nor the box for an answer hide the question', async (width, height) => {
    await setScreen(width, height);
    for (const [question, answer] of [
        [ZC.MENU_LIST, NpcMenu],
        [ZC.OPEN_EDITDLG, InputBox],
    ] as const) {
        say('How many?');
        stay.receive<object>(question, { NAID, msg: 'one:two' });
        const [asked, given] = [NpcBox, answer].map(({ _host }) => _host!.getBoundingClientRect());
        expect(overlap(asked, given)).toBe(false);
        answer.remove();
    }
});

test('no row of a long menu sends the answer of Cancel, which closes both windows', () => {
    say('Choose');
    stay.receive(ZC.MENU_LIST, { NAID, msg: 'x:'.repeat(300) });
    expect(NpcMenu.queryAll('.row')).toHaveLength(254);
    NpcMenu.query('.cancel').click();
    expect(stay.sent(CZ.CHOOSE_MENU)).toMatchObject([{ num: 255 }]);
    expect([NpcBox, NpcMenu].some(({ isShown }) => isShown)).toBe(false);
});

test.each([
    { key: KeyState.ESCAPE, num: 255 },
    { key: KeyState.ENTER, num: 1 },
])("the key $key answers an NPC's menu even after a press on his words", ({ key, num }) => {
    say('Choose');
    stay.receive(ZC.MENU_LIST, { NAID, msg: 'one:two' });
    fire(NpcBox._host!, 'mousedown');
    press(key);
    expect(stay.sent(CZ.CHOOSE_MENU)).toMatchObject([{ num }]);
});

test('the warp menu leaves out places without a name', () => {
    offerWarpPlaces({ SKID: 27, mapName: ['', MEADOW, '', ''] });
    fire(NpcMenu.query('.row'), 'dblclick');
    expect(stay.sent(CZ.SELECT_WARPPOINT)).toMatchObject([{ SKID: 27, mapName: MEADOW }]);
    expect(NpcMenu.query('.title').textContent).toBe('');
});

test('a picture that comes after its conversation is not shown', async () => {
    say('Look');
    stay.receive(ZC.SHOW_IMAGE2, { imageName: 'meadow_guide', type: 1 });
    // The same picture is asked for once more, so it has come for the conversation when it comes for this test.
    const loaded = new Promise((onload) => {
        loadInterfacePicture('illust/meadow_guide.bmp', (src) => Object.assign(new Image(), { onload, src }));
    });
    NpcBox.remove();
    await loaded;
    expect(document.getElementById('cutin')).toBeNull();

    stay.receive(ZC.SHOW_IMAGE2, { imageName: 'meadow_guide', type: 1 });
    const place = () => document.getElementById('cutin')?.getBoundingClientRect();
    await expect.poll(() => place() && place()!.left + place()!.right).toBeCloseTo(innerWidth, 0);
    await setScreen(390, 90);
    expect([place()!.top, place()!.left + place()!.right], 'the whole picture is in sight').toEqual([32, 390]);
    stay.receive(ZC.SHOW_IMAGE, { imageName: '', type: 255 });
    expect(document.getElementById('cutin')).toBeNull();
});

test("an NPC's question and a picture without words end with the script, and nothing goes on to the next map", async () => {
    const showPicture = async () => {
        stay.receive(ZC.SHOW_IMAGE2, { imageName: 'meadow_guide', type: 1 });
        await expect.poll(() => document.getElementById('cutin')?.style.pointerEvents).toBe('none');
    };
    const resume = () => {
        stay.resume();
        UIManager.removeComponents({ isWarp: true });
    };
    for (const end of [() => stay.receive(ZC.CLOSE_SCRIPT, { NAID }), () => spans.map.end(), resume]) {
        stay.receive(ZC.OPEN_EDITDLG, { NAID });
        stay.receive(ZC.CLOSE_SCRIPT, { NAID: NAID + 1 });
        await showPicture();
        expect([InputBox.isShown, Session.FreezeUI]).toEqual([true, true]);
        end();
        expect([InputBox.isShown, Session.FreezeUI, document.getElementById('cutin')]).toEqual([false, false, null]);
    }
});

test('an interceptor keeps packets from the windows and hears the answers', () => {
    const heard: object[] = [];
    NpcHandlers.interceptor = { take: ({ kind }) => kind === 'SAY_DIALOG', sent: (answer) => heard.push(answer) };
    say('Secret');
    stay.receive(ZC.MENU_LIST, { NAID, msg: 'a' });
    expect(NpcBox.isShown).toBe(false);
    press(KeyState.ENTER);
    expect(heard).toEqual([{ kind: 'CHOOSE_MENU', NAID, num: 1 }]);
});

test('the deal box answers once, and the end of a progress bar is sent to the server', () => {
    stay.receive(ZC.SELECT_DEALTYPE, { NAID });
    const sell = document.querySelector('#WinDeal')?.shadowRoot?.querySelectorAll<HTMLElement>('.btn')[1];
    sell?.click();
    sell?.click();
    expect(stay.requests).toMatchObject([{ NAID, type: 1 }]);
    stay.receive(ZC.PROGRESS, { time: 2, color: 0x102030 });
    stay.player.cast.onComplete?.();
    expect(stay.sent(CZ.PROGRESS)).toHaveLength(1);
    expect(stay.findThrowingHandlers()).toEqual([]);
});

test('marks blink on the mini map, and a brief one runs out', () => {
    MiniMap.append();
    Renderer.stop();
    stay.receive(ZC.COMPASS, { type: 0, id: 1, xPos: 10, yPos: 10, color: 0xff0000 });
    stay.receive(ZC.COMPASS, { type: 1, id: 2, xPos: 30, yPos: 30, color: 0xff0000 });
    const context = MiniMap.query<HTMLCanvasElement>('canvas').getContext('2d')!;
    const second = Math.floor(Renderer.tick / 1000) * 1000;
    const redAt = (ms: number) => {
        MiniMap.renderCanvas(second + ms);
        return [context.getImageData(32, 96, 1, 1).data[0], context.getImageData(96, 32, 1, 1).data[0]];
    };
    expect([1600, 2100, 16_600].flatMap(redAt)).toEqual([255, 255, 0, 0, 0, 255]);
    const shown = [1, 2, 3].map(() => press(KeyState.TAB, { ctrlKey: true }) && MiniMap.isShown);
    expect(shown).toEqual([true, false, true]);
});

test('a link opens the navigation on its place, and closes it again', async () => {
    mapState.currentMap = MEADOW;
    say('<NAVI>Hut<INFO>new_zone01,50,50</INFO></NAVI> <NAVI>Bad<INFO>new_zone01,x,5</INFO></NAVI>');
    const [good, bad] = NpcBox.queryAll('.navi-link');
    good.click();
    await expect.poll(() => Navigation.query('.location-title').textContent).toBe('[Hut]');
    expect(Navigation.guide.path[0]).toEqual({ x: 20, y: 20 });
    MiniMap.append();
    MiniMap.setMap(MEADOW);
    await takeShot('npc-navigation');
    bad.click();
    expect(Navigation.guide.target).toMatchObject({ x: 50, y: 50 });
    bad.click();
    expect(Navigation.isShown).toBe(false);
});

test('/navi shows the way to the place that it names', async () => {
    mapState.currentMap = MEADOW;
    Navigation.append();
    Navigation.hide();
    SlashCommands.processCommand('navi new_zone01 50 50');
    expect(Navigation.isShown).toBe(true);
    await expect.poll(() => Navigation.query('.location-title').textContent).toBe('[new_zone01 (50, 50)]');
});

test('only a clicked target ends with its map, and map changes leave nothing behind', async () => {
    const started = new Set<Worker>();
    const RealWorker = Worker;
    vi.stubGlobal(
        'Worker',
        class extends RealWorker {
            constructor(...args: ConstructorParameters<typeof Worker>) {
                super(...args);
                started.add(this);
            }
        },
    );
    const stopped = vi.spyOn(RealWorker.prototype, 'terminate');
    const travel = (map: string) => {
        UIManager.removeComponents();
        mapState.currentMap = map;
        for (const window of [MiniMap, Navigation]) window.append();
    };
    travel(MEADOW);
    Navigation.show();
    await expect.poll(() => Navigation.guide.grid).toBeDefined();
    const canvas = Navigation.query('canvas');
    const { left, top } = canvas.getBoundingClientRect();
    canvas.dispatchEvent(new MouseEvent('click', { clientX: left + 140, clientY: top + 115 }));
    expect(Navigation.guide.target?.displayName).toBe('Map Click');
    travel('new_zone03.gat');
    expect(Navigation.guide.target).toBeUndefined();

    Navigation.searchFor('miller');
    Navigation.query('.result').click();
    for (let i = 0; i < 20; i++) travel(i % 2 ? 'new_zone03.gat' : MEADOW);
    await expect.poll(() => Navigation.guide.walkTarget).toEqual({ map: 'new_zone03', x: 24, y: 37 });
    const ended = vi.spyOn(Renderer, 'stop');
    UIManager.removeComponents();
    expect(started.size).toBeGreaterThan(0);
    expect(new Set(stopped.mock.contexts)).toEqual(started);
    expect(ended.mock.calls.flat()).toContain(Navigation.renderCanvas);
});

test('the world map marks the player and the party, and leads to a search', async () => {
    mapState.currentMap = MEADOW;
    const marked = (mark: string) => WorldMap.queryAll(mark).map(({ dataset }) => dataset.map);
    const groupInfo = [
        { AID: 5, characterName: 'Hazel', role: 0, state: 0, mapName: 'new_zone03.GAT' },
        { AID: 6, characterName: 'Wren', role: 1, state: 1, mapName: MEADOW },
    ];
    party.setParty('Larks', groupInfo);
    WorldMap.toggle();
    await expect.poll(() => [marked('.current'), marked('.members')]).toEqual([['new_zone01'], ['new_zone03']]);
    WorldMap.query('.levels').click();
    fire(WorldMap.query('.members'), 'pointerover');
    await takeShot('npc-world');
    WorldMap.query('.members').click();
    expect(texts(Navigation.queryAll('.result-name'))).toEqual(['Old Orchard', 'Old Orchard Gardener']);
    Navigation.query('.result').click();
    expect(Navigation.guide.target).toMatchObject({ map: 'new_zone03', x: 24, y: 33 });
    party.removePartyMember(5, 'Hazel');
    expect(marked('.members')).toEqual([]);
    // The navigation lies on top of the world map, and closes first.
    for (const _ of [Navigation, WorldMap]) press(KeyState.ESCAPE);
    // The map's picture must be removed. Otherwise it would be shown again with an address that the cache has released.
    expect([WorldMap.query('.map-area').childElementCount, WorldMap.isShown]).toEqual([0, false]);
});

test('a target without a route is reported, and leaves neither the old name nor the old path', async () => {
    const isBlinking = () => Navigation.query('.target-coordinates').classList.contains('blinking');
    const shown = () => texts(Navigation.queryAll('.location-title, .target-coordinates'));
    mapState.currentMap = MEADOW;
    Navigation.append();
    Navigation.setNaviInfo('new_zone01,44,40', 'Well');
    await expect.poll(() => [Navigation.guide.path.length > 0, ...shown()]).toEqual([true, '[Well]', '44,40']);
    // Two targets without a route: an unknown map, and a place without any free cell nearby.
    for (const [place, cell] of [
        ['nowhere,1,2', '1,2'],
        ['new_zone01,0,0', '0,0'],
    ]) {
        Navigation.setNaviInfo(place, 'Nowhere');
        expect([...shown(), isBlinking()]).toEqual(['[new_zone01]', `${cell} (no path found)`, false]);
        expect([Navigation.guide.path, Navigation.guide.walkTarget]).toEqual([[], undefined]);
    }
});

test('a banner greets once for each change of map', async () => {
    const enter = (map: string) => {
        MapName.setMap(map);
        MapName.append();
        return MapName.isShown;
    };
    expect([MEADOW, MEADOW, 'nowhere.gat', MEADOW].map(enter)).toEqual([true, false, false, true]);
    stay.pass(4000);
    enter('new_zone03.gat');
    stay.pass(4000);
    expect(MapName.query('.maintitle').textContent).toBe('Old Orchard');
    await expect.poll(() => getComputedStyle(MapName._host!).opacity, { timeout: 10_000 }).toBe('1');
    await takeShot('npc-banner');
    stay.pass(2001);
    expect(MapName.isShown).toBe(false);
});

test('emotions go into the chat or a macro, and macros are sent by their keys', async () => {
    await setScreen(640, 360);
    ChatBox.append();
    Emoticons.show();
    await expect.poll(() => Emoticons.queryAll('canvas').length).toBe(30);
    const icon = Emoticons.query('canvas[title="/lv"]');
    fire(icon, 'dblclick');
    ShortCuts.show();
    const field = ShortCuts.query<HTMLInputElement>('[name="macro_2"]');
    fire(field, 'mousedown');
    fire(icon, 'mousedown');
    await takeShot('npc-macros');
    press(KeyState.ESCAPE);
    for (const cmd of ['EXECUTE_MACRO_1', 'EXECUTE_MACRO_2', 'EXECUTE_FLAG_2']) ShortCuts.onShortCut({ cmd });
    expect(stay.sent(CZ.REQ_EMOTION).map(({ type }) => type)).toEqual([3, 3, 35]);
    expect(ShortCuts.isShown).toBe(true);
});

test('a pet evolves into the chosen form, when the first stack suffices', async () => {
    const pet = (job: number, PetString: string) => ({ PetJobID: job, PetEggID: 9000 + job, PetString });
    const Evolution = { 9002: [{ MaterialID: 512, Amount: 5 }], 9003: [{ MaterialID: 512, Amount: 4 }] };
    Object.assign(LoadedTables.PetInfoTable, {
        1: { ...pet(1, 'Sprout'), Evolution },
        2: pet(2, 'Bush'),
        3: pet(3, 'Tree'),
    });
    bag.setItems([4, 3].map((count, index) => ({ index: index + 2, ITID: 512, type: 0, count, IsIdentified: 1 })));
    const evolve = () => PetEvolution.query('.evolve').click();
    PetEvolution.append();
    evolve();
    PetEvolution.SetInfo(1);
    evolve();
    expect([stay.requests, stay.texts]).toEqual([[], ['You lack some of the materials.']]);
    PetEvolution.SetInfo(1, 9003);
    await takeShot('npc-evolution');
    evolve();
    stay.receive(ZC.PET_EVOLUTION_RESULT, { result: 6 });
    expect([stay.requests, PetEvolution.isShown]).toMatchObject([[{ evolutionPetEggITID: 9003 }], false]);
});
