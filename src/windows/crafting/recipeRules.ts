// These rules say which items reforms, synthesis boxes and upgrade boxes accept.

import { fillPlaceholders } from '../../core/text/formatText';
import { type BareItem, countOf, type ItemEntry, listOptions } from '../../db/lookups/items/ItemEntry';
import { getMessage } from '../../db/lookups/messages';
import type { LaphineSysRecord, LaphineUpgRecord, ReformRecord } from '../../db/state/itemRecords';
import { ItemTypes } from '../../db/tables/items/ItemTypes';

const MAX_REFORM_MATERIALS = 6;
const MSG_TOO_FEW = 2898;
const MSG_REFINE_TOO_LOW = 2899;
const MSG_REFINE_TOO_HIGH = 3644;

interface RefineRange {
    readonly NeedRefineMin: number;
    readonly NeedRefineMax: number;
}

export interface MaterialNeed {
    readonly ITID: number;
    readonly held: number;
    readonly needed: number;
}

export const isGear = ({ type }: ItemEntry): boolean => type === ItemTypes.WEAPON || type === ItemTypes.ARMOR;

export const countHeld = (entry: ItemEntry): number => (isGear(entry) ? 1 : countOf(entry));

export const hasCards = ({ slot }: ItemEntry): boolean => Object.values(slot ?? {}).some(Boolean);

const isOutside = ({ RefiningLevel = 0 }: ItemEntry, { NeedRefineMin, NeedRefineMax }: RefineRange) =>
    RefiningLevel < NeedRefineMin || RefiningLevel > NeedRefineMax;

const lacksOptions = (entry: ItemEntry, least: number) => listOptions(entry).length < least;

export function canReform(reform: ReformRecord, entry: ItemEntry): boolean {
    if (entry.ITID !== reform.BaseItemId || isOutside(entry, reform)) return false;
    return !lacksOptions(entry, reform.NeedOptionNumMin) && !(reform.IsEmptySocket && hasCards(entry));
}

export const previewReform = (reform: ReformRecord, base: ItemEntry): BareItem => ({
    ...base,
    ITID: reform.ResultItemId ?? 0,
    RefiningLevel: (base.RefiningLevel ?? 0) + (reform.ChangeRefineValue ?? 0),
    enchantgrade: reform.PreserveGrade ? base.enchantgrade : 0,
    slot: reform.PreserveSocketItem ? base.slot : { card1: 0, card2: 0, card3: 0, card4: 0 },
});

/** The materials with the lowest ids, as many as the window has room for. Only the first stack of each counts. */
export function listReformMaterials({ Materials }: ReformRecord, inventory: readonly ItemEntry[]): MaterialNeed[] {
    const needs = Materials.map(({ MaterialItemID: ITID = 0, Amount }) => {
        const entry = inventory.find((carried) => carried.ITID === ITID);
        return { ITID, held: entry ? countHeld(entry) : 0, needed: Amount };
    });
    return needs.sort((a, b) => a.ITID - b.ITID).slice(0, MAX_REFORM_MATERIALS);
}

/** `count` is how many pieces the box takes of a stack. */
export const canSynthesise = (box: LaphineSysRecord, entry: ItemEntry, count: number): boolean =>
    isGear(entry) ? !isOutside(entry, box) : countOf(entry) >= count;

export function describeSynthesisRefusal(box: LaphineSysRecord, entry: ItemEntry, count: number): string {
    if (!isGear(entry)) return fillPlaceholders(getMessage(MSG_TOO_FEW), count);
    return getMessage((entry.RefiningLevel ?? 0) > box.NeedRefineMax ? MSG_REFINE_TOO_HIGH : MSG_REFINE_TOO_LOW);
}

export const canUpgrade = (box: LaphineUpgRecord, entry: ItemEntry): boolean =>
    !(isGear(entry) && isOutside(entry, box)) && !lacksOptions(entry, box.NeedOptionNumMin);
