import { spans } from '../../core/state/spans';
import { createTable } from './createTable';

/** The server's answer to a request for a character's name. */
export interface NameReply {
    readonly GID: number;
    readonly CName: string;
}

/** The database's shared state. `DBManager` is this same object with more functions. */
export const DBState = {
    /** Names of files that are loaded instead of others. */
    mapalias: createTable<string>(),
    /** The names of characters by id, as far as the server has sent them. */
    CNameTable: createTable<string>(),
    /** Functions that put the maker's name into the item names on screen, by the maker's id or by window. */
    UpdateOwnerName: createTable<(reply: NameReply) => void>(),

    /** Whether all tables of the second load stage are ready. */
    isLoaded: false,
    /**
     * Lua files that the second stage has gone without because the connection failed. Their tables can only be filled by
     * the whole stage, which then runs again behind the next loading screen.
     */
    lostFiles: new Set<string>(),
    /** The number of loads that the second stage has started, and below it the number of those that have ended. */
    count: 0,
    index: 0,
    onProgress: undefined as ((done: number, total: number) => void) | undefined,
    /** Called when the first load stage is complete. */
    onReady: undefined as (() => void) | undefined,
    /** Whether the second stage was started. The code that starts it sets this, so that it starts only once. */
    startedLazyInit: false,
};

/** Forgets the characters' names, because in another world of the server the same ids belong to other characters. */
spans.account.onEnd(() => {
    for (const id of Object.keys(DBState.CNameTable)) delete DBState.CNameTable[id];
});
