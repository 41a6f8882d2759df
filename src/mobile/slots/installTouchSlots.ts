/*
 * Builds the skill slots and the row of item slots and keeps them up to date. When `TouchSlots`
 * reports a change, a rebuild matches the number of skill buttons to the model, has the mover
 * place them and paints all slots. Changes of the bag, the skill books or the cooldowns lead to
 * painting alone. The item buttons are created once, so turning a page changes what they show and
 * not how many there are.
 */
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { recognizePress } from '../../controls/touch/recognizePress';
import { after } from '../../core/after';
import { listen } from '../../core/listen';
import { bag } from '../../player/belongings/bag';
import { cooldowns } from '../../player/skills/cooldowns';
import { skillBooks } from '../../player/skills/skillBooks';
import { createElement } from '../../ui/kit/createElement';
import { oncePerFrame } from '../../ui/kit/oncePerFrame';
import { Hud } from '../hud/Hud';
import { installSheet } from '../kit/installSheet';
import { setText } from '../kit/writeChanges';
import { SlotButton } from './SlotButton';
import editorStyles from './slotEditor.css?raw';
import {
    BASE_SKILL_SLOTS,
    combatSlotPosition,
    extraSlotPosition,
    ITEMS_PER_PAGE,
    PAGE_COUNT,
    setItemPage,
} from './TouchSlotModel';
import { TouchSlots } from './TouchSlots';
import styles from './touchSlots.css?raw';

const COUNT_DOWN_MS = 200;
const SWIPE_START_PX = 10;
const PAGE_TURN_PX = 30;
/** To turn the page, a swipe must go this many times further sideways than up or down. */
const PAGE_TURN_SLOPE = 1.2;
/** Hides the game's hotkey bar, which the slots replace. */
const PAGE_RULES = 'body.online-game > #ShortCut { display: none !important; }';

/** Makes a sideways swipe over the row of items turn its page. Returns a function that updates the page's label. */
function installItemPageSwipe(row: HTMLElement): () => void {
    const label = createElement('small', { className: 'hvl-item-page', attributes: { 'aria-live': 'polite' } });
    row.append(label);
    recognizePress(row, {
        capture: true,
        movePixels: SWIPE_START_PX,
        accepts: () => !Hud.isBusy(),
        onSwipeStart: Hud.cancelGestures,
        onSwipe: (dx, dy) => {
            // Both limits must be met. A swipe of 40 px sideways and 30 px down turns the page,
            // since 40 is more than 1.2 × 30 = 36. With 35 px down it doesn't, since that would
            // need more than 42.
            if (Math.abs(dx) < PAGE_TURN_PX || Math.abs(dx) <= PAGE_TURN_SLOPE * Math.abs(dy)) return;
            // A swipe to the right has a positive `dx` and asks for the page before, so on page 2
            // it asks for page 1, and a swipe to the left asks for page 3.
            if (setItemPage(TouchSlots.model, TouchSlots.model.itemPage - Math.sign(dx))) TouchSlots.save();
        },
    });
    return () => setText(label, `Items ${TouchSlots.model.itemPage} / ${PAGE_COUNT} · Swipe`);
}

function createItemButton(row: HTMLElement, index: number): SlotButton {
    // This element keeps the slot's place in the row free while its button was moved elsewhere.
    const anchor = createElement('div', { className: 'touch-item-anchor' });
    const button = new SlotButton('items', index);
    row.append(anchor);
    TouchSlots.mover.register(`items:${index}`, button.element, anchor);
    return button;
}

