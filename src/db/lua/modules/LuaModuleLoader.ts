/*
 * Connects Lua machines to the game's files and offers the loader's functions as one object.
 * `setup` records a machine, installs the functions that its scripts use to resolve and fetch
 * files, and runs the prelude. The asynchronous functions first make sure of this setup, then
 * fetch files into the machine, and those that run something leave the execution to Lua's own
 * `dofile` or `require`. Settings and cached files are shared by all machines, while search paths
 * are recorded for each one.
 */
import type { LuaMachine } from '../../state/LuaMachines';
import { LuaPrelude } from '../machine/LuaPrelude';
import {
    fetchModuleAsync,
    fetchUrlCandidate,
    loadCandidateData,
    loadVfsCandidate,
    preloadDependenciesFromBuffer,
} from './fetchLuaModules';
import { findLuaDependencies } from './findLuaDependencies';
import { type ContentLoader, LuaModuleCache } from './LuaModuleCache';
import { type LuaRequestOptions, luaLoaderSettings } from './luaLoaderSettings';
import {
    applyTemplate,
    DEFAULT_SEARCH_PATHS,
    decodeLuaString,
    dedupeArray,
    formatPackagePath,
    isBinaryLub,
    isRemoteUrl,
    normalizeBuffer,
    normalizeVfsPath,
    parseSearchPathsInput,
    toMemfsPath,
} from './luaPaths';
import {
    formatTriedMessage,
    getCurrentPackagePath,
    getSearchPaths,
    hasMemfsFile,
    isKnownMissing,
    type LuaFileAnswer,
    type LuaHost,
    mountBuffer,
    registerModuleBuffer,
    resolveCandidateSync,
    resolveCandidates,
    resolveFileCandidates,
    resolveFileSync,
    resolveModuleSync,
} from './resolveLuaFiles';

/**
 * An option left `undefined` keeps its current setting. `null` removes a loader or the base
 * address, so that the default applies again.
 */
interface LoaderConfiguration {
    readonly searchPaths?: string | readonly string[];
    readonly prependSearchPaths?: string | readonly string[];
    readonly appendSearchPaths?: string | readonly string[];
    readonly vfsLoader?: ContentLoader | null;
    readonly urlFetcher?: ContentLoader | null;
    readonly remoteBaseUrl?: string | null;
}

/**
 * Global variable that briefly carries the path into Lua. Passing it as a value avoids quoting it
 * inside Lua code.
 */
const INITIAL_PATH = '__wo_initial_package_path';
const SET_PACKAGE_PATH = `package = package or {} package.path = ${INITIAL_PATH}`;

/** Creates the error for a missing file. Callers recognise it by its code. */
const notFound = (message: string) => Object.assign(new Error(message), { code: 'LUA_FILE_NOT_FOUND' });

/**
 * Replaces the search paths before adding to either end, so one call can do all three. A machine
 * that is already set up keeps its recorded paths until `setup` gets new ones.
 */
function configure(options: LoaderConfiguration): void {
    const settings = luaLoaderSettings;
    const read = parseSearchPathsInput;
    if (options.searchPaths !== undefined) settings.searchPaths = read(options.searchPaths);
    if (options.prependSearchPaths !== undefined) {
        settings.searchPaths = dedupeArray([...read(options.prependSearchPaths), ...settings.searchPaths]);
    }
    if (options.appendSearchPaths !== undefined) {
        settings.searchPaths = dedupeArray([...settings.searchPaths, ...read(options.appendSearchPaths)]);
    }
    if (options.vfsLoader !== undefined) {
        settings.vfsLoader = options.vfsLoader ?? undefined;
        // What the old loader didn't find, the new one may, so failures are forgotten and files
        // still loading are requested anew. Files already loaded stay cached.
        LuaModuleCache.renew('file');
    }
    if (options.urlFetcher !== undefined) {
        settings.urlFetcher = options.urlFetcher ?? undefined;
        LuaModuleCache.renew('remote');
    }
    if (options.remoteBaseUrl !== undefined) {
        settings.remoteBaseUrl = options.remoteBaseUrl ?? '';
        // Downloads under way can still be joined, because they are stored by their full address
        // and the function that fetches them hasn't changed.
        LuaModuleCache.renew('remote', false);
    }
}

