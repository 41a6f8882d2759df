import { hotkeys } from '../../player/skills/hotkeys';
import { type ButtonStates, GamepadButton, isDown, isHeld } from './GamepadButton';
import { JoystickHotkeyView } from './JoystickUI/JoystickHotkeyView';
import { ShortCutSet } from './ShortCutSet';

const { A, B, X, Y, L1, L2, R1, R2 } = GamepadButton;

/** The shoulder buttons that choose among the hotkeys, in the order of the overlay's boxes. */
const GROUPS = ['L1', 'L2', 'L1R1', 'R2', 'R1'] as const;
/** The shoulder buttons that are held; empty when there are none. */
export type HotkeyGroup = (typeof GROUPS)[number] | '';

const FACE_BUTTONS = [Y, X, B, A];

/** The numbers of the hotkey bar's slots: for each set, group and face button, in the order of the tables above. */
// biome-ignore format: a set is a block, a group a row
const slotMap: readonly number[] = [
    0, 1, 2, 3,
    4, 5, 6, 7,
    8, 17, 26, 35,
    13, 14, 15, 16,
    9, 10, 11, 12,

    18, 19, 20, 21,
    22, 23, 24, 25,
    8, 17, 26, 35,
    31, 32, 33, 34,
    27, 28, 29, 30,
];
const SLOTS_PER_SET = slotMap.length / 2;

let isFollowing = false;

/** Finds the slot of the hotkey bar that the buttons use. */
export const GamepadMapping = {
    slotMap,

    /** Keeps the overlay up to date with the hotkeys. */
    prepare(): void {
        if (isFollowing) return;
        isFollowing = true;
        hotkeys.onChange((change) => {
            if (change.kind === 'slot') JoystickHotkeyView.updateByIndex(change.index);
            else if (change.kind === 'content') JoystickHotkeyView.updateById(change.id);
            else JoystickHotkeyView.sync();
        });
    },

    getGroup(buttons: ButtonStates): HotkeyGroup {
        const hasLower = isHeld(buttons, L2) || isHeld(buttons, R2);
        if (isHeld(buttons, L1)) return isHeld(buttons, R1) && !hasLower ? 'L1R1' : 'L1';
        if (isHeld(buttons, R1)) return 'R1';
        if (isHeld(buttons, L2)) return 'L2';
        return isHeld(buttons, R2) ? 'R2' : '';
    },

    /** The slot of the hotkey bar that the buttons stand for in the current set, or -1. */
    getShortcutIndex(buttons: ButtonStates): number {
        const group = GamepadMapping.getGroup(buttons);
        const face = FACE_BUTTONS.findIndex((button) => isDown(buttons, button));
        if (group === '' || face < 0) return -1;
        return GamepadMapping.getHotkeyIndex(GROUPS.indexOf(group) * FACE_BUTTONS.length + face);
    },

    /** The slot of the hotkey bar that a slot of the overlay shows in the current set. */
    getHotkeyIndex(slot: number): number {
        return slotMap[(ShortCutSet.getCurrentSet() - 1) * SLOTS_PER_SET + slot];
    },
};
