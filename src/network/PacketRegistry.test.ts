/*
 * Guards against two structures that claim one packet id, since the registry holds one entry per
 * id.
 */
import { expect, test } from 'vitest';
import { listIncoming } from './PacketRegistry';

test('no incoming id has two structures', () => {
    const ids = listIncoming().map(([id]) => id);
    const repeated = ids.filter((id, place) => ids.indexOf(id) !== place).map((id) => id.toString(16));
    expect(repeated).toEqual([]);
});
