/*
 * Checks which tests `findNearTests` picks for a change, using a made-up project in place of the
 * real sources. `users` is shared by all tests; the one that needs a further entry copies the map
 * first, so the others don't see it. The expected results rest on the limits of two browser tests
 * and eight fast ones, which a changed file's own or nearest test may exceed.
 */
import { expect, test } from 'vitest';
import { findNearTests, type Users } from './findNearTests';

/**
 * Made-up sources: a module that all others use, and two folders in which each module has a browser test. Another test
 * reads the whole first folder, and one reads all sources.
 */
const modules = Array.from({ length: 60 }, (_, at) => `src/room${at % 2}/m${at}`);
const users: Users = new Map<string, string[]>([
    ['src/leaf.ts', [...modules.map((path) => `${path}.ts`), 'src/leaf.test.ts']],
    ...modules.map((path): [string, string[]] => [
        `${path}.ts`,
        [`${path}.browser.test.ts`, 'tools/stories/all.story.test.ts'],
    ]),
    ['src/room0', ['tools/room.test.ts']],
    ['src', ['tools/folders.test.ts']],
]);
const ownTests = (paths: readonly string[]) => paths.map((path) => `${path}.browser.test.ts`);

test('a file that everything uses brings its own test first, and few others', () => {
    const { chosen, left } = findNearTests(['src/leaf.ts'], users);
    expect(chosen[0]).toBe('src/leaf.test.ts');
    expect(chosen).toContain('tools/room.test.ts');
    expect(chosen).not.toContain('tools/folders.test.ts');
    expect(chosen.length).toBeLessThan(10);
    // 62 tests reach the leaf: its own, 60 browser tests and the one that reads `src/room0`. Four
    // are chosen, as only two browser tests fit, so 58 are left. The story counts in neither
    // number.
    expect(chosen.length + left).toBe(modules.length + 2);
});

test("each changed file's own test is run, however many files have changed", () => {
    const { chosen } = findNearTests(['src/leaf.ts', ...modules.map((path) => `${path}.ts`)], users);
    expect(chosen).toEqual(expect.arrayContaining(['src/leaf.test.ts', ...ownTests(modules)]));
});

test('a test that looks at all modules of a folder is near each of them, after its own test', () => {
    const survey = 'src/phone/survey.browser.test.ts';
    const { chosen } = findNearTests(['src/room0/m0.ts'], new Map([...users, ['src/room0/**/*.ts', [survey]]]));
    // The own test and the survey together use up both places for browser tests, so the order is
    // checked as well.
    expect(chosen.filter((path) => path.endsWith('.browser.test.ts'))).toEqual([...ownTests(['src/room0/m0']), survey]);
});

test('a story is run only when it has itself been changed', () => {
    const story = 'tools/stories/all.story.test.ts';
    expect(findNearTests(['src/room0/m0.ts'], users).chosen).not.toContain(story);
    expect(findNearTests([story, 'src/room0/m0.ts'], users).chosen).toEqual(
        expect.arrayContaining([story, ...ownTests(['src/room0/m0'])]),
    );
});