/**
 * The `null` values go through `configure`, so failures are forgotten as well. Loaded files and
 * recorded machines remain.
 */
function resetConfig(): void {
    configure({ searchPaths: DEFAULT_SEARCH_PATHS, vfsLoader: null, urlFetcher: null, remoteBaseUrl: null });
}

type Resolve = typeof resolveModuleSync;

/**
 * Sets the global functions through which Lua code reaches the resolver. They keep the `options`
 * of this call, so a later `setup` replaces them with functions that use its own options.
 */
function installHooks(machine: LuaHost, options: LuaRequestOptions): void {
    const resolver = (resolve: Resolve) => (name: unknown, path: unknown, asyncMode: boolean) =>
        resolve(machine, name, path, { asyncMode });
    const fetcher = (resolve: Resolve, isFile: boolean) => (name: unknown, path: unknown) => {
        // Checks first what can be answered without waiting. `undefined` tells the caller that
        // there is nothing to wait for.
        const { found, needsAsync } = resolve(machine, name, path, { asyncMode: true });
        if (found || !needsAsync) return undefined;
        // `true` means that the attempt has ended, not that a file was found. The caller has to
        // resolve the name again to learn the result.
        return fetchModuleAsync(machine, name, path, { ...options, isFile }).then(() => true);
    };
    machine.global.set('__wo_resolve_module', resolver(resolveModuleSync));
    machine.global.set('__wo_fetch_module_async', fetcher(resolveModuleSync, false));
    machine.global.set('__wo_resolve_file', resolver(resolveFileSync));
    machine.global.set('__wo_fetch_file_async', fetcher(resolveFileSync, true));
}

/** Prepares a machine so that its scripts find the game's files. */
function setup<Machine extends LuaMachine>(machine: Machine, options: LuaRequestOptions = {}): Machine {
    if (!machine?.global || typeof machine.doStringSync !== 'function') {
        throw new Error('LuaModuleLoader.setup() needs a valid Lua instance');
    }
    const { machines } = luaLoaderSettings;
    const earlier = machines.get(machine);
    // Paths given now come first, then those from an earlier setup, then the general setting.
    const searchPaths = options.searchPaths
        ? parseSearchPathsInput(options.searchPaths)
        : (earlier?.searchPaths ?? getSearchPaths());
    const configuredPackagePath = searchPaths.join(';');
    machines.set(machine, { searchPaths, configuredPackagePath, options });
    installHooks(machine, options);
    // A second setup without search paths leaves `package.path` alone, so changes that a script
    // made to it survive.
    if (!earlier || options.searchPaths) {
        machine.global.set(INITIAL_PATH, configuredPackagePath);
        try {
            machine.doStringSync(SET_PACKAGE_PATH);
        } finally {
            // Clears the variable even if the Lua code fails, so that scripts don't see it.
            machine.global.set(INITIAL_PATH, undefined);
        }
    }
    // Runs after the hooks and `package.path` are in place, and only on the first setup of a
    // machine.
    if (!earlier) machine.doStringSync(LuaPrelude);
    return machine;
}

/**
 * Does nothing for a machine that is set up, unless the call names different search paths. In that
 * case `package.path` is replaced for good, not just for this request. Other options don't cause a
 * new setup.
 */
function ensureSetup(machine: LuaMachine, options: LuaRequestOptions = {}): void {
    const record = luaLoaderSettings.machines.get(machine);
    const { searchPaths } = options;
    const isOther = searchPaths && formatPackagePath(searchPaths) !== record?.configuredPackagePath;
    if (!record || isOther) setup(machine, options);
}

/**
 * Fetches the files that the code mentions without running it. Compiled code yields none, since
 * its text can't be searched.
 */
async function preloadFromCode(machine: LuaHost, code: unknown, options: LuaRequestOptions = {}): Promise<void> {
    ensureSetup(machine, options);
    const path = getCurrentPackagePath(machine, options.searchPaths);
    await preloadDependenciesFromBuffer(machine, normalizeBuffer(code), path, { ...options, visited: new Set() });
}

