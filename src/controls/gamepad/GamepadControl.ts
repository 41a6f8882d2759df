import { GamepadInput } from './GamepadInput';
import { GamepadMapping } from './GamepadMapping';
import { GamepadPoller } from './GamepadPoller';
import { JoystickHotkeyView } from './JoystickUI/JoystickHotkeyView';

/** The gamepad as a whole, which works while a character is on a map. */
export const GamepadControl = {
    /** Starts the gamepad. May be called repeatedly, and before there is a character or the gamepad's overlay. */
    prepare(): void {
        GamepadMapping.prepare();
        GamepadInput.prepare();
        GamepadPoller.start();
        JoystickHotkeyView.hide();
    },

    dispose(): void {
        GamepadPoller.stop();
        GamepadInput.dispose();
        JoystickHotkeyView.dispose();
    },
};
