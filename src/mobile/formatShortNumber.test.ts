import { expect, test } from 'vitest';
import { formatShortNumber } from './formatShortNumber';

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
])('%s is %s', (value, text) => expect(formatShortNumber(value)).toBe(text));
