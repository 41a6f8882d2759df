/** An item that is given by its name in the database files. The id is 0 when no item has this name. */
export interface ItemReference {
    base: string;
    id: number;
}

export interface EnchantMaterial extends ItemReference {
    count: number;
}

export interface EnchantCost {
    zeny: number;
    materials: EnchantMaterial[];
}

export interface RandomEnchant extends ItemReference {
    rate: number;
}

export interface PerfectEnchant extends ItemReference, EnchantCost {}

export interface UpgradeEnchant extends PerfectEnchant {
    result: ItemReference;
}

export interface EnchantSlot {
    slot: number;
    require: EnchantCost;
    successRate: number;
    /** The bonus that each grade of the item adds to the success rate. */
    gradeBonus: Record<number, number>;
    random: Record<number, RandomEnchant[]>;
    perfect: Record<string, PerfectEnchant>;
    upgrade: Record<string, UpgradeEnchant>;
}

/** A group of items with the same enchantments. */
export interface EnchantGroup {
    id: number;
    slotOrder: number[];
    targetItems: ItemReference[];
    condition: { minRefine: number; minGrade: number };
    allowRandomOption: boolean;
    reset: EnchantCost & { enabled: boolean; rate: number };
    caution: string;
    slots: Record<number, EnchantSlot>;
}

export interface ReformMaterial {
    Material: string | null;
    Amount: number;
    MaterialItemID?: number;
}

/** A reform: the item that changes, its result, and the materials. */
export interface ReformRecord {
    BaseItem: string | null;
    BaseItemId?: number;
    ResultItem: string | null;
    ResultItemId?: number;
    NeedRefineMin: number;
    NeedRefineMax: number;
    NeedOptionNumMin: number;
    IsEmptySocket: boolean;
    ChangeRefineValue: number;
    RandomOptionCode: string | null;
    PreserveSocketItem: boolean;
    PreserveGrade: boolean;
    Materials: ReformMaterial[];
    InformationString: (string | null)[];
}

export interface ItemReformTable {
    ReformInfo: Record<string, ReformRecord>;
    /** The ids of an item's reforms, by its name in the database files. */
    ReformItemList: Record<string, number[]>;
}

export interface LaphineSourceItem {
    name: string;
    count: number;
    id: number;
}

/** A box that exchanges items for others. */
export interface LaphineSysRecord {
    ItemID: number;
    NeedCount: number;
    NeedRefineMin: number;
    NeedRefineMax: number;
    SourceItems: LaphineSourceItem[];
    NeedSource_String: string;
}

/** A box that improves an item. */
export interface LaphineUpgRecord {
    ItemID: number;
    NeedCount: number;
    NeedRefineMin: number;
    NeedRefineMax: number;
    NeedOptionNumMin: number;
    NotSocketEnchantItem: boolean;
    TargetItems: { name: string; id: number }[];
    NeedSource_String: string;
}
