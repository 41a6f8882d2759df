import { readdirSync, readFileSync } from 'node:fs';
import { posix } from 'node:path';
import { fileURLToPath } from 'node:url';

export const SOURCE = fileURLToPath(new URL('../src', import.meta.url));

const isModule = (path: string) => path.endsWith('.ts') && !/\.(test|bench|d)\.ts$/.test(path);

/** The text of every module that ships, by its path in `src/`. */
export function readModules(): Map<string, string> {
    const paths = readdirSync(SOURCE, { recursive: true, encoding: 'utf8' }).filter(isModule);
    return new Map(paths.map((path) => [path.replaceAll('\\', '/'), readFileSync(`${SOURCE}/${path}`, 'utf8')]));
}

/** Resolves a relative import to its path in `src/`. */
export const resolveImport = (from: string, id: string) => posix.join(posix.dirname(from), id);

/** The groups of modules that import each other in a circle; a module that is in none is a group of its own. */
export function findCircles(imports: ReadonlyMap<string, readonly string[]>): string[][] {
    const circles: string[][] = [];
    const open: string[] = [];
    /** For each module visited so far, its index in `open`, or infinity once its circle is known. */
    const depths = new Map<string, number>();
    const visit = (path: string): number => {
        const known = depths.get(path);
        if (known !== undefined) return known;
        const depth = open.push(path) - 1;
        depths.set(path, depth);
        const lowest = Math.min(depth, ...(imports.get(path) ?? []).map(visit));
        if (lowest === depth) {
            const circle = open.splice(depth);
            for (const member of circle) depths.set(member, Number.POSITIVE_INFINITY);
            circles.push(circle);
        }
        return lowest;
    };
    for (const path of imports.keys()) visit(path);
    return circles;
}
