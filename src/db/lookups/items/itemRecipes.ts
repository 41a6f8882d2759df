import type {
    EnchantGroup,
    EnchantSlot,
    LaphineSysRecord,
    LaphineUpgRecord,
    ReformRecord,
} from '../../state/itemRecords';
import { LoadedTables } from '../../state/LoadedTables';

const FIRST_PET_EGG = 9000;
const LAST_PET_EGG = 9150;

export function isPetEgg(itemId: number): boolean {
    return itemId >= FIRST_PET_EGG && itemId <= LAST_PET_EGG;
}

export function getBuyingStoreItemList(): readonly number[] {
    return LoadedTables.BuyingStoreItemList;
}

/** Whether a buying store can ask for this item. */
export function isBuyable(itemId: number): boolean {
    return LoadedTables.BuyingStoreItemList.includes(itemId);
}

export function getLaphineSysList(): Record<string, LaphineSysRecord> {
    return LoadedTables.LaphineSysList;
}

export function getLaphineSysInfoById(itemId: number): LaphineSysRecord | null {
    return Object.values(LoadedTables.LaphineSysList).find((box) => box.ItemID === itemId) ?? null;
}

export function getLaphineUpgList(): Record<string, LaphineUpgRecord> {
    return LoadedTables.LaphineUpgList;
}

export function getLaphineUpgInfoById(itemId: number): LaphineUpgRecord | null {
    return Object.values(LoadedTables.LaphineUpgList).find((box) => box.ItemID === itemId) ?? null;
}

export function getEnchantGroups(): Record<string, EnchantGroup> {
    return LoadedTables.EnchantGroups;
}

export function getEnchantGroup(groupId: number): EnchantGroup | null {
    return LoadedTables.EnchantGroups[groupId] ?? null;
}

export function getEnchantSlot(groupId: number, slot: number): EnchantSlot | null {
    return getEnchantGroup(groupId)?.slots?.[slot] ?? null;
}

/** An item's id by its name in the database files. */
export function getItemIdfromBase(name: string): number | undefined {
    return LoadedTables.ItemDBNameTbl[name];
}

export function getBasefromItemID(itemId: number): string | null {
    const table = LoadedTables.ItemDBNameTbl;
    for (const name in table) {
        if (table[name] === itemId) return name;
    }
    return null;
}

/** The ids of the reforms that an item can go through. */
export function findReformListByItemID(itemId: number): number[] | null {
    const name = getBasefromItemID(itemId);
    return name === null ? null : (LoadedTables.ItemReformTable.ReformItemList[name] ?? null);
}

export function getReformInfo(reformId: number): ReformRecord | null {
    return LoadedTables.ItemReformTable.ReformInfo[reformId] ?? null;
}

export function getAllReformInfos(reformIds: readonly number[]): ReformRecord[] {
    return reformIds.flatMap((reformId) => {
        const info = getReformInfo(reformId);
        if (!info) console.error('Reform Info not found for reform ID:', reformId);
        return info ?? [];
    });
}
