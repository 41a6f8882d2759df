import { execFileSync, spawnSync } from 'node:child_process';
import { readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { resolveImport } from './moduleGraph';

// The tests near a change: npm run near [file ...]
// Without names, near what differs from the last commit, or else near the last commit itself. All fast tests that reach
// a changed file by their imports are run, of the browser tests those by the shortest way, and a story only if it has
// itself been changed.

const MOST_BROWSER_TESTS = 8;
/** Styles, workers and texts of pages are named by relative addresses too. */
const ADDRESS = /['"`](\.{1,2}\/[^'"`?\n]+)/g;
/** What only names types is the type check's. */
const TYPE_IMPORT = /^import type [^;]*;$/gm;

const root = fileURLToPath(new URL('..', import.meta.url));
const git = (...args: string[]) =>
    execFileSync('git', args, { cwd: root, encoding: 'utf8' }).split('\n').filter(Boolean);

function findChanges(): string[] {
    const open = [...git('diff', '--name-only', 'HEAD'), ...git('ls-files', '--others', '--exclude-standard')];
    return open.length > 0 ? open : git('diff', '--name-only', 'HEAD~1');
}

/** The files that name each file. */
function readUsers(): Map<string, string[]> {
    const paths = ['src', 'tools'].flatMap((folder) =>
        readdirSync(`${root}/${folder}`, { recursive: true, encoding: 'utf8' }).map(
            (path) => `${folder}/${path.replaceAll('\\', '/')}`,
        ),
    );
    const known = new Set(paths);
    const users = new Map<string, string[]>();
    for (const path of paths.filter((path) => path.endsWith('.ts'))) {
        const text = readFileSync(`${root}/${path}`, 'utf8').replaceAll(TYPE_IMPORT, '');
        for (const [, address] of text.matchAll(ADDRESS)) {
            const named = resolveImport(path, address);
            const file = known.has(`${named}.ts`) ? `${named}.ts` : named;
            users.set(file, [...(users.get(file) ?? []), path]);
        }
    }
    return users;
}

/** How many folders a file shares with the nearest of the changed ones. */
function countShared(path: string, changes: readonly string[]): number {
    const folders = path.split('/');
    return Math.max(
        ...changes.map((change) => {
            const others = change.split('/');
            const parted = folders.findIndex((folder, depth) => folder !== others[depth]);
            return parted < 0 ? folders.length : parted;
        }),
    );
}

/** All that reaches the changed files: by the fewest imports first, and among equals by the closest folder. */
function findReach(changes: readonly string[]): string[] {
    const users = readUsers();
    // Some tests read whole folders.
    const folders = changes.flatMap((path) =>
        path.split('/').map((_, depth, parts) => parts.slice(0, depth).join('/')),
    );
    const reached = new Set(changes);
    for (let ring = [...changes, ...folders]; ring.length > 0; ) {
        ring = [...new Set(ring.flatMap((path) => users.get(path) ?? []))]
            .filter((path) => !reached.has(path))
            .sort((one, other) => countShared(other, changes) - countShared(one, changes));
        for (const path of ring) reached.add(path);
    }
    return [...reached];
}

const named = process.argv.slice(2);
const changes = named.length > 0 ? named.map((path) => path.replace(/^\.\//, '')) : findChanges();
const tests = findReach(changes).filter((path) => path.endsWith('.test.ts'));
const inBrowser = tests.filter((path) => path.endsWith('.browser.test.ts'));
const chosen = [
    ...tests.filter((path) => !/\.(browser|story)\.test\.ts$/.test(path)),
    ...inBrowser.slice(0, MOST_BROWSER_TESTS),
    ...changes.filter((path) => path.endsWith('.story.test.ts')),
];
const left = inBrowser.length - MOST_BROWSER_TESTS;
if (left > 0) console.log(`${left} browser tests that lie farther off are left to npm test.`);
if (chosen.length === 0) console.log('No test reaches these files.');
else process.exitCode = spawnSync('npx', ['vitest', 'run', ...chosen], { cwd: root, stdio: 'inherit' }).status ?? 1;
