import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';
import { transformSync } from 'esbuild';
import { expect, test } from 'vitest';

// The process-wide modules call each other in circles. That is sound only while no module uses another as it loads,
// so every module must load as the first one, in a module graph of its own, and without a page.

const SOURCE = fileURLToPath(new URL('../src', import.meta.url));
const STARTS_THE_PAGE = ['main.ts'];
/** Base classes that page modules extend while they load. */
const PAGE_BASES = { HTMLElement: class {} };

type Exports = Record<string, unknown>;
type Load = (require: (id: string) => Exports, module: { exports: Exports }, exports: Exports) => void;

const isModule = (path: string) => path.endsWith('.ts') && !/\.(test|bench|d)\.ts$/.test(path);
const paths = readdirSync(SOURCE, { recursive: true, encoding: 'utf8' }).filter(isModule);

function compile(path: string): Load {
    const { code } = transformSync(readFileSync(join(SOURCE, path), 'utf8'), {
        loader: 'ts',
        format: 'cjs',
        target: 'es2023',
        define: { 'import.meta.url': '"http://localhost/"', 'import.meta.env': '{}' },
        logLevel: 'silent',
    });
    return new Function('require', 'module', 'exports', code) as Load;
}

const loads = new Map(paths.map((path) => [path, compile(path)]));

async function importPackages(): Promise<Map<string, Exports>> {
    const packages = new Map<string, Exports>();
    for (const path of paths) {
        const imports = readFileSync(join(SOURCE, path), 'utf8').matchAll(/^(?:import|} from) .*?'([^'.][^']*)';$/gm);
        for (const [, id] of imports) {
            if (!packages.has(id)) packages.set(id, await import(id));
        }
    }
    return packages;
}

const packages = await importPackages();

function loadFirst(entry: string): void {
    const loaded = new Map<string, { exports: Exports }>();
    const load = (path: string): Exports => {
        const known = loaded.get(path);
        if (known) return known.exports;
        const run = loads.get(path);
        if (!run) throw new Error(`${path} is not a module of src/`);
        const module = { exports: {} };
        loaded.set(path, module);
        run((id) => resolve(id, path), module, module.exports);
        return module.exports;
    };
    const resolve = (id: string, from: string): Exports => {
        if (!id.startsWith('.')) return packages.get(id) ?? {};
        if (id.includes('?') || /\.(css|html|json)$/.test(id)) return { default: '' };
        return load(relative('.', join(dirname(from), `${id.replace(/\.ts$/, '')}.ts`)));
    };
    load(entry);
}

test('every module loads first, and without a page', () => {
    Object.assign(globalThis, PAGE_BASES);
    const faults = paths
        .filter((path) => !STARTS_THE_PAGE.includes(path))
        .flatMap((path) => {
            try {
                loadFirst(path);
                return [];
            } catch (error) {
                return [`${path}: ${error}`];
            }
        });
    expect(faults).toEqual([]);
}, 120_000);
