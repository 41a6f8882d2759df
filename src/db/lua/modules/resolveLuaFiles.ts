/*
 * Finds the file behind a Lua request without waiting for a load. The search templates turn a name
 * into candidates, and each is looked up in the machine's files, then in LuaModuleCache. Bytes
 * found there are written into the machine, so that the answer can name a path inside it. If
 * nothing is at hand, the answer tells whether the file must be fetched first and carries the text
 * of the tried paths.
 */
import { ConfigStore } from '../../../core/state/ConfigStore';
import type { LuaMachine } from '../../state/LuaMachines';
import type { LuaFiles } from '../machine/LuaFiles';
import { LuaModuleCache } from './LuaModuleCache';
import { listFileCandidates, listModuleCandidates } from './listLuaCandidates';
import { luaLoaderSettings } from './luaLoaderSettings';
import {
    decodeLuaString,
    dedupeArray,
    formatPackagePath,
    isRemoteUrl,
    normalizeBuffer,
    normalizeVfsPath,
    parseSearchPathsInput,
    toMemfsPath,
} from './luaPaths';

/** A Lua machine. If it has `files`, the module loader can write files into its memory. */
export type LuaHost = LuaMachine & { readonly files?: LuaFiles };

export interface LuaFileAnswer {
    readonly found: boolean;
    /** Whether the file must be fetched first. A script that may wait can do this. */
    readonly needsAsync?: boolean;
    readonly memfsPath?: string;
    readonly candidate?: string;
    /**
     * Where the bytes were found; the lookups here answer with 'memfs', 'cache' or 'memory'.
     */
    readonly source?: 'memfs' | 'cache' | 'memory' | 'vfs' | 'remote';
    readonly candidates?: readonly string[];
    readonly triedMessage?: string;
}

const NOT_FOUND: LuaFileAnswer = { found: false };

/**
 * An override replaces all other paths. Otherwise the configured extra paths come first, followed
 * by the machine's own list or, if it has none, the shared one. An empty text counts as no
 * override.
 */
export function getSearchPaths(machine?: LuaMachine | null, override?: unknown): string[] {
    if (override) return parseSearchPathsInput(override);
    const extra = parseSearchPathsInput(ConfigStore.get('luaSearchPaths', null));
    const own = machine ? luaLoaderSettings.machines.get(machine)?.searchPaths : undefined;
    return dedupeArray([...extra, ...(own ?? luaLoaderSettings.searchPaths)]);
}

export function getCurrentPackagePath(machine?: LuaMachine | null, override?: unknown): string {
    if (override) return formatPackagePath(override);
    if (!machine) return getSearchPaths().join(';');
    // The Lua code returns false if a script has replaced `package` with something other than a
    // table; the result is then an empty text.
    const path = machine.doStringSync("return type(package) == 'table' and package.path");
    return path instanceof Uint8Array ? decodeLuaString(path) : '';
}

const remoteBase = () => luaLoaderSettings.remoteBaseUrl || ConfigStore.get('luaRemoteBaseUrl', '');

export function resolveCandidates(name: unknown, packagePath?: unknown, machine?: LuaMachine | null): string[] {
    return listModuleCandidates(decodeLuaString(name), getSearchPaths(machine, packagePath), remoteBase());
}

export function resolveFileCandidates(name: unknown, packagePath?: unknown, machine?: LuaMachine | null): string[] {
    return listFileCandidates(decodeLuaString(name), getSearchPaths(machine, packagePath), remoteBase());
}

export const hasMemfsFile = (machine: LuaHost | null | undefined, path: string): boolean =>
    machine?.files?.isFile(path) ?? false;

/** Writes a file into the machine's memory and returns its path there. */
export function mountBuffer(machine: LuaHost, path: string, data: unknown): string {
    if (!machine.files) throw new Error('This Lua instance has no file system');
    // Makes the path absolute with forward slashes: './AI\\x.lua' becomes '/AI/x.lua'.
    const mountedAs = `/${path.replaceAll('\\', '/').replace(/^(?:\.?\/)+/, '')}`;
    machine.files.write(mountedAs, normalizeBuffer(data));
    // The file exists from now on, so an earlier failure recorded for this name must not hide it.
    LuaModuleCache.forgetMissing(normalizeVfsPath(path));
    return mountedAs;
}

/** Writes a possible file into the machine, which refuses a damaged one. */
export function mountCandidate(machine: LuaHost, candidate: string, bytes: Uint8Array): string {
    try {
        return mountBuffer(machine, toMemfsPath(candidate), bytes);
    } catch (error) {
        // The failure is recorded before the error goes on, so callers may swallow it, as
        // resolveCandidateSync does.
        LuaModuleCache.refuse(candidate, error);
        throw error;
    }
}

