import { afterEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { Client } from '../../../core/files/Client';
import { Session } from '../../../core/state/Session';
import { WeaponType } from '../../../db/tables/items/WeaponType';
import { JOBID } from '../../../db/tables/jobs/JOBID';
import { EFST_IDs } from '../../../db/tables/skills/EFST_IDs';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { SKID } from '../../../db/tables/skills/SKID';
import { Damage } from '../../../effects/damage/Damage';
import { DamageType } from '../../../effects/damage/DamageType';
import { EffectManager } from '../../../effects/EffectManager';
import type { EffectRequest } from '../../../effects/effectTypes';
import { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { StateConsts } from '../../../entities/look/StateConsts';
import { EntityRoomSign } from '../../../entities/overlays/EntityRoomSign';
import type { PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { ChatType } from '../../../player/chat/lineKinds';
import { ServiceLines } from '../../../player/chat/ServiceLines';
import { Renderer } from '../../../renderer/frame/Renderer';
import { MapScene } from '../../../scene/MapScene';
import { SkillTargetSelection } from '../../../windows/skills/SkillTargetSelection/SkillTargetSelection';
import { MapMainHandlers } from '../player/MapMainHandlers';
import { EntityHandlers } from './EntityHandlers';
import { resolveHandGear } from './handGear';
import { takeSkillPose } from './SkillActionTable';

const { ZC } = PACKET;
const { COMBO, COMBO_B, COMBO_FINAL, CRIT } = DamageType;
const stay = useHandlers([EntityHandlers, MapMainHandlers]);
const OTHER = 77;
const OUT_OF_SIGHT = 78;
const MONSTER = 88;
const PIXEL = 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA=';

afterEach(() => vi.restoreAllMocks());

const addPlayer = (record = {}) => stay.addUnit(OTHER, { objecttype: Entity.TYPE_PC, job: 0, sex: 0, ...record });
const enter = (fields: Partial<PacketOf<typeof ZC.NOTIFY_STANDENTRY11>> = {}) =>
    stay.receive(ZC.NOTIFY_STANDENTRY11, { GID: OTHER, PosDir: [22, 20, 0], ...fields });

function watchEffects(): EffectRequest[] {
    const requests: EffectRequest[] = [];
    vi.spyOn(EffectManager, 'spam').mockImplementation((request) => requests.push(request ?? {}));
    return requests;
}

/** Records each damage number as amount, unit, milliseconds from now, and type. It has to be added when it starts. */
function watchNumbers(): unknown[][] {
    const numbers: unknown[][] = [];
    const now = Renderer.tick;
    vi.spyOn(Damage, 'add').mockImplementation((amount, { GID }, tick, _weapon, type = 0) => {
        numbers.push([Math.floor(amount), GID, tick === Renderer.tick ? tick - now : 'too early or late', type]);
    });
    return numbers;
}

/** Lets all hits of an attack land. */
function landHits(): void {
    for (let ms = 0; ms < 1000; ms++) stay.pass(1);
}

describe('coming and going', () => {
    test('a second entry packet updates a known unit, and only a visible unit that is new on the map appears with a flash', () => {
        const effects = watchEffects();
        enter({ GID: Session.AID, PosDir: [5, 6, 0] });
        expect([EntityManager.get(Session.AID), stay.player.position[0]]).toEqual([stay.player, 5]);
        enter({ GID: 45, job: 45, objecttype: Entity.TYPE_NPC });
        enter({ GID: 45, job: 45, objecttype: Entity.TYPE_NPC });
        stay.receive(ZC.NOTIFY_NEWENTRY11, { GID: 1, effectState: StateConsts.EffectState.INVISIBLE });
        stay.receive(ZC.NOTIFY_NEWENTRY, { GID: 2 });
        expect(effects.map(({ effectId, ownerAID }) => [effectId, ownerAID])).toEqual([
            [EffectIds.EF_WARPZONE2, 45],
            [EffectIds.EF_ENTRY2, 2],
        ]);
    });

    test.each([
        { objecttype: Entity.TYPE_ITEM },
        { objecttype: 200 },
        { objecttype: Entity.TYPE_NPC, job: 45 },
        { objecttype: Entity.TYPE_PET, job: 7 },
        { objecttype: Entity.TYPE_ELEM, job: 23 },
    ])("the player can still walk and sit after an entry packet with the player's id and %o", (fields) => {
        enter({ GID: Session.AID, ...fields });
        expect(stay.player).toMatchObject({ objecttype: Entity.TYPE_PC, ACTION: { WALK: 1, SIT: 2 } });
    });

    test.each([
        { by: 'an entry', recall: () => enter({ GID: Session.AID, objecttype: Entity.TYPE_PET }) },
        { by: 'a step', recall: () => stay.receive(ZC.NOTIFY_PLAYERMOVE, { MoveData: [5, 5, 6, 5, 8, 8] }) },
    ])('the player that has vanished comes back with $by, as itself', ({ recall }) => {
        stay.receive(ZC.NOTIFY_VANISH, { GID: Session.AID, type: Entity.VT.EXIT });
        recall();
        const listed = EntityManager.find(({ GID }) => GID === Session.AID);
        expect([listed === stay.player, stay.player.objecttype, stay.player.remove_tick]).toEqual([true, 0, 0]);
    });

    test("the player that dies in a monster's shape stays where it lies, and no longer aims", () => {
        enter({ GID: Session.AID, objecttype: Entity.TYPE_MOB, job: 1002 });
        SkillTargetSelection.append();
        SkillTargetSelection.set({ SKID: SKID.MG_FIREBOLT, level: 1 }, SkillTargetSelection.TYPE.ENEMY);
        stay.receive(ZC.NOTIFY_VANISH, { GID: Session.AID, type: Entity.VT.DEAD });
        expect(SkillTargetSelection.isShown).toBe(false);
        expect([stay.player.GID, stay.player.remove_tick, stay.player.isDead()]).toEqual([Session.AID, 0, true]);
    });

    test("life, clan and transformation that came before a unit's entry show at the entry", async () => {
        const loadFile = vi.spyOn(Client, 'loadFile').mockImplementation((name, onload) => {
            if (name.includes('clan_emblem02')) onload?.(PIXEL as never);
            return undefined;
        });
        stay.receive(ZC.HP_INFO_TINY, { GID: OTHER, hp: 7 });
        stay.receive(ZC.MSG_STATE_CHANGE, { AID: OTHER, index: EFST_IDs.ARCWANDCLAN, state: 1 });
        stay.receive(ZC.MSG_STATE_CHANGE2, { AID: OTHER, index: EFST_IDs.MONSTER_TRANSFORM, state: 1, val: [1002] });
        enter();
        enter();
        expect(EntityManager.get(OTHER)).toMatchObject({ job: 1002, life: { hp: 35, display: true } });
        await expect.poll(() => EntityManager.get(OTHER)?.clanId).toBe(2);
        expect(loadFile.mock.calls.filter(([name]) => name.includes('clan_emblem02'))).toHaveLength(1);
        await expect.poll(() => EntityManager.get(OTHER)?.emblem.emblem).toBeTruthy();
        // The end of another clan's status, which the unit has left before, changes nothing.
        stay.receive(ZC.MSG_STATE_CHANGE, { AID: OTHER, index: EFST_IDs.SWORDCLAN, state: 0 });
        expect(EntityManager.get(OTHER)).toMatchObject({ clanId: 2, emblem: { emblem: expect.anything() } });
        stay.receive(ZC.MSG_STATE_CHANGE, { AID: OTHER, index: EFST_IDs.ARCWANDCLAN, state: 0 });
        expect(EntityManager.get(OTHER)).toMatchObject({ clanId: 0, emblem: { emblem: null } });
    });

    test('a monster that comes back has the life that its entry states, or else the last known one', () => {
        const comeBack = (hp: number, maxhp: number) => {
            EntityManager.remove(MONSTER);
            enter({ GID: MONSTER, objecttype: Entity.TYPE_MOB, hp, maxhp });
            const { life } = EntityManager.get(MONSTER)!;
            return [life.hp, life.hp_max];
        };
        stay.receive(ZC.NOTIFY_MONSTER_HP, { AID: MONSTER, hp: 10, maxhp: 400 });
        expect([comeBack(-1, -1), comeBack(350, 500), comeBack(-1, -1)]).toEqual([
            [10, 400],
            [350, 500],
            [350, 500],
        ]);
    });

    test.each([
        [JOBID.ASSASSIN, 0, 1201, WeaponType.SHORTSWORD, 0],
        [JOBID.ASSASSIN, 1201, 1204, WeaponType.SHORTSWORD_SHORTSWORD, 0],
        [JOBID.ASSASSIN, 1201, 2101, WeaponType.SHORTSWORD, 2101],
        [JOBID.ASSASSIN, 1250, 0, WeaponType.KATAR, WeaponType.KATAR],
        [JOBID.THIEF, 0, 1201, 0, 1201],
    ])('job %i with %i and %i in the hands', (job, right, left, weapon, shield) => {
        expect(resolveHandGear(right, left, addPlayer({ job }))).toEqual({ weapon, shield });
    });

    test("a falcon is removed with its owner, or when the owner's state loses it, and can come again", () => {
        const hunter = { job: JOBID.HUNTER, effectState: StateConsts.EffectState.FALCON };
        const findFalcon = () => EntityManager.get(`${OTHER}_FALCON`);
        enter(hunter);
        const first = findFalcon();
        stay.receive(ZC.NOTIFY_VANISH, { GID: OTHER, type: Entity.VT.OUTOFSIGHT });
        expect([first?.objecttype, findFalcon(), EntityManager.get(OTHER)]).toEqual([Entity.TYPE_FALCON, null, null]);
        enter(hunter);
        stay.receive(ZC.STATE_CHANGE3, { AID: OTHER, effectState: 0 });
        expect(findFalcon()).toBeNull();
        stay.receive(ZC.STATE_CHANGE3, { AID: OTHER, ...hunter });
        stay.receive(ZC.NOTIFY_VANISH, { GID: OTHER, type: Entity.VT.TRICKDEAD });
        enter(hunter);
        expect(EntityManager.get(OTHER)?.falcon).toBe(findFalcon());
        expect(findFalcon()?.remove_tick).toBe(0);
    });

    test('a monster falls after its last hit; a player at once, and can rise', () => {
        watchNumbers();
        const [monster, other] = [stay.addUnit(MONSTER), addPlayer()];
        stay.receive(ZC.NOTIFY_ACT3, { GID: OTHER, targetGID: MONSTER, attackMT: 500, damage: 9, count: 3 });
        stay.receive(ZC.NOTIFY_ACT3, { GID: MONSTER, targetGID: OTHER, attackMT: 500, damage: 9 });
        for (const GID of [MONSTER, OTHER]) stay.receive(ZC.NOTIFY_VANISH, { GID, type: Entity.VT.DEAD });
        stay.pass(1099);
        expect([monster.action, EntityManager.get(MONSTER), other.isDead()]).toEqual([monster.ACTION.HURT, null, true]);
        stay.pass(1);
        stay.receive(ZC.RESURRECTION, { AID: OTHER });
        expect([monster.isDead(), other.isDead()]).toEqual([true, false]);
    });

    test('units walk, stop, turn and dash', () => {
        const monk = addPlayer({ job: JOBID.MONK });
        stay.receive(ZC.NOTIFY_MOVE, { GID: OTHER, MoveData: [22, 20, 30, 20, 8, 8] });
        expect(monk.action).toBe(monk.ACTION.WALK);
        stay.receive(ZC.STOPMOVE, { AID: OTHER, xPos: 25, yPos: 20 });
        stay.receive(ZC.CHANGE_DIRECTION, { AID: OTHER, dir: 1, headDir: 2 });
        stay.receive(ZC.FASTMOVE, { AID: OTHER, targetXpos: 25, targetYpos: 20 });
        expect(monk).toMatchObject({ action: 0, walk: { total: 0, leavesTrail: false }, direction: 3, headDir: 2 });
        stay.receive(ZC.FASTMOVE, { AID: OTHER, targetXpos: 30, targetYpos: 20 });
        expect(monk).toMatchObject({ walk: { isFastMoving: true, leavesTrail: true }, animation: { play: false } });
    });
});

describe('attacks', () => {
    const FINAL = COMBO | COMBO_FINAL;
    // biome-ignore format: one case a line
    test.each([
        ['a slow blow', { attackMT: 2000, damage: 7 }, [[7, MONSTER, 864, 0]]],
        ['a miss', { damage: 0 }, [[0, OTHER, 400, 0]]],
        ['a critical one with both hands', { action: 10, damage: 7, leftDamage: 2 }, [[7, MONSTER, 400, CRIT], [2, MONSTER, 750, CRIT]]],
        ['a double attack', { action: 8, damage: 101 }, [[50, MONSTER, 400, COMBO], [50, MONSTER, 400, 0], [101, MONSTER, 600, FINAL], [50, MONSTER, 600, 0]]],
        ['a weak double attack with both hands', { action: 9, damage: 1, leftDamage: 2 }, [[1, MONSTER, 500, COMBO], [1, MONSTER, 500, 0], [3, MONSTER, 750, FINAL], [2, MONSTER, 750, 0]]],
        ['a lucky dodge', { action: 11 }, []],
    ])('the damage numbers of %s', (_, report, expected) => {
        const numbers = watchNumbers();
        stay.addUnit(MONSTER);
        addPlayer();
        stay.receive(ZC.NOTIFY_ACT3, { GID: OTHER, targetGID: MONSTER, attackMT: 400, ...report });
        landHits();
        expect(numbers).toEqual(expected);
    });

    test('a bow takes longer, and shoots an arrow', () => {
        const [numbers, effects] = [watchNumbers(), watchEffects()];
        vi.spyOn(addPlayer({ job: JOBID.KNIGHT }).view, 'getEquipment').mockReturnValue(WeaponType.BOW);
        stay.receive(ZC.NOTIFY_ACT3, { GID: OTHER, targetGID: Session.AID, attackMT: 432, damage: 5 });
        expect(effects).toMatchObject([{ effectId: 'ef_arrow_projectile', startTick: Renderer.tick + 768 }]);
        landHits();
        expect(numbers).toEqual([[5, Session.AID, 768, 0]]);
    });

    test('after a warp, the hits of an attack that went on are neither felt nor shown', () => {
        const numbers = watchNumbers();
        const flinch = vi.spyOn(stay.player.pose, 'flinch');
        stay.addUnit(MONSTER);
        const attack = { AID: MONSTER, targetID: Session.AID, SKID: SKID.MG_FIREBOLT, attackMT: 300, damage: 200 };
        stay.receive(ZC.NOTIFY_SKILL2, { ...attack, count: 2 });
        for (let ms = 0; ms < 400; ms++) stay.pass(1);
        Reflect.get(MapScene, 'entering').emit();
        landHits();
        expect([numbers.length, flinch.mock.calls.length]).toEqual([1, 1]);
    });

    test('a unit under endure does not flinch; battle lines tell only of the player and of companions', () => {
        watchNumbers();
        const monster = stay.addUnit(MONSTER, { name: 'Slime %d' });
        addPlayer({ name: 'Ash' });
        const hit = (GID: number, targetGID: number) =>
            stay.receive(ZC.NOTIFY_ACT, { GID, targetGID, action: 4, damage: 12 });
        hit(Session.AID, MONSTER);
        hit(MONSTER, Session.AID);
        hit(MONSTER, OTHER);
        hit(Session.AID, 999);
        Session.mercId = OTHER;
        hit(MONSTER, OTHER);
        Session.mercId = 0;
        stay.pass(1000);
        expect(stay.texts).toEqual([
            'You hit Slime %d for 12.',
            'Slime %d hits you for 12.',
            'Ash is hit by Slime %d for 12.',
        ]);
        expect([monster.action, monster.life.takeHitDelay()]).toEqual([monster.ACTION.ATTACK, 0]);
    });

    test('blows on the player show the guard effect as long as one of the guarding statuses lasts', () => {
        watchNumbers();
        const effects = watchEffects();
        stay.addUnit(MONSTER);
        const counts = (
            [
                ['KYRIE', 1],
                ['AUTOGUARD', 1],
                ['KYRIE', 0],
                ['AUTOGUARD', 0],
            ] as const
        ).map(([name, state]) => {
            stay.receive(ZC.MSG_STATE_CHANGE, { AID: Session.AID, index: EFST_IDs[name], state });
            stay.receive(ZC.NOTIFY_ACT, { GID: MONSTER, targetGID: Session.AID });
            return effects.filter(({ effectId }) => effectId === EffectIds.EF_GUARD).length;
        });
        expect(counts).toEqual([1, 2, 3, 3]);
    });
});

describe('skills', () => {
    test('a caster on the ground holds the pose, and the marker on the target cell belongs to the caster', () => {
        const effects = watchEffects();
        const { player } = stay;
        const cast = { AID: Session.AID, SKID: SKID.WZ_STORMGUST, xPos: 15, yPos: 8, property: 3 };
        stay.receive(ZC.USESKILL_ACK2, cast);
        expect([effects, player.cast.display, player.animation.play]).toEqual([[], false, true]);
        stay.receive(ZC.USESKILL_ACK2, { ...cast, delayTime: 2000 });
        expect([player.cast.delay, player.animation.play]).toEqual([2000, false]);
        expect(effects).toMatchObject([
            { effectId: EffectIds.EF_GROUNDSAMPLE, ownerAID: Session.AID, position: { 0: 15, 1: 8 }, duration: 2000 },
            { effectId: EffectIds.EF_BEGINSPELL3, duration: 2000 },
        ]);
        const remove = vi.spyOn(EffectManager, 'remove');
        stay.receive(ZC.DISPEL, { AID: Session.AID });
        expect(remove).toHaveBeenCalledWith(null, Session.AID, EffectIds.EF_GROUNDSAMPLE);
        expect(player.cast.display).toBe(false);
    });

    test("a broken cast takes its marker off the target, and leaves others' until they are dead", () => {
        const countEffects = () => EffectManager.mobileStats().active;
        const cast = { targetID: MONSTER, SKID: SKID.MG_FIREBOLT, delayTime: 2000 };
        stay.addUnit(MONSTER);
        addPlayer();
        const quiet = countEffects();
        for (const targetID of [MONSTER, Session.AID])
            stay.receive(ZC.USESKILL_ACK2, { ...cast, AID: OTHER, targetID });
        const before = countEffects();
        stay.receive(ZC.USESKILL_ACK2, { ...cast, AID: Session.AID });
        expect(countEffects()).toBeGreaterThan(before);
        stay.receive(ZC.DISPEL, { AID: Session.AID });
        expect(countEffects()).toBe(before);
        stay.receive(ZC.NOTIFY_VANISH, { GID: OTHER, type: Entity.VT.DEAD });
        expect(countEffects()).toBe(quiet);
    });

    // biome-ignore format: one case a line
    test.each([
        ['two hits on a monster', { targetID: MONSTER }, [[100, 300, 0], [100, 300, COMBO], [100, 500, 0], [200, 500, COMBO | COMBO_FINAL]]],
        ['two kicks on a player', { targetID: OTHER, SKID: SKID.TK_TURNKICK }, [[100, 300, COMBO_B], [100, 500, COMBO_B | COMBO_FINAL]]],
        ['a skill on oneself', { targetID: 2_000_001, action: 6 }, []],
    ])('the damage numbers of %s', (_, report, expected) => {
        const numbers = watchNumbers();
        stay.addUnit(MONSTER);
        addPlayer();
        stay.receive(ZC.NOTIFY_SKILL2, { AID: Session.AID, SKID: 5, attackMT: 300, damage: 200, count: 2, ...report });
        landHits();
        expect(numbers.map(([amount, , ...rest]) => [amount, ...rest])).toEqual(expected);
    });

    test.each([
        ['SM_BASH', JOBID.KNIGHT, 300, { next: { action: 4, delay: 400 } }],
        ['SM_BASH', JOBID.KNIGHT, 700, { next: { delay: 700 } }],
        ['MO_TRIPLEATTACK', JOBID.MONK, 1, { frame: 5, length: 4 }],
        ['MO_TRIPLEATTACK', JOBID.KNIGHT, 1, { action: -2, frame: undefined }],
        ['BD_ROKISWEIL', JOBID.BARD, 1, { action: 12, repeat: true, speed: 250 }],
        ['AS_SONICBLOW', JOBID.ASSASSIN, 1, { speed: undefined, next: { speed: 30 } }],
        ['AL_HEAL', JOBID.MONK, 1, { action: 0 }],
        ['TK_READYSTORM', JOBID.TAEKWON, 1, { action: undefined }],
    ] as const)('the pose for %s of job %i', (skill, job, attackMT, expected) => {
        const caster = addPlayer({ job });
        const setAction = vi.spyOn(caster, 'setAction');
        takeSkillPose(caster, SKID[skill], 0, attackMT);
        const unset = { action: undefined, frame: undefined, speed: undefined };
        expect({ ...unset, ...setAction.mock.lastCall?.[0] }).toMatchObject(expected);
    });

    test('players call out their skills, but not those that hide them; a sitting player stays seated', () => {
        const [monster, other] = [stay.addUnit(MONSTER), addPlayer({ state: 2 })];
        stay.receive(ZC.USE_SKILL, { srcAID: MONSTER, SKID: SKID.AL_BLESSING });
        stay.receive(ZC.USE_SKILL, { srcAID: Session.AID, SKID: SKID.TF_HIDING });
        stay.receive(ZC.USE_SKILL, { srcAID: OTHER, SKID: 60_000 });
        expect([monster, stay.player, other].map(({ dialog }) => dialog.text)).toEqual(['', '', 'Unknown Skill !!']);
        expect(other.action).toBe(other.ACTION.SIT);
    });

    test("a unit id of 0 takes nobody's effects away", () => {
        const countEffects = () => EffectManager.mobileStats().active;
        EffectManager.spam({ effectId: EffectIds.EF_LEVEL99, ownerAID: Session.AID });
        const before = countEffects();
        stay.addUnit(0);
        stay.receive(ZC.DISPEL);
        stay.receive(ZC.NOTIFY_VANISH);
        stay.receive(ZC.SKILL_DISAPPEAR);
        expect([before > 0, countEffects()]).toEqual([true, before]);
        EffectManager.remove(null, Session.AID);
    });
});

describe('names, speech and notices', () => {
    test('a later name is shown but does not replace the first one, and an answer without a guild clears the guild', () => {
        const { display } = addPlayer();
        stay.receive(ZC.ACK_REQNAMEALL, { AID: OTHER, CName: 'Ash', GName: 'Oaks' });
        expect(display).toMatchObject({ name: 'Ash', guild_name: 'Oaks', load: display.TYPE.COMPLETE });
        stay.receive(ZC.ACK_REQNAME, { AID: OTHER, CName: 'Elm' });
        expect(display).toMatchObject({ name: 'Ash', fakename: 'Elm', guild_name: '' });
    });

    test('the services get the lines of the server, and never those of another player', () => {
        onTestFinished(ServiceLines.add((text) => text.includes('HVL')));
        const other = addPlayer();
        stay.receive(ZC.NPC_CHAT, { msg: 'HVLStaminaMode|1' });
        stay.receive(ZC.SHOWSCRIPT, { GID: Session.AID, msg: 'HVLStaminaMode|1' });
        stay.receive(ZC.NOTIFY_CHAT, { GID: OTHER, msg: 'Ash : |00HVL : |01' });
        stay.receive(ZC.NOTIFY_CHAT, { GID: OUT_OF_SIGHT, msg: 'HVLAsh : hello' });
        expect(stay.texts).toEqual(['Ash : HVL : |01', 'HVLAsh : hello']);
        expect(stay.lines[0].type).toBe(ChatType.PUBLIC);
        expect([other.dialog.text, stay.player.dialog.text]).toEqual(['Ash : HVL : |01', '']);
    });

    test('a quest icon replaces the last, waits for its NPC, and goes', async () => {
        stay.receive(ZC.QUEST_NOTIFY_EFFECT, { npcID: MONSTER, effect: 0 });
        enter({ GID: MONSTER, objecttype: Entity.TYPE_NPC });
        const { attachments } = EntityManager.get(MONSTER)!;
        await expect.poll(() => attachments.list.length, { timeout: 20_000 }).toBe(1);
        stay.receive(ZC.QUEST_NOTIFY_EFFECT, { npcID: MONSTER, effect: 2 });
        stay.receive(ZC.EMOTION_SUCCESS, { GID: MONSTER, packID: 2 });
        await expect.poll(() => attachments.list.map(({ frame }) => frame), { timeout: 20_000 }).toEqual([82]);
        stay.receive(ZC.QUEST_NOTIFY_EFFECT, { npcID: MONSTER, effect: 9999 });
        expect(attachments.list).toEqual([]);
    });

    test("a room's sign is removed with the room, also after the room has changed hands", () => {
        const signs = [stay.player.room, addPlayer().room];
        const create = vi.spyOn(signs[1], 'create');
        const room = { roomID: 5, title: 'Tea', curcount: 2, maxcount: 20 };
        stay.receive(ZC.ROOM_NEWENTRY, { ...room, AID: Session.AID });
        stay.receive(ZC.DESTROY_ROOM, room);
        stay.receive(ZC.ROOM_NEWENTRY, { ...room, AID: OTHER, type: 1 });
        expect(create).toHaveBeenCalledWith('Tea (2/20)', 5, EntityRoomSign.Type.PUBLIC_CHAT, true);
        stay.receive(ZC.DESTROY_ROOM, room);
        expect(signs.map(({ node }) => node?.__active)).toEqual([false, false]);
    });

    test('experience is shown in the chat, and reported to the page', () => {
        const heard = vi.fn();
        window.addEventListener('hvl-exp-gain', ({ detail }) => heard(detail), { once: true });
        stay.receive(ZC.NOTIFY_EXP2, { varID: 1, amount: 1200, expType: 1 });
        stay.receive(ZC.NOTIFY_EXP, { varID: 2, amount: 3 });
        stay.receive(ZC.NOTIFY_EXP, { varID: 9, amount: 3 });
        expect(stay.texts).toEqual(['Experience gained from Quest, Base:1200', 'You gain 3 job experience.']);
        expect(heard).toHaveBeenCalledWith({ varID: 1, amount: 1200, quest: true });
    });
});

test('a status packet without a state means off, except for a cart, and a new class shows after a transformation', () => {
    const effects = watchEffects();
    const other = addPlayer();
    stay.receive(ZC.MSG_STATE_CHANGE3, { AID: OTHER, index: EFST_IDs.RUN });
    stay.receive(ZC.MSG_STATE_CHANGE3, { AID: OTHER, index: EFST_IDs.ON_PUSH_CART, val: [3, 0, 0] });
    stay.receive(ZC.MSG_STATE_CHANGE2, { AID: OTHER, index: EFST_IDs.MONSTER_TRANSFORM, state: 1, val: [1002] });
    stay.receive(ZC.SPRITE_CHANGE2, { GID: OTHER, type: 0, value: JOBID.KNIGHT });
    expect(effects).toMatchObject([{ effectId: EffectIds.EF_STOPEFFECT }]);
    expect(other).toMatchObject({ hasCart: true, CartNum: 3, job: 1002 });
    stay.receive(ZC.MSG_STATE_CHANGE, { AID: OTHER, index: EFST_IDs.MONSTER_TRANSFORM });
    expect(other.job).toBe(JOBID.KNIGHT);
});
