import type { LuaMachine } from '../../state/LuaMachines';
import type { ContentLoader } from './LuaModuleCache';
import { DEFAULT_SEARCH_PATHS } from './luaPaths';

/** Options of one request, which replace the settings. */
export interface LuaRequestOptions {
    /** Search templates, as a list or as a text separated by ";". */
    readonly searchPaths?: string | readonly string[];
    readonly vfsLoader?: ContentLoader;
    readonly urlFetcher?: ContentLoader;
    /** Whether the name is that of a file instead of a module. */
    readonly isFile?: boolean;
    /** Whether to load the files that a file mentions as well; on by default. */
    readonly preloadNested?: boolean;
    /** Files in which the names of other files were already looked for. */
    readonly visited?: Set<string>;
    /** Whether the request fails when a file is missing. */
    readonly strict?: boolean;
}

interface MachineRecord {
    readonly searchPaths: readonly string[];
    readonly configuredPackagePath: string;
    readonly options: LuaRequestOptions;
}

/** Settings that all parts of the module loader use. */
export const luaLoaderSettings = {
    searchPaths: [...DEFAULT_SEARCH_PATHS] as readonly string[],
    vfsLoader: undefined as ContentLoader | undefined,
    urlFetcher: undefined as ContentLoader | undefined,
    remoteBaseUrl: '',
    machines: new WeakMap<LuaMachine, MachineRecord>(),
};
