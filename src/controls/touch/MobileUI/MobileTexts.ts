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

/** The words of the touch controls by their keys. */
export const MobileTexts = parseMobileTexts(englishTexts);

/** The text of a key, else the key itself; the argument takes the place of the first "%s". */
export function getMobileText(key: string, argument?: string): string {
    const text = MobileTexts.get(key) ?? key;
    return argument === undefined ? text : text.replace('%s', () => argument);
}