/** Finds a file that has already been loaded. */
export function resolveCandidateSync(machine: LuaHost, candidate: string): LuaFileAnswer {
    // Files already in the machine win over cached bytes, so a file that was written there isn't
    // replaced by a lookup.
    const memfsPath = toMemfsPath(candidate);
    if (hasMemfsFile(machine, memfsPath)) return { found: true, memfsPath, candidate, source: 'memfs' };
    const isRemote = isRemoteUrl(candidate);
    if (!isRemote && hasMemfsFile(machine, `./${candidate}`)) {
        return { found: true, memfsPath: `./${candidate}`, candidate, source: 'memfs' };
    }
    const cached = LuaModuleCache.get(candidate);
    // Only local names are looked up in memory; a remote address must already be in the cache.
    const bytes = cached ?? (isRemote ? undefined : LuaModuleCache.takeFromMemory(candidate));
    if (!bytes) return NOT_FOUND;
    try {
        const mountedAs = mountCandidate(machine, candidate, bytes);
        return { found: true, memfsPath: mountedAs, candidate, source: cached ? 'cache' : 'memory' };
    } catch {
        // A file that can't be mounted counts as not found, so the search goes on with the next
        // candidate.
        return NOT_FOUND;
    }
}

/** Whether the file is missing and another request useless. */
export function isKnownMissing(machine: LuaHost | null | undefined, candidate: string): boolean {
    LuaModuleCache.syncClientLoaderState();
    // A remote address is never reported as missing, even after a failure, so it can be requested
    // again.
    if (isRemoteUrl(candidate) || LuaModuleCache.failureOf(candidate) === undefined) return false;
    if (!hasMemfsFile(machine, toMemfsPath(candidate)) && !LuaModuleCache.isInMemory(candidate)) return true;
    // The file has turned up since the failure was recorded, so the outdated record is dropped.
    LuaModuleCache.forgetMissing(candidate);
    return false;
}

/** A list of the files that were tried, written as Lua itself does it. */
export function formatTriedMessage(candidates: readonly string[]): string {
    if (candidates.length === 0) return "\n\tno file ''";
    const lines = candidates.map((candidate) => {
        // Only remote addresses show the reason for their failure; local ones get the plain line.
        const failure = isRemoteUrl(candidate) ? LuaModuleCache.failureOf(candidate) : undefined;
        return `\n\tno file '${candidate}'${failure ? ` (${failure})` : ''}`;
    });
    return lines.join('');
}

function resolveSync(machine: LuaHost, candidates: readonly string[], asyncMode: boolean): LuaFileAnswer {
    for (const candidate of candidates) {
        const answer = resolveCandidateSync(machine, candidate);
        if (answer.found) return { ...answer, needsAsync: false, candidates };
        // The order of candidates decides which file wins. So the search stops at the first one
        // that might still be fetched, even if a later one is already loaded. Candidates known to
        // be missing are passed over.
        if (asyncMode && !isKnownMissing(machine, candidate)) {
            return { found: false, needsAsync: true, candidates, triedMessage: formatTriedMessage(candidates) };
        }
    }
    return { found: false, needsAsync: false, candidates, triedMessage: formatTriedMessage(candidates) };
}

export function resolveModuleSync(
    machine: LuaHost,
    name: unknown,
    packagePath?: unknown,
    { asyncMode = false } = {},
): LuaFileAnswer {
    // A missing package path decodes to an empty text, which makes getSearchPaths use the
    // settings.
    return resolveSync(machine, resolveCandidates(name, decodeLuaString(packagePath), machine), asyncMode);
}

export function resolveFileSync(
    machine: LuaHost,
    name: unknown,
    packagePath?: unknown,
    { asyncMode = false } = {},
): LuaFileAnswer {
    return resolveSync(machine, resolveFileCandidates(name, decodeLuaString(packagePath), machine), asyncMode);
}

/** Stores a file's content under the name with which scripts ask for it. */
export function registerModuleBuffer(name: string, data: unknown, machine?: LuaHost | null): Uint8Array {
    // Local names are normalized, so that './AI/x.lua' and 'AI/x.lua' share one entry.
    const key = isRemoteUrl(name) ? name.trim() : normalizeVfsPath(name);
    const bytes = LuaModuleCache.keep(key, data);
    if (machine) mountBuffer(machine, toMemfsPath(key), bytes);
    return bytes;
}
