import { expect, test } from 'vitest';
import { createDialogGuard } from './createDialogGuard';

test('an item that opens a dialog blocks the HUD until the dialog has closed, or has not come in time', () => {
    let time = 1000;
    const guard = createDialogGuard({ now: () => time });
    const isBlockedAt = (ms: number) => {
        time = ms;
        return guard.blocked;
    };
    expect([guard.beginItem(501), guard.blocked]).toEqual([true, false]);
    expect([guard.beginItem(62000), guard.beginItem(62000)]).toEqual([true, false]);
    expect([3999, 4000].map(isBlockedAt)).toEqual([true, false]);

    guard.beginItem(62055);
    guard.observe(true);
    expect(isBlockedAt(5000)).toBe(true);
    guard.observe(false);
    expect([5399, 5400].map(isBlockedAt)).toEqual([true, false]);
});
