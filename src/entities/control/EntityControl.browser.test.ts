import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { describeRequest } from '../../../tools/testing/packetFixtures';
import { AIDriver } from '../../ai/AIDriver';
import { openEntityMenu } from '../../controls/map/openEntityMenu';
import { Client } from '../../core/files/Client';
import { KeyState } from '../../core/input/KeyState';
import { MouseState } from '../../core/input/MouseState';
import { PACKETVER } from '../../core/state/PACKETVER';
import { Session } from '../../core/state/Session';
import { getMessage } from '../../db/lookups/messages';
import { NetworkManager } from '../../network/NetworkManager';
import { chatLog } from '../../player/chat/chatLog';
import { homunculus, pet } from '../../player/company/companions';
import { guild } from '../../player/company/guild';
import { party } from '../../player/company/party';
import { Camera } from '../../renderer/camera/Camera';
import { Cursor } from '../../renderer/cursor/Cursor';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import { ContextMenu } from '../../ui/boxes/ContextMenu/ContextMenu';
import { InputBox } from '../../ui/boxes/InputBox/InputBox';
import { UIManager } from '../../ui/window/UIManager';
import { WindowLinks } from '../../ui/window/WindowLinks';
import { Entity } from '../Entity';
import { EntityLinks } from '../EntityLinks';
import { EntityManager } from '../EntityManager';
import { EntityRoomSign } from '../overlays/EntityRoomSign';

const { TYPE_PC, TYPE_MOB, TYPE_NPC, TYPE_ITEM, TYPE_WARP, TYPE_MERC, TYPE_HOM, TYPE_PET } = Entity;
const OWN_GUILD = 4;
const session = structuredClone({ ...Session, Entity: undefined });
let sent: unknown[] = [];
let player: Entity;

function place(objecttype: number, x: number, y = 10, GID = 50): Entity {
    const entity = Object.assign(new Entity(), { objecttype, GID });
    entity.position[0] = x;
    entity.position[1] = y;
    return EntityManager.add(entity);
}

beforeEach(() => {
    EntityLinks.openEntityMenu = openEntityMenu;
    sent = [];
    PACKETVER.value = 20_180_620;
    vi.spyOn(Client, 'loadFile').mockImplementation((_name, onload) => {
        onload?.({} as never);
        return undefined;
    });
    vi.spyOn(NetworkManager, 'sendPacket').mockImplementation((packet) => void sent.push(describeRequest(packet)));
    WalkGrid.init({ width: 40, height: 40, cells: new Float32Array(40 * 40 * 5).fill(WalkGrid.TYPE.WALKABLE) });
    player = place(TYPE_PC, 10, 10, 1);
    Object.assign(player, { attack_range: 1, GUID: OWN_GUILD });
    Object.assign(Session, { Entity: player });
});

afterEach(() => {
    vi.restoreAllMocks();
    EntityManager.setFocusEntity(null);
    EntityManager.free();
    UIManager.removeComponents();
    EntityLinks.isDialogOpen = undefined;
    UIManager.components.delete('NpcBox');
    Object.assign(Session, session);
    Camera.action.active = KeyState.SHIFT = false;
    party.clear();
    localStorage.clear();
});

test.each([
    { x: 12, y: 10, requests: [['ITEM_PICKUP', { ITAID: 50 }]], isKept: false },
    { x: 12.5, y: 10, requests: [['REQUEST_MOVE', { dest: [13, 11] }]], isKept: true },
])('an item at $x is picked up, after a walk when it is far', ({ x, y, requests, isKept }) => {
    Object.assign(MouseState.world, { x: 13, y: 11 });
    expect(place(TYPE_ITEM, x, y).onMouseDown()).toBe(true);
    expect([sent, Boolean(Session.moveAction)]).toEqual([requests, isKept]);
});

const TURN = { headDir: 2, dir: 7 };

test.each([
    {
        name: 'in reach',
        x: 12,
        date: 20_180_306,
        requests: [
            ['CHANGE_DIRECTION', TURN],
            ['REQUEST_ACT', { action: 7, targetGID: 50 }],
        ],
        isKept: false,
    },
    {
        name: 'farther off',
        x: 15,
        date: 20_180_307,
        requests: [
            ['CHANGE_DIRECTION', TURN],
            ['REQUEST_MOVE', { dest: [13, 10] }],
        ],
        isKept: true,
    },
])('a monster $name is attacked', ({ x, date, requests, isKept }) => {
    PACKETVER.value = date;
    const monster = place(TYPE_MOB, x);
    expect(monster.onFocus()).toBe(true);
    expect([sent, Boolean(Session.moveAction)]).toEqual([requests, isKept]);
    expect(monster.attachments.get('lockon')).not.toBeNull();

    EntityManager.setFocusEntity(monster);
    monster.onFocusEnd();
    EntityManager.setFocusEntity(null);
    monster.onFocusEnd();
    expect(monster.attachments.get('lockon')).toBeNull();
    expect(sent.slice(2)).toEqual([['CANCEL_LOCKON', {}]]);
});

test('a player who carries too much is told so and does not attack', () => {
    const told: string[] = [];
    onTestFinished(chatLog.onLine(({ text }) => told.push(text)));
    player.isOverWeight = true;
    expect(place(TYPE_MOB, 12).onFocus()).toBe(true);
    expect([told, sent]).toEqual([[getMessage(243)], []]);
});

