import { Disposables } from '../../core/Disposables';
import { listen } from '../../core/listen';
import { ControlsPreferences } from '../../preferences/ControlsPreferences';
import { GamepadActions } from './GamepadActions';
import { type ButtonState, type ButtonStates, buttonStates } from './GamepadButton';
import { GamepadButtons } from './GamepadButtons';
import { GamepadSticks } from './GamepadSticks';
import { JoystickHotkeyView } from './JoystickUI/JoystickHotkeyView';

const HIDE_DELAY_MS = 30_000;
const MOUSE_MOVE_PIXELS = 5;

const owned = new Disposables();
let hideTimer: ReturnType<typeof setTimeout> | undefined;
/** The last position of the mouse. */
let mouseX = 0;
let mouseY = 0;

const findPad = (): Gamepad | undefined => navigator.getGamepads?.().find((pad) => pad !== null) ?? undefined;

function nextState(button: number, isDown: boolean): ButtonState {
    if (!isDown) return 'unpressed';
    return (buttonStates.get(button) ?? 'unpressed') === 'unpressed' ? 'pressed' : 'holding';
}

/** Shows the overlay until there has been no input for a while. */
function wake(): void {
    GamepadInput.active = true;
    JoystickHotkeyView.show();
    clearTimeout(hideTimer);
    hideTimer = setTimeout(sleep, HIDE_DELAY_MS);
}

function sleep(): void {
    GamepadInput.active = false;
    clearTimeout(hideTimer);
    JoystickHotkeyView.hide();
}

/** Hides the gamepad's overlay when the player moves the mouse, if the settings ask for it. */
function onMouseMove({ pageX, pageY }: MouseEvent): void {
    if (!GamepadInput.active) return;
    const hasMoved = Math.max(Math.abs(pageX - mouseX), Math.abs(pageY - mouseY)) > MOUSE_MOVE_PIXELS;
    if (hasMoved && ControlsPreferences.joyAutoHide) sleep();
    mouseX = pageX;
    mouseY = pageY;
}

/** Forgets all buttons and cancels waiting skills once the gamepad is disconnected. */
function forgetPad(): void {
    buttonStates.clear();
    GamepadActions.dispose();
    sleep();
}

/** Reads the gamepad and passes its state on to the buttons' and the sticks' actions. */
export const GamepadInput = {
    /** True after recent input from the gamepad, until the mouse is used. */
    active: false,
    buttonStates: buttonStates as ButtonStates,
    _listening: false,

    prepare(): void {
        if (GamepadInput._listening) return;
        GamepadInput._listening = true;
        owned.add(listen(window, 'gamepadconnected', wake));
        owned.add(listen(window, 'gamepaddisconnected', forgetPad));
        owned.add(listen(document, 'mousemove', onMouseMove));
    },

    dispose(): void {
        owned.dispose();
        GamepadInput._listening = false;
        forgetPad();
    },

    /** Reads the new state of every button and of the axes. An axis within the dead zone is 0. */
    getStates(pad: Gamepad | undefined): { buttons: ButtonStates; axes: number[] } | undefined {
        if (!pad) return undefined;
        pad.buttons.forEach(({ pressed }, button) => {
            buttonStates.set(button, nextState(button, pressed));
        });
        const axes = pad.axes.map((value) => (Math.abs(value) > ControlsPreferences.joyDeadline ? value : 0));
        return { buttons: buttonStates, axes };
    },

    /** Reads and handles the gamepad's state. False when no gamepad is connected. */
    update(): boolean {
        const states = GamepadInput.getStates(findPad());
        if (!states) {
            if (GamepadInput.active) forgetPad();
            return false;
        }
        const hasPressed = GamepadButtons.update(states.buttons);
        const hasPushed = GamepadSticks.update(states.axes);
        if (hasPressed || hasPushed) wake();
        return true;
    },
};
