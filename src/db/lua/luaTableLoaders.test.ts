/*
 * Runs the loaders that turn the client's Lua files into JavaScript tables, with the files kept in
 * memory instead of being fetched. A test puts its files into the shared `files` variable, a
 * mocked `Client.loadFile` serves them by path, and the expectations then look at the tables, at
 * the returned values or at the recorded console errors. The cases of the big table run three
 * times: as Lua source, as compiled chunks, and as chunks rewritten to 64-bit lengths. The tables
 * are module state that outlives a test, so the tests clear what they compare before they load.
 * The tests after the table cover failing files, the order of loads, damaged items and the
 * replacement of the Lua machines.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { Client } from '../../core/files/Client';
import { LUA_PATH } from '../lookups/archiveNames';
import { getTranslatedSignBoard } from '../lookups/maps';
import { createTable } from '../state/createTable';
import { LoadedTables } from '../state/LoadedTables';
import { Expansion_Weapon_IDs } from '../tables/items/Expansion_Weapon_IDs';
import { ItemTable } from '../tables/items/ItemTable';
import { WeaponNameTable } from '../tables/items/WeaponNameTable';
import { JOBID } from '../tables/jobs/JOBID';
import { EFST_IDs } from '../tables/skills/EFST_IDs';
import { SKID } from '../tables/skills/SKID';
import { SkillInfo } from '../tables/skills/SkillInfo';
import { resetSkillTree, SkillTree } from '../tables/skills/SkillTree';
import { StatusInfo } from '../tables/skills/StatusInfo';
import { MapInfo } from '../tables/world/MapInfo';
import { TownInfoTable } from '../tables/world/TownInfoTable';
import { WorldMapList } from '../tables/world/WorldMapList';
import { type LuaTableSource, luaTableLoaders as lua } from './luaTableLoaders';
import { LuaVM } from './machine/LuaVM';
import type { TableLoader } from './modules/tryLoadLuaAliases';

/**
 * Keys are the exact paths that reach `Client.loadFile`, with folder and extension. A string is
 * encoded as UTF-8 when it is served, while bytes pass unchanged, which compiled chunks need.
 */
type Files = Readonly<Record<string, string | Uint8Array>>;
type Bytes = Uint8Array<ArrayBuffer>;

/**
 * The mock looks into this variable at the time of a request, so a test can assign it after
 * `beforeEach` has run, but must do so before it starts a load.
 */
let files: Files = {};

beforeEach(async () => {
    // The spies keep the output quiet and also record it. Several tests check the calls of
    // `console.error`, so a loader that logs a new error can fail them.
    for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
    vi.spyOn(Client, 'loadFile').mockImplementation((path, onload, onerror) => {
        const content = files[path];
        // Compares with undefined rather than testing for truth, so that an empty string would
        // still count as a file that exists.
        if (content === undefined) onerror?.('missing');
        else onload?.((typeof content === 'string' ? new TextEncoder().encode(content) : content) as never);
        return undefined;
    });
    // New machines for each test keep the Lua globals of one test's files away from the next.
    // JavaScript tables such as `LoadedTables` and `ItemTable` are not cleared here.
    await lua.createLuaVMs();
});
// Also needed for the spy that one test places on `Map.prototype.set`, which would otherwise stay
// on the shared prototype.
afterEach(() => vi.restoreAllMocks());

/** Changes the lengths in a compiled chunk from 4 to 8 bytes, as a 64-bit compiler writes them. */
function widen(chunk: Bytes): Bytes {
    // A chunk may be a view into a larger buffer. Starting at its `byteOffset` makes positions in
    // the view equal to indexes in `chunk`.
    const view = new DataView(chunk.buffer, chunk.byteOffset);
    // A Lua 5.1 chunk starts with a header of 12 bytes. The byte at index 8 gives the size of
    // `size_t`, the type of string lengths, so it must change from 4 to 8 together with the
    // lengths themselves.
    const output: number[] = [...chunk.subarray(0, 12)];
    output[8] = 8;
    let at = 12;
    // Appends the next `size` bytes and moves `at` past them. The readers below share `at`, so
    // they have to run in the exact order in which the chunk stores its parts.
    const copy = (size: number) => {
        for (const end = at + size; at < end; at++) output.push(chunk[at]);
    };
    // Reads a little-endian integer of 4 bytes and copies it as it is. Counts of instructions,
    // constants and the like are of type `int`, which keeps its size.
    const count = () => {
        const value = view.getUint32(at, true);
        copy(4);
        return value;
    };
    // Four zero bytes after the low four make the same little-endian number in 8 bytes: a length
    // of 5, stored as 5 0 0 0, becomes 5 0 0 0 0 0 0 0. The length includes the closing zero byte
    // of the string, and a length of 0 stands for no string, in which case nothing more is copied.
    const text = () => {
        const length = count();
        output.push(0, 0, 0, 0);
        copy(length);
    };
    const repeat = (read: () => void) => {
        for (let left = count(); left > 0; left--) read();
    };
    // The type byte decides how much follows: nothing for nil (0), one byte for a boolean (1), 8
    // bytes for a number (3), and a string with its own length for type 4.
    const constant = () => {
        const type = chunk[at];
        copy(1);
        if (type === 4) text();
        else copy([0, 1, 0, 8][type]);
    };
    // Follows the Lua 5.1 layout of a function: source name, 12 bytes of line numbers and small
    // fields, instructions, constants, nested functions, then the debug data with line numbers,
    // local variables and upvalue names. It calls itself for nested functions, such as the `main`
    // that some cases define.
    const prototype = () => {
        text();
        copy(12);
        // `count()` has already moved `at` past the number when `copy` starts, so the 4 bytes per
        // instruction follow directly.
        copy(count() * 4);
        repeat(constant);
        repeat(prototype);
        copy(count() * 4);
        // A local variable is a name followed by two 4-byte positions that mark where it is in
        // scope.
        repeat(() => {
            text();
            copy(8);
        });
        repeat(text);
    };
    prototype();
    return Uint8Array.from(output);
}

