import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { findNearTests, type Users } from './findNearTests';
import { resolveImport } from './moduleGraph';

// The tests near a change: npm run near [file ...]
// Without names, near what differs from the last commit, or else near the last commit itself.

/** Styles, workers and texts of pages are named by relative addresses too. */
const ADDRESS = /['"`](\.{1,2}\/[^'"`?\n]+)/g;
/** Imports of types don't count, because the type check covers them. */
const TYPE_IMPORT = /^import type [^;]*;$/gm;

const root = fileURLToPath(new URL('..', import.meta.url));
const git = (...args: string[]) =>
    execFileSync('git', args, { cwd: root, encoding: 'utf8' }).split('\n').filter(Boolean);

function findChanges(): string[] {
    const open = [...git('diff', '--name-only', 'HEAD'), ...git('ls-files', '--others', '--exclude-standard')];
    return open.length > 0 ? open : git('diff', '--name-only', 'HEAD~1');
}

function readUsers(): Users {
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
            const named = resolveImport(path, address).replace(/\/$/, '');
            const file = known.has(`${named}.ts`) ? `${named}.ts` : named;
            users.set(file, [...(users.get(file) ?? []), path]);
        }
    }
    return users;
}

const named = process.argv.slice(2);
const changes = named.length > 0 ? named.map((path) => path.replace(/^\.\//, '')) : findChanges();
const { chosen, left } = findNearTests(changes, readUsers());
// The test of a deleted file may have been deleted as well.
const tests = chosen.filter((path) => existsSync(`${root}/${path}`));
if (left > 0) console.log(`${left} tests that lie farther off are left to npm test.`);
if (tests.length === 0) console.log('No test reaches these files.');
else process.exitCode = spawnSync('npx', ['vitest', 'run', ...tests], { cwd: root, stdio: 'inherit' }).status ?? 1;
