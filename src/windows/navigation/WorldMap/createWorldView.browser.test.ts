/*
 * Checks in a real DOM which source names a map's box, using three maps that differ only in where
 * their names are recorded.
 */
import { expect, test } from 'vitest';
import { LoadedTables } from '../../../db/state/LoadedTables';
import { MapInfo } from '../../../db/tables/world/MapInfo';
import { createWorldView } from './createWorldView';
import { readSettings } from './worldLayout';

test('maps are named by their full record, or else by the short table of names', () => {
    const always = { ep_from: 0, ep_to: 99 };
    const maps = ['brook', 'xmas', 'hollow'].map((id) => ({
        ...always,
        id,
        name: id,
        top: 0,
        left: 0,
        width: 9,
        height: 9,
    }));
    // Both maps get a short name, but "xmas" is expected to show the name from its full record,
    // which proves the precedence. "hollow" gets no entry here, so its label stays blank.
    for (const id of ['brook', 'xmas']) LoadedTables.MapTable[`${id}.rsw`] = { name: `The ${id}` };
    const view = createWorldView({ ...always, id: 'world', name: 'World', maps }, '', readSettings(null), 'brook');
    const names = [...view.querySelectorAll('.display-name')].map(({ textContent }) => textContent);
    expect(names).toEqual(['The brook', MapInfo['xmas.rsw']?.displayName, '']);
});