/**
 * Each entry turns the source files of a case into the form that the loaders receive, and its key
 * becomes part of the test's name. The paths stay the same in the three forms, so the loaders have
 * to tell source from chunk by the content.
 */
const FORMS: Readonly<Record<string, (source: Files, compiler: LuaVM) => Files>> = {
    source: (source) => source,
    'a chunk of 32 bits': compileAll,
    'a chunk of 64 bits': (source, compiler) =>
        Object.fromEntries(
            Object.entries(compileAll(source, compiler)).map(([path, chunk]) => [path, widen(chunk as Bytes)]),
        ),
};

/**
 * Compiles each file under its own path. The `assert` in Lua turns a syntax error in a case's
 * source into a thrown error, instead of handing nil to `string.dump`.
 */
function compileAll(source: Files, compiler: LuaVM): Files {
    const compile = ([path, text]: [string, string | Uint8Array]) => {
        // Passing the text as a global avoids having to quote it inside the Lua code that compiles
        // it.
        compiler.global.set('source', text);
        return [path, compiler.doStringSync('return string.dump(assert(loadstring(source, "@file")))')];
    };
    return Object.fromEntries(Object.entries(source).map(compile));
}

/**
 * `files` holds Lua source, which the runner converts before it calls `load`. `result` is a
 * function because the tables are filled, and in places replaced, long after this list is built.
 */
interface Case {
    readonly name: string;
    readonly files: Files;
    readonly load: (loaders: LuaTableSource) => Promise<unknown>;
    readonly result: () => unknown;
    readonly expected: unknown;
}

