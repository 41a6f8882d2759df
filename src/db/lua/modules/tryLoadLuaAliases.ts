import type { TableLoader } from '../../LuaTableSource';
import { holdTurn } from '../luaLoads';

const IN_SYSTEM_FOLDER = /^System(?:EN)?[\\/]/;

/** Tries one file after another until one was used, or takes them all. The walk keeps its place among other loads. */
export async function tryLoadLuaAliases(loader: TableLoader<boolean>, names: string[], loadAll = false): Promise<void> {
    if (names.length === 0) return;
    const { next, release } = holdTurn();
    let isUsed = false;
    try {
        for (const [position, name] of names.entries()) {
            if (!IN_SYSTEM_FOLDER.test(name)) names[position] = `System/${name}`;
            if (await next(() => loader(names[position]))) isUsed = true;
            if (isUsed && !loadAll) return;
        }
    } finally {
        release();
    }
    if (isUsed) return;
    console.error(
        `[tryLoadLuaAliases] ERROR: All ${names.length} tryes to find ${names[0]} failed. ` +
            `Verify your ${names[0]} filename.`,
    );
}