function createSkillButton(arc: HTMLElement, index: number): SlotButton {
    const button = new SlotButton('skills', index);
    const { element } = button;
    // Slots beyond the base number stand directly in the HUD. Their default place is a function,
    // so that it is worked out again whenever the mover applies the layout, for the way in which
    // the phone is held then.
    if (index >= BASE_SKILL_SLOTS) {
        const getDefault = () => extraSlotPosition(index, innerHeight > innerWidth);
        TouchSlots.mover.register(`skills:${index}`, element, Hud.element, getDefault);
        return button;
    }
    // Base slots have no default position. Until the player moves one, it stays in the arc, and
    // these custom properties hand its coordinates to the style sheet.
    const { x, y, compactX, compactY } = combatSlotPosition(index);
    for (const [name, value] of Object.entries({ x, y, 'x-compact': compactX, 'y-compact': compactY })) {
        element.style.setProperty(`--arc-${name}`, String(value));
    }
    TouchSlots.mover.register(`skills:${index}`, element, arc);
    return button;
}

/** Builds the skill slots around Attack and the row of items. */
export function installTouchSlots(): void {
    const { mover } = TouchSlots;
    installSheet(Hud.root, 'touch-slots-style', styles + editorStyles);
    installSheet(document, 'touch-slots-page-style', PAGE_RULES);
    const arc = createElement('div', { id: 'touch-skills', role: 'group', label: 'Skills' });
    const row = createElement('div', { id: 'touch-items', role: 'group', label: 'Inventory shortcuts' });
    MobileUI.query('#buttonContainer').append(arc);
    Hud.element.append(row);
    const skills: SlotButton[] = [];
    const items = Array.from({ length: ITEMS_PER_PAGE }, (_, index) => createItemButton(row, index));
    const paintPage = installItemPageSwipe(row);

    let stopCountDown: (() => void) | undefined;

    /** Draws all slots. Runs repeatedly while a skill is cooling down, since its button shows the seconds. */
    const paint = () => {
        const { model } = TouchSlots;
        // The bag is listed only if some item slot is filled, as this runs several times a second
        // during a cooldown.
        const carried = model.items.some(Boolean) ? bag.listAll() : [];
        for (const button of [...skills, ...items]) button.paint(carried);
        // Stops a timer that is still pending. Otherwise each repaint for another reason would
        // start one more chain of timers beside the first.
        stopCountDown?.();
        const isWaiting = model.skills.some((skill) => skill && cooldowns.getRemainingMs(skill.id) > 0);
        stopCountDown = isWaiting ? after(COUNT_DOWN_MS, paint) : undefined;
    };
    // Changes are skipped while the touch controls are hidden. Nothing is lost, because `rebuild`
    // runs when they are shown again.
    const paintSoon = oncePerFrame(() => MobileUI.isShown && paint());
    const rebuild = () => {
        const count = TouchSlots.model.skills.length;
        // `splice` removes the surplus buttons and returns them numbered from 0, so `count +
        // extra` is the index under which a button was registered. With 11 buttons and a count of
        // 9, these are `skills:9` and `skills:10`.
        for (const [extra, button] of skills.splice(count).entries()) {
            button.cancelPress();
            button.element.remove();
            mover.unregister(`skills:${count + extra}`);
        }
        // New buttons register with the mover as they are created, so this has to happen before
        // `apply`, which places registered controls only.
        while (skills.length < count) skills.push(createSkillButton(arc, skills.length));
        mover.apply();
        paintPage();
        paint();
    };

    TouchSlots.onChange(rebuild);
    const sources = [bag.carried, bag.worn, cooldowns, ...skillBooks];
    for (const { onChange } of sources) onChange(paintSoon);
    Hud.onCancelGestures(() => {
        for (const button of [...skills, ...items]) button.cancelPress();
    });
    MobileUI.onShown(() => {
        // Positions are stored as shares of the screen, so a new window size needs new pixel
        // values. A move in progress is dropped without being stored.
        const onResize = () => {
            mover.cancel();
            mover.apply();
        };
        MobileUI.whileShown.add(listen(window, 'resize', onResize));
        // Without this, the countdown would go on painting hidden buttons until the last cooldown
        // ends.
        MobileUI.whileShown.add(() => stopCountDown?.());
        TouchSlots.followSession();
        rebuild();
    });
    MobileUI.onHidden(() => mover.cancel());
}
