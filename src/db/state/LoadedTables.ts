import type {
    AchievementRecord,
    AttendanceInfo,
    CashShopBanner,
    FootPrintEffectRecord,
    HatEffectRecord,
    PetInfoRecord,
    PetTalkTable,
    QuestRecord,
    ReputeGroup,
    ReputeInfo,
    StrEffectRecord,
} from './contentRecords';
import { createTable } from './createTable';
import type { EnchantGroup, ItemReformTable, LaphineSysRecord, LaphineUpgRecord } from './itemRecords';
import type { MapRecord, MapSignboards, NaviRecord } from './worldRecords';

/**
 * Tables that exist only in the game's files. They are empty until they are loaded. Loaders may replace a whole table,
 * so always read it from here and don't keep a reference.
 */
export const LoadedTables = {
    /** Messages by id. */
    MsgStringTable: createTable<string>(),
    /** Maps by the name of their world file, such as "prontera.rsw". */
    MapTable: createTable<MapRecord>(),
    SkillDescriptionTable: createTable<string>(),
    EmotionMessageTable: createTable<string>(),
    JokeList: [] as string[],
    ScreamList: [] as string[],
    /** The ids of items that buying stores can ask for. */
    BuyingStoreItemList: [] as number[],

    /** Item ids by their names in the database files. */
    ItemDBNameTbl: createTable<number>(),
    ItemReformTable: { ReformInfo: createTable(), ReformItemList: createTable() } as ItemReformTable,
    EnchantGroups: createTable<EnchantGroup>(),
    LaphineSysList: createTable<LaphineSysRecord>(),
    LaphineUpgList: createTable<LaphineUpgRecord>(),

    QuestTable: createTable<QuestRecord>(),
    TitleTable: createTable<string>(),
    AchievementTable: createTable<AchievementRecord>(),
    AttendanceInfo: { Config: {}, Rewards: [] } as AttendanceInfo,
    CashShopBannerList: [] as CashShopBanner[],
    ReputeGroupTable: createTable<ReputeGroup>(),
    ReputeInfoTable: createTable<ReputeInfo>(),

    /** Signboards by map and cell. */
    SignboardIndex: createTable<MapSignboards>(),
    /** Translations of the signboards' texts. */
    SignBoardData: createTable<string>(),
    Navi_Map: [] as NaviRecord[],
    Navi_Mob: [] as NaviRecord[],
    Navi_Npc: [] as NaviRecord[],
    Navi_Link: [] as NaviRecord[],
    /** Distances for the navigation: a map's name, a number and a list of reachable places, repeated for each map. */
    Navi_Distance: [] as unknown[],
    Navi_NpcDistance: [] as unknown[],

    PetTalkTable: createTable() as PetTalkTable,
    /** Pets by job id. */
    PetInfoTable: createTable<PetInfoRecord>(),
    /** The job ids of pets by the item ids of their eggs. */
    PetEggTable: createTable<number>(),

    HatEFID: createTable<number>(),
    hatEffectTable: createTable<HatEffectRecord>(),
    FootPrintEffectTable: createTable<FootPrintEffectRecord>(),
    /** Effects by name. */
    StrEffectData: createTable<StrEffectRecord>(),
};
