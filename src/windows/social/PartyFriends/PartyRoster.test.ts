/*
 * Checks when `merge` asks for a row to be redrawn, and when the classic list accepts a life
 * report. Each case of the table merges the same member twice, the second time with some fields
 * changed.
 */
import { expect, test } from 'vitest';
import { type PartyMember, PartyRoster } from './PartyRoster';

/**
 * `merge` stores a copy, so the cases can share this record.
 */
const HAZEL: PartyMember = { AID: 7, characterName: 'Hazel', mapName: 'a.gat', role: 1, state: 0, baseLevel: 9 };

// biome-ignore format: one case a row
test.each([
    { name: 'only her life is new', isRenewed: true, update: { life: { hp: 1, hp_max: 2 } }, redrawn: false, count: 1 },
    { name: 'she becomes the leader', isRenewed: true, update: { role: 0 }, redrawn: true, count: 1 },
    { name: 'she returns under another id', isRenewed: true, update: { AID: 8 }, redrawn: true, count: 1 },
    { name: 'the same in the classic list', isRenewed: false, update: { AID: 8 }, redrawn: true, count: 2 },
])('$name', ({ isRenewed, update, redrawn, count }) => {
    const roster = new PartyRoster(isRenewed);
    roster.merge(HAZEL);
    // In the classic list id 8 doesn't match the kept id 7, so a second member is added despite
    // the equal name.
    expect([roster.merge({ ...HAZEL, ...update }) !== undefined, roster.members.length]).toEqual([redrawn, count]);
});

test('the classic list takes no life report for a member until she is online', () => {
    const roster = new PartyRoster(false);
    roster.merge({ ...HAZEL, state: 1 });
    expect(roster.setLife(7, { hp: 1, hp_max: 2 })).toBeUndefined();
    roster.merge(HAZEL);
    expect(roster.setLife(7, { hp: 1, hp_max: 2 })?.life?.hp).toBe(1);
});