const cases: readonly Case[] = [
    {
        name: 'items, for which the first file with a description counts',
        files: {
            'System/a.lua': `tbl = {
                [990501] = { unidentifiedDisplayName = "\\185\\176\\190\\224", unidentifiedResourceName = "\\197\\171",
                    unidentifiedDescriptionName = { "?" }, identifiedDisplayName = "Red Potion",
                    identifiedResourceName = "red", identifiedDescriptionName = { "Heals.", "Weight: 7" },
                    slotCount = 2, ClassNum = 3, costume = false, EffectID = 9 },
                [990502] = { identifiedDisplayName = "Undescribed", identifiedDescriptionName = {} },
            }`,
            'System/b.lua': `tbl = {
                [990501] = { identifiedDisplayName = "Other", identifiedDescriptionName = { "x" } },
                [990503] = { identifiedDisplayName = "Bow", identifiedDescriptionName = { "x" }, slotCount = 0 },
            }`,
        },
        // A bare name is looked up in `System/`, while a name with a folder is used as given. With
        // `true` as last argument the walk goes on after a file that loaded, which is how item
        // 990503 arrives from `System/b.lua`.
        load: ({ loadItemInfo, tryLoadLuaAliases }) => tryLoadLuaAliases(loadItemInfo, ['a.lua', 'System/b.lua'], true),
        // 990501 keeps the values of `System/a.lua`, although the second file describes it too.
        // 990502 stays undefined because its description is empty. Display names are decoded as
        // Korean text, whereas the bytes 197 and 171 of the resource name become one character
        // each, `Å«`.
        result: () => [ItemTable[990501], ItemTable[990502], ItemTable[990503]?.identifiedDisplayName],
        expected: [
            {
                unidentifiedDisplayName: '물약',
                unidentifiedResourceName: 'Å«',
                unidentifiedDescriptionName: ['?'],
                identifiedDisplayName: 'Red Potion',
                identifiedResourceName: 'red',
                identifiedDescriptionName: ['Heals.', 'Weight: 7'],
                slotCount: 2,
                ClassNum: 3,
                costume: false,
                EffectID: 9,
                PackageID: null,
            },
            undefined,
            'Bow',
        ],
    },
    {
        name: 'reforms, which need the item names of the load before',
        files: {
            'names.lub': 'ItemDBNameTbl = { Sword = 1101, Steel = 999 }',
            'reform.lub': `ReformInfo = { [5] = { BaseItem = "Sword", ResultItem = "Unheard_Of", NeedRefineMin = 7,
                InformationString = { "One", "Two" }, Material = { Steel = 10 } } }
                ReformItemList = { Sword = { 5 } }`,
        },
        // Both loads start at once, without waiting for the first. The ids 1101 and 999 can be
        // found only if the loads run in the order of the calls. A name that is not in the list,
        // `Unheard_Of`, gets the id undefined.
        load: ({ loadItemDBTable, loadItemReformFile }) =>
            Promise.all([loadItemDBTable('names.lub'), loadItemReformFile('reform.lub')]),
        result: () => LoadedTables.ItemReformTable,
        expected: {
            ReformInfo: {
                5: expect.objectContaining({
                    BaseItem: 'Sword',
                    BaseItemId: 1101,
                    ResultItem: 'Unheard_Of',
                    ResultItemId: undefined,
                    NeedRefineMin: 7,
                    Materials: [{ Material: 'Steel', Amount: 10, MaterialItemID: 999 }],
                    InformationString: ['One', 'Two'],
                }),
            },
            ReformItemList: { Sword: [5] },
        },
    },
    {
        name: 'enchants, through functions of another file',
        files: {
            'Enchant/List_f.lub': `Table = {}
                function CreateGroup(id) Table[id] = { Slot = {}, SlotOrder = { MAX_SLOT_NUM, 3 } } return Table[id] end`,
            'Enchant/List.lub': `local group = CreateGroup(7)
                group.TargetItemTbl = { "Sword", nil, "Steel" }
                group.Reset = { bReset = true, Rate = 100, Zeny = 50, MatTbl = { Steel = 1 } }
                group.Slot[3] = { RequireTbl = { Zeny = 10, MatTbl = { Steel = 2 } }, SuccessRate = 900,
                    EnchantRateTbl = { [0] = { Gem = 5 } },
                    UpgradeECTbl = { Gem = { ResultItemDB = "Jewel", Zeny = 4, MatTbl = { Steel = 3 } } } }`,
        },
        load: ({ loadEnchantListFile }) => {
            // Only `Steel` has an id here, so `Sword`, `Gem` and `Jewel` show that an unknown name
            // gets the id 0 in enchants, unlike the undefined of reforms.
            LoadedTables.ItemDBNameTbl = Object.assign(createTable<number>(), { Steel: 999 });
            // Asks for a `.lua` path although the files end in `.lub`. The loader also has to run
            // `List_f.lub` first, as `List.lub` calls the `CreateGroup` that it defines.
            return loadEnchantListFile('Enchant/List.lua');
        },
        // The slot order starts with 4, the value that `MAX_SLOT_NUM` has without any of the
        // case's files setting it. The nil between the two target items is skipped and leaves no
        // gap.
        result: () => LoadedTables.EnchantGroups,
        expected: {
            7: {
                id: 7,
                slotOrder: [4, 3],
                targetItems: [
                    { base: 'Sword', id: 0 },
                    { base: 'Steel', id: 999 },
                ],
                condition: { minRefine: 0, minGrade: 0 },
                allowRandomOption: true,
                reset: { enabled: true, rate: 100, zeny: 50, materials: [{ base: 'Steel', id: 999, count: 1 }] },
                caution: '',
                slots: {
                    3: {
                        slot: 3,
                        require: { zeny: 10, materials: [{ base: 'Steel', id: 999, count: 2 }] },
                        successRate: 900,
                        gradeBonus: {},
                        random: { 0: [{ base: 'Gem', id: 0, rate: 5 }] },
                        perfect: {},
                        upgrade: {
                            Gem: {
                                base: 'Gem',
                                id: 0,
                                result: { base: 'Jewel', id: 0 },
                                zeny: 4,
                                materials: [{ base: 'Steel', id: 999, count: 3 }],
                            },
                        },
                    },
                },
            },
        },
    },
    {
        name: 'boxes that turn or improve items',
        files: {
            'sys.lub': `tblLapineDdukddakBox = { sources = { Box = { ItemID = 1, NeedCount = 2, NeedRefineMin = 0,
                NeedRefineMax = 9, SourceItems = { { "Steel", 3, 999 } } } } }`,
            'upg.lub': `tblLapineUpgradeBox = { targets = { Kit = { ItemID = 4, NeedCount = 1, NeedRefineMin = 0,
                NeedRefineMax = 9, NeedOptionNumMin = 1, NotSocketEnchantItem = true, NeedSource_String = "Any",
                TargetItems = { { "Sword", 1101 } } } } }`,
        },
        load: ({ loadLaphineSysFile, loadLaphineUpgFile }) =>
            Promise.all([loadLaphineSysFile('sys.lub'), loadLaphineUpgFile('upg.lub')]),
        // Lists in Lua give their values by position: `{ "Steel", 3, 999 }` is name, count and id,
        // but a target `{ "Sword", 1101 }` is name and id. An absent `NeedSource_String` becomes
        // an empty string.
        result: () => [LoadedTables.LaphineSysList.Box, LoadedTables.LaphineUpgList.Kit],
        expected: [
            {
                ItemID: 1,
                NeedCount: 2,
                NeedRefineMin: 0,
                NeedRefineMax: 9,
                SourceItems: [{ name: 'Steel', count: 3, id: 999 }],
                NeedSource_String: '',
            },
            {
                ItemID: 4,
                NeedCount: 1,
                NeedRefineMin: 0,
                NeedRefineMax: 9,
                NeedOptionNumMin: 1,
                NotSocketEnchantItem: true,
                TargetItems: [{ name: 'Sword', id: 1101 }],
                NeedSource_String: 'Any',
            },
        ],
    },
    {
        name: 'skills, with names that the client lacks',
        files: {
            'skills.lub': `SKILL_INFO_LIST = { [SKID.SM_BASH] = { "SM_BASH"; SkillName = "Bash", MaxLv = 10,
                SpAmount = { [2] = 20, [1] = 10 }, AttackRange = { 1 }, _NeedSkillList = { { SKID.SM_SWORD, 5 } },
                NeedSkillList = { [JOBID.JT_KNIGHT] = { { SKID.NO_SUCH_SKILL, 1 } } } } }`,
        },
        load: ({ loadSkillInfoList }) => loadSkillInfoList('skills.lub'),
        // The amounts are written with key 2 before key 1 and must come out in key order, as `[10,
        // 20]`. The unknown `SKID.NO_SUCH_SKILL` turns into 0, so the requirement keeps its place
        // as `[0, 1]` and the skill still loads.
        result: () => SkillInfo[SKID.SM_BASH],
        expected: {
            Name: 'SM_BASH',
            SkillName: 'Bash',
            MaxLv: 10,
            SpAmount: [10, 20],
            bSeperateLv: false,
            AttackRange: [1],
            SkillScale: {},
            NeedSkillList: { [JOBID.KNIGHT]: [[0, 1]] },
            _NeedSkillList: [[SKID.SM_SWORD, 5]],
        },
    },
    {
        name: 'skill trees, completed with the built-in skills',
        files: {
            [`${LUA_PATH}skillinfoz/jobinheritlist.lub`]:
                'JOB_INHERIT_LIST = { [JOBID.JT_SWORDMAN] = JOBID.JT_NOVICE }',
            'tree.lub': `JobSkillTab.ChangeSkillTabName(JOBID.JT_SWORDMAN, "a", "b")
                SKILL_TREEVIEW_FOR_JOB = { [JOBID.JT_SWORDMAN] = { [1] = SKID.SM_BASH } }`,
        },
        // The path covers the tree alone. The list of inherited jobs is read from its fixed place
        // under `LUA_PATH`, and the call of `JobSkillTab.ChangeSkillTabName` must work although no
        // file here defines it.
        load: ({ loadJobInheritList }) => loadJobInheritList('tree.lub'),
        result: () => {
            // `SM_SWORD` does not occur in `tree.lub`, so it can come only from the built-in
            // skills. Were it absent, `undefined > 1` would be false and the case would fail.
            const { list, beforeJob, [SKID.SM_BASH]: bash, [SKID.SM_SWORD]: sword } = SkillTree[JOBID.SWORDMAN]!;
            return { list, beforeJob, bash, hasSword: sword > 1 };
        },
        expected: { list: 1, beforeJob: JOBID.NOVICE, bash: 1, hasSword: true },
    },
    {
        name: 'weapons',
        files: { 'weapons.lub': 'WeaponNameTable = { [90] = "_sabre" } Expansion_Weapon_IDs = { [1199] = 90 }' },
        load: ({ loadWeaponTable }) => loadWeaponTable('weapons.lub'),
        result: () => [WeaponNameTable[90], Expansion_Weapon_IDs[1199]],
        expected: ['_sabre', 90],
    },
    {
        name: 'the world, its dungeons bearing the names of their maps',
        files: {
            'world/worldviewdata_language.lub': 'MIDGARD = "\\185\\176"',
            'world/worldviewdata_list.lub': 'World_List = { { MIDGARD, "Main", "Dungeons", "world.bmp" } }',
            'world/worldviewdata_table.lub': `Main = { { 3, "MOC_PRYD01.RSW", 10, 20, 30, 50, "Pyramid", "1-9" } }
                Dungeons = { { 3, 1, 2, 3, 4, "Cellar" } }`,
        },
        // Takes a folder and reads three files from it. The language file has to run before the
        // list, which uses its global `MIDGARD` as the name of the world.
        load: ({ loadWorldMapInfo }) => loadWorldMapInfo('world'),
        // The four numbers are edges, not sizes: 10, 20, 30, 50 give a width of 30 - 10 = 20 and a
        // height of 50 - 20 = 30. The dungeon names no map file, so it gets its id from the map
        // with the same number, 3, lower-cased and without `.RSW`.
        result: () => WorldMapList,
        expected: [
            expect.objectContaining({
                id: 'world.bmp',
                name: '물',
                maps: [
                    expect.objectContaining({ id: 'moc_pryd01', left: 10, width: 20, height: 30, moblevel: '1-9' }),
                    expect.objectContaining({ id: 'moc_pryd01', name: 'Cellar', moblevel: '', type: 1 }),
                ],
            }),
        ],
    },
    {
        name: 'towns, where a later file replaces the towns that it names',
        files: {
            'a.lub': 'function main() AddTownInfo("alb", "A", 1, 2, 3) AddTownInfo("alb", "B", 1, 2, 3) end',
            'b.lub': 'function main() AddTownInfo("alb", "C", 4, 5, 6) end',
        },
        // The loads overlap, yet the second file must win, and it must remove both entries of the
        // first instead of adding a third.
        load: ({ loadTownInfoFile }) => Promise.all(['a.lub', 'b.lub'].map((path) => loadTownInfoFile(path))),
        result: () => TownInfoTable.alb,
        expected: [{ Name: 'C', X: 4, Y: 5, Type: 6 }],
    },
    {
        name: 'maps and their signboards',
        files: {
            'maps.lub': `function main() AddMapDisplayName("a.rsw", "Alba", true) AddMapSignName("a.rsw", "Sub", nil)
                AddMapBackgroundBmp("a.rsw", nil) end`,
            'signs.lub':
                'SignBoardList = { { "alb", 4, 5, 1, 2, "a.bmp", "Inn" }, { "alb", 4, 5, 1, 2, "b.bmp", "\\185\\176" } }',
            'signs_en.lub': 'SignBoardData = { ["\\185\\176"] = "Water" }',
        },
        load: ({ loadMapTbl, loadSignBoardList, loadSignBoardData }) =>
            Promise.all([loadMapTbl('maps.lub'), loadSignBoardList('signs.lub'), loadSignBoardData('signs_en.lub')]),
        // Two signs share the position 4, 5, and the later one counts. Its description is found in
        // the translations only if both files decode the bytes 185 and 176 to the same text. For
        // the map, a nil background becomes `field` and a nil title becomes null.
        result: () => {
            const { icon_location, description } = LoadedTables.SignboardIndex.alb[4][5];
            return [MapInfo['a.rsw'], icon_location, getTranslatedSignBoard(description ?? '')];
        },
        expected: [
            {
                displayName: 'Alba',
                notifyEnter: true,
                signName: { subTitle: 'Sub', mainTitle: null },
                backgroundBmp: 'field',
            },
            'b.bmp',
            'Water',
        ],
    },
    {
        name: 'quests, titles, attendance and banners',
        files: {
            'quests.lub': `QuestInfoList = { [7] = { RewardEXP = "1500", RewardJEXP = "much", Description = { "a" },
                RewardItemList = { { ItemID = 501, ItemNum = 3 } } }, [8] = true }`,
            'titles.lub': 'title_tbl = { [1000] = "Baker" }',
            'days.lub': `function main() InsertCheckAttendanceConfig("x", 20250101, 20250131)
                InsertCheckAttendanceReward(2, 501, 5) end`,
            'shop.lub': 'function set_cashshop_banner() add_cashshop_banner("a.bmp", "http://x") end',
        },
        load: ({ loadQuestInfo, loadTitleTable, loadAttendanceFile, loadCashShopBanner }) => {
            // The expected value is the whole list, so this run has to start with an empty one.
            // The runner clears just the quests and titles.
            LoadedTables.CashShopBannerList = [];
            return Promise.all([
                loadQuestInfo('quests.lub'),
                loadTitleTable('titles.lub'),
                loadAttendanceFile('days.lub'),
                loadCashShopBanner('shop.lub'),
            ]);
        },
        // The reward for day 2 is expected at index 1. In the quests, the text `1500` becomes a
        // number, `much` becomes 0, and the entry `true`, which is no table, still yields a quest
        // with default values.
        result: () => {
            const { QuestTable, TitleTable, AttendanceInfo, CashShopBannerList } = LoadedTables;
            return [QuestTable, TitleTable, AttendanceInfo.Config, AttendanceInfo.Rewards[1], CashShopBannerList];
        },
        expected: [
            {
                7: {
                    Title: 'Unknown Quest',
                    Summary: 'Unknown Quest',
                    IconName: '',
                    Description: ['a'],
                    NpcSpr: '',
                    NpcNavi: '',
                    NpcPosX: 0,
                    NpcPosY: 0,
                    RewardItemList: [{ ItemID: 501, ItemNum: 3 }],
                    RewardEXP: 1500,
                    RewardJEXP: 0,
                },
                8: expect.objectContaining({ Title: 'Unknown Quest', RewardItemList: [] }),
            },
            { 1000: 'Baker' },
            { StartDate: 20_250_101, EndDate: 20_250_131 },
            { day: 2, item_id: 501, quantity: 5 },
            [{ bmp: 'a.bmp', url: 'http://x' }],
        ],
    },
    {
        name: 'status icons',
        files: {
            'icons/efstids.lub': 'EFST_IDs = { EFST_TESTED = 4321, OTHER = 5 }',
            'icons/stateiconimginfo.lub': `StateIconImgList = { [0] = { [EFST_IDs.EFST_TESTED] = "tested.tga",
                [EFST_IDs.EFST_UNHEARD_OF] = "x.tga" } }`,
            'icons/stateiconinfo.lub': `StateIconList = { [EFST_IDs.EFST_TESTED] = { haveTimeLimit = 1,
                posTimeLimitStr = 2, descript = { { "Tested", { 255, 0, 0 } }, { "%s" } } } }`,
        },
        load: ({ loadStateIconInfo }) => loadStateIconInfo('icons/'),
        // Names lose their `EFST_` prefix, and `OTHER`, which has none, is not taken over. The
        // cast is needed because `TESTED` is added at run time. The unknown `EFST_UNHEARD_OF` must
        // not end the file with Lua's usual error for a nil key, or the tested icon would be lost.
        result: () => [StatusInfo[4321], (EFST_IDs as Record<string, number>).TESTED, 'OTHER' in EFST_IDs],
        expected: [
            {
                icon: 'tested.tga',
                haveTimeLimit: 1,
                posTimeLimitStr: 2,
                descript: [
                    ['Tested', 'rgb(255, 0, 0)'],
                    ['%s', null],
                ],
            },
            4321,
            false,
        ],
    },
    {
        name: 'pets and their evolutions',
        files: {
            'pets.lub': `PetEggItemID_PetJobID = { [9001] = 1002 } PetNameTable = { [1002] = "Radere" }
                PetStringTable = {} PetIllustNameTable_Eng = {} PetAccIDs = { ACC_RADERE = 10013 }
                PetAccActNameTable = { [10013] = "bag" }`,
            'evolution.lub': `function main() InsertEvolutionRecipeLGU(9001, 9002, 501, 3)
                InsertEvolutionRecipeLGU(9001, 9002, 502, 4) InsertEvolutionRecipeLGU(1, 2, 3, 4)
                InsertPetAutoFeeding(9001) end`,
        },
        load: async ({ loadPetInfo, loadPetEvolutionFile }) => {
            // Waits for the pets before the evolutions, since the recipes and the automatic
            // feeding are attached to existing pets by the id of their egg.
            await loadPetInfo('pets.lub');
            expect(await loadPetEvolutionFile('evolution.lub')).toBe(true);
        },
        // Two recipe calls for the same pair, 9001 and 9002, gather their materials in one list.
        // The recipe for egg 1, which belongs to no pet, leaves no trace in either table.
        result: () => [LoadedTables.PetInfoTable, LoadedTables.PetEggTable],
        expected: [
            {
                1002: {
                    PetJobID: 1002,
                    PetEggID: 9001,
                    PetName: 'Radere',
                    PetString: null,
                    PetIllust: null,
                    PetAcc_ID: 10013,
                    PetAcc_Name: 'bag',
                    AutoFeeding: true,
                    Evolution: {
                        9002: [
                            { MaterialID: 501, Amount: 3 },
                            { MaterialID: 502, Amount: 4 },
                        ],
                    },
                },
            },
            { 9001: 1002 },
        ],
    },
    {
        name: 'effects of hats, without a file of footprints',
        files: {
            [`${LUA_PATH}hateffectinfo/hateffectids.lub`]: 'HatEFID = { HAT_EF_GLOW = 12 }',
            [`${LUA_PATH}hateffectinfo/hateffectinfo.lub`]: `hatEffectTable = { [HatEFID.HAT_EF_GLOW] = {
                resourceFileName = "glow.str", hatEffectPos = -3, isAttachedHead = true } }`,
        },
        // The loader takes no path and reads from fixed places under `LUA_PATH`. No file of
        // footprints is served, and as the runner accepts no logged error, its absence has to pass
        // silently.
        load: ({ loadHatEffectInfo }) => loadHatEffectInfo(),
        result: () => [LoadedTables.HatEFID, LoadedTables.hatEffectTable[12]],
        expected: [
            { HAT_EF_GLOW: 12 },
            expect.objectContaining({
                resourceFileName: 'glow.str',
                hatEffectID: 0,
                hatEffectPos: -3,
                isAttachedHead: true,
            }),
        ],
    },
    {
        name: 'names by the keys of another file, and plain data',
        files: {
            'ids.lub': 'ID = { A = 5, B = 6 }',
            'names.lub': 'Names = { [ID.A] = "one", [ID.B] = { "a", "b" } }',
            'data.lub':
                'Data = { list = { 1, 2 }, gap = { [1] = 1, [3] = 3 }, none = {}, text = "a\\"\\\\\\n\\185\\176", n = 0/0 }',
        },
        load: async ({ loadLuaKeyValueTable, extractLuaTable }) => {
            LoadedTables.TitleTable = createTable();
            // The order of the paths matters: `names.lub` uses the `ID` table of `ids.lub` for its
            // keys. A list of texts becomes one string with a line break after each part,
            // `a\nb\n`.
            const names = await loadLuaKeyValueTable(['ids.lub', 'names.lub'], 'Names');
            Object.assign(LoadedTables.TitleTable, names, await extractLuaTable('data.lub', 'Data'));
        },
        // Shows how plain Lua tables are converted: keys 1 and 2 make an array, keys 1 and 3 with
        // a gap stay an object, an empty table becomes an empty array, and the result of 0/0,
        // which is not a number, becomes null.
        result: () => LoadedTables.TitleTable,
        expected: {
            5: 'one',
            6: 'a\nb\n',
            list: [1, 2],
            gap: { 1: 1, 3: 3 },
            none: [],
            text: 'a"\\\n물',
            n: null,
        },
    },
];

