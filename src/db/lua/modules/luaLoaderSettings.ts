import type { LuaMachine } from '../../state/LuaMachines';
import type { ContentLoader } from './LuaModuleCache';
import { DEFAULT_SEARCH_PATHS } from './luaPaths';

/** How one request deviates from the settings. */
export interface LuaRequestOptions {
    /** Templates, as a list or parted by ";". */
    readonly searchPaths?: string | readonly string[];
    readonly vfsLoader?: ContentLoader;
    readonly urlFetcher?: ContentLoader;
    /** The name is that of a file, not of a module. */
    readonly isFile?: boolean;
    /** Loads what a file names literally with it; on by default. */
    readonly preloadNested?: boolean;
    /** Files whose names were followed already. */
    readonly visited?: Set<string>;
    /** A missing file fails the request. */
    readonly strict?: boolean;
}

interface MachineRecord {
    readonly searchPaths: readonly string[];
    readonly configuredPackagePath: string;
    readonly options: LuaRequestOptions;
}

/** Shared by the parts of the module loader. */
export const luaLoaderSettings = {
    searchPaths: [...DEFAULT_SEARCH_PATHS] as readonly string[],
    vfsLoader: undefined as ContentLoader | undefined,
    urlFetcher: undefined as ContentLoader | undefined,
    remoteBaseUrl: '',
    machines: new WeakMap<LuaMachine, MachineRecord>(),
};
