import { transformSync } from 'esbuild';
import { expect, test } from 'vitest';
import { findCircles, readModules, resolveImport } from './moduleGraph';

// The process-wide modules of a floor call each other in circles. That is sound only while no module uses another of
// its circle as it loads, so every member must load as the first one of its circle, and without a page.

/**
 * The largest number of modules that may import each other in a circle. Such modules can only be understood together.
 */
const LARGEST_CIRCLE = 5;
const STARTS_A_PAGE = ['main.ts', 'touch-test/startTouchTest.ts'];
/** Stand-ins for the browser's classes that modules extend while they load. */
const PAGE_BASES = { HTMLElement: class {} };

type Exports = Record<string, unknown>;
type Load = (require: (id: string) => Exports, module: { exports: Exports }, exports: Exports) => void;

const compile = (text: string) =>
    transformSync(text, {
        loader: 'ts',
        format: 'cjs',
        target: 'es2023',
        define: { 'import.meta.url': '"http://localhost/"', 'import.meta.env': '{}' },
        logLevel: 'silent',
    }).code;

const isAsset = (id: string) => id.includes('?') || /\.(css|html|json|svg)$/.test(id);
const toModulePath = (from: string, id: string) => `${resolveImport(from, id).replace(/\.ts$/, '')}.ts`;

const loads = new Map<string, Load>();
const imports = new Map<string, string[]>();
const packages = new Map<string, Exports>();

for (const [path, text] of readModules()) {
    if (STARTS_A_PAGE.includes(path)) continue;
    const code = compile(text);
    const ids = [...code.matchAll(/\b(?:require|import)\("([^"]+)"\)/g)]
        .map(([, id]) => id)
        .filter((id) => !isAsset(id));
    loads.set(path, new Function('require', 'module', 'exports', code) as Load);
    imports.set(
        path,
        ids.filter((id) => id.startsWith('.')).map((id) => toModulePath(path, id)),
    );
    for (const id of ids) if (!id.startsWith('.') && !packages.has(id)) packages.set(id, await import(id));
}

const loaded = new Map<string, { exports: Exports }>();

function load(path: string): Exports {
    const known = loaded.get(path);
    if (known) return known.exports;
    const run = loads.get(path);
    if (!run) throw new Error(`${path} is not a module of src/`);
    const module = { exports: {} };
    loaded.set(path, module);
    const require = (id: string) =>
        isAsset(id) ? { default: '' } : (packages.get(id) ?? load(toModulePath(path, id)));
    run(require, module, module.exports);
    return module.exports;
}

test('no more than a few modules import each other in a circle', () => {
    expect(findCircles(imports).filter((circle) => circle.length > LARGEST_CIRCLE)).toEqual([]);
});

test('every module loads as the first of its circle, and without a page', () => {
    Object.assign(globalThis, PAGE_BASES);
    // `findCircles` lists a circle after everything that it imports, so that is loaded already.
    const faults = findCircles(imports).flatMap((circle) =>
        circle.flatMap((path) => {
            for (const member of circle) loaded.delete(member);
            try {
                load(path);
                return [];
            } catch (error) {
                return [`${path}: ${error}`];
            }
        }),
    );
    expect(faults).toEqual([]);
}, 120_000);
