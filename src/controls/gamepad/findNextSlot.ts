import { isLaidOut } from '../../ui/window/elementStyle';

export type SlotDirection = 'up' | 'down' | 'left' | 'right';

const SLOT = '.item, .skill';
const TAB_BUTTON = '.tabs button, .tab-btn';
const SKILL_TREE_PART = '#positionSkills1, #positionSkills2, #positionSkills3, #positionSkills4, #positionSkills5';

const SKILL_TREE_COLUMNS = 7;
const MIN_COLUMNS = 6;
const MAX_COLUMNS = 8;
const DEFAULT_SLOT_WIDTH = 200;
const DEFAULT_ICON_WIDTH = 24;
const ICON_GAP = 8;

/** The item's or skill's slot that an element belongs to. */
export const findSlot = (element: Element | null): HTMLElement | null => element?.closest<HTMLElement>(SLOT) ?? null;

/** Adds the visible slots in document order, also those inside the windows' isolated subtrees. */
function listSlots(root: ParentNode, slots: HTMLElement[] = []): HTMLElement[] {
    for (const element of root.querySelectorAll<HTMLElement>('*')) {
        if (element.matches(SLOT) && !element.matches(TAB_BUTTON) && isLaidOut(element)) slots.push(element);
        if (element.shadowRoot) listSlots(element.shadowRoot, slots);
    }
    return slots;
}

const getWidth = (element: Element | null) => element?.getBoundingClientRect().width ?? 0;

function countColumns(slot: HTMLElement): number {
    const isInSkillTree =
        slot.id.startsWith('positionSkills') || slot.querySelector(SKILL_TREE_PART) || slot.closest('.skillCol');
    if (isInSkillTree) return SKILL_TREE_COLUMNS;
    const iconWidth = getWidth(slot.querySelector('.icon')) || DEFAULT_ICON_WIDTH;
    const columns = Math.floor((getWidth(slot) || DEFAULT_SLOT_WIDTH) / (iconWidth + ICON_GAP));
    return Math.max(MIN_COLUMNS, Math.min(columns, MAX_COLUMNS));
}

function getStep(slot: HTMLElement, direction: SlotDirection): number {
    const size = direction === 'up' || direction === 'down' ? countColumns(slot) : 1;
    return direction === 'up' || direction === 'left' ? -size : size;
}

/** The next slot in the direction that was pressed on the direction pad. Undefined at the end of the list. */
export function findNextSlot(slot: HTMLElement, direction: SlotDirection): HTMLElement | undefined {
    const inner = listSlots(slot);
    const slots = inner.length > 0 ? inner : listSlots(document);
    const position = slots.indexOf(slot);
    const next = Math.max(0, Math.min(position + getStep(slot, direction), slots.length - 1));
    return next === position ? undefined : slots[next];
}

/** Scrolls a slot into view within its list. `scrollIntoView` would also move the page. */
export function revealSlot(slot: HTMLElement): void {
    let list = slot.parentElement;
    while (list && (list.scrollHeight <= list.clientHeight || !/auto|scroll/.test(getComputedStyle(list).overflowY))) {
        list = list.parentElement;
    }
    if (!list) return;
    const { top, bottom } = slot.getBoundingClientRect();
    const view = list.getBoundingClientRect();
    list.scrollTop += Math.min(0, top - view.top) + Math.max(0, bottom - view.bottom);
}
