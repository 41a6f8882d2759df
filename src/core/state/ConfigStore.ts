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

/** The configuration by key: the chosen server's entry first, then the global values, then the caller's default. */
export const ConfigStore = {
    get,

    set(key: string, value: unknown): void {
        globalValues.set(key, value);
    },

    /** Lays a server's entry over the global values; later changes to the entry are seen. */
    setServer(entry: ConfigEntry): void {
        serverEntry = entry;
    },

    getServer(): ConfigEntry {
        return serverEntry;
    },
};
