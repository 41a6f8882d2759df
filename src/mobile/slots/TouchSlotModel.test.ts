import { expect, test } from 'vitest';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { loadTouchSlotModel } from './loadTouchSlotModel';
import { itemSlotEntry, resolveItemSlot, skillSlotEntry } from './slotEntries';
import {
    addSkillSlot,
    combatSlotPosition,
    createDefaultTouchSlotModel,
    removeTouchSlot,
    rotateSkillSets,
    setItemPage,
    touchSlotStorageKey,
} from './TouchSlotModel';

const load = (record: unknown) =>
    loadTouchSlotModel({ getItem: () => (typeof record === 'string' ? record : JSON.stringify(record)) }, 'key');
const skills = (length: number) => Array.from({ length }, (_, at) => ({ id: at + 1, level: 1 }));
const items = (length: number, from = 501) => Array.from({ length }, (_, at) => ({ id: from + at }));
const empty = (length: number) => Array(length).fill(null);
const AT = { x: 0.5, y: 0.25 };

test.each<[string, unknown, object]>([
    ['no JSON', '{"skills":[', { skills: empty(9), items: empty(5), skillIconSize: 34 }],
    ['null', 'null', { skills: empty(9), skillSet: 1 }],
    [
        'the longest set decides',
        { skills: skills(12), thirdSkills: skills(15) },
        { skills: [...skills(12), ...empty(3)] },
    ],
    ['too many skills', { skills: skills(40) }, { skills: skills(37) }],
    [
        'two old sets',
        { skillSet: 2, alternateSkills: skills(9) },
        { alternateSkills: empty(9), thirdSkills: skills(9) },
    ],
    ['three sets', { skillSet: 2, skillSetVersion: 2, alternateSkills: skills(9) }, { alternateSkills: skills(9) }],
    ['one old list', { items: items(20), itemPage: 3 }, { items: items(5, 511), legacyItemOverflow: items(5, 516) }],
    [
        'bad slots',
        { skills: [{ id: 28, level: 0 }, 7], items: [{ id: 0 }, 'x'] },
        { skills: empty(9), items: empty(5) },
    ],
    [
        'a field of the wrong kind costs only itself',
        { itemPageVersion: 1, itemPages: [items(5)], legacyItemOverflow: 5, sizes: 'x', positions: { 'hud:loot': AT } },
        { items: items(5), layouts: { landscape: { 'hud:loot': AT }, portrait: { 'hud:loot': AT } } },
    ],
])('loading: %s', (_, record, expected) => {
    const model = load(record);
    expect(model).toMatchObject(expected);
    expect(JSON.stringify(load(model))).toBe(JSON.stringify(model));
});

test('places and sizes are kept only for controls that exist, and within their limits', () => {
    const landscape = {
        'skills:0': { x: 1.4, y: -2 },
        'items:7': AT,
        'skills:12': AT,
        'hud:toString': AT,
        'items:0': null,
    };
    const sizes = { 'hud:quick': 50, 'hud:joystick': 150, 'hud:attack': 111, 'skills:0': 80, 'items:2': 40.5 };
    const model = load({ layouts: { landscape }, sizes, items: [{ id: 501, indexHint: 3 }] });
    expect(model.layouts).toEqual({ landscape: { 'skills:0': { x: 1, y: 0 } }, portrait: {} });
    expect(model.sizes).toEqual({ 'hud:joystick': 150 });
    expect(model.items[0]).toEqual({ id: 501 });
});

test('slots are added up to the limit, and those after a removed one keep their places', () => {
    const model = createDefaultTouchSlotModel();
    expect(removeTouchSlot(model, 'skills', 0)).toBe(false);
    expect(addSkillSlot(model, 'items')).toBe(-1);
    while (addSkillSlot(model, 'skills') >= 0);
    expect(model.thirdSkills).toHaveLength(33);

    model.layouts.portrait = { 'skills:10': { x: 0, y: 0 }, 'skills:32': AT };
    model.sizes = { 'skills:9': 40, 'skills:11': 50 };
    expect([-1, 1.5, 33, 10].map((index) => removeTouchSlot(model, 'skills', index))).toEqual([
        false,
        false,
        false,
        true,
    ]);
    expect(model.layouts.portrait).toEqual({ 'skills:31': AT });
    expect(model.sizes).toEqual({ 'skills:9': 40, 'skills:10': 50 });
    expect(() => combatSlotPosition(9)).toThrow('Unknown combat skill slot');
});

test('skill sets take turns, and a change on an item page is stored', () => {
    const model = createDefaultTouchSlotModel();
    [model.skills[0], model.alternateSkills[0], model.thirdSkills[0]] = skills(3);
    expect([0, 1, 2].map(() => `${rotateSkillSets(model)}:${model.skills[0]?.id}`)).toEqual(['2:2', '3:3', '1:1']);
    expect([0, 4, 1.5, 2].map((page) => setItemPage(model, page))).toEqual([false, false, false, true]);
    model.items[1] = { id: 501 };
    expect(load(model).itemPages[1][1]).toEqual({ id: 501 });
});

test('stored slots belong to one character on one server', () => {
    expect(touchSlotStorageKey('A:b c', 7)).toBe('hearthvale.touch-slots.v1:A%3Ab%20c:7');
    expect(touchSlotStorageKey('', 7)).toBe('hearthvale.touch-slots.v1:Hearthvale:7');
    expect(touchSlotStorageKey('A', 0)).toBeNull();
});

test.each([
    [{ type: 1, level: 5, selectedLevel: 3 }, 3],
    [{ type: 1, level: 5, selectedLevel: 0 }, 5],
    [{ type: 1, level: 2, selectedLevel: 9 }, 2],
    [{ type: 0, level: 5 }, undefined],
    [{ type: 1, level: 0 }, undefined],
])('the skill %o goes into a slot at level %s', (skill, level) => {
    expect(skillSlotEntry({ SKID: 5, ...skill })?.level).toBe(level);
});

test('a slot finds its own piece of equipment or an equal one, and any stack of a usable item', () => {
    const sword = (index: number, RefiningLevel = 7): ItemEntry => ({ index, ITID: 1101, type: 5, RefiningLevel });
    const slot = itemSlotEntry(sword(4));
    expect(slot?.equipment).toBe('[5,7,0,[0,0,0,0],[],0,0]');
    expect(resolveItemSlot([sword(2), sword(4)], slot)?.index).toBe(4);
    expect(resolveItemSlot([sword(2), sword(4, 8)], slot)?.index).toBe(2);
    expect(resolveItemSlot([sword(4, 8)], slot)).toBeNull();

    const potion = (index: number, count: number): ItemEntry => ({ index, ITID: 501, type: 0, count });
    expect(itemSlotEntry(potion(2, 0))).toBeNull();
    expect(resolveItemSlot([potion(2, 0), potion(9, 1)], itemSlotEntry(potion(2, 5)))?.index).toBe(9);
});
