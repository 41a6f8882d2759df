import { afterEach, describe, expect, test, vi } from 'vitest';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { Session } from '../../../core/state/Session';
import { getMessage } from '../../../db/lookups/messages';
import { ItemTypes } from '../../../db/tables/items/ItemTypes';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { SKID } from '../../../db/tables/skills/SKID';
import { EffectManager } from '../../../effects/EffectManager';
import { Entity } from '../../../entities/Entity';
import { PACKET } from '../../../network/packets/PACKET';
import { bag } from '../../../player/belongings/bag';
import { Renderer } from '../../../renderer/frame/Renderer';
import { SnowWeather } from '../../../renderer/map/weather/SnowWeather';
import { Inventory } from '../../../windows/items/Inventory/Inventory';
import { onWalkEnd } from '../../map/walkRequests';
import { SkillHandlers } from './SkillHandlers';
import { skillRequests } from './skillRequests';

const { CZ, ZC } = PACKET;
const stay = useHandlers([SkillHandlers]);
const MONSTER = 88;
/** A skill that is in no table. Its range is the attack range of its caster. */
const SKILL = 30_000;

afterEach(() => {
    vi.restoreAllMocks();
    Session.homunId = 0;
});

describe('using a skill', () => {
    test.each([
        [23, SKILL, 1, []],
        [30, SKILL, 1, [[26, 20]]],
        [30, SKID.SM_BASH, 1, [[28, 20]]],
        [30, SKID.SM_BASH, 99, [[26, 20]]],
    ])('on a target at x %i, skill %i of level %i', (x, skill, level, walks) => {
        stay.player.attack_range = 4;
        stay.addUnit(MONSTER, { PosDir: [x, 20, 0] });
        skillRequests.useOnTarget(skill, level, MONSTER);
        expect(stay.sent(CZ.REQUEST_MOVE2).map(({ dest }) => dest)).toEqual(walks);
        expect(stay.requests).toHaveLength(1);
        onWalkEnd();
        stay.pass(50);
        expect(stay.sent(CZ.USE_SKILL2)).toMatchObject([{ SKID: skill, selectedLevel: level, targetID: MONSTER }]);
    });

    test('a homunculus walks into reach itself, and casts once when it is there', () => {
        stay.addUnit(MONSTER, { PosDir: [35, 20, 0] });
        skillRequests.useOnTarget(8001, 1, MONSTER);
        expect(stay.requests).toEqual([]);
        Session.homunId = 5;
        const homunculus = stay.addUnit(5, { objecttype: Entity.TYPE_HOM, attack_range: 1 });
        skillRequests.useOnTarget(8001, 1, MONSTER);
        expect(stay.requests).toEqual([expect.any(CZ.REQUEST_MOVENPC)]);
        homunculus.onWalkEnd();
        stay.pass(50);
        skillRequests.useOnTarget(SKILL, 1, MONSTER);
        homunculus.onWalkEnd();
        stay.pass(50);
        expect(stay.sent(CZ.USE_SKILL2)).toMatchObject([{ SKID: 8001 }]);
    });

    test('on a cell: not with too much to carry, nor during the last skill', () => {
        const { player } = stay;
        Object.assign(player, { isOverWeight: true, attack_range: 5, amotionTick: Renderer.tick + 100 });
        expect([skillRequests.useOnCell(SKILL, 2, 21, 22), stay.texts.length]).toEqual([true, 1]);
        player.isOverWeight = false;
        skillRequests.useOnCell(SKILL, 2, 21, 22);
        expect(stay.requests).toEqual([]);
        stay.pass(100);
        skillRequests.useOnCell(SKILL, 2, 21, 22);
        expect(stay.sent(CZ.USE_SKILL_TOGROUND3)).toMatchObject([{ xPos: 21, yPos: 22, selectedLevel: 2 }]);
        expect(player).toMatchObject({ lastSKID: SKILL, lastSkLvl: 2 });
    });
});

test.each([
    [{ SKID: SKID.NV_BASIC, NUM: 3 }, [162]],
    [{ SKID: SKID.NV_BASIC, NUM: 3, cause: 1 }, [202]],
    [{ SKID: SKID.NV_BASIC, NUM: 8 }, []],
    [{ SKID: SKID.CG_TAROTCARD, cause: 1 }, [204]],
    [{ SKID: SKID.SM_BASH, NUM: 1, result: 1 }, []],
])('the failure %o', (failure, messages) => {
    stay.receive(ZC.ACK_TOUSESKILL, failure);
    expect(stay.texts).toEqual(messages.map((id) => getMessage(id)));
});

test('weather with the number 0 stops; all else is shown', () => {
    const [spam, stop] = [vi.spyOn(EffectManager, 'spam').mockReturnValue(), vi.spyOn(SnowWeather, 'stop')];
    stay.receive(ZC.NOTIFY_EFFECT3, { effectID: EffectIds.EF_SNOW, numdata: 0 });
    expect([spam.mock.calls.length, stop.mock.calls.length]).toEqual([0, 1]);
    stay.receive(ZC.NOTIFY_EFFECT2, { effectID: EffectIds.EF_SNOW });
    stay.receive(ZC.NOTIFY_EFFECT3, { effectID: EffectIds.EF_HIT2, numdata: 0 });
    expect(spam.mock.calls.map(([request]) => request?.effectId)).toEqual([EffectIds.EF_SNOW, EffectIds.EF_HIT2]);
});

test("a monster's name is never taken for a placeholder", () => {
    stay.receive(ZC.STARSKILL, { monsterName: '%d% $&', star: 7 });
    expect(stay.texts).toEqual(['Your target is %d% $& (7%).']);
});

test('an item that has been identified stays in the inventory', () => {
    Inventory.prepare();
    bag.addItem({ index: 4, ITID: 1201, type: ItemTypes.WEAPON, IsIdentified: 0 });
    stay.receive(ZC.ACK_ITEMIDENTIFY, { index: 4 });
    expect(bag.carried.entries).toMatchObject([{ index: 4, ITID: 1201, IsIdentified: 1 }]);
});
