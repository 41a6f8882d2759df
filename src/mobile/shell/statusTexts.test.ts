import { expect, test } from 'vitest';
import { describeExperience, describeGauge, fillOfSegment, formatShortNumber } from './statusTexts';

test.each([
    [240, 1000, { percent: 24, isLow: true, text: '240 / 1,000' }],
    [250, 1000, { percent: 25, isLow: false }],
    [12_345, 100, { percent: 100, now: 100, text: '12,345 / 100' }],
    [-5, 0, { percent: 0, now: 0, max: 1, text: '0 / 0' }],
])('describes a gauge of %i out of %i', (value, max, shown) => {
    expect(describeGauge({ value, max })).toMatchObject(shown);
});

test.each([
    [3, 8, { percentage: 37.5, available: true }],
    [1, 3, { percentage: 33.3, available: true }],
    [9, 8, { percentage: 100, available: true }],
    [70, 0, { percentage: 0, available: false }],
])('describes %i experience out of %i', (value, max, shown) => {
    expect(describeExperience({ value, max })).toEqual(shown);
});

test('37.5 % fill seven segments of the experience bar and half of the eighth', () => {
    expect([0, 6, 7, 8, 19].map((segment) => fillOfSegment(37.5, segment))).toEqual([100, 100, 50, 0, 0]);
});

test.each([
    [999.9, '999'],
    ['1,050', '1k'],
    [1999, '1.9k'],
    [999_999, '999.9k'],
    [1_234_567, '1.2m'],
    [25_000_000_000, '25b'],
    [-5, '0'],
    ['many', '0'],
    [Number.POSITIVE_INFINITY, '0'],
])('shortens %s to %s', (value, text) => expect(formatShortNumber(value)).toBe(text));
