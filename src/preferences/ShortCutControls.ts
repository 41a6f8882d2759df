import { KeyState } from '../core/input/KeyState';
import { PreferenceStore } from '../core/state/PreferenceStore';

/** A key with the modifier keys that must be held. In a copy from the server, any field may be missing. */
export interface Binding {
    /** A key code; empty, missing or 0 binds no key. */
    key?: number | '';
    alt?: boolean;
    ctrl?: boolean;
    shift?: boolean;
    /** The emotion of a macro. Only the server's copy of the key table uses it. */
    emotion?: number;
}

export interface ShortCutEntry {
    /** The default binding. */
    init: Binding;
    /** The player's own binding; false while the default one is used. */
    cust: Binding | false;
    /** The window that gets the command, or `SLASH_COMMAND`. */
    component: string;
    cmd: string;
}

/** Stands in place of a window's name in an entry whose command is a chat command. */
export const SLASH_COMMAND = '_SLASHCOMMAND';

type Key = {
    [Name in keyof typeof KeyState]: (typeof KeyState)[Name] extends number ? Name : never;
}[keyof typeof KeyState];
type Row = readonly [name: string, key: Key, modifier: 'alt' | 'ctrl' | 'none', component: string, cmd: string];

const DIGITS = ['1', '2', '3', '4', '5', '6', '7', '8', '9'] as const;

const BAR_KEYS: readonly (readonly Key[])[] = [
    ['F1', 'F2', 'F3', 'F4', 'F5', 'F6', 'F7', 'F8', 'F9'],
    DIGITS,
    ['Q', 'W', 'E', 'R', 'T', 'Y', 'U', 'I', 'O'],
    ['A', 'S', 'D', 'F', 'G', 'H', 'J', 'K', 'L'],
];

const BAR_ROWS = BAR_KEYS.flatMap((keys, row) =>
    keys.map(
        (key, slot): Row => [`F${row + 1}_${slot + 1}`, key, 'none', 'ShortCut', `EXECUTE${row * keys.length + slot}`],
    ),
);

/**
 * The default key table. When two entries have the same key, the later one gets it: Alt+0 runs the tenth macro, not the
 * world map.
 */
const ROWS: readonly Row[] = [
    ...BAR_ROWS,
    ['ChatRoom', 'C', 'alt', 'ChatRoomCreate', 'TOGGLE'],
    ['Inventory', 'E', 'alt', 'Inventory', 'TOGGLE'],
    ['PushCart', 'W', 'alt', 'CartItems', 'TOGGLE'],
    ['Guild', 'G', 'alt', 'Guild', 'TOGGLE'],
    ['PetInfo', 'J', 'alt', 'PetInformations', 'TOGGLE'],
    ['Emotions', 'L', 'alt', 'Emoticons', 'TOGGLE'],
    ['WorldMap', '0', 'alt', 'WorldMap', 'TOGGLE'],
    ['Equipment', 'Q', 'alt', 'Equipment', 'TOGGLE'],
    ['WinStats', 'A', 'alt', 'WinStats', 'TOGGLE'],
    ['ShortCuts', 'M', 'alt', 'ShortCuts', 'TOGGLE'],
    ['SkillList', 'S', 'alt', 'SkillList', 'TOGGLE'],
    ['BasicInfo', 'V', 'alt', 'BasicInfo', 'EXTEND'],
    ['Friends', 'H', 'alt', 'PartyFriends', 'FRIEND'],
    ['Party', 'Z', 'alt', 'PartyFriends', 'PARTY'],
    ['HomunInfo', 'R', 'alt', 'HomunInformations', 'TOGGLE'],
    ['HomunState', 'T', 'alt', 'HomunInformations', 'AGGRESSIVE'],
    ['MercInfo', 'R', 'ctrl', 'MercenaryInformations', 'TOGGLE'],
    ['MercState', 'T', 'ctrl', 'MercenaryInformations', 'AGGRESSIVE'],
    ['Quest', 'U', 'alt', 'Quest', 'TOGGLE'],
    ['Sit', 'INSERT', 'none', SLASH_COMMAND, 'sit'],
    ['ChatSize', 'F10', 'none', 'ChatBox', 'updateHeight'],
    ['SkillBarSize', 'F12', 'none', 'ShortCut', 'EXTEND'],
    ['Bank', 'B', 'ctrl', 'Bank', 'TOGGLE'],
    ['ClanChat', 'G', 'ctrl', 'Clan', 'TOGGLE'],
    ['Achievement', 'K', 'alt', 'Achievement', 'TOGGLE'],
    ...DIGITS.map((digit): Row => [`Macro${digit}`, digit, 'alt', 'ShortCuts', `EXECUTE_MACRO_${digit}`]),
    ['Macro10', '0', 'alt', 'ShortCuts', 'EXECUTE_MACRO_0'],
    ...DIGITS.map((digit): Row => [`Flag${digit}`, digit, 'ctrl', 'ShortCuts', `EXECUTE_FLAG_${digit}`]),
];

function createDefaults(): Record<string, ShortCutEntry | undefined> {
    const entries = ROWS.map(([name, key, modifier, component, cmd]): [string, ShortCutEntry] => {
        const init = { key: KeyState[key], alt: modifier === 'alt', ctrl: modifier === 'ctrl', shift: false };
        return [name, { init, cust: false, component, cmd }];
    });
    return Object.fromEntries(entries);
}

const isSound = (entry: ShortCutEntry | undefined): boolean =>
    typeof entry?.init === 'object' && typeof entry.component === 'string' && typeof entry.cmd === 'string';

interface StoredControls {
    ShortCuts: Record<string, ShortCutEntry | undefined>;
    /** The account that the keys belong to, on servers where a web service stores them. */
    account?: string;
}

/** Loads the stored key table. If it is damaged, the defaults are used; a damaged entry is left out. */
function loadControls() {
    const defaults: StoredControls = { ShortCuts: createDefaults() };
    const record = PreferenceStore.get('ShortCutControls', defaults, 1.2);
    const entries = Object.entries(record.ShortCuts ?? {}).filter(([, entry]) => isSound(entry));
    record.ShortCuts = entries.length > 0 ? Object.fromEntries(entries) : createDefaults();
    return record;
}

/** The keys of the game screen by entry name. A stored table replaces the default one completely. */
export const ShortCutControls = loadControls();

/** The player's own binding, else the default one. Undefined when that has no key. */
export function getEffectiveBinding(entry: ShortCutEntry | undefined): Binding | undefined {
    const binding = entry?.cust || entry?.init;
    return binding?.key ? binding : undefined;
}

/** A binding as a text for the player, such as "ALT + E"; empty when there is none. */
export function getBindingLabel(binding: Binding | undefined): string {
    if (!binding?.key) return '';
    const { key, alt, ctrl, shift } = binding;
    return [alt && 'ALT', ctrl && 'CTRL', shift && 'SHIFT', KeyState.toReadableKey(key)].filter(Boolean).join(' + ');
}

/** A text such as "CTRL-ALT-69", which is the same for two bindings exactly when the same key press triggers both. */
export function toKeyString({ key, alt, ctrl, shift }: Binding): string {
    return `${ctrl ? 'CTRL-' : ''}${alt ? 'ALT-' : ''}${shift ? 'SHIFT-' : ''}${key}`;
}
