export interface QuestRewardItem {
    ItemID: number;
    ItemNum: number;
}

export interface QuestRecord {
    Title: string;
    Summary: string;
    /** The description, line by line. */
    Description: string[];
    IconName: string;
    NpcSpr: string | null;
    NpcNavi: string | null;
    NpcPosX: number | null;
    NpcPosY: number | null;
    RewardItemList: QuestRewardItem[];
    RewardEXP: number;
    RewardJEXP: number;
    /** Two fields that only the text tables have. */
    Group?: string;
    Image?: string;
}

export interface AttendanceReward {
    day: number;
    item_id: number;
    quantity: number;
}

export interface AttendanceInfo {
    /** The first and the last day with rewards, as numbers yyyymmdd. */
    Config: { StartDate?: number; EndDate?: number };
    /** The rewards by day, counted from 0. */
    Rewards: AttendanceReward[];
}

export interface AchievementRecord {
    group?: string;
    major?: number;
    minor?: number;
    title?: string;
    content?: { summary?: string; details?: string };
    resource?: Record<string, { text?: string }> | { text?: string }[];
    reward?: { title?: number; buff?: number; item?: number } | never[];
    score?: number;
}

export interface ReputeGroup {
    Name: string;
    ReputeList: unknown;
}

export interface ReputeInfo {
    Name: string;
    MaxPoint_Positive: number;
    /** When the reputation is hidden: always with "VISIBLE_FALSE", and without points with "VISIBLE_EXIST". */
    Invisible?: string;
}

export interface CashShopBanner {
    bmp: string;
    url: string;
}

export interface PetInfoRecord {
    PetJobID: number;
    PetEggID: number;
    PetName: string | null;
    PetString: string | null;
    PetIllust: string | null;
    PetAcc_ID: number | null;
    PetAcc_Name: string | null;
    /** The materials that turn this pet into another, by the item id of the other pet's egg. */
    Evolution?: Record<number, { MaterialID: number; Amount: number }[]>;
    AutoFeeding?: boolean;
}

/** Lines for pets to say, by the name of the pet's sprite, its hunger and its situation. */
export type PetTalkTable = Record<string, Record<string, Record<string, string | string[]>>>;

export interface HatEffectRecord {
    resourceFileName: string | null;
    hatEffectID: number;
    hatEffectPos: number;
    hatEffectPosX: number;
    isAttachedHead: boolean;
    isIgnoreRiding: boolean;
    isRenderBeforeCharacter: boolean;
    isAdjustPositionWhenShrinkState: boolean;
    isAdjustSizeWhenShrinkState: boolean;
    footprint: boolean;
}

export interface FootPrintEffectRecord {
    type: number;
    pngLeft: string | null;
    pngRight: string | null;
    strBottomLeft: string | null;
    strBottomRight: string | null;
    strTopLeft: string | null;
    strTopRight: string | null;
    scaleBottom: number;
    scaleTop: number;
    heightTop: number;
    stride: number;
    gap: number;
    isAdjustAngle: boolean;
}

/** An effect from the game's own list. Its paths have backslashes. */
export interface StrEffectRecord {
    FilePath: string;
    SoundPath?: string;
    IsToGround?: boolean | number;
    IsFloor?: boolean | number;
    PosX?: number;
    PosY?: number;
    StartDelayTime?: number;
    IsInfinite?: boolean | number;
}
