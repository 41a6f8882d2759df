/** Fills a table of the database from a Lua file. Some loaders tell whether the file was used. */
export type TableLoader<Answer = void> = (path: string) => Promise<Answer>;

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
    tryLoadLuaAliases(loader: TableLoader<boolean>, names: string[], loadAll?: boolean): Promise<void>;
    /** Reads a global table whose keys one file names and whose texts another gives. Nothing when it cannot be had. */
    loadLuaKeyValueTable(
        files: readonly [idFile: string, nameFile: string],
        tableName: string,
        decode?: ValueDecoder,
    ): Promise<LuaKeyValueTable | undefined>;
    /** Reads a global table as plain data. Nothing when it cannot be had. */
    extractLuaTable(path: string, tableName: string): Promise<object | undefined>;

    loadItemInfo: TableLoader<boolean>;
    loadItemDBTable: TableLoader;
    loadItemReformFile: TableLoader;
    /** The path is that of the list without its extension. */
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
