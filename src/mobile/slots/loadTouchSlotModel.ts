/*
 * Turns a stored record into a complete slot model. It starts from the defaults and copies in only
 * what passes a check, so a damaged slot or position is dropped without its neighbours. The skills
 * must be read first, because the later steps depend on the number of skill slots: it limits how
 * many old items are taken and decides which control keys are valid. Older forms of the record are
 * converted on the way, and nothing is written back to storage.
 */
import type { ItemSlotEntry, SkillSlotEntry } from './slotEntries';
import {
    BASE_SKILL_SLOTS,
    createDefaultTouchSlotModel,
    getSizeRange,
    HudControlLabels,
    ICON_SIZES,
    ITEMS_PER_PAGE,
    MAX_SLOTS,
    PAGE_COUNT,
    type TouchSlotModel,
    toShare,
} from './TouchSlotModel';

const MAX_SIGNATURE_LENGTH = 2048;
const PAGES = { min: 1, max: PAGE_COUNT };

type Fields = Readonly<Record<string, unknown>>;

/**
 * Null and plain values become an empty object, so the readers can take fields from any input
 * without throwing.
 */
const toFields = (value: unknown): Fields => (typeof value === 'object' && value ? (value as Fields) : {});
const toList = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);
const isFiniteNumber = (value: unknown): value is number => Number.isFinite(value);
const isWhole = (value: unknown, { min = 1, max = Number.POSITIVE_INFINITY } = {}): value is number =>
    typeof value === 'number' && Number.isInteger(value) && value >= min && value <= max;

/**
 * The result has exactly `length` entries, whatever was stored. Missing ones are read as
 * undefined, which `readSkill` and `readItem` turn into null, an empty slot.
 */
const readList = <Entry>(list: unknown, length: number, read: (value: unknown) => Entry, from = 0) =>
    Array.from({ length }, (_, index) => read(toList(list)[from + index]));

function readSkill(value: unknown): SkillSlotEntry | null {
    const { id, level } = toFields(value);
    return isWhole(id) && isWhole(level) ? { id, level } : null;
}

function readItem(value: unknown): ItemSlotEntry | null {
    const { id, equipment, indexHint } = toFields(value);
    if (!isWhole(id)) return null;
    // Without a usable signature the id is still kept, and the slot then stands for any usable
    // stack with that id.
    if (typeof equipment !== 'string' || equipment.length > MAX_SIGNATURE_LENGTH) return { id };
    return isWhole(indexHint, { min: 0 }) ? { id, equipment, indexHint } : { id, equipment };
}

function readSkills(model: TouchSlotModel, stored: Fields): void {
    const sets = [stored.skills, stored.alternateSkills, stored.thirdSkills];
    // All three sets get the length of the longest, so that a slot exists in each of them. Stored
    // lists of 9, 11 and 0 entries give three sets of 11, as long as that is below `MAX_SLOTS`.
    const count = Math.min(Math.max(BASE_SKILL_SLOTS, ...sets.map((set) => toList(set).length)), MAX_SLOTS - 1);
    [model.skills, model.alternateSkills, model.thirdSkills] = sets.map((set) => readList(set, count, readSkill));
    if (isWhole(stored.skillSet, PAGES)) model.skillSet = stored.skillSet;
    if (stored.skillSetVersion === model.skillSetVersion || model.skillSet !== 2) return;
    // Older records have only the shown skill set and the other one. If set 2 is shown, the empty set 3 follows it, and
    // then set 1.
    model.thirdSkills = model.alternateSkills;
    // This must come after the line above, which hands the old list to set 3. The new empty list
    // has as many slots as the shown set.
    model.alternateSkills = model.skills.map(() => null);
}

function readItems(model: TouchSlotModel, stored: Fields): void {
    if (isWhole(stored.itemPage, PAGES)) model.itemPage = stored.itemPage;
    if (stored.itemPageVersion === model.itemPageVersion) {
        model.itemPages = readList(stored.itemPages, PAGE_COUNT, (page) => readList(page, ITEMS_PER_PAGE, readItem));
        model.legacyItemOverflow = toList(stored.legacyItemOverflow).map(readItem);
        return;
    }
    // Older records have all items in one list.
    const items = toList(stored.items).slice(0, MAX_SLOTS - model.skills.length);
    // `page` counts from 0 here, so with five items per page the second page takes the entries 5
    // to 9 of the old list.
    model.itemPages = model.itemPages.map((_, page) =>
        readList(items, ITEMS_PER_PAGE, readItem, page * ITEMS_PER_PAGE),
    );
    // Entries that fit on no page are kept apart instead of being lost.
    model.legacyItemOverflow = items.slice(PAGE_COUNT * ITEMS_PER_PAGE).map(readItem);
}

function isControlKey(model: TouchSlotModel, key: string): boolean {
    // `Object.hasOwn` keeps out inherited names, so a key such as `hud:toString` isn't taken for a
    // control.
    if (key.startsWith('hud:')) return Object.hasOwn(HudControlLabels, key.slice('hud:'.length));
    const [, kind, index] = /^(skills|items):(\d+)$/.exec(key) ?? [];
    // If the key doesn't match, `index` is undefined and `Number` gives NaN. No comparison with
    // NaN is true, so the key is refused.
    return Number(index) < (kind === 'skills' ? model.skills : model.items).length;
}

function readControls(model: TouchSlotModel, stored: Fields): void {
    const listControls = (byKey: unknown) =>
        Object.entries(toFields(byKey)).filter(([key]) => isControlKey(model, key));
    for (const [orientation, layout] of Object.entries(model.layouts)) {
        // Older records have the same layout for both ways of holding the phone.
        for (const [key, position] of listControls(toFields(stored.layouts)[orientation] ?? stored.positions)) {
            const { x, y } = toFields(position);
            if (isFiniteNumber(x) && isFiniteNumber(y)) layout[key] = { x: toShare(x), y: toShare(y) };
        }
    }
    for (const [key, size] of listControls(stored.sizes)) {
        const range = getSizeRange(key);
        // A fraction or a size outside the range is dropped, not moved to the nearest limit, and
        // the control keeps its default size.
        if (range && isWhole(size, range)) model.sizes[key] = size;
    }
    if (isWhole(stored.skillIconSize, ICON_SIZES)) model.skillIconSize = stored.skillIconSize;
}

function readRecord(storage: Pick<Storage, 'getItem'>, key: string): Fields {
    try {
        // `getItem` returns null for a key that was never stored, which counts as an empty record.
        // The `catch` covers broken JSON as well as storage that throws when it is read.
        return toFields(JSON.parse(storage.getItem(key) ?? '{}'));
    } catch {
        return {};
    }
}

/** Loads a character's slots. Missing or damaged parts get their defaults, and the rest is kept. */
export function loadTouchSlotModel(storage: Pick<Storage, 'getItem'>, key: string): TouchSlotModel {
    const model = createDefaultTouchSlotModel();
    const stored = readRecord(storage, key);
    readSkills(model, stored);
    readItems(model, stored);
    readControls(model, stored);
    return model;
}
