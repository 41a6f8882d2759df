/**
 * Scans Lua source for calls that load other files by a literal name. Comments are cut out first,
 * then two patterns collect direct calls and calls through pcall, and a map keeps one entry per
 * type and target.
 */
interface LuaDependency {
    readonly type: 'require' | 'dofile' | 'loadfile';
    readonly target: string;
}

/** Optional files that the companions' scripts ask for. */
const IGNORED: readonly string[] = Object.freeze(['Timeouts', 'AggressiveRelogPath']);

/**
 * Must run before the line comments go, or only the opening line of a block would be cut.
 */
const LONG_COMMENT = /--\[(=*)\[[\s\S]*?\]\1\]/g;
const LINE_COMMENT = /--[^\n]*/g;

const WORDS = '(require|dofile|loadfile)';
const QUOTED = `["']([^"'\\r\\n]*)["']`;
const LONG = '\\[=*\\[([^\\]]*)\\]=*\\]';
/**
 * Each quoting form has its own group, so one target is set and the others stay undefined.
 */
const CALL = new RegExp(`\\b${WORDS}\\b\\s*(?:\\(\\s*(?:${QUOTED}|${LONG})\\s*\\)|${QUOTED}|${LONG})`, 'g');
const PROTECTED_CALL = new RegExp(`\\bpcall\\s*\\(\\s*${WORDS}\\s*,\\s*${QUOTED}`, 'g');

/** The files that a script mentions by their names. */
export function findLuaDependencies(text: unknown): LuaDependency[] {
    if (typeof text !== 'string' || !text) return [];
    const code = text.replace(LONG_COMMENT, ' ').replace(LINE_COMMENT, '');
    const found = new Map<string, LuaDependency>();
    for (const [, type, ...targets] of [...code.matchAll(CALL), ...code.matchAll(PROTECTED_CALL)]) {
        const target = targets.find((name) => name !== undefined)?.trim();
        // Any target that contains an ignored name is skipped, such as 'AI/Timeouts.lua'.
        if (!target || IGNORED.some((name) => target.includes(name))) continue;
        const dependency = { type: type as LuaDependency['type'], target };
        const key = `${type} ${target}`;
        if (!found.has(key)) found.set(key, dependency);
    }
    return [...found.values()];
}
