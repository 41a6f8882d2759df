/*
 * Drives the shared skill books, hotkey bar and cooldowns through their public methods and reads
 * the outcome from slots, callbacks and return values. The objects are single instances that act
 * on each other: a change in a skill book or in the carried items reaches the hotkeys through
 * listeners registered on import. All tests use the same instances, so ending the `stay` span
 * after each test is what empties them.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { clock } from '../../core/clock';
import { spans } from '../../core/state/spans';
import { ItemTypes } from '../../db/tables/items/ItemTypes';
import { SKID } from '../../db/tables/skills/SKID';
import { SkillInfo } from '../../db/tables/skills/SkillInfo';
import { bag } from '../belongings/bag';
import { guild } from '../company/guild';
import { cooldowns } from './cooldowns';
import { hotkeys } from './hotkeys';
import { type SkillRecord, SkillTargets } from './SkillRecord';
import { findSkill, guildSkills, homunculusSkills, playerSkills } from './skillBooks';

const { ENEMY, SELF } = SkillTargets;
const { SM_BASH: BASH, NV_FIRSTAID: AID, GD_APPROVAL: APPROVAL } = SKID;
/**
 * TOUCH lies in the homunculus's id range, so `findSkill` looks for it in that book and not in the
 * player's.
 */
const [APPLE, TOUCH] = [512, SKID.HOMUN_BEGIN + 1];

const skill = (SKID: number, level: number, type: number = ENEMY): SkillRecord => {
    return { SKID, type, level, spcost: 3, attackRange: 1, upgradable: 1 };
};
const apples = (count: number) => ({ index: 2, ITID: APPLE, type: ItemTypes.HEALING, count });
/**
 * Every id except 0 and APPLE counts as a skill unless told otherwise. Without arguments this is
 * an empty slot, because `find` takes an ID of 0 as empty.
 */
const hotkey = (ID = 0, count = 0, isSkill = ID > 0 && ID !== APPLE) => ({ isSkill, ID, count });
const fill = (...first: ReturnType<typeof hotkey>[]) =>
    hotkeys.setList(Array.from({ length: 38 }, (_, index) => first[index] ?? hotkey()));
const readSlots = (count: number) =>
    hotkeys.list.slice(0, count).map((held) => (held?.ID ? `${held.ID}:${held.count}` : '-'));

beforeEach(() => {
    for (const id of [BASH, AID, TOUCH, APPROVAL]) {
        SkillInfo[id] ??= { Name: '', SkillName: '', MaxLv: 10, SpAmount: [], bSeperateLv: false, AttackRange: [] };
    }
    // The default `onAssign` sends a packet, so it must be replaced before a test assigns
    // anything.
    hotkeys.onAssign = hotkeys.onGuildSkillsWanted = () => {};
});

afterEach(() => {
    spans.stay.end();
    vi.restoreAllMocks();
});

describe('a slot with a skill at level 3', () => {
    // The book holds level 4 at first. A rise to 5 gives min(3, 5) = 3 and a fall to 2 gives
    // min(3, 2) = 2. A level of 0 means that the skill is lost, and `fitCount` then leaves the
    // slot alone.
    test.each([
        { name: 'keeps it when the skill rises', act: () => playerSkills.updateSkill(skill(BASH, 5)), level: 3 },
        { name: 'follows the skill down', act: () => playerSkills.updateSkill(skill(BASH, 2)), level: 2 },
        { name: 'remembers it while the skill is lost', act: () => playerSkills.updateSkill(skill(BASH, 0)), level: 3 },
        { name: 'keeps it when the server sends all skills again', act: () => playerSkills.setSkills([]), level: 3 },
        { name: 'does not mind an item of that number', act: () => hotkeys.setElement(false, BASH, 1), level: 3 },
        { name: "does not mind the companion's skills", act: () => homunculusSkills.setSkills([]), level: 3 },
    ])('$name', ({ act, level }) => {
        playerSkills.setSkills([skill(BASH, 4)]);
        fill(hotkey(BASH, 3));
        act();
        expect(readSlots(1)).toEqual([`${BASH}:${level}`]);
    });
});

test('skills that arrive after the hotkeys set the level of slots without one', () => {
    // The books are still empty here, so the levels 0 and 9 stay as they are. Later the 0 takes
    // the learned level 4, while the 9 is cut to min(9, 2) = 2.
    fill(hotkey(BASH), hotkey(TOUCH, 9));
    playerSkills.setSkills([skill(BASH, 4)]);
    homunculusSkills.setSkills([skill(TOUCH, 2)]);
    expect(readSlots(2)).toEqual([`${BASH}:4`, `${TOUCH}:2`]);
});

test('a row holds each skill or item once, and the server is told of every slot that changes', () => {
    const told: unknown[] = [];
    fill(hotkey(BASH, 3), hotkey(BASH, 1), hotkey(APPLE, 5));
    hotkeys.onAssign = (index, _, id, count) => told.push([index, id, count]);
    // Slot 0 holds the same level in the same row, so it is emptied first and the server hears of
    // it before slot 3. Slot 1 stays, because another level counts as another entry.
    hotkeys.assign(3, true, BASH, 3);
    // Slot 9 is in another row than slot 1, so the same skill at level 1 may stand in both.
    hotkeys.assign(9, true, BASH, 1);
    // The amounts 0 and 5 differ, but `removeElement` compares them for skills only, so slot 2 is
    // emptied.
    hotkeys.assign(4, false, APPLE, 0);
    expect(told).toEqual([
        [0, 0, 0],
        [3, BASH, 3],
        [9, BASH, 1],
        [2, 0, 0],
        [4, APPLE, 0],
    ]);
    // The list from `fill` is longer than the bar. `addElement` ignores an index from SLOT_COUNT
    // on, so slot 36 stays empty.
    hotkeys.assign(36, true, BASH, 1);
    expect(hotkeys.find(36)).toBeUndefined();
});

