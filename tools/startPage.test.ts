import { transformSync } from 'esbuild';
import { expect, test } from 'vitest';
import { readModules, resolveImport } from './moduleGraph';

/** What the start page may load: its own folders, the small helpers at the top of `core`, and the settings' reader and check. */
const OWN =
    /^(main\.ts|(launcher|launcher\/patcher|platform|core)\/\w+\.ts|core\/state\/(readWOConfig|listConfigFaults)\.ts)$/;

test("the start page's script needs none of the game's code, and no package", () => {
    const modules = readModules();
    const needed = new Set(['main.ts']);
    for (const path of needed) {
        const { code } = transformSync(modules.get(path) ?? '', { loader: 'ts' });
        for (const [, id] of code.matchAll(/^(?:import|export) (?:[^;"]* from )?"([^"?]+)";$/gm)) {
            if (!id.endsWith('.css')) needed.add(id.startsWith('.') ? `${resolveImport(path, id)}.ts` : id);
        }
    }
    expect(needed).toContain('launcher/playOnline.ts');
    expect([...needed].filter((path) => !OWN.test(path))).toEqual([]);
});
