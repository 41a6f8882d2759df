// A book's text has one character for each byte of its file, and is decoded only when it is shown.

const COLOR_FIELD = { start: 1, end: 8 } as const;
const FIRST_LINE_AT = 7;
const LINES_PER_PAGE = 15;
const MAX_PAGE_LENGTH = 460;
const COLOR_MARK = /\^.{6}/g;

interface BookText {
    /** The text's colour, without its "#". */
    readonly color: string;
    /** The pages. Each line of a page has a line feed before it. */
    readonly pages: string[];
}

/** Reads a book's pages of fifteen lines. Lines that a page has no room for go to the next page. */
export function readBookText(data: Uint8Array | string): BookText {
    const text = typeof data === 'string' ? data : Array.from(data, (byte) => String.fromCharCode(byte)).join('');
    // The rest of the line with the colour counts as an empty line.
    const pages = ['\n'];
    const [, ...lines] = text.slice(FIRST_LINE_AT).split('\n');
    lines.forEach((line, place) => {
        const longer = `${pages.at(-1)}\n${line}`;
        const fits = place + 1 < LINES_PER_PAGE * pages.length && longer.length <= MAX_PAGE_LENGTH;
        if (fits) pages[pages.length - 1] = longer;
        else pages.push(`\n${line}`);
    });
    return { color: text.slice(COLOR_FIELD.start, COLOR_FIELD.end), pages };
}

/**
 * The lines of some pages that are read aloud. Colours are removed after decoding, since a "^" can be the second byte
 * of a character.
 */
export function listSpokenLines(pages: readonly string[], decode: (line: string) => string): string[] {
    const [, ...lines] = pages
        .flatMap((page) => ['\n', page])
        .join('')
        .split(/\r?\n/);
    return ['   ', ...lines.map((line) => decode(line).replace(COLOR_MARK, '') || '  ')];
}