test('listeners of the hotkeys are called for changes of their skills and items only', () => {
    const heard: string[] = [];
    fill(hotkey(APPLE), hotkey(BASH, 3));
    // Listening starts after `fill`, whose own `list` change would otherwise be heard too.
    const stop = hotkeys.onChange((change) => heard.push('id' in change ? `${change.kind} ${change.id}` : change.kind));
    // Item 501 is in no slot, so `setElement` returns before it tells anyone. The same goes for
    // AID below.
    bag.setItems([apples(3), { ...apples(1), index: 3, ITID: 501 }]);
    bag.removeItem(2, 3);
    playerSkills.addSkill(skill(AID, 1));
    playerSkills.addSkill(skill(BASH, 1));
    stop();
    expect(heard).toEqual([`content ${APPLE}`, `content ${APPLE}`, `content ${BASH}`]);
});

test('the skills of a guild are requested when a slot holds one', () => {
    hotkeys.onGuildSkillsWanted = vi.fn();
    fill(hotkey(BASH, 1));
    expect(hotkeys.onGuildSkillsWanted).not.toHaveBeenCalled();
    // Two guild skills lead to a single request, because `setList` only asks whether there is at
    // least one.
    fill(hotkey(APPROVAL, 1), hotkey(APPROVAL + 1, 1));
    expect(hotkeys.onGuildSkillsWanted).toHaveBeenCalledOnce();
});

test.each([
    { name: 'for its own user', type: SELF, expected: ['use 2'] },
    { name: 'for a target', type: ENEMY, expected: ['aim 2'] },
    { name: 'for its user or a target', type: SELF | ENEMY, expected: ['use 2', 'aim 2'] },
    { name: 'without a use', type: 0, expected: [] },
    { name: 'that is not learned', type: SELF, level: 0, expected: [] },
])('using a skill $name, at the chosen level', ({ type, level = 3, expected }) => {
    const done: string[] = [];
    playerSkills.onUse = (_, usedLevel) => done.push(`use ${usedLevel}`);
    playerSkills.onAim = ({ useLevel }) => done.push(`aim ${useLevel}`);
    playerSkills.setSkills([skill(BASH, level, type)]);
    // One step down from the learned level 3 chooses 2, so the expected texts tell the chosen
    // level from the learned one.
    playerSkills.stepLevel(BASH, -1);
    playerSkills.useSkillID(BASH);
    expect(done).toEqual(expected);
});

test("only the master raises a guild's skills", () => {
    guildSkills.onRaise = vi.fn();
    guildSkills.setSkills([skill(APPROVAL, 0)]);
    guildSkills.setPoints(1);
    const canRaise = [false, true].map((isMaster) => {
        guild.setStanding({ right: 0, isMaster });
        guildSkills.raise(APPROVAL);
        // This is asked after `raise`, so the true for the master also shows that a request alone
        // doesn't use up the point.
        return guildSkills.canRaise(APPROVAL);
    });
    expect([canRaise, vi.mocked(guildSkills.onRaise).mock.calls]).toEqual([[false, true], [[APPROVAL]]]);
});

test.each([
    { name: 'a learned one', update: skill(AID, 1), isEntered: true },
    { name: 'one that can be learned now', update: skill(AID, 0), isEntered: true },
    { name: 'one that was taken away', update: { ...skill(AID, 0), upgradable: 0 }, isEntered: false },
])("an update enters an unknown skill of the player's own: $name", ({ update, isEntered }) => {
    // Both books get the same update, but only the player's was made with `learnsByUpdate`.
    for (const book of [playerSkills, homunculusSkills]) book.updateSkill(update);
    expect([playerSkills.owned.has(AID), homunculusSkills.owned.has(AID)]).toEqual([isEntered, false]);
});

test('a skill waits for its own cooldown or the common one, whichever is longer, and not for those of the last character', () => {
    const now = vi.spyOn(clock, 'now').mockReturnValue(1000);
    const wait = () => [BASH, AID].map((id) => cooldowns.getRemainingMs(id));
    cooldowns.start(4000, BASH);
    cooldowns.start(2000);
    expect(wait()).toEqual([4000, 2000]);
    now.mockReturnValue(2000);
    // This replaces the end at 5000 by one at 3000, which is also when the common time ends. On a
    // tie `find` returns the skill's own, hence a total of 1000 and not 2000.
    cooldowns.start(1000, BASH);
    expect([wait(), cooldowns.find(BASH).totalMs]).toEqual([[1000, 1000], 1000]);
    cooldowns.start(4000, BASH);
    expect(wait()).toEqual([4000, 1000]);
    cooldowns.start(0, BASH);
    expect(wait()).toEqual([1000, 1000]);
    // The clock still stands at 2000, so the zeros come from the clearing and not from time that
    // has passed.
    spans.stay.end();
    expect(wait()).toEqual([0, 0]);
});

test('the next character starts without skills, hotkeys and cooldowns of the last one', () => {
    playerSkills.setSkills([skill(BASH, 4)]);
    playerSkills.setPoints(5);
    fill(hotkey(BASH, 3));
    // Emptying the books alone would leave slot 0 filled, since the slot of a lost skill keeps its
    // level. The hotkeys have to be cleared as well.
    spans.stay.end();
    expect([findSkill(BASH), playerSkills.points, hotkeys.find(0)]).toEqual([undefined, 0, undefined]);
});
