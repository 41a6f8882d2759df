/*
 * Checks which lines an InputHistory keeps and how stepping through them ends.
 */
import { expect, test } from 'vitest';
import { InputHistory } from './InputHistory';

/**
 * A string is pushed character by character, so 'aba' stands for three typed lines.
 */
function fill(lines: Iterable<string>, uniqueKey = false): InputHistory {
    const history = new InputHistory(uniqueKey);
    for (const line of lines) history.push(line);
    return history;
}

test.each([
    ['aba', false, 'aba'],
    ['aba', true, 'ba'],
    ['aab', false, 'ab'],
])('"%s" is kept, with unique keys %s, as "%s"', (typed, uniqueKey, kept) => {
    expect(fill(typed, uniqueKey).list.join('')).toBe(kept);
});

// The lines are '0' to '50', so '0' is dropped and '1' becomes the oldest.
test('the 51st line drops the oldest', () => {
    const { list } = fill(Array.from({ length: 51 }, (_, i) => String(i)));
    expect([list.length, list[0]]).toEqual([50, '1']);
});

// The index starts at 2, after both lines, and goes 1, 0, 0, 1, 2, 2, 1.
test('stepping stops at the oldest line, and at the empty one after the newest', () => {
    const history = fill('ab');
    const steps = ['previous', 'previous', 'previous', 'next', 'next', 'next', 'previous'] as const;
    expect(steps.map((step) => history[step]())).toEqual(['b', 'a', 'a', 'b', '', '', 'b']);
    history.clear();
    expect(history.previous()).toBe('');
});