describe.each(Object.entries(FORMS))('from %s', (_form, convert) => {
    test.each(cases)('$name', async ({ files: source, load: run, result, expected }) => {
        // Some cases compare these two tables as a whole, so entries of earlier cases or of
        // another form must be gone.
        Object.assign(LoadedTables, { QuestTable: createTable(), TitleTable: createTable() });
        // An item that already has a description is kept, so an entry from the previous form would
        // hide a load that does nothing in this one.
        for (const id of [990501, 990503]) delete ItemTable[id];
        resetSkillTree();
        // The compiler is a machine of its own, so its `source` global cannot reach the machines
        // that the loaders use.
        files = convert(source, await LuaVM.create());
        await run(lua);
        // Checked before the result, so that a failed load shows its message instead of a mere
        // difference between tables. Logs and warnings are allowed.
        expect(vi.mocked(console.error).mock.calls).toEqual([]);
        expect(result()).toEqual(expected);
    });
});

test('missing, broken, damaged and endless files do not affect the other tables', async () => {
    // Only this test limits the time. In the game, a slow device may take as long as it needs.
    const endless = 'debug.sethook(function() error("too long") end, "", 1e6) while true do end';
    // `failing.lub` sets its table before the error, so the absence of key 2 later proves that a
    // failed file passes nothing on. The damaged chunk has a full 12-byte header that announces
    // 8-byte lengths, then ends after three bytes, hence the offset 12 in its message.
    files = {
        'broken.lub': 'title_tbl = { [1] = "a" ',
        'failing.lub': 'title_tbl = { [2] = "b" } nothing()',
        'damaged.lub': Uint8Array.of(0x1b, 0x4c, 0x75, 0x61, 0x51, 0, 1, 4, 8, 4, 8, 0, 9, 9, 9),
        'endless.lub': endless,
        'good.lub': 'title_tbl = { [3] = "c" }',
    };
    LoadedTables.TitleTable = createTable();
    const names = ['missing.lub', ...Object.keys(files)];
    // The good file comes last, behind the failures. `Promise.all` would reject if one of the
    // loads did, so this also requires that a loader handles its own errors.
    await Promise.all(names.map((name) => lua.loadTitleTable(name)));
    expect(LoadedTables.TitleTable).toEqual({ 3: 'c' });
    // Four messages for five unusable files: the absent one is not logged. The error itself is the
    // second argument of the call, and the messages keep the order of the loads.
    expect(vi.mocked(console.error).mock.calls.map(([, error]) => String(error))).toEqual([
        expect.stringMatching(/broken.lub:1: '}' expected/),
        expect.stringMatching(/failing.lub:1: .*'nothing'.*stack traceback/s),
        expect.stringMatching(/damaged.lub: .*expected .* at offset 12/),
        expect.stringMatching(/too long/),
    ]);
});

