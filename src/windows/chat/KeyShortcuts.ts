import { KeyState } from '../../core/input/KeyState';
import { onHotkeysLoaded } from '../../player/skills/hotkeySync';
import {
    type Binding,
    getEffectiveBinding,
    ShortCutControls,
    SLASH_COMMAND,
    toKeyString,
} from '../../preferences/ShortCutControls';
import { WindowCatalogue } from '../WindowCatalogue';
import { SlashCommands } from './commands/SlashCommands';

interface BoundCommand {
    readonly component: string;
    readonly cmd: string;
}

type KeyTable = ReadonlyMap<string, { readonly binding: Binding; readonly command: BoundCommand }>;

function buildKeyTable(): KeyTable {
    const rows = Object.values(ShortCutControls.ShortCuts).flatMap((entry) => {
        const binding = getEffectiveBinding(entry);
        if (!entry || !binding) return [];
        const command = { component: entry.component, cmd: entry.cmd };
        return [[toKeyString(binding), { binding: { ...binding }, command }] as const];
    });
    return new Map(rows);
}

let keyTable = buildKeyTable();

/** Runs the command that the player has bound to a key. */
export const KeyShortcuts = {
    /** Set while the key editor waits for a key. This key must not run a command. */
    isPaused: false,

    /** Applies changed key bindings. Until this call, the old ones work. */
    reload(): void {
        keyTable = buildKeyTable();
    },

    /** The key string of a key with the modifiers that are held now. */
    getKeyName(keyCode: number): string {
        return toKeyString({ key: keyCode, alt: KeyState.ALT, ctrl: KeyState.CTRL, shift: KeyState.SHIFT });
    },

    match(keyCode: number): BoundCommand | undefined {
        return keyTable.get(KeyShortcuts.getKeyName(keyCode))?.command;
    },

    /** Runs a key's command. True when the key is bound, even if its window is missing or takes no commands. */
    process(keyCode: number): boolean {
        const command = !KeyShortcuts.isPaused && KeyShortcuts.match(keyCode);
        if (!command) return false;
        if (command.component === SLASH_COMMAND) SlashCommands.processCommand(command.cmd);
        else WindowCatalogue.find(command.component)?.onShortCut?.(command);
        return true;
    },

    /** The key that runs a window's command, such as "ALT + H", or "None". */
    shortcutToKeyString(component: string, cmd: string): string {
        const row = [...keyTable.values()].find(
            ({ command }) => command.component === component && command.cmd === cmd,
        );
        if (!row) return 'None';
        const { key, ctrl, alt, shift } = row.binding;
        const parts = [ctrl && 'CTRL', alt && 'ALT', shift && 'SHIFT', KeyState.toReadableKey(Number(key))];
        return parts.filter(Boolean).join(' + ');
    },
};

onHotkeysLoaded(KeyShortcuts.reload);
