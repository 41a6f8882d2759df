import { KeyState } from '../../../core/input/KeyState';

interface Hotkey {
    /** The id of the hotkey's button. */
    readonly id: string;
    readonly label: string;
    readonly keyCode: number;
}

const LABELS = [
    ['F1', 'F2', 'F3', 'F4', 'F5', 'F6', 'F7', 'F8', 'F9'],
    ['1', '2', '3', '4', '5', '6', '7', '8', '9'],
    ['Q', 'W', 'E', 'R', 'T', 'Y', 'U', 'I', 'O'],
    ['A', 'S', 'D', 'F', 'G', 'H', 'J', 'K', 'L'],
] as const;

const toHotkey = (label: (typeof LABELS)[number][number]): Hotkey => ({
    id: `${Number(label) > 0 ? 'n' : ''}${label.toLowerCase()}Button`,
    label,
    keyCode: KeyState[label],
});

/** Rows of nine hotkeys each. One row at a time is shown around the attack button. */
export const HotkeyRows: readonly (readonly Hotkey[])[] = LABELS.map((row) => row.map(toHotkey));
