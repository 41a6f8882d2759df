/*
 * Runs single operations on a list of two entries and compares what is left, then checks that
 * adding copies the record.
 */
import { assert, test } from 'vitest';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { ItemList } from './ItemList';

/**
 * Without a count the entry is like equipment: the list treats it as one piece.
 */
const stack = (index: number, count?: number): ItemEntry => ({ index, ITID: 500 + index, type: 0, count });

/**
 * `left` lists index:count in order of arrival, with '-' for no count. The start is '1:5 2:-', so
 * adding 3 to entry 2 gives 1 + 3 = 4.
 */
const cases: { name: string; act(list: ItemList): unknown; left: string }[] = [
    { name: 'an entry without a count stacks as one', act: (list) => list.add(stack(2, 3)), left: '1:5 2:4' },
    {
        name: 'an entry takes the place of the one with its index',
        act: (list) => list.set(stack(1, 9)),
        left: '1:9 2:-',
    },
    { name: 'part of a stack is taken', act: (list) => list.take(1, 4), left: '1:1 2:-' },
    { name: 'more than the stack is taken', act: (list) => list.take(1, 6), left: '2:-' },
    { name: 'equipment is taken whole', act: (list) => list.take(2, 1), left: '1:5' },
    { name: 'a negative amount adds nothing', act: (list) => list.take(1, -2), left: '1:5 2:-' },
    { name: 'an amount that is no number takes nothing', act: (list) => list.take(1, Number.NaN), left: '1:5 2:-' },
    { name: 'an unknown index changes nothing', act: (list) => list.take(7, 1), left: '1:5 2:-' },
    { name: 'a count of 0 removes the entry', act: (list) => list.setCount(1, 0), left: '2:-' },
];
test.each(cases)('$name', ({ act, left }) => {
    const list = new ItemList();
    list.set(stack(1, 5));
    list.set(stack(2));
    act(list);
    assert.equal(list.entries.map(({ index, count }) => `${index}:${count ?? '-'}`).join(' '), left);
});

// Taking 2 of 5 leaves 3 in the list, while the given record keeps its 5; a shared record would
// show 3 in both.
test('an added entry is a copy, so that two lists can count it separately', () => {
    const given = stack(1, 5);
    const list = new ItemList();
    list.add(given);
    list.take(1, 2);
    assert.deepEqual([given.count, list.get(1)?.count], [5, 3]);
});
