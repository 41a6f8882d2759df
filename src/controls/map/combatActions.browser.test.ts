import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { describeRequest } from '../../../tools/testing/packetFixtures';
import { Session } from '../../core/state/Session';
import { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { NetworkManager } from '../../network/NetworkManager';
import { chatLog } from '../../player/chat/chatLog';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import { toggleAutoFollow } from './autoFollow';
import { attackFocusedTarget, pickUpNearestItem, talkToNearestNpc } from './combatActions';
import { focusNearestMonster, toggleAutoTargeting, toggleTouchTargeting } from './touchTargeting';

const { TYPE_PC, TYPE_MOB, TYPE_NPC, TYPE_ITEM } = Entity;
const session = structuredClone({ ...Session, Entity: undefined });
let sent: unknown[] = [];

function place(objecttype: number, x: number, y = 10, GID = 50): Entity {
    const entity = Object.assign(new Entity(), { objecttype, GID });
    entity.position[0] = x;
    entity.position[1] = y;
    // The entity's own reaction to being selected isn't tested here.
    vi.spyOn(entity, 'onFocus').mockReturnValue(true);
    vi.spyOn(entity, 'onFocusEnd').mockReturnValue(undefined);
    return EntityManager.add(entity);
}

function takeSent(): unknown[] {
    return sent.splice(0);
}

const getFocusId = () => EntityManager.getFocusEntity()?.GID;

beforeEach(() => {
    vi.useFakeTimers();
    sent = [];
    vi.spyOn(NetworkManager, 'sendPacket').mockImplementation((request) => void sent.push(describeRequest(request)));
    WalkGrid.init({ width: 40, height: 40, cells: new Float32Array(40 * 40 * 5).fill(WalkGrid.TYPE.WALKABLE) });
    const player = Object.assign(place(TYPE_PC, 10, 10, 1), { attack_range: 1 });
    Object.assign(Session, { Entity: player, Playing: true });
});

afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
    EntityManager.setFocusEntity(null);
    EntityManager.free();
    TickTimers.free();
    TickTimers.process(0);
    Object.assign(Session, session);
});

test('a monster in reach is attacked at once, a farther one after the walk', () => {
    attackFocusedTarget();
    expect([takeSent(), chatLog.lines.at(-1)?.text]).toEqual([[], 'No nearby monster targets.']);

    const monster = place(TYPE_MOB, 12);
    const attack = ['REQUEST_ACT', { action: 7, targetGID: 50 }];
    attackFocusedTarget();
    expect([takeSent(), getFocusId()]).toEqual([[attack], 50]);

    monster.position[0] = 16;
    attackFocusedTarget();
    expect([takeSent(), describeRequest(Session.moveAction ?? {})]).toEqual([
        [['REQUEST_MOVE', { dest: [14, 10] }]],
        attack,
    ]);

    monster.action = monster.ACTION.DIE;
    attackFocusedTarget();
    expect(takeSent()).toEqual([]);
});

test('automatic targeting takes the nearest monster again and again, but keeps one chosen by hand', () => {
    const chosen = place(TYPE_MOB, 18, 10, 50);
    toggleTouchTargeting();
    toggleAutoTargeting();
    place(TYPE_MOB, 14, 10, 51);
    focusNearestMonster();
    expect([getFocusId(), vi.getTimerCount()]).toEqual([51, 1]);

    EntityManager.setFocusEntity(chosen);
    Session.manualTargetGID = 50;
    vi.advanceTimersByTime(500);
    expect(getFocusId()).toBe(50);
    chosen.action = chosen.ACTION.DIE;
    vi.advanceTimersByTime(500);
    expect(getFocusId()).toBe(51);

    toggleTouchTargeting();
    vi.advanceTimersByTime(500);
    expect([Session.AutoTargeting, vi.getTimerCount()]).toEqual([false, 0]);
});

test('following walks beside the target until it is turned off or the target is gone', () => {
    toggleAutoFollow();
    expect(Session.autoFollow).toBe(false);

    const friend = place(TYPE_PC, 14);
    EntityManager.setFocusEntity(friend);
    toggleAutoFollow();
    expect(takeSent()).toEqual([['REQUEST_MOVE', { dest: [15, 9] }]]);
    friend.position[0] = 11;
    TickTimers.process(500);
    expect(takeSent()).toEqual([]);
    friend.position[0] = 20;
    TickTimers.process(1000);
    expect(takeSent()).toHaveLength(1);

    EntityManager.remove(50);
    TickTimers.process(1500);
    expect([takeSent(), Session.autoFollow]).toEqual([[], false]);
});

test('an item in reach is picked up at once, a farther one also after the walk', () => {
    const pickUp = ['ITEM_PICKUP', { ITAID: 50 }];
    const item = place(TYPE_ITEM, 12);
    pickUpNearestItem();
    expect([takeSent(), Session.moveAction]).toEqual([[pickUp], undefined]);
    item.position[0] = 13;
    pickUpNearestItem();
    expect([takeSent(), describeRequest(Session.moveAction ?? {})]).toEqual([
        [['REQUEST_MOVE', { dest: [13, 10] }], pickUp],
        pickUp,
    ]);
});

test('the nearest NPC within three cells is talked to', () => {
    place(TYPE_NPC, 13.1, 10, 50);
    talkToNearestNpc();
    expect(sent).toEqual([]);
    place(TYPE_NPC, 7, 10, 51);
    talkToNearestNpc();
    place(TYPE_NPC, 9, 10, 52);
    talkToNearestNpc();
    expect(sent).toMatchObject([
        ['CONTACTNPC', { NAID: 51 }],
        ['CONTACTNPC', { NAID: 52 }],
    ]);
});

test('without a character on the map, none of the actions does anything', () => {
    for (const type of [TYPE_MOB, TYPE_ITEM, TYPE_NPC]) place(type, 11, 10, 50 + type);
    Session.Entity = undefined;
    attackFocusedTarget();
    pickUpNearestItem();
    talkToNearestNpc();
    expect(sent).toEqual([]);
});
