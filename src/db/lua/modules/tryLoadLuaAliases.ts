import { holdTurn } from '../luaLoads';

/** Fills a table of the database from a Lua file. Some loaders return whether the file was used. */
export type TableLoader<Answer = void> = (path: string) => Promise<Answer>;

const IN_SYSTEM_FOLDER = /^System(?:EN)?[\\/]/;

/**
 * Tries files in order until one was used; with `loadAll`, loads them all. They run together, without other loads
 * between them.
 */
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
