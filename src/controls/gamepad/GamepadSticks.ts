import { ControlsPreferences } from '../../preferences/ControlsPreferences';
import { GamepadActions } from './GamepadActions';
import { JoystickHotkeyView } from './JoystickUI/JoystickHotkeyView';

/** The number of axes that a gamepad with two sticks has. */
const TWO_STICKS = 4;

/** Whether a stick is pushed. Its values within the dead zone have been set to 0. */
const isPushed = (x: number, y: number) => x !== 0 || y !== 0;

export const GamepadSticks = {
    /** Walks with one stick and moves the pointer with the other. True when a stick is pushed. */
    update(axes: readonly number[]): boolean {
        const hasTwoSticks = axes.length >= TWO_STICKS;
        const [leftX = 0, leftY = 0, rightX = 0, rightY = 0] = axes;
        const isSwapped = ControlsPreferences.joyReverseStick && hasTwoSticks;
        const [walkX, walkY] = isSwapped ? [rightX, rightY] : [leftX, leftY];
        const [cursorX, cursorY] = isSwapped ? [leftX, leftY] : [rightX, rightY];

        const isWalking = isPushed(walkX, walkY);
        if (isWalking) {
            GamepadActions.moveCharacter(walkX, -walkY);
            GamepadActions.cancelQuick = true;
        }
        const isPointing = hasTwoSticks && isPushed(cursorX, cursorY);
        if (isPointing) GamepadActions.moveCursor(cursorX, cursorY);
        if (isWalking || isPointing) JoystickHotkeyView.show();
        return isWalking || isPointing;
    },
};
