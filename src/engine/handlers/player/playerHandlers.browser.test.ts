import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { takeShot } from '../../../../tools/testing/useSampleGame';
import { dropOrders } from '../../../controls/map/dropOrders';
import { MobileUI } from '../../../controls/touch/MobileUI/MobileUI';
import { clock } from '../../../core/clock';
import { Session } from '../../../core/state/Session';
import { onNameReply } from '../../../db/lookups/characterNames';
import { PetMotion } from '../../../db/tables/pets/PetMotion';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { StatusParameter } from '../../../db/tables/world/StatusParameter';
import { EffectManager } from '../../../effects/EffectManager';
import { requestAfterWalk } from '../../../entities/control/requestAfterWalk';
import { EntityManager } from '../../../entities/EntityManager';
import { PACKET } from '../../../network/packets/PACKET';
import { createRequest } from '../../../network/sendRequest';
import { ServiceLines } from '../../../player/chat/ServiceLines';
import { character } from '../../../player/status/character';
import { Announce } from '../../../windows/chat/Announce';
import { ItemObtain } from '../../../windows/items/ItemObtain/ItemObtain';
import { WinStats } from '../../../windows/status/WinStats/WinStats';
import { ItemHandlers } from '../items/ItemHandlers';
import { MapMainHandlers } from './MapMainHandlers';
import { MapPropertyHandlers } from './MapPropertyHandlers';

const { CZ, ZC } = PACKET;
const stay = useHandlers([MapMainHandlers, MapPropertyHandlers, ItemHandlers]);

const change = (name: keyof typeof StatusParameter, count: number) =>
    stay.receive(ZC.PAR_CHANGE, { varID: StatusParameter[name], count });

describe('parameters', () => {
    test('points show once their maximum is known, and recover', async () => {
        character.update({ hp: { value: 1, max: 1 } });
        await stay.receiveBytes([0xb0, 0, 5, 0, 40, 0, 0, 0]);
        expect([stay.player.life.hp, character.figures.hp]).toEqual([40, { value: 1, max: 1 }]);
        change('MAXHP', 100);
        stay.receive(ZC.RECOVERY2, { varID: StatusParameter.HP, amount: 8 });
        expect(character.figures.hp).toEqual({ value: 48, max: 100 });
    });

    test('a value and its maximum may arrive in either order', () => {
        change('WEIGHT', 300);
        change('MAXWEIGHT', 9000);
        change('MAXJOBEXP', 50);
        change('JOBEXP', 10);
        change('MONEY', 77);
        expect(character.figures).toMatchObject({ weight: { value: 300, max: 9000 }, jexp: { value: 10, max: 50 } });
        expect(Session.zeny).toBe(77);
    });

    test('stats reach the status window from every packet that tells them', () => {
        stay.receive(ZC.STATUS, { Int: 9, min_mattPower: 4, ASPD: 1000, plusASPD: 600 });
        stay.receive(ZC.COUPLESTATUS, { statusType: StatusParameter.STR, defaultStatus: 7, plusStatus: 2 });
        stay.receive(ZC.STATUS_CHANGE, { statusID: StatusParameter.STANDARD_STR, value: 3 });
        stay.receive(ZC.STATUS_CHANGE_ACK, { statusID: StatusParameter.AGI, result: 1, value: 5 });
        stay.receive(ZC.STATUS_CHANGE_ACK, { statusID: StatusParameter.AGI, result: 0, value: 99 });
        change('DEX', 6);
        const shown = ['.stats', '.bonus .str', '.requirements .str', '.matak', '.aspd'];
        expect(shown.map((selector) => WinStats.query(selector).textContent)).toEqual([
            '750960',
            '+2',
            '3',
            '4',
            '160',
        ]);
    });

    test.each([
        [950, 5000, [PetMotion.PM_DEAD]],
        [950, 20_000, [PetMotion.PM_DANGER, PetMotion.PM_DEAD]],
        [900, 20_000, []],
    ])('a pet of friendliness %i, quiet for %i ms, sees its owner fall', (friendly, quietMs, motions) => {
        change('MAXHP', 100);
        Session.petId = 88;
        Session.pet = { friendly, job: 1002, oldHungry: 50, lastTalk: clock.now() - quietMs };
        change('HP', 1);
        expect(stay.sent(CZ.PET_ACT).map(({ data }) => data % 10)).toEqual(motions);
    });
});

