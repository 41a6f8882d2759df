import { spans } from '../../core/state/spans';
import { createTable } from './createTable';

/** The answer to a question for a character's name. */
export interface NameReply {
    readonly GID: number;
    readonly CName: string;
}

/** What others read and write of the database by property: `DBManager` is this very object with the look-ups added. */
export const DBState = {
    /** Names of files that are loaded in place of others. */
    mapalias: createTable<string>(),
    /** Names of the characters by id, once the server has told them. */
    CNameTable: createTable<string>(),
    /** Put the maker's name into item names that are on screen, by the maker's id or by window. */
    UpdateOwnerName: createTable<(reply: NameReply) => void>(),

    /** Every table of the second load stage is there. */
    isLoaded: false,
    /** Loads of the second stage that were begun, and those that have ended. */
    count: 0,
    index: 0,
    onProgress: undefined as ((done: number, total: number) => void) | undefined,
    /** Called when the first load stage is complete. */
    onReady: undefined as (() => void) | undefined,
    /** Kept by those who start the second stage, so that it starts once. */
    startedLazyInit: false,
};

/** Another server gives the same ids to other characters. */
spans.server.onEnd(() => {
    for (const id of Object.keys(DBState.CNameTable)) delete DBState.CNameTable[id];
});
