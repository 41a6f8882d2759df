import type { LoadDone, TableLoader } from '../../LuaTableSource';
import { holdTurn } from '../luaLoads';

const IN_SYSTEM_FOLDER = /^System(?:EN)?[\\/]/;

/** Tries one file after another until one was used, or takes them all. The walk keeps its place among other loads. */
export function tryLoadLuaAliases(
    loader: TableLoader,
    names: string[],
    argument: null,
    done: LoadDone,
    loadAll = false,
): void {
    if (names.length === 0) {
        done();
        return;
    }
    const { next, release } = holdTurn();
    let isUsed = false;
    const finish = () => {
        if (!isUsed) {
            console.error(
                `[tryLoadLuaAliases] ERROR: All ${names.length} tryes to find ${names[0]} failed. ` +
                    `Verify your ${names[0]} filename.`,
            );
        }
        release();
        done();
    };
    const tryFrom = (position: number) => {
        if (position === names.length) {
            finish();
            return;
        }
        if (!IN_SYSTEM_FOLDER.test(names[position])) names[position] = `System/${names[position]}`;
        const onEnd = (wasUsed?: boolean) => {
            isUsed ||= wasUsed === true;
            if (wasUsed && !loadAll) finish();
            else tryFrom(position + 1);
        };
        next(() => loader(names[position], argument, onEnd));
    };
    tryFrom(0);
}
