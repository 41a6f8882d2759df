/*
 * Holds the contents of the key settings window as plain data: the tabs with their key entries,
 * and the options of the gamepad. `ShortCutOption` makes a tab from each key of `KEY_TABS`, a
 * table row from each inner list and a pair of table cells from each label and entry. The order
 * here is therefore the order on the screen. An entry's name has to exist in the key table, or its
 * cell can't be bound.
 */
import type { ControlsPreferences } from '../../../preferences/ControlsPreferences';
import type { Option } from '../optionControls';

/** A label and the name of its entry in the key table. */
type KeyCell = readonly [label: string, entry: string];
/**
 * The entries that stand side by side in one line of the table. A row may be shorter than the
 * others, such as the one for the tenth macro.
 */
type KeyRow = readonly KeyCell[];

/**
 * Serves both as the slots of a skill bar and as the numbers of the macros and flags.
 */
const NINE = [1, 2, 3, 4, 5, 6, 7, 8, 9];

/**
 * Puts the given bars side by side, one row for each slot. With bars 1 and 2, the third row holds
 * `F1_3` and `F2_3`. Calling it again for bars 3 and 4 puts nine more rows below instead of
 * widening the table.
 */
const pairBarRows = (...rows: number[]): KeyRow[] =>
    NINE.map((slot) => rows.map((row) => [`Skill bar ${row}-${slot}`, `F${row}_${slot}`]));

// biome-ignore format: a row of the window is a line
export const KEY_TABS: Readonly<Record<string, readonly KeyRow[]>> = {
    'Skill Bar': [...pairBarRows(1, 2), ...pairBarRows(3, 4)],
    Interface: [
        [['Basic Info', 'BasicInfo'], ['Character Info', 'Equipment']],
        [['Skill List', 'SkillList'], ['Emotion List', 'Emotions']],
        [['Friends List', 'Friends'], ['Party Window', 'Party']],
        [['Pet Info', 'PetInfo'], ['Chat Room', 'ChatRoom']],
        [['Cart Window', 'PushCart'], ['Item Window', 'Inventory']],
        [['World Map', 'WorldMap'], ['Guild Info', 'Guild']],
        [['Homunculus Info', 'HomunInfo'], ['Mercenary Info', 'MercInfo']],
        [['Homunculus State', 'HomunState'], ['Mercenary State', 'MercState']],
        [['Sit/Stand', 'Sit'], ['Short Cuts', 'ShortCuts']],
        [['Chat Bar Size', 'ChatSize'], ['Skill Bar Size', 'SkillBarSize']],
        [['Quest', 'Quest'], ['Bank', 'Bank']],
    ],
    Macros: [
        ...NINE.map((n): KeyRow => [[`Macro ${n}`, `Macro${n}`], [`Flag ${n}`, `Flag${n}`]]),
        [['Macro 10', 'Macro10']],
    ],
};

/**
 * Adds the texts that the window places around a control. The tooltip is required because it is
 * set as the row's title without a fallback, while a missing caption becomes an empty text.
 */
interface GamepadOption extends Option<typeof ControlsPreferences> {
    readonly tooltip: string;
    /** The text before the control. */
    readonly caption?: string;
}

/**
 * Each option becomes one row, with its label in the first cell and its caption and control in the
 * second. `field` names the preference that the control is bound to.
 */
export const GAMEPAD_OPTIONS: readonly GamepadOption[] = [
    {
        label: 'Attack Target Mode',
        tooltip: 'Define how targets are selected in combat',
        field: 'attackTargetMode',
        control: { kind: 'select', choices: ['Off', 'Lowest HP', 'Closest'] },
    },
    {
        label: 'Quick-Cast Mode',
        tooltip: 'Choose how skills are cast with gamepad',
        field: 'joyQuick',
        control: { kind: 'select', choices: ['Off', 'Release Mode', 'Instant Mode'] },
    },
    {
        label: 'Mouse Move',
        caption: 'Sensitivity:',
        tooltip: 'Adjust mouse movement sensitivity for R3 stick',
        field: 'joySense',
        control: { kind: 'slider', min: 1, max: 100, step: 1 },
    },
    {
        label: 'Disable Virtual Mouse',
        tooltip: 'Disable mouse input from gamepad for UI interaction',
        field: 'joyDisableVirtualMouse',
        control: { kind: 'checkbox' },
    },
    {
        label: 'Swap L3-R3 Sticks',
        tooltip: 'Swap L3 and R3 stick functions',
        field: 'joyReverseStick',
        control: { kind: 'checkbox' },
    },
    {
        label: 'Auto Hide UI',
        tooltip: 'Automatically hide UI during gameplay mouse movement',
        field: 'joyAutoHide',
        control: { kind: 'checkbox' },
    },
    {
        label: 'Axis Threshold',
        caption: 'Deadline:',
        tooltip: 'Set deadzone threshold for analog sticks',
        field: 'joyDeadline',
        control: { kind: 'slider', min: 0, max: 1, step: 0.1 },
    },
];
