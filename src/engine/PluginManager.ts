import { ConfigStore } from '../core/state/ConfigStore';

type PluginEntry = string | { readonly path?: string; readonly pars?: unknown } | null;

/** The folder of the built app that contains its scripts. */
const SCRIPT_FOLDER = 'assets/';
const SCRIPT_ENDING = /\.m?js$/;

let hasLoaded = false;

/** Throws for a path that leads out of the script folder, however it is spelled. */
export function getPluginAddress(path: string, pageAddress: string): string {
    const folder = new URL(SCRIPT_FOLDER, pageAddress).href;
    const { href } = new URL(`./${path}${SCRIPT_ENDING.test(path) ? '' : '.js'}`, folder);
    // An encoded slash or backslash could lead out of the folder, because the server may decode it later.
    if (!href.startsWith(folder) || /%2f|%5c/i.test(href)) throw new Error(`"${path}" is outside the script folder`);
    return href;
}

async function startPlugin(name: string, path: string, pars: unknown): Promise<void> {
    try {
        const module = await import(/* @vite-ignore */ getPluginAddress(path, document.baseURI));
        const start: unknown = module.default ?? module;
        if (typeof start !== 'function') return;
        if (start(pars)) console.log(`[PluginManager] Initialized plugin: ${name}`);
        else console.error(`[PluginManager] Failed to intialize plugin: ${name}`);
    } catch (error) {
        console.error(`[PluginManager] Error loading plugin: ${name}`, error);
    }
}

/** Starts the scripts that the operator lists under `plugins`, once a run. */
export const PluginManager = {
    list: {} as Readonly<Record<string, PluginEntry>>,

    init(): void {
        if (hasLoaded) return;
        hasLoaded = true;
        PluginManager.list = ConfigStore.get<Record<string, PluginEntry>>('plugins', {}) ?? {};
        for (const [name, entry] of Object.entries(PluginManager.list)) {
            const { path, pars } = typeof entry === 'string' ? { path: entry, pars: undefined } : (entry ?? {});
            if (path) void startPlugin(name, path, pars);
        }
    },
};
