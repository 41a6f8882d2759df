/*
 * Lets the player put a skill or an item on the hotkey bar with the gamepad alone. showSelection
 * stores what is to be assigned and opens the first tab; the gamepad's buttons then change the tab
 * and slot until one of them assigns or cancels. The stored hotkey also tells whether a selection
 * is in progress, so opening and closing must go through showSelection and hideSelection. Tab and
 * slot together give the index on the hotkey bar.
 */
import { hotkeys } from '../../../player/skills/hotkeys';
import { clampToScreen } from '../../../ui/window/clampToScreen';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { getSceneSize } from '../../../ui/window/getSceneSize';
import { UIManager } from '../../../ui/window/UIManager';
import { type ButtonStates, GamepadButton, isDown } from '../GamepadButton';
import styles from './JoystickSelectionUI.css?raw';
import markup from './JoystickSelectionUI.html?raw';

const { A, SELECT, L2, R2, UP, DOWN, LEFT, RIGHT } = GamepadButton;

/**
 * For this long after an action further input is swallowed, so that one press, read in several
 * polls, doesn't move the choice several times.
 */
const LOCK_MS = 200;
const SLOTS_PER_TAB = 9;
/** For the direction pad, the nine slots are three rows of three. */
const SLOTS_PER_ROW = 3;

/** The buttons that fire each slot, tab by tab. */
const LABELS = [
    ['L1+Y', 'L1+X', 'L1+B', 'L1+A', 'L2+Y', 'L2+X', 'L2+B', 'L2+A', 'L1+R1+Y'],
    ['R1+Y', 'R1+X', 'R1+B', 'R1+A', 'R2+Y', 'R2+X', 'R2+B', 'R2+A', 'L1+R1+X'],
    [
        'L1+Y (Set2)',
        'L1+X (Set2)',
        'L1+B (Set2)',
        'L1+A (Set2)',
        'L2+Y (Set2)',
        'L2+X (Set2)',
        'L2+B (Set2)',
        'L2+A (Set2)',
        'L1+R1+B',
    ],
    [
        'R1+Y (Set2)',
        'R1+X (Set2)',
        'R1+B (Set2)',
        'R1+A (Set2)',
        'R2+Y (Set2)',
        'R2+X (Set2)',
        'R2+B (Set2)',
        'R2+A (Set2)',
        'L1+R1+A',
    ],
];

/** A skill or an item that the player is putting on the hotkey bar. */
export interface AssignedHotkey {
    readonly isSkill: boolean;
    readonly ID: number;
    /** The skill's level or the number of items. */
    readonly value: number;
    readonly name: string;
}

function createButton(text: string): HTMLButtonElement {
    const button = document.createElement('button');
    button.type = 'button';
    button.textContent = text;
    return button;
}

class JoystickSelectionWindow extends GUIComponent {
    override staysInPage = true;

    private assigned: AssignedHotkey | undefined;
    private tab = 0;
    private slot = 0;
    private isLocked = false;

    /**
     * The order matters: when several of these buttons are down, the first entry wins and the
     * others are ignored. The arrow functions read the tab at the time of the press, not when the
     * window is created.
     */
    private readonly actions: readonly (readonly [button: number, action: () => void])[] = [
        [A, () => this.assign()],
        [SELECT, () => this.hideSelection()],
        [L2, () => this.showTab(this.tab - 1)],
        [R2, () => this.showTab(this.tab + 1)],
        [UP, () => this.moveBy(-SLOTS_PER_ROW)],
        [DOWN, () => this.moveBy(SLOTS_PER_ROW)],
        [LEFT, () => this.moveBy(-1)],
        [RIGHT, () => this.moveBy(1)],
    ];

    override render(): string {
        return markup;
    }

    /**
     * The tab buttons are made once, from the rows of labels. The slot buttons are left to
     * showTab, since they depend on the hotkeys at that moment.
     */
    override init(): void {
        const tabs = LABELS.map((_labels, tab) => {
            const button = createButton(`Tab ${tab + 1}`);
            button.dataset.tab = String(tab);
            return button;
        });
        this.query('.tabs').append(...tabs);
        this.ui?.css({ position: 'fixed' });
        this.hide();
    }

    override onRemove(): void {
        this.hideSelection();
    }

    /** Lets the player choose a slot of the hotkey bar for a skill or an item. */
    showSelection(assigned: AssignedHotkey): void {
        this.assigned = assigned;
        this.query('.name').textContent = assigned.name;
        this.showTab(0);
        this.show();
        // Comes last because the name and the slots affect the window's size.
        const { width, height } = getSceneSize();
        clampToScreen(this._host, width, height);
    }

    hideSelection(): void {
        this.hide();
        this.assigned = undefined;
    }

    active(): boolean {
        return this.assigned !== undefined;
    }

    /** Handles the gamepad's buttons while this window is shown. False when none of them is down. */
    handleGamepadInput(buttons: ButtonStates): boolean {
        // True although nothing is done, so the caller still takes the input as handled by this
        // window.
        if (this.isLocked) return true;
        const action = this.actions.find(([button]) => isDown(buttons, button))?.[1];
        if (!action) return false;
        // Locks before the action runs, so the lock holds even if the action closes the window or
        // throws.
        this.isLocked = true;
        setTimeout(() => {
            this.isLocked = false;
        }, LOCK_MS);
        action();
        return true;
    }

    /**
     * A tab outside the table has no labels and is ignored, so L2 on the first tab and R2 on the
     * last do nothing. A valid one starts again at its first slot.
     */
    private showTab(tab: number): void {
        if (!LABELS[tab]) return;
        this.tab = tab;
        this.slot = 0;
        const slots = LABELS[tab].map((label, slot) => {
            const button = createButton(label);
            // Counts slots across the tabs: slot 4 of tab 2 is 2 * 9 + 4 = 22.
            button.classList.toggle('empty', !hotkeys.find(tab * SLOTS_PER_TAB + slot));
            return button;
        });
        this.query('.slots').replaceChildren(...slots);
        this.mark();
    }

    private moveBy(step: number): void {
        // Only the ends of the tab stop a move, not the ends of a row: RIGHT from slot 2 leads to
        // slot 3 in the next row, while DOWN from slot 7 would give 10 and is ignored.
        if (this.slot + step < 0 || this.slot + step >= SLOTS_PER_TAB) return;
        this.slot += step;
        this.mark();
    }

    private mark(): void {
        // The keys double as the class names of the two containers, so they must match the markup.
        for (const [list, current] of Object.entries({ tabs: this.tab, slots: this.slot })) {
            [...this.query(`.${list}`).children].forEach((button, index) => {
                button.classList.toggle('active', index === current);
            });
        }
    }

    private assign(): void {
        if (this.assigned) {
            const { isSkill, ID, value } = this.assigned;
            hotkeys.assign(this.tab * SLOTS_PER_TAB + this.slot, isSkill, ID, value);
        }
        this.hideSelection();
    }
}

/** Lets the gamepad put an item or a skill on the hotkey bar. */
export const JoystickSelectionUI = UIManager.addComponent(new JoystickSelectionWindow('JoystickSelectionUI', styles));
