/*
 * Builds the enchant groups in `LoadedTables` from calls that a Lua list makes. Each call names
 * its group, and often a slot, by number, and `ensureGroup` and `ensureSlot` find or create the
 * record to be filled. Items are resolved through `ItemDBNameTbl`, which must be filled before the
 * list runs. Calls that set a cost replace the whole cost, so they must come before the calls that
 * add its materials.
 */
import { ensureEntry } from '../ensureEntry';
import { findEntry } from '../findEntry';
import type { EnchantCost, EnchantGroup, EnchantMaterial, EnchantSlot, ItemReference } from '../state/itemRecords';
import { LoadedTables } from '../state/LoadedTables';
import { ItemTable } from '../tables/items/ItemTable';
import { serverText, toNumber, userText } from './machine/luaText';

const createGroup = (id: number): EnchantGroup => ({
    id,
    slotOrder: [],
    targetItems: [],
    condition: { minRefine: 0, minGrade: 0 },
    allowRandomOption: true,
    reset: { enabled: false, rate: 0, zeny: 0, materials: [] },
    caution: '',
    slots: {},
});

/**
 * `perfect` and `upgrade` are keyed by item names. Without a prototype, a name such as
 * "constructor" finds no inherited value that `??=` would take for an entry.
 */
const createSlot = (slot: number): EnchantSlot => ({
    slot,
    require: createCost(0),
    successRate: 0,
    gradeBonus: {},
    random: {},
    perfect: Object.create(null),
    upgrade: Object.create(null),
});

/**
 * Each call makes a new list, so materials pushed to one cost never show up in another.
 */
const createCost = (zeny: number): EnchantCost => ({ zeny, materials: [] });

function ensureGroup(group: unknown): EnchantGroup {
    const id = toNumber(group);
    return ensureEntry(LoadedTables.EnchantGroups, id, () => createGroup(id));
}

/**
 * Creates the group too if it is new, so a slot can be named before anything else of its group.
 */
function ensureSlot(group: unknown, slot: unknown): EnchantSlot {
    const number = toNumber(slot);
    return ensureEntry(ensureGroup(group).slots, number, () => createSlot(number));
}

/**
 * An unknown name keeps its text and gets the id 0, so the entry is stored all the same.
 */
function referTo(item: unknown): ItemReference {
    const base = userText(item);
    return { base, id: findEntry(LoadedTables.ItemDBNameTbl, base) ?? 0 };
}

const toMaterial = (item: unknown, count: unknown): EnchantMaterial => ({ ...referTo(item), count: toNumber(count) });

function slotCountOf(item: unknown): number {
    const record = findEntry(ItemTable, referTo(item).id);
    return Number(record?.slotCount) || 0;
}

/** Wraps a function that only stores its arguments, so that Lua can call it. */
const stores =
    (store: (...values: unknown[]) => void) =>
    (...values: unknown[]): number => {
        store(...values);
        // Lua gets 1 whatever the function returns, such as the new length from `push`.
        return 1;
    };

/** The functions that the enchant list calls. Groups and slots are created when they are first named. */
export const enchantFunctions = {
    AddEnchantGroup: stores(ensureGroup),
    AddEnchantSlotOrder: stores((group, slot) => ensureGroup(group).slotOrder.push(toNumber(slot))),
    AddEnchantTargetItem: stores((group, item) => ensureGroup(group).targetItems.push(referTo(item))),
    SetEnchantCondition: stores((group, refine, grade) => {
        ensureGroup(group).condition = { minRefine: toNumber(refine), minGrade: toNumber(grade) };
    }),
    SetEnchantRandomOption: stores((group, isAllowed) => {
        ensureGroup(group).allowRandomOption = Boolean(isAllowed);
    }),
    SetEnchantReset: stores((group, isEnabled, rate, zeny) => {
        const cost = createCost(toNumber(zeny));
        // The spread brings the zeny and an empty list, so reset materials added earlier are
        // dropped.
        ensureGroup(group).reset = { enabled: Boolean(isEnabled), rate: toNumber(rate), ...cost };
    }),
    SetEnchantCaution: stores((group, text) => {
        ensureGroup(group).caution = serverText(text);
    }),
    AddEnchantResetMaterial: stores((group, item, count) =>
        ensureGroup(group).reset.materials.push(toMaterial(item, count)),
    ),
    AddEnchantSlot: stores(ensureSlot),
    SetEnchantRequire: stores((group, slot, zeny) => {
        ensureSlot(group, slot).require = createCost(toNumber(zeny));
    }),
    AddEnchantRequireMaterial: stores((group, slot, item, count) =>
        ensureSlot(group, slot).require.materials.push(toMaterial(item, count)),
    ),
    SetEnchantSuccessRate: stores((group, slot, rate) => {
        ensureSlot(group, slot).successRate = toNumber(rate);
    }),
    AddEnchantGradeBonus: stores((group, slot, grade, bonus) => {
        ensureSlot(group, slot).gradeBonus[toNumber(grade)] = toNumber(bonus);
    }),
    AddEnchantRate: stores((group, slot, grade, item, rate) => {
        // Enchants are listed by grade. An item that is added twice stays in the list twice.
        const enchants = ensureEntry(ensureSlot(group, slot).random, toNumber(grade), () => []);
        enchants.push({ ...referTo(item), rate: toNumber(rate) });
    }),
    AddPerfectEnchant: stores((group, slot, item, zeny) => {
        const reference = referTo(item);
        // A second call for the same item replaces its entry, together with the materials
        // collected so far.
        ensureSlot(group, slot).perfect[reference.base] = { ...reference, ...createCost(toNumber(zeny)) };
    }),
    AddPerfectEnchantMaterial: stores((group, slot, item, material, count) => {
        const reference = referTo(item);
        const { perfect } = ensureSlot(group, slot);
        // Materials may come for an item without an entry, which then starts with a cost of 0
        // zeny.
        perfect[reference.base] ??= { ...reference, ...createCost(0) };
        perfect[reference.base].materials.push(toMaterial(material, count));
    }),
    AddUpgradeEnchant: stores((group, slot, item, result, zeny) => {
        const reference = referTo(item);
        const cost = createCost(toNumber(zeny));
        ensureSlot(group, slot).upgrade[reference.base] = { ...reference, result: referTo(result), ...cost };
    }),
    AddUpgradeEnchantMaterial: stores((group, slot, item, material, count) => {
        const reference = referTo(item);
        const { upgrade } = ensureSlot(group, slot);
        // Until `AddUpgradeEnchant` names a result, the item stands as its own result. That call
        // replaces this entry, so materials added before it are lost.
        upgrade[reference.base] ??= { ...reference, result: reference, ...createCost(0) };
        upgrade[reference.base].materials.push(toMaterial(material, count));
    }),
    MessageBox: stores((text) => console.error(`[loadEnchantListFile] ${userText(text)}`)),
    C_GetSlotCount: slotCountOf,
};
