/*
 * Runs a small index over names collected earlier and checks which of them are dropped, kept or
 * added.
 */
import { expect, test } from 'vitest';
import type { NamePlace } from '../../core/files/nameSearch';
import { collectFromIndex, createNames } from './collectNames';

/** A folder named "몸" (body), in the bytes of the Korean code page. */
const FOLDER = 'data/\xB8\xF6/';
const places: readonly NamePlace[] = [{ kind: 'body', folder: FOLDER, ending: '_\xBF\xA9.spr' }];

test('an index adds ASCII names, removes deleted files, and does not damage Korean names', async () => {
    const names = createNames();
    for (const name of ['Knight', 'smith', '\xC0\xFC']) names.body.add(name);
    // Lower-casing turns the bytes \xC7\xD8 into \xE7\xF8, so that key must add no name.
    const inIndex = (name: string) => `${FOLDER}${name}_\xBF\xA9.spr`.toLowerCase();
    const files = {
        [inIndex('KNIGHT')]: null,
        [inIndex('monk')]: 'a.bin',
        [inIndex('\xC7\xD8')]: 'b.bin',
        other: 'c.bin',
    };
    await collectFromIndex(files, places, names);
    // A set keeps insertion order, so the surviving names come before the added one.
    expect([...names.body]).toEqual(['smith', '\xC0\xFC', 'monk']);
});