describe('lines', () => {
    test.each([
        [0, 'blueRain', 'Rain', '#00FFFF'],
        [0, 'ssssRain', 'Rain', '#FFFF00'],
        [0x102030, 'blueRain', 'blueRain', 'rgb(16,32,48)'],
    ])('a broadcast of colour %i, "%s"', (fontColor, msg, text, color) => {
        const presented: unknown[] = [];
        Announce.presenter = (...shown) => presented.push(...shown.slice(0, 2)) > 0;
        stay.receive(ZC.BROADCAST2, { fontColor, msg });
        Announce.presenter = undefined;
        expect([stay.texts, presented, Announce.isShown]).toEqual([[text], [text, color], false]);
    });

    test('the banner wraps its text, and stays for its full time after each new text', async () => {
        const canvas = Announce.query<HTMLCanvasElement>('canvas');
        stay.receive(ZC.BROADCAST, { msg: '  ' });
        expect([canvas.width, canvas.height]).toEqual([0, 10]);
        stay.pass(15_000);
        stay.receive(ZC.BROADCAST, { msg: `The fair opens at noon. ${'w'.repeat(80)} Bring your wool.` });
        expect(canvas.height).toBe(10 + 3 * 17);
        await takeShot('Announce');
        stay.pass(19_999);
        expect(Announce.isShown).toBe(true);
        stay.pass(1);
        expect(Announce.isShown).toBe(false);
    });

    test.each([
        ['Rowan : hello', true, true],
        ['Card stamina: 5/12000 kills remaining. Auto-Battle rewards: 80%.', true, false],
        ['Card stamina: 5/12000 kills remaining. Auto-Battle rewards: 101%.', true, true],
        [`HVLBPRewards|2|${Array(10).fill('1,2,3,4').join(';')}`, true, false],
        ['taken', false, false],
    ])('a line of the player, "%s"', (msg, isInChat, isInBubble) => {
        onTestFinished(ServiceLines.add((text) => text === 'taken'));
        stay.receive(ZC.NOTIFY_PLAYERCHAT, { msg });
        expect([stay.texts.includes(msg), stay.player.dialog.text === msg]).toEqual([isInChat, isInBubble]);
    });

    test('a ranking of ids waits for their names', async () => {
        stay.receive(ZC.ACK_RANKING2, { rankType: 1, CharID: [77, 0], Point: [30] });
        expect(stay.texts).toEqual([]);
        onNameReply({ GID: 77, CName: 'Ash %d' });
        await expect.poll(() => stay.texts.length).toBe(11);
        expect(stay.texts.slice(0, 3)).toEqual([
            '=========== Brewers ranking ===========',
            '[1] Ash %d : 30 points',
            '[2] None : 0 points',
        ]);
    });

    test('rates that the packet lacks are 0', () => {
        const info = [100_000, 1, 2500].map((exp) => ({ type: 0, exp, death: 0, drop: 0 }));
        stay.receive(ZC.PERSONAL_INFORMATION2, { total_exp: 102_500, info });
        expect(Session.ratesInfo?.split('\n')[0]).toBe(
            'Experience: 102.5% (basic 100.0% + pass 0.0% + Unknown Server 2.5%)',
        );
    });
});

test('a packet with a map property but no flags does not change the earlier flags', () => {
    stay.receive(ZC.MAPPROPERTY_R2, { type: 3, flag: 3 });
    expect(Session.mapState).toMatchObject({ isPVP: true, isGVG: true, isSiege: false, isAgitZone: true });
    expect(Session.IsSiegeMode).toBe(true);
    stay.receive(ZC.NOTIFY_MAPPROPERTY, { type: 4 });
    expect(Session.mapState).toMatchObject({ flag: 0, isPVP: true, isAgitZone: false });
    expect([Session.IsSiegeMode, Session.IsPKZone]).toEqual([false, true]);
});

