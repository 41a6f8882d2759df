import { readWOConfig } from './readWOConfig';

export type ConfigEntry = Record<string, unknown>;

const globalValues = new Map<string, unknown>(Object.entries(readWOConfig()));
let serverEntry: ConfigEntry = {};

function get<T>(key: string, fallback: T): T;
function get<T = unknown>(key: string): T | undefined;
function get(key: string, fallback?: unknown): unknown {
    if (Object.hasOwn(serverEntry, key)) return serverEntry[key];
    return globalValues.has(key) ? globalValues.get(key) : fallback;
}

/**
 * The configuration. A value comes from the chosen server's entry, else from the global values, else from the caller.
 */
export const ConfigStore = {
    get,

    set(key: string, value: unknown): void {
        globalValues.set(key, value);
    },

    /** Chooses a server, whose entry then wins over the global values. Later changes to the entry count too. */
    setServer(entry: ConfigEntry): void {
        serverEntry = entry;
    },

    getServer(): ConfigEntry {
        return serverEntry;
    },
};