test('files that are tried under several names run together, without other loads between them', async () => {
    files = {
        'System/c.lua': 'title_tbl = { [1] = "walked", [2] = "walked" }',
        'late.lub': 'title_tbl = { [2] = "late" }',
    };
    LoadedTables.TitleTable = createTable();
    // Does a real load inside the walk and answers whether the file exists, which decides if the
    // walk goes on. If the inner load had to queue behind the walk that awaits it, neither could
    // finish.
    const loader = vi.fn<TableLoader<boolean>>(async (path) => {
        await lua.loadTitleTable(path);
        return path in files;
    });
    const names = ['a.lua', 'System\\b.lua', 'c.lua', 'd.lua'];
    const walk = lua.tryLoadLuaAliases(loader, names);
    // The late load is requested while the walk is still under way. Key 2 must end as `late`,
    // which shows that this load ran after the walk had written its value.
    await Promise.all([walk, lua.loadTitleTable('late.lub')]);
    // `d.lua` is not tried, because `c.lua` was found. A name with a backslash counts as having a
    // folder and gets no prefix.
    expect(loader.mock.calls.map(([path]) => path)).toEqual(['System/a.lua', 'System\\b.lua', 'System/c.lua']);
    expect(LoadedTables.TitleTable).toEqual({ 1: 'walked', 2: 'late' });
    expect(console.error).not.toHaveBeenCalled();
    // Errors are logged only when no name works. The message gives the number of names and the
    // first of them, with its prefix.
    await lua.tryLoadLuaAliases(loader, ['x', 'y']);
    expect(console.error).toHaveBeenCalledWith(
        '[tryLoadLuaAliases] ERROR: All 2 tryes to find System/x failed. Verify your System/x filename.',
    );
});

