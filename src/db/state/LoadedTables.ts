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
 * The tables that come from the game's files alone, empty until they are loaded. Loaders fill them in place or put a new
 * table in an old one's stead, so keep none of them: read them from here every time.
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
    /** Ids of the items that buying stores may ask for. */
    BuyingStoreItemList: [] as number[],

    /** Item ids by the names of the database files. */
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
    /** A source map's name, a number and its list of reaches, over and over. */
    Navi_Distance: [] as unknown[],
    Navi_NpcDistance: [] as unknown[],

    PetTalkTable: createTable() as PetTalkTable,
    /** Pets by job id. */
    PetInfoTable: createTable<PetInfoRecord>(),
    /** Job ids of the pets by their eggs. */
    PetEggTable: createTable<number>(),

    HatEFID: createTable<number>(),
    hatEffectTable: createTable<HatEffectRecord>(),
    FootPrintEffectTable: createTable<FootPrintEffectRecord>(),
    /** Effects by name. */
    StrEffectData: createTable<StrEffectRecord>(),
};
