/** A colour code in a text: "^" and six hexadecimal digits. */
export const COLOR_CODE = /\^([0-9a-f]{6})/gi;

const PLACEHOLDER = /%%|%(0?)(\d*)(?:\.(\d+))?(?:l{1,2}|I64)?([sdiufc])/g;

export const stripColorCodes = (text: string): string => text.replace(COLOR_CODE, '');

/** Writes 1234567 as "1,234,567" in every language of the device; decimals stay as they are. */
export function groupThousands(value: number | bigint | string, separator = ','): string {
    return String(value).replace(/\d+/, (digits) => digits.replace(/\B(?=(\d{3})+$)/g, separator));
}

/** Reads a whole number as a player or the game writes it, such as "1,500". Undefined for any other text. */
export function readWholeNumber(text: string): number | undefined {
    const digits = text.trim();
    return /^-?(\d+|\d{1,3}(,\d{3})+)$/.test(digits) ? Number(digits.replaceAll(',', '')) : undefined;
}

/**
 * Replaces a message's placeholders ("%s", "%d", "%02d", "%.1f" and the like) by the values, in order. It takes one
 * pass, so a name that contains "%d" or "$&" stays as it is. "%%" becomes "%", and a placeholder without a value stays.
 */
export function fillPlaceholders(message: string, ...values: readonly (string | number | bigint)[]): string {
    let next = 0;
    return message.replace(PLACEHOLDER, (placeholder, zero: string, width: string, decimals?: string) => {
        if (placeholder === '%%') return '%';
        if (next >= values.length) return placeholder;
        const value = values[next++];
        const isFixed = decimals !== undefined && typeof value === 'number' && placeholder.endsWith('f');
        const text = isFixed ? value.toFixed(Number(decimals)) : String(value);
        return text.padStart(Number(width), zero || ' ');
    });
}

/** Writes 75 seconds as "01:15". */
export const formatMinutes = (seconds: number): string =>
    fillPlaceholders('%02d:%02d', Math.floor(seconds / 60), Math.floor(seconds % 60));

/** Cuts a text to a number of characters, without splitting an emoji or another wide character. */
export const cutToCharacters = (text: string, count: number): string => [...text].slice(0, count).join('');

/** The beginning of a text that fits into a number of bytes of UTF-8, cut between two characters. */
export const cutToBytes = (text: string, count: number): string =>
    text.slice(0, new TextEncoder().encodeInto(text, new Uint8Array(count)).read);

export const countBytes = (text: string): number => new TextEncoder().encode(text).length;

/** Cuts a longer text to its first characters and adds "...". */
export function shorten(text: string, count: number): string {
    const cut = cutToCharacters(text, count);
    return cut === text ? text : `${cut}...`;
}