test.each(['{}', '7', '{ identifiedDescriptionName = { "x" }, unidentifiedDescriptionName = 7 }'])(
    'the damaged item %s ends the load of its file, but not what came before it',
    async (damaged) => {
        // Entries without keys get the ids 1, 2 and 3, and the damaged one is number 2. Items 1
        // and 3 are removed first so that leftovers cannot decide the result.
        for (const id of [1, 3]) delete ItemTable[id];
        const described = 'identifiedDescriptionName = { "x" }';
        files = {
            'items.lua': `tbl = { { identifiedDisplayName = "a\\0b", ${described} }, ${damaged}, { ${described} } }`,
        };
        expect(await lua.loadItemInfo('items.lua')).toBe(false);
        // The first item stays although its file fails. The zero byte in its name is dropped,
        // which turns `a\0b` into `ab`.
        expect(ItemTable[1]).toMatchObject({
            identifiedDisplayName: 'ab',
            identifiedDescriptionName: ['x'],
            costume: null,
        });
        // Item 3 is well formed, so its absence shows that loading stopped at item 2 rather than
        // skipping it.
        expect(ItemTable[3]).toBeUndefined();
        expect(console.error).toHaveBeenCalledWith('[loadItemInfo] Error: ', expect.anything());
    },
);

test('the result of an item file is not copied', async () => {
    // Builds 200,000 items, then empties `tbl` and returns the big table instead. The loader has
    // no items to read, so the return value is the one thing left that could cause much work.
    files = { 'items.lua': 'tbl = {} for i = 1, 2e5 do tbl[i] = { { i } } end local all = tbl tbl = {} return all' };
    // Counts the calls on the shared prototype, whoever makes them. Copying 200,000 entries into a
    // `Map` would go far beyond the limit of 1000.
    const read = vi.spyOn(Map.prototype, 'set');
    await lua.loadItemInfo('items.lua');
    expect(read.mock.calls.length).toBeLessThan(1000);
});

