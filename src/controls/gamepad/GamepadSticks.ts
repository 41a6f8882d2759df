import { ControlsPreferences } from '../../preferences/ControlsPreferences';
import { GamepadActions } from './GamepadActions';
import { JoystickHotkeyView } from './JoystickUI/JoystickHotkeyView';

/** Axes of a pad with both sticks. */
const TWO_STICKS = 4;

/** Values in the dead zone are 0. */
const isPushed = (x: number, y: number) => x !== 0 || y !== 0;

export const GamepadSticks = {
    /** Walks with one stick and moves the pointer with the other; whether a stick was pushed. */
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
