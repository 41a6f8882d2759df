import { expect, test } from 'vitest';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import type { ReformRecord } from '../../db/state/itemRecords';
import { ItemTypes } from '../../db/tables/items/ItemTypes';
import { canReform, listReformMaterials, previewReform } from './recipeRules';

const knife: ItemEntry = { index: 2, ITID: 1201, type: ItemTypes.WEAPON, RefiningLevel: 5 };
const carded = { card1: 0, card2: 0, card3: 4001, card4: 0 };
const option = (index: number) => ({ index, value: 1, param: 0 });
const reform = (fields: Partial<ReformRecord>) =>
    ({ BaseItemId: 1201, ResultItemId: 1204, NeedRefineMin: 4, NeedRefineMax: 6, ...fields }) as ReformRecord;

test.each<[Partial<ReformRecord>, Partial<ItemEntry>, boolean]>([
    [{}, { RefiningLevel: 3 }, false],
    [{}, { RefiningLevel: 4 }, true],
    [{}, { RefiningLevel: 6, slot: carded }, true],
    [{}, { RefiningLevel: 7 }, false],
    [{ IsEmptySocket: true }, { slot: carded }, false],
    [{ NeedOptionNumMin: 2 }, { Options: [null, option(1), option(0)] }, false],
    [{ NeedOptionNumMin: 2 }, { Options: [null, option(1), option(2)] }, true],
])('a reform with %j takes a knife with %j: %s', (needs, fields, can) =>
    expect(canReform(reform(needs), { ...knife, ...fields })).toBe(can),
);

test('a result keeps grade and cards only where the reform says so', () => {
    const base = { ...knife, enchantgrade: 2, slot: carded };
    const lossy = previewReform(reform({ ChangeRefineValue: -2 }), base);
    expect(lossy).toMatchObject({ ITID: 1204, RefiningLevel: 3, enchantgrade: 0, slot: { card3: 0 } });
    const whole = previewReform(reform({ PreserveGrade: true, PreserveSocketItem: true }), base);
    expect(whole).toEqual({ ...base, ITID: 1204 });
});

test('the six materials with the lowest ids count, each by its first stack', () => {
    const Materials = [1300, 1201, 5, 4, 3, 2, 1].map((id) => ({ Material: '', MaterialItemID: id, Amount: 2 }));
    const stack = (count: number) => ({ index: count, ITID: 1, type: ItemTypes.ETC, count });
    const needs = listReformMaterials(reform({ Materials }), [knife, knife, stack(7), stack(9)]);
    expect(needs.map(({ ITID, held }) => `${ITID}:${held}`).join(' ')).toBe('1:7 2:0 3:0 4:0 5:0 1201:1');
});
