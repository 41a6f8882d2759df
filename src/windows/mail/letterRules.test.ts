import { expect, test } from 'vitest';
import { cutToBytes, shorten } from '../../core/text/formatText';
import { formatMailDate, getPostage, readZeny, stripSignAndTabs } from './letterRules';

test.each([
    ['1000', 2, 5020],
    ['49', 0, 0],
    ['1,550.9', 0, 31],
    ['', 1, 2500],
    ['-500', 0, 0],
    ['many', 0, 0],
    ['1e999', 0, 0],
])('"%s" zeny and %i entries cost %i', (typed, entries, postage) =>
    expect(getPostage(readZeny(typed), entries)).toBe(postage),
);

test('texts are cleaned once, and cut between characters', () => {
    expect(['%Ro\twan', '$$5', 'a$'].map(stripSignAndTabs)).toEqual(['Rowan', '$5', 'a$']);
    expect(['abc', 'abcd', 'ab🌿d'].map((text) => shorten(text, 3))).toEqual(['abc', 'abc...', 'ab🌿...']);
    expect([4, 5].map((bytes) => cutToBytes('a🌿b', bytes))).toEqual(['a', 'a🌿']);
});

test('a date is written as month, day and year', () =>
    expect(formatMailDate(new Date(2024, 2, 5, 23, 30).getTime() / 1000)).toBe('03 05 24'));
