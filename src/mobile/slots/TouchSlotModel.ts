import { clampTo } from '../../ui/kit/clampTo';
import type { ItemSlotEntry, SkillSlotEntry } from './slotEntries';

export const BASE_SKILL_SLOTS = 9;
export const ITEMS_PER_PAGE = 5;
/** The number of item pages, and also of skill sets. */
export const PAGE_COUNT = 3;
/** The largest number of skill and item slots together. */
export const MAX_SLOTS = 38;
export const DEFAULT_ICON_SIZE = 34;
export const ICON_SIZES = { min: 26, max: 64 } as const;

/** The controls beside the slots that can be moved. */
export const HudControlLabels = { joystick: 'Joystick', attack: 'Attack', loot: 'Loot', quick: 'Quick settings' };

export type SlotKind = 'skills' | 'items';
type SkillSet = (SkillSlotEntry | null)[];
type ItemPage = (ItemSlotEntry | null)[];

/** The place of a control: how much of the free space is to its left and above it, from 0 to 1. */
export interface Position {
    readonly x: number;
    readonly y: number;
}

/** The places of moved controls, by keys such as "skills:0", "items:0" or "hud:attack". */
type Layout = Record<string, Position>;

/**
 * The places of the first nine skill slots. They count to the left and upwards from the corner with the Attack button,
 * in widths of a skill slot.
 */
const COMBAT_ARC = [
    [2.7, 0.4],
    [3.9, 0.4],
    [2.5, 1.55],
    [3.75, 1.75],
    [2.95, 2.85],
    [1.7, 2.3],
    [0.6, 2.55],
    [1.7, 3.55],
    [0.6, 3.8],
] as const;

const createEmpty = (length: number) => Array.from({ length }, () => null);

/** The skills and items in one character's slots, and the places of the controls. It is stored as JSON. */
export class TouchSlotModel {
    /** The skill set that is shown. The two sets below follow it in this order. */
    skills: SkillSet = createEmpty(BASE_SKILL_SLOTS);
    alternateSkills: SkillSet = createEmpty(BASE_SKILL_SLOTS);
    thirdSkills: SkillSet = createEmpty(BASE_SKILL_SLOTS);
    skillSet = 1;
    readonly skillSetVersion = 2;
    itemPages: ItemPage[] = Array.from({ length: PAGE_COUNT }, () => createEmpty(ITEMS_PER_PAGE));
    itemPage = 1;
    readonly itemPageVersion = 1;
    /** Items of an older record that don't fit on three pages. They are stored but never shown. */
    legacyItemOverflow: ItemPage | undefined;
    layouts: { landscape: Layout; portrait: Layout } = { landscape: {}, portrait: {} };
    sizes: Record<string, number> = {};
    skillIconSize = DEFAULT_ICON_SIZE;

    /** The item page that is shown. It isn't a copy, so changes are stored. */
    get items(): ItemPage {
        return this.itemPages[this.itemPage - 1];
    }

    /** The places of the controls for the way in which the phone is held now. */
    get positions(): Layout {
        return innerHeight > innerWidth ? this.layouts.portrait : this.layouts.landscape;
    }

    toJSON(): object {
        return { ...this, items: this.items };
    }
}

export const createDefaultTouchSlotModel = (): TouchSlotModel => new TouchSlotModel();

export const countSlots = ({ skills, items }: TouchSlotModel): number => skills.length + items.length;

const listSkillSets = (model: TouchSlotModel) => [model.skills, model.alternateSkills, model.thirdSkills];

/** Adds a skill slot and returns its index. Returns -1 when there are too many slots, or for items. */
export function addSkillSlot(model: TouchSlotModel, kind: SlotKind): number {
    if (kind !== 'skills' || countSlots(model) >= MAX_SLOTS) return -1;
    for (const set of listSkillSets(model)) set.push(null);
    return model.skills.length - 1;
}

