/*
 * Checks that figures, stats and statuses return to their starting values when a stay ends, then
 * tries the limits of paying for a raise, timing a status and showing a weight. The stores are
 * shared and no hook resets them between tests, so a test must set the values it depends on.
 */
import { expect, test, vi } from 'vitest';
import { clock } from '../../core/clock';
import { spans } from '../../core/state/spans';
import { character } from './character';
import { describeMeans, isHeavy, listMeans } from './listMeans';
import { stats } from './stats';
import { statuses } from './statuses';

test('the values are reset for the next character, and listeners are called', () => {
    const read = () => [
        character.figures.guild,
        character.figures.hp.value,
        stats.values.statuspoint,
        statuses.active.size,
    ];
    let shown: unknown[] = [];
    // Reads all stores at every call, so `shown` ends up with what the last listener saw.
    const hear = () => {
        shown = read();
    };
    const stops = [character.onChange(hear), stats.onChange(hear), statuses.onChange(hear)];
    character.update({ guild: 'Lanterns', hp: { value: 5, max: 9 } });
    stats.update({ statuspoint: 7 });
    statuses.update(3, true);
    expect(shown).toEqual(['Lanterns', 5, 7, 1]);
    spans.stay.end();
    for (const stop of stops) stop();
    expect([shown, read()]).toEqual([
        ['', 0, 0, 0],
        ['', 0, 0, 0],
    ]);
});

test.each([
    { stat: 'str', cost: 5, isPaid: true },
    { stat: 'str', cost: 6, isPaid: false },
    // A stat at its limit costs 0 points, and can't be raised.
    { stat: 'str', cost: 0, isPaid: false },
    { stat: 'pow', cost: 1, isPaid: true },
    { stat: 'pow', cost: 2, isPaid: false },
] as const)('$stat for $cost of 5 points, or of 1 trait point', ({ stat, cost, isPaid }) => {
    // With 5 status points and 1 trait point, a cost of 2 is refused for `pow`, as traits can't be
    // paid with status points.
    stats.update({ statuspoint: 5, trait_point: 1, [`${stat}3`]: cost });
    expect(stats.canRaise(stat)).toBe(isPaid);
});

test.each([
    { isOn: true, remainingMs: 400, end: 1400 },
    { isOn: true, remainingMs: 9999, end: Number.POSITIVE_INFINITY },
    { isOn: true, remainingMs: undefined, end: Number.POSITIVE_INFINITY },
    { isOn: false, remainingMs: 400, end: 1400 },
    { isOn: false, remainingMs: 0, end: undefined },
    { isOn: false, remainingMs: undefined, end: undefined },
])('a status that is on: $isOn with $remainingMs ms left ends at $end', ({ isOn, remainingMs, end }) => {
    const now = vi.spyOn(clock, 'now').mockReturnValue(1000);
    // This earlier end at 1050 must give way to the new one, or vanish when the status goes off
    // with no time left.
    statuses.update(3, true, 50);
    statuses.update(3, isOn, remainingMs);
    now.mockRestore();
    expect(statuses.active.get(3)?.end).toBe(end);
});

// Exactly half the limit is already heavy. 9999 tenths are 999.9, which is cut to 999 and not
// rounded up. A limit of 0 gives no warning.
test.each([
    [10_000, 20_000, '1000 / 2000', true],
    [9999, 20_000, '999 / 2000', false],
    [0, 0, '0 / 0', false],
])('a weight of %i tenths out of %i', (value, max, text, isWarning) => {
    const [weight] = listMeans({ ...character.figures, weight: { value, max } });
    expect([describeMeans(weight), isHeavy(weight)]).toEqual([text, isWarning]);
});
