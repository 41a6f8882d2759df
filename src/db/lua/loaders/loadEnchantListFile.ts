/*
 * Fills LoadedTables.EnchantGroups from two Lua files that run one after the other in the same
 * machine. Once the list has run, PASS walks the global Table and passes its contents to
 * enchantFunctions piece by piece. A group is added before its slots, and a slot before its rates
 * and materials.
 */
import { createTable } from '../../state/createTable';
import { LoadedTables } from '../../state/LoadedTables';
import { enchantFunctions } from '../enchantFunctions';
import { fetchLuaSource, runSources, setGlobals, takeTurn } from '../luaLoads';

/**
 * These become Lua globals before either file runs, so the code in both can refer to them.
 */
const CONSTANTS = {
    MAX_SLOT_NUM: 4,
    MAX_MATERIAL_NUM: 10,
    MAX_REFINE_LEVEL: 20,
    MAX_GRADE_LEVEL: 4,
    IS_CLIENT: true,
};

/**
 * The helper each puts the leading ids in front of every key and value, and their number picks the
 * branch. With group, number and grade there are three, so AddEnchantRate gets (group, number,
 * grade, key, value). Optional parts that are nil are skipped. bApproveRandomOpt is compared with
 * nil because false is a setting that must be passed on too.
 */
const PASS = `
local function each(list, add, ...)
    local count = select('#', ...)
    local group, slot, item = ...
    for key, value in pairs(list or {}) do
        if count == 1 then add(group, key, value)
        elseif count == 2 then add(group, slot, key, value)
        else add(group, slot, item, key, value) end
    end
end

local function read_slot(group, number, slot)
    AddEnchantSlot(group, number)
    if slot.RequireTbl then
        SetEnchantRequire(group, number, slot.RequireTbl.Zeny)
        each(slot.RequireTbl.MatTbl, AddEnchantRequireMaterial, group, number)
    end
    if slot.SuccessRate then SetEnchantSuccessRate(group, number, slot.SuccessRate) end
    each(slot.GradeBonusTbl, AddEnchantGradeBonus, group, number)
    for grade, rates in pairs(slot.EnchantRateTbl or {}) do each(rates, AddEnchantRate, group, number, grade) end
    for item, enchant in pairs(slot.PerfectECTbl or {}) do
        AddPerfectEnchant(group, number, item, enchant.Zeny)
        each(enchant.MatTbl, AddPerfectEnchantMaterial, group, number, item)
    end
    for item, enchant in pairs(slot.UpgradeECTbl or {}) do
        AddUpgradeEnchant(group, number, item, enchant.ResultItemDB, enchant.Zeny)
        each(enchant.MatTbl, AddUpgradeEnchantMaterial, group, number, item)
    end
end

for group, info in pairs(Table) do
    AddEnchantGroup(group)
    for _, slot in in_order(info.SlotOrder or {}) do AddEnchantSlotOrder(group, slot) end
    for _, item in in_order(info.TargetItemTbl or {}) do AddEnchantTargetItem(group, item) end
    if info.Condition then SetEnchantCondition(group, info.Condition.MinRefine, info.Condition.MinGrade) end
    if info.bApproveRandomOpt ~= nil then SetEnchantRandomOption(group, info.bApproveRandomOpt) end
    if info.Reset then
        SetEnchantReset(group, info.Reset.bReset, info.Reset.Rate, info.Reset.Zeny)
        each(info.Reset.MatTbl, AddEnchantResetMaterial, group)
    end
    if info.CautionMsg then SetEnchantCaution(group, info.CautionMsg) end
    for number, slot in pairs(info.Slot or {}) do read_slot(group, number, slot) end
end`;

/** Loads the enchantments for items: first a file with functions, then the list that calls them. */
export async function loadEnchantListFile(basePath: string): Promise<void> {
    // The ending is cut off in either case of letters, so data/EnchantList.LUA leads to
    // data/EnchantList_f.lub and data/EnchantList.lub.
    const base = basePath.replace(/\.lu[ab]$/i, '');
    const sources = [
        fetchLuaSource(`${base}_f.lub`, 'EnchantList_f.lub'),
        fetchLuaSource(`${base}.lub`, 'EnchantList.lub'),
    ];
    await takeTurn(async (machine) => {
        const [functions, list] = await Promise.all(sources.map((source) => source.code));
        try {
            if (functions && list) {
                // The old groups are dropped once both files are there, so a missing file leaves
                // them in place. If a file fails while it runs, the groups added up to then
                // remain.
                LoadedTables.EnchantGroups = createTable();
                setGlobals(machine, { ...CONSTANTS, ...enchantFunctions });
                await runSources(machine, [
                    { name: 'EnchantList_f.lub', code: functions },
                    { name: 'EnchantList.lub', code: list, after: PASS },
                ]);
            } else {
                // If both files are missing, the message names just the one with the functions.
                console.error(`[loadEnchantListFile] Missing file: ${sources[functions ? 1 : 0].path}`);
            }
        } catch (error) {
            console.error('[loadEnchantListFile] Error: ', error);
        }
    });
}
