// A book's text has one character for each byte of its file, and is decoded only when it is shown.

const COLOR_FIELD = { start: 1, end: 8 } as const;
const FIRST_LINE_AT = 7;
const LINES_PER_PAGE = 15;
const MAX_PAGE_LENGTH = 460;
const COLOR_MARK = /\^.{6}/g;

interface BookText {
    /** Without its "#". */
    readonly color: string;
    /** Every line of a page stands behind a line feed. */
    readonly pages: string[];
}

/** What a page leaves of its fifteen lines goes to the next one. */
export function readBookText(data: Uint8Array | string): BookText {
    const text = typeof data === 'string' ? data : Array.from(data, (byte) => String.fromCharCode(byte)).join('');
    // The rest of the colour's line is laid as an empty one.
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

/** What is read aloud of some pages. Colours go after decoding: a caret can be the second byte of a character. */
export function listSpokenLines(pages: readonly string[], decode: (line: string) => string): string[] {
    const [, ...lines] = pages
        .flatMap((page) => ['\n', page])
        .join('')
        .split(/\r?\n/);
    return ['   ', ...lines.map((line) => decode(line).replace(COLOR_MARK, '') || '  ')];
}
