/*
 * Fetches Lua files and places them in a machine, so that a later run finds them without waiting.
 * `fetchModuleAsync` turns a name into candidates and takes the first one that can be loaded, then
 * searches its text for further names and fetches those in the same way. The two functions call
 * each other until nothing new is found, sharing the `visited` set through the options.
 */
import { TextEncoding } from '../../../core/bytes/TextEncoding';
import { ConfigStore } from '../../../core/state/ConfigStore';
import { compileLuaText } from '../machine/compileLuaText';
import { findLuaDependencies } from './findLuaDependencies';
import { LuaModuleCache } from './LuaModuleCache';
import { type LuaRequestOptions, luaLoaderSettings } from './luaLoaderSettings';
import { decodeLuaString, isBinaryLub, isRemoteUrl, toMemfsPath } from './luaPaths';
import {
    formatTriedMessage,
    isKnownMissing,
    type LuaFileAnswer,
    type LuaHost,
    mountCandidate,
    resolveCandidateSync,
    resolveCandidates,
    resolveFileCandidates,
} from './resolveLuaFiles';

type Bytes = Uint8Array<ArrayBuffer>;

export function loadVfsCandidate(candidate: string, { vfsLoader }: LuaRequestOptions = {}): Promise<Bytes> {
    // A loader given for this request alone may find what the usual one didn't, so an earlier
    // failure doesn't stop it. A file that is already loaded is still taken from the cache.
    return LuaModuleCache.loadFile(candidate, vfsLoader ?? luaLoaderSettings.vfsLoader, Boolean(vfsLoader));
}

export function fetchUrlCandidate(address: string, { urlFetcher }: LuaRequestOptions = {}): Promise<Bytes> {
    return LuaModuleCache.loadAddress(address, urlFetcher ?? luaLoaderSettings.urlFetcher);
}

export function loadCandidateData(candidate: string, options: LuaRequestOptions = {}): Promise<Bytes> {
    return isRemoteUrl(candidate) ? fetchUrlCandidate(candidate, options) : loadVfsCandidate(candidate, options);
}

/** Fetches all files that a script mentions by name. Missing ones are reported when the script runs. */
export async function preloadDependenciesFromBuffer(
    machine: LuaHost,
    bytes: Uint8Array | undefined,
    packagePath: unknown,
    options: LuaRequestOptions = {},
): Promise<void> {
    if (!bytes || bytes.length === 0 || isBinaryLub(bytes)) return;
    const dependencies = findLuaDependencies(TextEncoding.decode(bytes, 'utf-8'));
    // `dofile` and `loadfile` name a file, while `require` names a module, and the two have
    // different candidate lists.
    const fetchOne = ({ type, target }: (typeof dependencies)[number]) =>
        fetchModuleAsync(machine, target, packagePath, { ...options, isFile: type !== 'require', preloadNested: true });
    await Promise.allSettled(dependencies.map(fetchOne));
}

function readMounted(machine: LuaHost, { candidate, memfsPath }: LuaFileAnswer): Uint8Array | undefined {
    // The cache holds the bytes as they were loaded, whereas the machine received the result of
    // `compileLuaText`, which may no longer be searchable text.
    const cached = LuaModuleCache.get(candidate!);
    if (cached) return cached;
    try {
        return machine.files?.read(memfsPath!);
    } catch {
        return undefined;
    }
}

async function loadCandidate(
    machine: LuaHost,
    candidate: string,
    options: LuaRequestOptions,
): Promise<LuaFileAnswer | undefined> {
    const known = resolveCandidateSync(machine, candidate);
    if (known.found) return known;
    // Saves a request that has already failed, except when this call brings its own loader.
    if (!options.vfsLoader && isKnownMissing(machine, candidate)) return undefined;
    const bytes = await loadCandidateData(candidate, options);
    // By Lua's convention, `@` marks the chunk name as a file name, so `late.lua` appears in error
    // messages as `/late.lua`.
    const code = await compileLuaText(bytes, `@${toMemfsPath(candidate)}`);
    const memfsPath = mountCandidate(machine, candidate, code);
    if (ConfigStore.get('debugAI', false)) console.log(`[LuaModuleLoader] Loaded "${candidate}" -> "${memfsPath}"`);
    return { found: true, memfsPath, candidate, source: isRemoteUrl(candidate) ? 'remote' : 'vfs' };
}

/** Loads the first existing file for a name into the machine, with the files that it mentions. */
export async function fetchModuleAsync(
    machine: LuaHost,
    name: unknown,
    packagePath?: unknown,
    options: LuaRequestOptions = {},
): Promise<LuaFileAnswer> {
    const { isFile = false, preloadNested = true, visited = new Set<string>() } = options;
    const list = isFile ? resolveFileCandidates : resolveCandidates;
    const candidates = list(name, decodeLuaString(packagePath), machine);
    for (const candidate of candidates) {
        // If this file is missing or damaged, the next one may work.
        const answer = await loadCandidate(machine, candidate, options).catch(() => undefined);
        if (!answer) continue;
        if (preloadNested && !visited.has(candidate)) {
            // Marked before its dependencies are fetched, so that cycles end: if `a` requires `b`
            // and `b` requires `a`, the second visit to `a` returns without searching it again.
            visited.add(candidate);
            const bytes = readMounted(machine, answer);
            await preloadDependenciesFromBuffer(machine, bytes, packagePath, { ...options, visited });
        }
        return { ...answer, candidates };
    }
    // A missing file is an answer, not an error. The caller decides whether to throw and can use
    // the message for it.
    return { found: false, candidates, triedMessage: formatTriedMessage(candidates) };
}
