const CACHE_FOLDER = 'cache-v2/';

function escapeCharacter(character: string): string {
    try {
        return encodeURIComponent(character);
    } catch {
        // Half of a character that takes two code units can't be written as UTF-8, so its number is written instead.
        return `%u${character.charCodeAt(0).toString(16)}`;
    }
}

function unescapeRun(run: string, codeUnit: string | undefined): string {
    if (codeUnit) return String.fromCharCode(Number.parseInt(codeUnit, 16));
    try {
        return decodeURIComponent(run);
    } catch {
        return run;
    }
}

/** The path of a file in the sandbox, where special characters are escaped. Folders stay folders. */
export const cachePath = (path: string): string => CACHE_FOLDER + path.replace(/[^\x20-\x7e]|%/gu, escapeCharacter);

/** The original name of a file in the sandbox. */
export const decodeCacheName = (name: string): string =>
    name.replace(/%u([0-9a-f]{4})|(?:%[0-9a-f]{2})+/gi, unescapeRun);
