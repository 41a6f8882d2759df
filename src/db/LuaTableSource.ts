/** Called once, when the load has ended in any way; some loaders tell whether the file was used. */
export type LoadDone = (wasUsed?: boolean) => void;

/** Fills a table of the database from a Lua file. The argument is for loaders that take one. */
export type TableLoader = (path: string, argument: null, done: LoadDone) => void;

export type LuaKeyValueTable = Record<string, string>;

/** Turns a value's bytes into text; by default they are in the server's code page. */
export type ValueDecoder = (bytes: Uint8Array, key: number | string) => string;

/**
 * What loads the game's Lua tables. The loads of one machine run one after another in the order of their calls, however
 * their files arrive: the reform and enchant tables need the item names of the load before them.
 */
export interface LuaTableSource {
    /** Creates the database's machines in place of earlier ones. */
    createLuaVMs(): Promise<void>;
    /** To be called when the machine of the data files is closed. */
    endLuaLoads(): void;
    /** Forgets the files that Lua modules were loaded from. */
    clearModuleCache(): void;

    /** Tries one name after another until a file was used, or takes them all. */
    tryLoadLuaAliases(loader: TableLoader, names: string[], argument: null, done: LoadDone, loadAll?: boolean): void;
    /** `files` are those of the ids and of the names. `after` is called once the table is built, before `onTable`. */
    loadLuaKeyValueTable(
        files: readonly [idFile: string, nameFile: string],
        tableName: string,
        onTable: (table: LuaKeyValueTable) => void,
        done: LoadDone,
        after?: () => void,
        decode?: ValueDecoder,
    ): void;
    /** Hands over a global table as plain data, null when it cannot be had. */
    extractLuaTable(path: string, tableName: string, onResult: (table: object | null) => void, done?: LoadDone): void;

    loadItemInfo: TableLoader;
    loadItemDBTable: TableLoader;
    loadItemReformFile: TableLoader;
    /** The path is that of the list without its extension. */
    loadEnchantListFile(basePath: string, done: LoadDone): void;
    loadLaphineSysFile: TableLoader;
    loadLaphineUpgFile: TableLoader;

    loadSkillInfoList: TableLoader;
    loadJobInheritList: TableLoader;
    loadWeaponTable: TableLoader;

    loadWorldMapInfo(folder: string, done: LoadDone): void;
    loadTownInfoFile: TableLoader;
    loadMapTbl(path: string, onTable: ((table: object) => void) | null, done: LoadDone): void;
    loadSignBoardList: TableLoader;
    loadSignBoardData: TableLoader;

    loadQuestInfo: TableLoader;
    loadTitleTable: TableLoader;
    loadAttendanceFile: TableLoader;
    loadCashShopBanner: TableLoader;

    loadStateIconInfo: TableLoader;
    loadPetInfo: TableLoader;
    loadPetEvolutionFile: TableLoader;
    loadHatEffectInfo(done: LoadDone): void;
}
