import { englishTexts } from './englishTexts';

/** Adds the texts of a file to a table; later lines replace earlier ones. The built-in file explains the format. */
export function parseMobileTexts(text: string, table = new Map<string, string>()): Map<string, string> {
    for (const line of text.split('\n').map((part) => part.trim())) {
        const separator = line.indexOf('=');
        if (separator < 1 || line.startsWith('//')) continue;
        const value = line.slice(separator + 1).trim();
        table.set(line.slice(0, separator).trim(), value.replaceAll('\\n', '\n'));
    }
    return table;
}

/** The texts of the touch controls by key. */
export const MobileTexts = parseMobileTexts(englishTexts);

/** The text for a key, or the key itself if there is none. The argument replaces the first "%s". */
export function getMobileText(key: string, argument?: string): string {
    const text = MobileTexts.get(key) ?? key;
    return argument === undefined ? text : text.replace('%s', () => argument);
}