describe('loot', () => {
    test('falls and glows, and its glow disappears with it', () => {
        const [spam, remove] = [vi.spyOn(EffectManager, 'spam'), vi.spyOn(EffectManager, 'remove')];
        const drop = { ITAID: 9, ITID: 501, count: 2, xPos: 10, yPos: 20, subX: 6, subY: 9, dropeffectmode: 2 };
        stay.receive(ZC.ITEM_FALL_ENTRY3, drop);
        expect(spam).not.toHaveBeenCalled();
        stay.receive(ZC.ITEM_FALL_ENTRY3, { ...drop, showdropeffect: 1 });
        expect(spam.mock.lastCall?.[0]).toMatchObject({ ownerAID: 9, effectId: EffectIds.DROPEFFECT_YELLOW });
        const item = EntityManager.get(9);
        const places = [100, 200].map((ms) => {
            stay.pass(ms);
            item?.animations.process();
            return [...(item?.position ?? [])].map(Math.abs);
        });
        expect(places).toEqual([
            [10, 20.25, 2.5],
            [10, 20.25, 0],
        ]);
        remove.mockClear();
        stay.receive(ZC.ITEM_DISAPPEAR, { ITAID: 9 });
        expect([EntityManager.get(9), remove.mock.lastCall?.[1]]).toEqual([null, 9]);
    });

    test('a pick-up is named for five seconds, which a refusal does not prolong', async () => {
        stay.receive(ZC.ITEM_PICKUP_ACK8, { index: 2, ITID: 501, count: 3, IsIdentified: 1 });
        await takeShot('ItemObtain', ItemObtain);
        stay.pass(4000);
        stay.receive(ZC.ITEM_PICKUP_ACK8, { ITID: 505, count: 1, result: 1 });
        expect(ItemObtain.query('.text').textContent).toMatch(/ - 3 obtained/);
        expect(stay.texts).toEqual([expect.stringMatching(/^You got .+ \(3\)/), 'You cannot pick that up.']);
        stay.pass(1000);
        expect(ItemObtain.isShown).toBe(false);
    });

    test.each([
        { place: 'within reach', isErrand: false, walks: false, told: [1, 1] },
        { place: 'at the end of a walk', isErrand: true, walks: true, told: [0, 0] },
        { place: 'that has just been reached', isErrand: true, walks: true, arrival: [30, 20], told: [0, 0] },
        { place: 'where no way leads', isErrand: true, walks: false, told: [0, 1] },
    ])('the refusal of an item $place', ({ isErrand, walks, arrival, told }) => {
        if (isErrand) requestAfterWalk(createRequest(CZ.ITEM_PICKUP, { ITAID: 9 }), [30, 20]);
        if (walks) stay.player.walkTo(20, 20, 30, 20);
        stay.receive(ZC.ITEM_PICKUP_ACK8, { result: 1 });
        if (arrival) Object.assign(stay.player.walk, { arrival, total: 0 });
        const counts = [0, 1500].map((ms) => {
            stay.pass(ms);
            return stay.texts.length;
        });
        expect(counts).toEqual(told);
    });
});

test('a target that is too far away is walked to, unless the joystick is pushed or the player has just gone elsewhere', () => {
    stay.addUnit(7, { PosDir: [26, 20, 0] });
    const isPushed = vi.spyOn(MobileUI, 'isJoystickPushed', 'get');
    const startTime = clock.now();
    const now = vi.spyOn(clock, 'now');
    const countWalksAfterRefusal = (seconds: number, isLed = false) => {
        now.mockReturnValue(startTime + seconds * 1000);
        isPushed.mockReturnValue(isLed);
        stay.receive(ZC.ATTACK_FAILURE_FOR_DISTANCE, { targetAID: 7 });
        return stay.sent(CZ.REQUEST_MOVE).length;
    };
    // Nobody has ordered this attack: the server also fights for the player.
    const walks = [countWalksAfterRefusal(5), countWalksAfterRefusal(5, true)];
    dropOrders();
    expect([...walks, countWalksAfterRefusal(5), countWalksAfterRefusal(10)]).toEqual([1, 1, 1, 2]);
});

test('no packet makes a handler throw, with a player or without', () => {
    expect(stay.findThrowingHandlers()).toEqual([]);
    Session.Entity = undefined;
    expect(stay.findThrowingHandlers()).toEqual([]);
});
