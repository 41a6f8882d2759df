import { PreferenceStore } from '../core/state/PreferenceStore';

export const ControlsPreferences = PreferenceStore.get(
    'Controls',
    {
        /** Whether the lock-on stays on a monster after the button is released. */
        noctrl: true,
        /** Whether players can be targeted and attacked without holding Shift. */
        noshift: false,
        /** Whether the game cursor snaps to the monster under the pointer. */
        snap: false,
        /** Whether the game cursor snaps to the item under the pointer. */
        itemsnap: false,
        /** How the attack button and the skill keys choose a target: 0 off, 1 lowest HP, 2 closest. */
        attackTargetMode: 0,
        /** Quick cast of skills on the gamepad: 0 off, 1 on release, 2 at once. */
        joyQuick: 0,
        /** The dead zone of every axis, as a fraction of full deflection. */
        joyDeadline: 0.1,
        /** Pixels that the virtual cursor moves in one poll at full deflection. */
        joySense: 25,
        /** Whether the gamepad sends no mouse clicks to page elements. */
        joyDisableVirtualMouse: false,
        /** Whether a movement of the real mouse hides the hotkey overlay. */
        joyAutoHide: false,
        /** Whether the two sticks swap their roles. */
        joyReverseStick: false,
    },
    1,
);