test('a click on a warp walks into it', () => {
    place(TYPE_WARP, 14).onMouseDown();
    place(TYPE_WARP, 11, 10, 51).onMouseDown();
    expect(sent).toEqual([
        ['REQUEST_MOVE', { dest: [13, 10] }],
        ['REQUEST_MOVE', { dest: [11, 10] }],
    ]);
});

test('an NPC is talked to, but not while its dialog is open', () => {
    const npc = place(TYPE_NPC, 14);
    npc.onMouseDown();
    expect(sent).toEqual([
        ['CONTACTNPC', { NAID: 50, type: 1 }],
        ['CHANGE_DIRECTION', TURN],
    ]);

    EntityLinks.isDialogOpen = () => true;
    const setType = vi.spyOn(Cursor, 'setType');
    npc.display.load = npc.display.TYPE.LOADING;
    npc.onMouseOver();
    expect([npc.onMouseDown(), sent.length, setType.mock.calls]).toEqual([true, 2, []]);
});

test('the name is asked for once, and never that of a warp', () => {
    const setType = vi.spyOn(Cursor, 'setType');
    place(TYPE_WARP, 14, 10, 51).onMouseOver();
    expect([sent, setType.mock.lastCall?.[0]]).toEqual([[], Cursor.ACTION.WARP]);

    const monster = place(TYPE_MOB, 12);
    const { display } = monster;
    monster.onMouseOver();
    monster.onMouseOver();
    expect([sent, display.display]).toEqual([[['REQNAME', { AID: 50 }]], false]);
    display.load = display.TYPE.COMPLETE;
    monster.onMouseOver();
    expect([sent.length, display.display]).toEqual([1, true]);
    monster.onMouseOut();
    expect(display.display).toBe(false);
});

test.each([
    { map: 'a peaceful map', state: {}, isTarget: [false, false, false] },
    { map: 'a PvP map', state: { isPVP: true }, isTarget: [true, true, false] },
    { map: 'a GvG map', state: { isGVG: true }, isTarget: [true, true, false] },
])('on $map a stranger, one without a guild and a friend can be attacked: $isTarget', ({ state, isTarget }) => {
    Object.assign(Session, { mapState: { ...Session.mapState, ...state } });
    party.addPartyMember({ AID: 62, characterName: 'Ann', mapName: '', role: 1, state: 0 });
    const others = [OWN_GUILD + 1, 0, OWN_GUILD].map((GUID, i) => {
        const other = place(TYPE_PC, 12, 10, 60 + i);
        other.GUID = GUID;
        return other;
    });
    others[2].display.name = 'Ann';
    expect(others.map((other) => other.canAttackEntity())).toEqual(isTarget);
    expect(others.map((other) => other.onFocus())).toEqual(isTarget);
    expect(player.canAttackEntity()).toBe(false);
    KeyState.SHIFT = true;
    expect([others[2].onFocus(), place(TYPE_MERC, 12, 10, 70).onFocus()]).toEqual([true, false]);
});

test('a sign leads into the shop or, with its password, into the chat room', () => {
    const owner = place(TYPE_PC, 12);
    const enter = (type: number) => {
        Object.assign(owner.room, { type, id: 9 });
        owner.onRoomEnter();
    };
    enter(EntityRoomSign.Type.SELL_SHOP);
    enter(EntityRoomSign.Type.BUY_SHOP);
    enter(EntityRoomSign.Type.PRIVATE_CHAT);
    InputBox.onSubmitRequest('secret');
    expect(sent).toEqual([
        ['REQ_CLICK_TO_BUYING_STORE', { makerAID: 9 }],
        ['REQ_BUY_FROMMC', { AID: 9 }],
        ['REQ_ENTER_ROOM', { roomID: 9, passwd: 'secret' }],
    ]);
    expect(InputBox.isShown).toBe(false);
});

const listEntries = () =>
    ContextMenu.isShown ? [...(ContextMenu.getRoot()?.querySelectorAll('.entry') ?? [])].map((e) => e.textContent) : [];

test("the player's own companion has a menu with its commands, and another player's pet has none", () => {
    homunculus.arrive(50);
    pet.arrive(60);
    const fighter = place(TYPE_HOM, 12);
    WindowLinks.aiDriver = AIDriver;
    AIDriver.HOM_AGGRESSIVE = true;
    fighter.onContextMenu();
    expect(listEntries()).toEqual(['View Status', 'Feed', 'Stand By']);
    AIDriver.HOM_AGGRESSIVE = false;
    fighter.onContextMenu();
    expect(listEntries()).toEqual(['View Status', 'Feed', 'Assist']);
    ContextMenu.remove();
    place(TYPE_PET, 12, 10, 61).onContextMenu();
    player.onContextMenu();
    expect(listEntries()).toEqual([]);
});

test('the menu of another player follows guild, friendship and party', () => {
    const messages = {
        stranger: [1360, 87, 360, 358],
        officer: [1360, 87, 382, 360, 358, 88],
        master: [1360, 87, 399, 403, 360, 358],
    };
    const other = place(TYPE_PC, 12);
    const list = () => {
        other.onContextMenu();
        return listEntries().map((text) => Number(text?.replace('NO MSG ', '')));
    };
    expect(list()).toEqual(messages.stranger);
    guild.setStanding({ right: 1, isMaster: false });
    party.addPartyMember({ AID: Session.AID, characterName: 'Rowan', mapName: '', role: 0, state: 0 });
    expect(list()).toEqual(messages.officer);
    guild.setStanding({ right: 1, isMaster: true });
    party.clear();
    other.GUID = OWN_GUILD + 1;
    expect(list()).toEqual(messages.master);
});
