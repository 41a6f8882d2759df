/*
 * Checks glyph placement as text, where each glyph reads "number,x,y": "0,100,60" is the digit 0
 * at x 100 and y 60.
 */
import { expect, test } from 'vitest';
import { placeRanking, placeTime } from './pvpGlyphs';

test.each([
    ['9 seconds', placeTime(9), '0,100,60 9,150,60'],
    ['75 seconds', placeTime(75), '0,25,60 1,75,60 10,125,60 1,175,60 5,225,60'],
    ['third of ten', placeRanking(3, 10), '3,64,46 10,92,52 1,120,58 0,148,58'],
    ['a minus sign is counted and not drawn', placeRanking(-1, 2), '1,64,46 10,92,52 2,120,58'],
])('%s', (_, glyphs, expected) => expect(glyphs.join(' ')).toBe(expected));