test('an item file may pass on its items by itself', async () => {
    // The functions are there without the file defining them, and `tbl` stays empty. `faulty.lua`
    // describes item 990505 without a preceding `AddItem`.
    files = {
        'items.lua': `AddItem(990504, "?", "club", "Axe", "axe", 1, 6) AddItemIdentifiedDesc(990504, "Sharp.")
            AddItemEffectInfo(990504, 3) tbl = {}`,
        'faulty.lua': 'AddItemUnidentifiedDesc(990505, "x") tbl = {}',
    };
    expect(await lua.loadItemInfo('items.lua')).toBe(true);
    // The arguments of `AddItem` go by position: 1 is the slot count and 6 the class number.
    // Descriptions that were not given become an empty list, other absent values null.
    expect(ItemTable[990504]).toEqual({
        unidentifiedDisplayName: '?',
        unidentifiedResourceName: 'club',
        unidentifiedDescriptionName: [],
        identifiedDisplayName: 'Axe',
        identifiedResourceName: 'axe',
        identifiedDescriptionName: ['Sharp.'],
        slotCount: 1,
        ClassNum: 6,
        EffectID: 3,
        costume: null,
        PackageID: null,
    });
    // A call for an item that was not added makes the whole load report failure.
    expect(await lua.loadItemInfo('faulty.lua')).toBe(false);
});

test('loads that still wait when new Lua machines are created fill no table', async () => {
    LoadedTables.TitleTable = createTable();
    files = { 'titles.lub': 'title_tbl = { [1] = "earlier" }' };
    let answer = () => {};
    // Holds back the answer to the first request alone, the one for `slow.lub`. Later requests get
    // the usual mock, so `titles.lub` could be served at any time.
    vi.mocked(Client.loadFile).mockImplementationOnce((_path, _onload, onerror) => {
        answer = () => onerror?.('missing');
        return undefined;
    });
    const loads = ['slow.lub', 'titles.lub'].map((path) => lua.loadTitleTable(path));
    // The machines are replaced while the first load still waits for its file and the second waits
    // behind it.
    await lua.createLuaVMs();
    answer();
    // The abandoned loads still have to settle, or this line would wait until the test times out.
    await Promise.all(loads);
    // `titles.lub` exists and is valid, so an empty table proves that its load was dropped and not
    // run on the new machines.
    expect(LoadedTables.TitleTable).toEqual({});
});
