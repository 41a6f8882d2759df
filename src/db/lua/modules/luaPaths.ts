import { TextEncoding } from '../../../core/bytes/TextEncoding';
import { isLuaChunk } from '../machine/rewriteLuaChunk';

/** The places to search for Lua files; "?" stands for the name. In the data folders, compiled files come first. */
export const DEFAULT_SEARCH_PATHS: readonly string[] = Object.freeze([
    './?.lua',
    './?.lub',
    './?/init.lua',
    './?/init.lub',
    'AI/?.lua',
    'AI/?.lub',
    'AI/USER_AI/?.lua',
    'AI/USER_AI/?.lub',
    'System/?.lub',
    'System/?.lua',
    'SystemEN/?.lub',
    'SystemEN/?.lua',
    'data/luafiles514/lua files/?.lub',
    'data/luafiles514/lua files/?.lua',
]);

const REMOTE = /^https?:\/\//i;
const SCHEME = /^(https?):\/\//i;
const UTF8_MARK = [0xef, 0xbb, 0xbf];

export const isRemoteUrl = (name: unknown): boolean => typeof name === 'string' && REMOTE.test(name.trim());

export const isBinaryLub = (value: unknown): boolean => value instanceof Uint8Array && isLuaChunk(value);

/** Removes repeated and empty values. */
export const dedupeArray = <Value>(list: readonly Value[]): Value[] => [...new Set(list)].filter(Boolean);

/** Reads search templates from texts that separate them by ";". */
export function parseSearchPathsInput(value: unknown): string[] {
    const texts = (Array.isArray(value) ? value : [value]).filter((text) => typeof text === 'string');
    return dedupeArray(texts.flatMap((text) => text.split(';').map((path) => path.trim())));
}

export const formatPackagePath = (value: unknown): string => parseSearchPathsInput(value).join(';');

export function normalizeVfsPath(path: string): string {
    if (isRemoteUrl(path)) return path;
    return path
        .trim()
        .replace(/[\\/]+/g, '/')
        .replace(/^(?:\.?\/)+/, '');
}

/** The path of a file inside a machine's memory. */
export function toMemfsPath(candidate: string): string {
    if (!isRemoteUrl(candidate)) return `/${normalizeVfsPath(candidate)}`;
    const path = candidate
        .trim()
        .replace(SCHEME, (_all, scheme: string) => `${scheme.toLowerCase()}/`)
        .replace(/[?#*:<>|"\\]/g, '_')
        .replace(/\/+/g, '/');
    return `/__remote__/${path}`;
}

export function applyTemplate(template: string, name: string): string {
    const path = template.replaceAll('?', () => name);
    if (!isRemoteUrl(path)) return normalizeVfsPath(path);
    const [scheme] = SCHEME.exec(path.trim())!;
    return scheme + path.trim().slice(scheme.length).replace(/\/+/g, '/');
}

/** Decodes a name, which scripts pass as bytes. */
export function decodeLuaString(value: unknown): string {
    if (value === null || value === undefined) return '';
    return value instanceof Uint8Array ? TextEncoding.decode(value, 'utf-8') : String(value);
}

function copyBytes(value: unknown): Uint8Array<ArrayBuffer> {
    if (typeof value === 'string') return new Uint8Array(TextEncoding.encode(value, 'utf-8'));
    if (value instanceof ArrayBuffer) return new Uint8Array(value.slice(0));
    if (ArrayBuffer.isView(value)) {
        return new Uint8Array(new Uint8Array(value.buffer, value.byteOffset, value.byteLength));
    }
    throw new Error(`Unsupported Lua module data type: ${value === null ? 'null' : typeof value}`);
}

/** Removes the mark that some editors put at the start of UTF-8 files. */
export const dropMark = (bytes: Uint8Array<ArrayBuffer>): Uint8Array<ArrayBuffer> =>
    UTF8_MARK.every((byte, at) => bytes[at] === byte) ? bytes.subarray(UTF8_MARK.length) : bytes;

/** Copies a file's bytes, so that nobody else can change them. */
export const normalizeBuffer = (value: unknown): Uint8Array<ArrayBuffer> => dropMark(copyBytes(value));
