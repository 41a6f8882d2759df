/**
 * Number of test files that are enough. Browser tests load much of the game, so one counts as much as several fast
 * ones.
 */
const MOST = { fast: 8, browser: 2 };

/** For each file, the files that name it. A folder has an entry too, with the files that read the whole folder. */
export type Users = ReadonlyMap<string, readonly string[]>;

const isStory = (path: string) => path.endsWith('.story.test.ts');
const isInBrowser = (path: string) => path.endsWith('.browser.test.ts');
const withoutEnding = (path: string) => path.replace(/(\.(browser|story|test|d))*\.\w+$/, '');

/** Counts the folders that two files share. */
function countShared(path: string, other: string): number {
    const [folders, others] = [path.split('/'), other.split('/')];
    const parted = folders.findIndex((folder, depth) => folder !== others[depth]);
    return parted < 0 ? folders.length : parted;
}

/** Lists the tests that open all modules below one of the file's folders, such as the one that looks at all windows. */
function listSurveys(change: string, users: Users): string[] {
    const folders = change.split('/').slice(0, -1);
    return folders.flatMap((_, i) => users.get(`${folders.slice(0, i + 1).join('/')}/**/*.ts`) ?? []);
}

/**
 * Lists all tests that reach a file: its own test first, then those that look at its whole folder, then by the number of
 * imports between them. Among equals, the closest folder comes first.
 */
function listByDistance(change: string, users: Users): string[] {
    const reached = new Set([change]);
    for (let ring = [change]; ring.length > 0; ) {
        // A test that reads the file's whole folder is one step away, and one that reads the folder above it is two. A
        // test that reads all sources is near nothing.
        const next = ring.flatMap((path) => [...(users.get(path) ?? []), path.split('/').slice(0, -1).join('/')]);
        ring = [...new Set(next)]
            .filter((path) => path.includes('/') && !reached.has(path))
            .sort((one, other) => countShared(other, change) - countShared(one, change));
        for (const path of ring) reached.add(path);
    }
    const surveys = new Set(listSurveys(change, users));
    const rank = (path: string) => {
        if (withoutEnding(path) === withoutEnding(change)) return 0;
        return surveys.has(path) ? 1 : 2;
    };
    return [...new Set([...reached, ...surveys])]
        .filter((path) => path.endsWith('.test.ts') && (path === change || !isStory(path)))
        .sort((one, other) => rank(one) - rank(other));
}

/**
 * The tests worth running after a change: for each changed file its own and the nearest one in any case, then the next
 * nearest of each in turn, until there are enough. A story is only run when it has itself been changed.
 */
export function findNearTests(changes: readonly string[], users: Users): { chosen: string[]; left: number } {
    const lists = changes.map((change) => ({ change, tests: listByDistance(change, users) }));
    const chosen = new Set<string>();
    for (const { change, tests } of lists) {
        for (const [at, path] of tests.entries()) {
            if (at === 0 || withoutEnding(path) === withoutEnding(change)) chosen.add(path);
        }
    }
    const count = { fast: 0, browser: 0 };
    for (const path of chosen) count[isInBrowser(path) ? 'browser' : 'fast']++;
    const longest = Math.max(0, ...lists.map(({ tests }) => tests.length));
    for (let at = 0; at < longest; at++) {
        for (const { tests } of lists) {
            const path = tests[at];
            const kind = path && isInBrowser(path) ? 'browser' : 'fast';
            if (!path || chosen.has(path) || count[kind] >= MOST[kind]) continue;
            chosen.add(path);
            count[kind]++;
        }
    }
    const all = new Set(lists.flatMap(({ tests }) => tests));
    return { chosen: [...chosen], left: all.size - chosen.size };
}