/** Removes a skill slot. The slots after it get new numbers, but keep their places and sizes. */
export function removeTouchSlot(model: TouchSlotModel, kind: SlotKind, index: number): boolean {
    const count = model.skills.length;
    if (kind !== 'skills' || count <= BASE_SKILL_SLOTS || !Object.hasOwn(model.skills, index)) return false;
    for (const set of listSkillSets(model)) set.splice(index, 1);
    const byKey: Record<string, unknown>[] = [model.layouts.landscape, model.layouts.portrait, model.sizes];
    for (const values of byKey) {
        for (let at = index; at < count; at++) {
            const next = values[`skills:${at + 1}`];
            if (next === undefined) delete values[`skills:${at}`];
            else values[`skills:${at}`] = next;
        }
    }
    return true;
}

/** Shows the next skill set and returns its number. */
export function rotateSkillSets(model: TouchSlotModel): number {
    [model.thirdSkills, model.skills, model.alternateSkills] = listSkillSets(model);
    model.skillSet = (model.skillSet % PAGE_COUNT) + 1;
    return model.skillSet;
}

export function setItemPage(model: TouchSlotModel, page: number): boolean {
    if (!Number.isInteger(page) || page < 1 || page > PAGE_COUNT) return false;
    model.itemPage = page;
    return true;
}

/** The smallest and largest size of a control in pixels. The row of quick settings can't be resized. */
export function getSizeRange(key: string): { readonly min: number; readonly max: number } | undefined {
    if (key === 'hud:quick') return undefined;
    if (key === 'hud:joystick') return { min: 36, max: 180 };
    return { min: 36, max: key.startsWith('hud:') ? 110 : 72 };
}

export const toShare = (value: number): number => clampTo(value, { min: 0, max: 1 });

export function normalizedPosition(
    left: number,
    top: number,
    width: number,
    height: number,
    viewWidth: number,
    viewHeight: number,
): Position {
    return { x: toShare(left / Math.max(1, viewWidth - width)), y: toShare(top / Math.max(1, viewHeight - height)) };
}

export function combatSlotPosition(index: number) {
    if (!COMBAT_ARC[index]) throw new RangeError('Unknown combat skill slot');
    const [x, y] = COMBAT_ARC[index];
    return { x, y, compactX: x, compactY: y };
}

/** Places that the other controls leave free on a small phone. Added skill slots stand there at first. */
const FREE_PLACES: Readonly<Record<'upright' | 'sideways', readonly Position[]>> = {
    upright: [
        { x: 0.97, y: 0.5 },
        { x: 0.82, y: 0.5 },
        { x: 0.67, y: 0.5 },
        { x: 0.44, y: 0.587 },
        { x: 0.585, y: 0.587 },
        { x: 0.97, y: 0.42 },
    ],
    sideways: [
        { x: 0.625, y: 0.55 },
        { x: 0.415, y: 0.295 },
        { x: 0.5, y: 0.235 },
        { x: 0.393, y: 0.606 },
        { x: 0.24, y: 0.714 },
        { x: 0.39, y: 0.462 },
    ],
};

/**
 * The first place of a skill slot that the player has added. When the free places are used up, slots stand in rows of
 * six.
 */
export function extraSlotPosition(index: number, isUpright: boolean): Position {
    const extra = index - BASE_SKILL_SLOTS;
    const free = FREE_PLACES[isUpright ? 'upright' : 'sideways'][extra];
    if (free) return free;
    return { x: 0.23 + 0.1 * (extra % 6), y: 0.18 + 0.14 * Math.floor(extra / 6) };
}

/** The key under which a character's slots are stored. Null when there is no character. */
export function touchSlotStorageKey(serverName: string | undefined, characterId: number): string | null {
    if (!(characterId > 0)) return null;
    return `hearthvale.touch-slots.v1:${encodeURIComponent(serverName || 'Hearthvale')}:${characterId}`;
}