async function preload(
    machine: LuaHost,
    names: string | readonly string[],
    options: LuaRequestOptions = {},
): Promise<LuaFileAnswer[]> {
    ensureSetup(machine, options);
    const path = getCurrentPackagePath(machine, options.searchPaths);
    // One set for all names, so a file that several of them need is searched for dependencies
    // once.
    const request = { ...options, visited: new Set<string>() };
    const answers: LuaFileAnswer[] = [];
    for (const name of typeof names === 'string' ? [names] : names) {
        const answer = await fetchModuleAsync(machine, name, path, request);
        // Stops at the first missing name. Files fetched before it stay in the machine, but none
        // has been run. Without `strict`, the answer is returned with `found: false`.
        if (!answer.found && options.strict) {
            throw notFound(`Failed to preload Lua resource "${name}":${answer.triedMessage}`);
        }
        answers.push(answer);
    }
    return answers;
}

/** Runs Lua code on a value, which is passed in a temporary global variable. */
async function runWith(machine: LuaMachine, variable: string, value: string, call: string): Promise<unknown> {
    // The value travels as a variable, so quotes or backslashes in a name need no escaping.
    machine.global.set(variable, value);
    try {
        return await machine.doString(`local target = ${variable} ${variable} = nil return ${call}(target)`);
    } finally {
        // Also covers code that failed before it could clear the variable itself.
        machine.global.set(variable, undefined);
    }
}

async function doFileAsync(machine: LuaHost, name: string, options: LuaRequestOptions = {}): Promise<unknown> {
    ensureSetup(machine, options);
    // These values come after `options`, so a caller can't switch them off. Nested files must be
    // there before the script asks for them.
    const request = { ...options, isFile: true, preloadNested: true };
    const answer = await fetchModuleAsync(machine, name, getCurrentPackagePath(machine), request);
    if (!answer.found) throw notFound(`Cannot open file '${name}':${answer.triedMessage || ' file not found'}`);
    // Passes the path of the file that was found, not the requested name, so Lua opens exactly
    // this file.
    return runWith(machine, '__wo_dofile_target', answer.memfsPath!, 'dofile');
}

async function requireAsync(machine: LuaHost, name: string, options: LuaRequestOptions = {}): Promise<unknown> {
    ensureSetup(machine, options);
    // The answer is ignored on purpose: `require` may still find the module in `package.preload`
    // or through a script's own loader, and otherwise raises the error with the list of tried
    // files.
    await fetchModuleAsync(machine, name, getCurrentPackagePath(machine), options);
    // Passes the module name, because `package.loaded` is keyed by it. A second call thus returns
    // the same value without running the file again.
    return runWith(machine, '__wo_req_target', name, 'require');
}

/** Runs files in order, but none of them when one is missing. */
async function loadAndExecuteFiles(
    machine: LuaHost,
    files: readonly string[],
    options: LuaRequestOptions = {},
): Promise<void> {
    ensureSetup(machine, options);
    // `ensureSetup` has already applied the search paths to the machine. Without them the steps
    // below use its current `package.path`.
    const { searchPaths: _, ...request } = options;
    await preload(machine, files, { ...request, isFile: true, strict: true });
    // Waits for each file before starting the next, which may need its globals. If one fails, the
    // rest don't run, but the effects of earlier ones remain.
    for (const file of files) await doFileAsync(machine, file, request);
}

/** Gives Lua machines access to the game's files. */
export const LuaModuleLoader = {
    DEFAULT_SEARCH_PATHS,
    configure,
    resetConfig,
    clearCache: LuaModuleCache.clear,
    syncClientLoaderState: LuaModuleCache.syncClientLoaderState,

    setup,
    ensureSetup,
    getSearchPaths,
    getCurrentPackagePath,
    mountBuffer,
    registerModuleBuffer,

    resolveCandidates,
    resolveFileCandidates,
    resolveCandidateSync,
    resolveModuleSync,
    resolveFileSync,
    isKnownMissing,
    formatTriedMessage,

    loadVfsCandidate,
    fetchUrlCandidate,
    loadCandidateData,
    fetchModuleAsync,
    extractDependencies: findLuaDependencies,
    preloadDependenciesFromBuffer,
    preloadFromCode,
    preload,
    doFileAsync,
    requireAsync,
    loadAndExecuteFiles,

    decodeLuaString,
    normalizeBuffer,
    isBinaryLub,
    isRemoteUrl,
    dedupeArray,
    parseSearchPathsInput,
    formatPackagePath,
    normalizeVfsPath,
    toMemfsPath,
    applyTemplate,
    hasMemfsFile,
};
