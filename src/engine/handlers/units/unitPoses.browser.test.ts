import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { clock } from '../../../core/clock';
import { Client } from '../../../core/files/Client';
import { MouseState } from '../../../core/input/MouseState';
import { Session } from '../../../core/state/Session';
import { JOBID } from '../../../db/tables/jobs/JOBID';
import { EFST_IDs } from '../../../db/tables/skills/EFST_IDs';
import { SKID } from '../../../db/tables/skills/SKID';
import { lockOn } from '../../../entities/control/lockOn';
import { frameIndex } from '../../../entities/drawing/frameIndex';
import { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import type { ActionTable } from '../../../entities/entityTypes';
import { StateConsts } from '../../../entities/look/StateConsts';
import { PACKET } from '../../../network/packets/PACKET';
import { Renderer } from '../../../renderer/frame/Renderer';
import { onWalkEnd } from '../../map/walkRequests';
import { MapMainHandlers } from '../player/MapMainHandlers';
import { SkillHandlers } from '../skills/SkillHandlers';
import { skillRequests } from '../skills/skillRequests';
import { EntityHandlers } from './EntityHandlers';

const { CZ, ZC } = PACKET;
const { STONE, FREEZE } = StateConsts.BodyState;
const stay = useHandlers([EntityHandlers, MapMainHandlers, SkillHandlers]);
const OTHER = 77;
const MONSTER = 88;
const FRAME_MS = 20;
/** What a damaged packet may say of an attack. */
const ENDLESS = { attackMT: 0x7fffffff, attackedMT: 0x7fffffff, leftDamage: 5, damage: 5, count: 0x7fff };
const SHORT_ACTION = { delay: 50, animations: Array(3).fill({ layers: [], sound: -1, pos: [] }) };

beforeEach(() => {
    vi.spyOn(clock, 'now').mockImplementation(() => Renderer.tick);
    stay.player.onWalkEnd = onWalkEnd;
});
afterEach(() => vi.restoreAllMocks());

const addPlayer = (record = {}) => stay.addUnit(OTHER, { objecttype: Entity.TYPE_PC, job: 0, sex: 0, ...record });
const nameAction = ({ ACTION, action }: Entity) =>
    Object.keys(ACTION).find((name) => ACTION[name as keyof ActionTable] === action);
const cellOf = ({ position }: Entity) => [Math.round(position[0]), Math.round(position[1])];

/** Runs the parts of a frame that move units and start due actions. */
function play(ms: number, ...units: Entity[]): void {
    for (let passed = 0; passed < ms; passed += FRAME_MS) {
        stay.pass(FRAME_MS);
        for (const unit of units) {
            unit.walkProcess();
            frameIndex(unit, SHORT_ACTION, 'body', clock.now() - unit.animation.tick);
            const { save, delay } = unit.animation;
            if (save && delay < clock.now()) unit.setAction(save);
        }
    }
}

/** Sends the server's answer to the last walk request. */
function answerWalk(): void {
    const dest = stay.sent(CZ.REQUEST_MOVE2).at(-1)?.dest ?? [0, 0];
    stay.receive(ZC.NOTIFY_PLAYERMOVE, { MoveData: [...cellOf(stay.player), ...dest, 8, 8] });
}

const strike = (targetGID: number, attackedMT = 300) =>
    stay.receive(ZC.NOTIFY_ACT3, { GID: MONSTER, targetGID, attackMT: FRAME_MS, attackedMT, damage: 5 });
const setStatus = (AID: number, name: keyof typeof EFST_IDs, state: number) =>
    stay.receive(ZC.MSG_STATE_CHANGE, { AID, index: EFST_IDs[name], state });
const STANCES = ['TRUESIGHT', 'STORMKICK_READY', 'DODGE_READY', 'TRICKDEAD', 'SUHIDE', 'SU_STOOP'] as const;

describe('a walk', () => {
    test.each([
        ['the player', () => stay.player],
        ['another player', () => addPlayer({ PosDir: [20, 20, 0] })],
        ['a monster', () => stay.addUnit(OTHER, { PosDir: [20, 20, 0] })],
    ])('of %s goes on after each of many blows', (_, find) => {
        stay.addUnit(MONSTER);
        const walker = find();
        const GID = Number(walker.GID);
        stay.receive(ZC.NOTIFY_MOVE, { GID, MoveData: [20, 20, 28, 20, 8, 8] });
        const seen = Array.from({ length: 12 }, () => {
            strike(GID);
            play(2 * FRAME_MS, walker);
            const action = nameAction(walker);
            play(160, walker);
            return action;
        });
        expect(seen).toContain('HURT');
        expect(walker.position[0]).toBeGreaterThan(22);
        play(2000, walker);
        expect([cellOf(walker), nameAction(walker)]).toEqual([[28, 20], 'IDLE']);
    });

    test('goes on little by little under blows in every frame', () => {
        stay.addUnit(MONSTER);
        stay.receive(ZC.NOTIFY_PLAYERMOVE, { MoveData: [20, 20, 21, 20, 8, 8] });
        for (let blow = 0; blow < 300; blow++) {
            strike(Session.AID);
            play(FRAME_MS, stay.player);
        }
        expect(cellOf(stay.player)).toEqual([21, 20]);
    });

    test('goes on soon, however long a blow is said to be felt', () => {
        stay.addUnit(MONSTER);
        strike(Session.AID, 0x7fffffff);
        play(100, stay.player);
        stay.receive(ZC.NOTIFY_PLAYERMOVE, { MoveData: [20, 20, 22, 20, 8, 8] });
        strike(Session.AID, 0x7fffffff);
        play(6000, stay.player);
        expect(cellOf(stay.player)).toEqual([22, 20]);
    });

    test.each([
        ['a blow to one who stoops at rest', () => setStatus(OTHER, 'SU_STOOP', 1), [300], 'SKILL'],
        ['a long blow and a short one', () => {}, [1200, 100], 'IDLE'],
    ] as const)('goes on after %s', (_, prepare, blows, rest) => {
        stay.addUnit(MONSTER);
        const unit = addPlayer();
        prepare();
        stay.receive(ZC.NOTIFY_MOVE, { GID: OTHER, MoveData: [20, 20, 24, 20, 8, 8] });
        for (const attackedMT of blows) {
            play(100, unit);
            strike(OTHER, attackedMT);
        }
        play(3000, unit);
        expect([cellOf(unit), nameAction(unit)]).toEqual([[24, 20], rest]);
    });

    test('that a blow holds up still ends in the attack that it was for', () => {
        const { player } = stay;
        const monster = stay.addUnit(MONSTER, { PosDir: [28, 20, 0] });
        lockOn(monster);
        answerWalk();
        play(400, player);
        strike(Session.AID);
        play(2000, player);
        expect(stay.sent(CZ.REQUEST_ACT2)).toMatchObject([{ targetGID: MONSTER, action: 7 }]);
    });

    test('that the server stops during a blow is over', () => {
        stay.addUnit(MONSTER);
        const walker = addPlayer();
        stay.receive(ZC.NOTIFY_MOVE, { GID: OTHER, MoveData: [22, 20, 28, 20, 8, 8] });
        play(100, walker);
        strike(OTHER);
        play(FRAME_MS, walker);
        stay.receive(ZC.STOPMOVE, { AID: OTHER, xPos: 23, yPos: 20 });
        play(1000, walker);
        expect([cellOf(walker), walker.walk.total, nameAction(walker)]).toEqual([[23, 20], 0, 'READYFIGHT']);
    });

    test('ends in the action that it was for, and not in one that was chosen during its last steps', () => {
        const { player } = stay;
        const loot = stay.addUnit(5, { objecttype: Entity.TYPE_ITEM, PosDir: [28, 20, 0] });
        Object.assign(MouseState.world, { x: 28, y: 20 });
        stay.receive(ZC.NOTIFY_PLAYERMOVE, { MoveData: [20, 20, 22, 20, 8, 8] });
        play(200, player);
        loot.onMouseDown();
        // The current walk ends before the server has answered.
        play(500, player);
        expect([cellOf(player), stay.sent(CZ.ITEM_PICKUP2)]).toEqual([[22, 20], []]);
        answerWalk();
        play(1500, player);
        expect(stay.sent(CZ.ITEM_PICKUP2)).toMatchObject([{ ITAID: 5 }]);
    });

    test("of a companion ends in the skill that it was for, while the player's walk ends at the loot", () => {
        const { player } = stay;
        Session.homunId = 6;
        const homunculus = stay.addUnit(6, { objecttype: Entity.TYPE_HOM, attack_range: 1, PosDir: [20, 22, 0] });
        stay.addUnit(MONSTER, { PosDir: [30, 22, 0] });
        const loot = stay.addUnit(5, { objecttype: Entity.TYPE_ITEM, PosDir: [24, 20, 0] });
        Object.assign(MouseState.world, { x: 24, y: 20 });
        // The homunculus is still following its owner when the skill is used.
        stay.receive(ZC.NOTIFY_MOVE, { GID: 6, MoveData: [20, 22, 21, 22, 8, 8] });
        loot.onMouseDown();
        skillRequests.useOnTarget(SKID.HOMUN_BEGIN, 1, MONSTER);
        const [{ dest }] = stay.sent(CZ.REQUEST_MOVENPC);
        play(300, homunculus);
        answerWalk();
        play(1000, player);
        expect([stay.sent(CZ.ITEM_PICKUP2).length, stay.sent(CZ.USE_SKILL2).length]).toEqual([1, 0]);
        stay.receive(ZC.NOTIFY_MOVE, { GID: 6, MoveData: [21, 22, ...dest, 8, 8] });
        play(3000, homunculus);
        expect(stay.sent(CZ.USE_SKILL2)).toMatchObject([{ SKID: SKID.HOMUN_BEGIN, targetID: MONSTER }]);
        Session.homunId = 0;
    });
});

test.each([
    ['the player', () => stay.player],
    ['another player', () => addPlayer()],
])('%s lies dead until it is revived, whatever comes', (_, find) => {
    stay.addUnit(MONSTER);
    const unit = find();
    const GID = Number(unit.GID);
    for (const name of STANCES) setStatus(GID, name, 1);
    strike(GID);
    stay.receive(ZC.NOTIFY_VANISH, { GID, type: Entity.VT.DEAD });
    const cell = cellOf(unit);
    const packets = [
        ...STANCES.map((name) => () => setStatus(GID, name, 0)),
        () => stay.receive(ZC.NOTIFY_ACT3, { GID, targetGID: MONSTER, attackMT: 300 }),
        () => stay.receive(ZC.NOTIFY_ACT3, { GID, action: 3 }),
        () => stay.receive(ZC.USESKILL_ACK2, { AID: GID, SKID: SKID.MG_FIREBOLT, delayTime: 100 }),
        () => stay.receive(ZC.DISPEL, { AID: GID }),
        () => stay.receive(ZC.BLADESTOP, { srcAID: GID, destAID: MONSTER }),
        () => stay.receive(ZC.STATE_CHANGE3, { AID: GID, bodyState: FREEZE }),
        () => stay.receive(ZC.STATE_CHANGE3, { AID: GID }),
        () => stay.receive(ZC.NOTIFY_MOVE, { GID, MoveData: [...cell, 30, 20, 8, 8] }),
    ];
    const seen = packets.map((send) => {
        send();
        play(400, unit);
        return [unit.isDead(), nameAction(unit), ...cellOf(unit)];
    });
    expect(seen).toEqual(packets.map(() => [true, 'DIE', ...cell]));
    stay.receive(ZC.RESURRECTION, { AID: GID });
    play(3000, unit);
    expect([unit.isDead(), nameAction(unit)]).toEqual([false, 'IDLE']);
});

test.each([
    ['a blow', () => stay.receive(ZC.NOTIFY_ACT3, { targetGID: OTHER, GID: MONSTER, ...ENDLESS })],
    ['a skill', () => stay.receive(ZC.NOTIFY_SKILL2, { targetID: OTHER, SKID: SKID.MG_SOULSTRIKE, ...ENDLESS })],
])('a killed monster soon falls, however long the hits of %s are said to last', (_, hit) => {
    stay.addUnit(MONSTER);
    const unit = stay.addUnit(OTHER);
    hit();
    stay.receive(ZC.NOTIFY_VANISH, { GID: OTHER, type: Entity.VT.DEAD });
    play(30_000, unit);
    expect(nameAction(unit)).toBe('DIE');
});

test.each([
    ['a death', () => stay.receive(ZC.NOTIFY_VANISH, { GID: Session.AID, type: Entity.VT.DEAD })],
    ['a change of map', () => EntityManager.free()],
])('%s ends a cast', (_, leave) => {
    const { player } = stay;
    stay.receive(ZC.USESKILL_ACK2, { AID: Session.AID, SKID: SKID.MG_FIREBOLT, delayTime: 5000 });
    leave();
    expect(player.cast.display).toBe(false);
    player.set({ GID: Session.AID, PosDir: [20, 20, 0] });
    play(100, player);
    expect([nameAction(player), player.animation.play]).toEqual(['IDLE', true]);
});

test.each([STONE, FREEZE])(
    'a player who is revived with the body state %i gets up, and keeps still until the state ends',
    (bodyState) => {
        const unit = addPlayer();
        const look = () => [unit.isDead(), unit.animation.play];
        stay.receive(ZC.STATE_CHANGE3, { AID: OTHER, bodyState });
        stay.receive(ZC.NOTIFY_VANISH, { GID: OTHER, type: Entity.VT.DEAD });
        play(100, unit);
        stay.receive(ZC.RESURRECTION, { AID: OTHER });
        play(400, unit);
        const raised = look();
        stay.receive(ZC.STATE_CHANGE3, { AID: OTHER });
        play(400, unit);
        expect([raised, look()]).toEqual([
            [false, false],
            [false, true],
        ]);
    },
);

describe('the pose from before comes back after', () => {
    const WALK = { MoveData: [22, 20, 30, 20, 8, 8] };
    test.each(STANCES)('%s', (name) => {
        const unit = addPlayer();
        const end = () => {
            setStatus(OTHER, name, 0);
            play(FRAME_MS, unit);
            return [nameAction(unit), unit.animation.play];
        };
        setStatus(OTHER, name, 1);
        const standing = end();
        stay.receive(ZC.NOTIFY_MOVE, { GID: OTHER, ...WALK });
        const walking = end();
        stay.receive(ZC.NOTIFY_ACT3, { GID: OTHER, action: 2 });
        expect([standing, walking, end()]).toEqual([
            ['IDLE', true],
            ['WALK', true],
            ['SIT', true],
        ]);
    });

    const cast = () => stay.receive(ZC.USESKILL_ACK2, { AID: OTHER, SKID: SKID.MG_FIREBOLT, delayTime: 1000 });
    const dash = () => stay.receive(ZC.FASTMOVE, { AID: OTHER, targetXpos: 39, targetYpos: 20 });
    const stop = () => stay.receive(ZC.STOPMOVE, { AID: OTHER, xPos: 25, yPos: 20 });
    const jump = () => stay.receive(ZC.HIGHJUMP, { AID: OTHER, xPos: 25, yPos: 20 });
    const walk = () => stay.receive(ZC.NOTIFY_MOVE, { GID: OTHER, ...WALK });
    const act = (action: number) => stay.receive(ZC.NOTIFY_ACT3, { GID: OTHER, action });
    const [pickUp, sitDown] = [() => act(1), () => act(2)];
    const rest = () => play(2000, EntityManager.get(OTHER) as Entity);
    test.each([
        ['picking up two things', [pickUp, pickUp, rest], 'IDLE'],
        ['picking up two things while sitting', [sitDown, pickUp, pickUp, rest], 'SIT'],
        ['a broken cast', [cast, () => stay.receive(ZC.DISPEL, { AID: OTHER })], 'IDLE'],
        ['a cast of which nothing comes', [cast, () => play(1600, EntityManager.get(OTHER) as Entity)], 'READYFIGHT'],
        ['a dash that is stopped', [dash, stop], 'IDLE'],
        ['a dash from which the server has it walk', [dash, walk], 'WALK'],
        ['a walk that a jump cuts short', [walk, jump], 'IDLE'],
        [
            'a held blow',
            [
                () => stay.receive(ZC.USE_SKILL, { srcAID: OTHER, SKID: SKID.MO_INVESTIGATE }),
                () => play(1100, EntityManager.get(OTHER) as Entity),
            ],
            'READYFIGHT',
        ],
    ] as const)('%s', (_, steps, action) => {
        const unit = addPlayer({ job: JOBID.MONK });
        for (const step of steps) {
            step();
            play(FRAME_MS, unit);
        }
        expect([nameAction(unit), unit.animation.play]).toEqual([action, true]);
    });

    test.each([
        ['stoops', () => setStatus(OTHER, 'SU_STOOP', 1), { length: 3, play: true }],
        ['casts', cast, { length: false, play: false }],
    ])('a blow hits a player who %s', (_, begin, animation) => {
        stay.addUnit(MONSTER);
        const unit = addPlayer();
        begin();
        strike(OTHER);
        play(2 * FRAME_MS, unit);
        expect(nameAction(unit)).toBe('HURT');
        play(500, unit);
        expect([nameAction(unit), unit.animation]).toEqual(['SKILL', expect.objectContaining(animation)]);
        play(1500, unit);
        stay.receive(ZC.USE_SKILL, { srcAID: OTHER, SKID: SKID.TF_BACKSLIDING });
        expect(nameAction(unit)).toBe(animation.play ? 'SKILL' : 'READYFIGHT');
    });
});

test.each([
    [STONE, { state: 0 }, 'IDLE'],
    [STONE, { state: 2 }, 'SIT'],
    [FREEZE, { state: 0 }, 'FREEZE2'],
])('a unit that enters with the body state %i and %o keeps still until it ends', (bodyState, fields, action) => {
    stay.addUnit(MONSTER);
    const enter = () => stay.receive(ZC.NOTIFY_STANDENTRY11, { GID: OTHER, PosDir: [22, 20, 0], bodyState, ...fields });
    enter();
    const unit = EntityManager.get(OTHER) as Entity;
    const look = () => [nameAction(unit), unit.animation.play, ...cellOf(unit)];
    const seen = [
        enter,
        () => strike(OTHER),
        () => stay.receive(ZC.NOTIFY_ACT3, { GID: OTHER, targetGID: MONSTER }),
        () => stay.receive(ZC.NOTIFY_MOVE, { GID: OTHER, MoveData: [22, 20, 24, 20, 8, 8] }),
    ].map((send) => {
        send();
        play(400, unit);
        return look();
    });
    expect(seen).toEqual(Array(4).fill([action, false, 22, 20]));
    stay.receive(ZC.STATE_CHANGE3, { AID: OTHER });
    play(1000, unit);
    expect(look()).toEqual(['IDLE', true, 24, 20]);
});

test("a player in a monster's shape moves like one, and wears nothing over it", () => {
    // Every file counts as loaded, because the sample game lacks those that are needed here.
    vi.spyOn(Client, 'loadFile').mockImplementation((_name, onLoad) => void onLoad?.({} as never));
    stay.addUnit(MONSTER);
    const unit = addPlayer({ sex: 1, weapon: 1, shield: 1 });
    const wears = () => [unit.files.weapon.spr, unit.files.shield.spr].map(Boolean);
    expect(wears()).toEqual([true, true]);
    const change = (state: number) =>
        stay.receive(ZC.MSG_STATE_CHANGE2, { AID: OTHER, index: EFST_IDs.MONSTER_TRANSFORM, state, val: [1002] });
    change(1);
    expect(wears()).toEqual([false, false]);
    strike(OTHER);
    play(FRAME_MS, unit);
    expect(unit.action).toBe(3);
    play(1000, unit);
    expect([unit.isDead(), unit.action]).toEqual([false, 0]);
    change(0);
    expect(wears()).toEqual([true, true]);
    strike(OTHER);
    play(FRAME_MS, unit);
    expect(unit.action).toBe(6);
});

test("a pose that began in a monster's shape has the right action once the shape ends", () => {
    vi.spyOn(Client, 'loadFile').mockImplementation((_name, onLoad) => void onLoad?.({} as never));
    const unit = addPlayer({ sex: 1 });
    const change = (state: number) =>
        stay.receive(ZC.MSG_STATE_CHANGE2, { AID: OTHER, index: EFST_IDs.MONSTER_TRANSFORM, state, val: [1002] });
    change(1);
    setStatus(OTHER, 'SUHIDE', 1);
    change(0);
    expect(nameAction(unit)).toBe('SKILL');
});
