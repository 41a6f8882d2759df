/*
 * Loads the few tables that the login screens need and reports progress through `DBState`. `init`
 * first cancels both stages and clears what an earlier run left. Then it publishes a new
 * `LoadStage` in `loadStages.first` and hands it the entries of `LOADS`, which write into the
 * shared tables. It can be called again at any time, provided that the clearing stays ahead of the
 * first new request.
 */
import { Client } from '../../core/files/Client';
import { MemoryManager } from '../../core/files/MemoryManager';
import { ensureMap } from '../ensureMap';
import { loadCsvTable } from '../loaders/loadCsvTable';
import { loadFontFromClient } from '../loaders/loadFontFromClient';
import { loadTxtTable } from '../loaders/loadTxtTable';
import { forgetMountPalettes } from '../lookups/looks/palettePaths';
import { DBState } from '../state/DBState';
import { LoadedTables } from '../state/LoadedTables';
import { LoadStage } from './LoadStage';
import { loadStages } from './loadStages';

const MAP_MUSIC = 'data/mp3nametable.txt';
const MAP_NAMES = 'data/mapnametable.txt';
const MESSAGES = 'data/msgstringtable.txt';
const MORE_MESSAGES = 'data/msgstringtable.csv';
const FILE_ALIASES = 'data/resnametable.txt';

/** The loads that the login screens need. */
const LOADS: readonly (() => Promise<void>)[] = [
    () => loadTxtTable(MAP_MUSIC, '#', 2, (_index, map, mp3) => Object.assign(ensureMap(map), { mp3 })),
    () => loadTxtTable(MAP_NAMES, '#', 2, (_index, map, name) => Object.assign(ensureMap(map), { name }), true),
    async () => {
        const { MsgStringTable } = LoadedTables;
        const addMessage = (id: number, text: string) => {
            MsgStringTable[id] = text;
        };
        // The order matters: the CSV load starts only when the text file is done, so its messages
        // are written last.
        await loadTxtTable(MESSAGES, '#', 1, addMessage, true);
        await loadCsvTable(MORE_MESSAGES, MsgStringTable, 0, 1);
    },
    () => {
        const addAlias = (_index: number, name: string, other: string) => {
            DBState.mapalias[name] = other;
        };
        return loadTxtTable(FILE_ALIASES, '#', 2, addAlias);
    },
];

/** Begins the first load stage. It runs again if the game's files now come from another server. */
export function init(): void {
    // Cancelling comes first, so loads still under way for the earlier files can't count towards
    // the new stage.
    loadStages.first?.cancel();
    loadStages.second?.cancel();
    Object.assign(DBState, { isLoaded: false, startedLazyInit: false, count: 0, index: 0 });
    loadStages.lua?.clearModuleCache();
    forgetMountPalettes();
    // A cached copy would otherwise answer the new requests with the files of the earlier server.
    for (const path of [MAP_MUSIC, MAP_NAMES, MESSAGES, MORE_MESSAGES, FILE_ALIASES]) {
        MemoryManager.remove(undefined, path);
    }

    const stage = new LoadStage(
        { count: 0, index: 0 },
        {
            // The handlers are looked up at each call, so one that is assigned after `init` still
            // takes effect.
            onProgress: (done, total) => DBState.onProgress?.(done, total),
            onComplete: () => DBState.onReady?.(),
        },
    );
    loadStages.first = stage;
    // This file is requested early: if it came last, the login window would have to wait for it.
    Client.loadFile(MORE_MESSAGES);
    // The font isn't handed to the stage, so `onReady` doesn't wait for it and the total stays at
    // four loads.
    void loadFontFromClient('System/Font/');
    for (const load of LOADS) void stage.run(load);
}
