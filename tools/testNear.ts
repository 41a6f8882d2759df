import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { findNearTests, type Users } from './findNearTests';
import { resolveImport } from './moduleGraph';

// Runs the tests near a change: npm run near [file ...]
// Without file names, the change is whatever differs from the last commit, or else the last commit itself.

/** Finds the relative addresses in a source: those of imports, styles, workers and texts. */
const ADDRESS = /['"`](\.{1,2}\/[^'"`?\n]+)/g;
/** Imports of types don't count, because the type check covers them. */
const TYPE_IMPORT = /^import type [^;]*;$/gm;
const SAMPLE_GAME = 'tools/sample-game/buildSampleGame.ts';

const root = fileURLToPath(new URL('..', import.meta.url));
const git = (...args: string[]) =>
    execFileSync('git', args, { cwd: root, encoding: 'utf8' }).split('\n').filter(Boolean);

function findChanges(): string[] {
    const open = [...git('diff', '--name-only', 'HEAD'), ...git('ls-files', '--others', '--exclude-standard')];
    return open.length > 0 ? open : git('diff', '--name-only', 'HEAD~1');
}

/** Counts how often a text has the name of a file, without its folders and endings. */
const countNames = (text: string, file: string) => text.split(file.split('/').at(-1)!.split('.')[0]).length - 1;

/**
 * Finds, for each file, the files that import or read it. Those that mention its name most often come first: a test
 * that mentions a module many times is probably about that module.
 */
function readUsers(): Users {
    const paths = ['src', 'tools'].flatMap((folder) =>
        readdirSync(`${root}/${folder}`, { recursive: true, encoding: 'utf8' }).map(
            (path) => `${folder}/${path.replaceAll('\\', '/')}`,
        ),
    );
    const known = new Set(paths);
    const users = new Map<string, Map<string, number>>();
    for (const path of paths.filter((path) => path.endsWith('.ts'))) {
        const text = readFileSync(`${root}/${path}`, 'utf8').replaceAll(TYPE_IMPORT, '');
        for (const [, address] of text.matchAll(ADDRESS)) {
            const named = resolveImport(path, address).replace(/\/$/, '');
            const file = known.has(`${named}.ts`) ? `${named}.ts` : named;
            users.set(file, (users.get(file) ?? new Map()).set(path, countNames(text, file)));
        }
    }
    return new Map(
        [...users].map(([file, counts]) => [
            file,
            [...counts].sort(([, one], [, other]) => other - one).map(([path]) => path),
        ]),
    );
}

/** When a file was last written; 0 if it isn't there. */
const writtenAt = (path: string) => statSync(`${root}/${path}`, { throwIfNoEntry: false })?.mtimeMs ?? 0;

/** Builds the sample game, unless none of its sources has changed since the last time. */
function buildSampleGame(users: Users): void {
    const builtAt = writtenAt('public/asset-index.json');
    const sources = new Set([SAMPLE_GAME]);
    // The loop also visits the files that it adds to the set on its way.
    for (const source of sources) {
        for (const [path, by] of users) if (by.includes(source)) sources.add(path);
    }
    // The scripts of the sample game also name the files that they write to `public`. Those are results, not sources.
    const files = [...sources].filter((path) => /^(src|tools)\/.*\.\w+$/.test(path));
    if (files.every((path) => writtenAt(path) < builtAt)) return;
    execFileSync('npx', ['tsx', SAMPLE_GAME], { cwd: root, stdio: 'inherit' });
}

const named = process.argv.slice(2);
const changes = named.length > 0 ? named.map((path) => path.replace(/^\.\//, '')) : findChanges();
const users = readUsers();
buildSampleGame(users);
const { chosen, left } = findNearTests(changes, users);
// If a file was deleted, its test may be gone, too.
const tests = chosen.filter((path) => existsSync(`${root}/${path}`));
if (left > 0) console.log(`${left} tests that lie farther off are left to npm test.`);
if (tests.length === 0) console.log('No test reaches these files.');
else process.exitCode = spawnSync('npx', ['vitest', 'run', ...tests], { cwd: root, stdio: 'inherit' }).status ?? 1;
