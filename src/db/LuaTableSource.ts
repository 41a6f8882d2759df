/** Fills a table of the database from a Lua file. Some loaders return whether the file was used. */
export type TableLoader<Answer = void> = (path: string) => Promise<Answer>;

export type LuaKeyValueTable = Record<string, string>;

/** Turns a value's bytes into text; by default they are in the server's code page. */
export type ValueDecoder = (bytes: Uint8Array, key: number | string) => string;

/**
 * Loads the game's Lua tables. Loads in one Lua machine run in the order of their calls, whenever their files arrive:
 * the reform and enchant tables need the item names that were loaded before them.
 */
export interface LuaTableSource {
    /** Creates the database's Lua machines, which replace earlier ones. */
    createLuaVMs(): Promise<void>;
    /** Must be called when the machine for the data files is closed. */
    endLuaLoads(): void;
    /** Forgets the files that Lua modules were loaded from. */
    clearModuleCache(): void;

    /** Tries the names in order until one file was used; with `loadAll`, loads them all. */
    tryLoadLuaAliases(loader: TableLoader<boolean>, names: string[], loadAll?: boolean): Promise<void>;
    /**
     * Reads a global table. One file names its keys, another one has its texts. Undefined when they can't be loaded.
     */
    loadLuaKeyValueTable(
        files: readonly [idFile: string, nameFile: string],
        tableName: string,
        decode?: ValueDecoder,
    ): Promise<LuaKeyValueTable | undefined>;
    /** Reads a global table as plain data. Undefined when it can't be loaded. */
    extractLuaTable(path: string, tableName: string): Promise<object | undefined>;

    loadItemInfo: TableLoader<boolean>;
    loadItemDBTable: TableLoader;
    loadItemReformFile: TableLoader;
    /** Loads the enchant list. The path has no extension. */
    loadEnchantListFile: TableLoader;
    loadLaphineSysFile: TableLoader;
    loadLaphineUpgFile: TableLoader;

    loadSkillInfoList: TableLoader;
    loadJobInheritList: TableLoader;
    loadWeaponTable: TableLoader;

    loadWorldMapInfo: TableLoader;
    loadTownInfoFile: TableLoader;
    loadMapTbl: TableLoader<boolean>;
    loadSignBoardList: TableLoader;
    loadSignBoardData: TableLoader;

    loadQuestInfo: TableLoader<boolean>;
    loadTitleTable: TableLoader;
    loadAttendanceFile: TableLoader;
    loadCashShopBanner: TableLoader<boolean>;

    loadStateIconInfo: TableLoader;
    loadPetInfo: TableLoader;
    loadPetEvolutionFile: TableLoader<boolean>;
    loadHatEffectInfo(): Promise<void>;
}
