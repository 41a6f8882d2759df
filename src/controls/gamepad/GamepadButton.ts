/** Buttons of the standard gamepad layout, by their numbers. */
export const GamepadButton = {
    A: 0,
    B: 1,
    X: 2,
    Y: 3,
    L1: 4,
    R1: 5,
    L2: 6,
    R2: 7,
    SELECT: 8,
    START: 9,
    UP: 12,
    DOWN: 13,
    LEFT: 14,
    RIGHT: 15,
} as const;

/** A button is "pressed" at the first poll that finds it down, and "holding" at the next polls. */
export type ButtonState = 'unpressed' | 'pressed' | 'holding';

/** The states by button number. A button that is missing here is not pressed. */
export type ButtonStates = ReadonlyMap<number, ButtonState>;

/** The states of all buttons at the last poll. */
export const buttonStates = new Map<number, ButtonState>();

export const isHeld = (buttons: ButtonStates, button: number): boolean => buttons.get(button) === 'holding';

export const isDown = (buttons: ButtonStates, button: number): boolean =>
    isHeld(buttons, button) || buttons.get(button) === 'pressed';
