/** The enchant group 1, with a recipe of each kind. The practice server's smith follows the same recipes. */
export const ENCHANT_LIST = `
local function create_slot()
    return {
        RequireTbl = { Zeny = 100, MatTbl = { Star_Shard = 1 } },
        SuccessRate = 100000,
        EnchantRateTbl = { [0] = { Rune_of_Might = 50000, Rune_of_Wit = 50000 } },
        PerfectECTbl = {
            Rune_of_Might = { Zeny = 300, MatTbl = { Star_Shard = 2 } },
            Rune_of_Wit = { Zeny = 300, MatTbl = { Star_Shard = 2 } },
        },
        UpgradeECTbl = { Rune_of_Might = { ResultItemDB = "Great_Rune_of_Might", Zeny = 200, MatTbl = { Star_Shard = 1 } } },
    }
end

Table[1] = {
    SlotOrder = { 3, 2 },
    TargetItemTbl = { "Bread_Knife", "Carving_Knife", "Linen_Shirt" },
    Condition = { MinRefine = 0, MinGrade = 0 },
    Reset = { bReset = true, Rate = 100000, Zeny = 50, MatTbl = {} },
    CautionMsg = "A failure costs the fee and the shards, never the item.",
    Slot = { [2] = create_slot(), [3] = create_slot() },
}`;
