const KEY_CODES = {
    MB_L: 1,
    MB_R: 2,
    MB_C: 4,
    BACK: 8,
    TAB: 9,
    CLEAR: 12,
    ENTER: 13,
    PAUSE: 19,
    CAPS: 20,
    HANGUL: 21,
    HANJA: 25,
    ESCAPE: 27,
    SPACE: 32,
    PAGEDOWN: 33,
    PAGEUP: 34,
    HOME: 35,
    END: 36,
    LEFT: 37,
    UP: 38,
    RIGHT: 39,
    DOWN: 40,
    SELECT: 41,
    EXECUTE: 43,
    SNAPSHOT: 44,
    INSERT: 45,
    SUPR: 46,
    HELP: 47,
    0: 48,
    1: 49,
    2: 50,
    3: 51,
    4: 52,
    5: 53,
    6: 54,
    7: 55,
    8: 56,
    9: 57,
    A: 65,
    B: 66,
    C: 67,
    D: 68,
    E: 69,
    F: 70,
    G: 71,
    H: 72,
    I: 73,
    J: 74,
    K: 75,
    L: 76,
    M: 77,
    N: 78,
    O: 79,
    P: 80,
    Q: 81,
    R: 82,
    S: 83,
    T: 84,
    U: 85,
    V: 86,
    W: 87,
    X: 88,
    Y: 89,
    Z: 90,
    APPS: 93,
    Num_0: 96,
    Num_1: 97,
    Num_2: 98,
    Num_3: 99,
    Num_4: 100,
    Num_5: 101,
    Num_6: 102,
    Num_7: 103,
    Num_8: 104,
    Num_9: 105,
    MULTIPLY: 106,
    ADD: 107,
    SEP: 108,
    SUB: 109,
    DECIMAL: 110,
    DEVIDE: 111,
    F1: 112,
    F2: 113,
    F3: 114,
    F4: 115,
    F5: 116,
    F6: 117,
    F7: 118,
    F8: 119,
    F9: 120,
    F10: 121,
    F11: 122,
    F12: 123,
    F13: 124,
    F14: 125,
    F15: 126,
    F16: 127,
    F17: 128,
    F18: 129,
    F19: 130,
    F20: 131,
    F21: 132,
    F22: 133,
    F23: 134,
    F24: 135,
    NUM: 144,
    SCROLL: 145,
    ';': 186,
    '=': 187,
    ',': 188,
    '-': 189,
    '.': 190,
    '/': 191,
    '`': 192,
    '[': 219,
    '\\': 220,
    ']': 221,
    "'": 222,
} as const;

const KEY_NAMES = new Map<number, string>(Object.entries(KEY_CODES).map(([name, code]) => [code, name]));

interface KeyBinding {
    /** The key code, as a number or as a text of digits. */
    key?: number | string;
    alt?: boolean;
    shift?: boolean;
    ctrl?: boolean;
}

/** Key codes by name, and the modifier keys that are held right now. */
export const KeyState = {
    ...KEY_CODES,
    CTRL: false,
    SHIFT: false,
    ALT: false,

    /** The name of a key code, or the empty text. */
    toReadableKey(code: number): string {
        return KEY_NAMES.get(code) ?? '';
    },

    /** A key binding as a text for the player, such as "SHIFT + CTRL + A". */
    getKeyIdString({ key, alt, shift, ctrl }: KeyBinding): string {
        const name = KeyState.toReadableKey(Number(key));
        return [alt && 'ALT', shift && 'SHIFT', ctrl && 'CTRL', name].filter(Boolean).join(' + ');
    },

    /** The element that has the keyboard, even if it lies inside a shadow root. */
    getDeepActiveElement(): Element | null {
        let element = document.activeElement;
        while (element?.shadowRoot?.activeElement) element = element.shadowRoot.activeElement;
        return element;
    },
};
