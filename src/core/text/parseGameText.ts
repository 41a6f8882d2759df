import { lowerAscii } from '../bytes/lowerAscii';
import { COLOR_CODE } from './formatText';

export interface TextRun {
    readonly kind: 'text';
    readonly text: string;
    /** The colour as "#RRGGBB". Without it, the text has the colour of the element that shows it. */
    readonly color?: string;
}

export type TextLink =
    | { readonly kind: 'item' | 'navigation'; readonly name: readonly TextRun[]; readonly info: string }
    | { readonly kind: 'chatItem'; readonly tag: string };

export interface GameTextOptions {
    /**
     * How colour codes work. "flat" (the default): a colour holds up to the next code, and "^000000" is black.
     * "nested": "^000000" ends the innermost colour. "none": the codes are removed.
     */
    readonly colors?: 'flat' | 'nested' | 'none';
    /**
     * Which links to find. "dialog": named links to items and places. "chat": item links in all their forms. By default
     * none.
     */
    readonly links?: 'dialog' | 'chat';
}

const BLACK = '000000';
const INFO = '<INFO>';
/** A text without tags. */
const PLAIN = /^[^<]+$/;

/** The position of a link in its text. A named link also has its parts. */
interface FoundLink {
    readonly start: number;
    readonly end: number;
    readonly kind: 'item' | 'navigation' | 'chatItem';
    readonly name: string;
    readonly info: string;
}

/**
 * Finds the next place of a piece of text, for a search from left to right. If it isn't found, that is remembered:
 * searching again for each of a thousand unclosed links would block the page.
 */
function createFinder(text: string): (piece: string, from: number) => number {
    const places = new Map<string, number>();
    return (piece, from) => {
        let place = places.get(piece);
        if (place === undefined || (place >= 0 && place < from)) place = text.indexOf(piece, from);
        places.set(piece, place);
        return place;
    };
}

/** The links of dialogs and quests, such as "<ITEM>Apple<INFO>512</INFO></ITEM>". */
export function findNamedLinks(text: string): FoundLink[] {
    const find = createFinder(text);
    const links: FoundLink[] = [];
    for (const { 0: opening, 1: tag, index: start } of text.matchAll(/<(ITEMLINK|ITEM|NAVI)>/g)) {
        const nameAt = start + opening.length;
        const nameEnd = start < (links.at(-1)?.end ?? 0) ? -1 : find(INFO, nameAt);
        const closing = `</INFO></${tag}>`;
        const infoEnd = nameEnd < 0 ? -1 : find(closing, nameEnd + INFO.length);
        if (infoEnd < 0) continue;
        const [name, info] = [text.slice(nameAt, nameEnd), text.slice(nameEnd + INFO.length, infoEnd)];
        const isNavigation = tag === 'NAVI';
        if (isNavigation && !(PLAIN.test(name) && PLAIN.test(info))) continue;
        links.push({ start, end: infoEnd + closing.length, kind: isNavigation ? 'navigation' : 'item', name, info });
    }
    return links;
}

/** Finds the item links of the chat, in every form that clients have written. */
function findChatLinks(text: string): FoundLink[] {
    const lowered = lowerAscii(text);
    const find = createFinder(lowered);
    const links: FoundLink[] = [];
    for (const { 0: opening, 1: tag, index: start } of lowered.matchAll(/<(itemlink|iteml|item)>/g)) {
        const closingAt = start < (links.at(-1)?.end ?? 0) ? -1 : find(`</${tag}>`, start);
        if (closingAt < 0) continue;
        links.push({ start, end: closingAt + opening.length + 1, kind: 'chatItem', name: '', info: '' });
    }
    return links;
}

const FINDERS = { dialog: findNamedLinks, chat: findChatLinks };

/**
 * Returns a function that takes a text piece by piece and cuts each into runs of one colour. A colour continues in the
 * next piece.
 */
function createRunReader(colors: GameTextOptions['colors']): (piece: string) => TextRun[] {
    const open: string[] = [];
    return (piece) => {
        const runs: TextRun[] = [];
        piece.split(COLOR_CODE).forEach((text, index) => {
            const isCode = index % 2 === 1;
            if (!isCode && text) runs.push({ kind: 'text', text, color: open.at(-1) });
            if (!isCode || colors === 'none') return;
            if (colors === 'nested' && text === BLACK) open.pop();
            else open.push(`#${text}`);
        });
        return runs;
    };
}

/** Splits a text of the game into its runs and links, in order. */
export function parseGameText(text: string, { colors, links }: GameTextOptions = {}): (TextRun | TextLink)[] {
    const readRuns = createRunReader(colors);
    const parts: (TextRun | TextLink)[] = [];
    let end = 0;
    for (const link of links ? FINDERS[links](text) : []) {
        const { kind, name, info } = link;
        parts.push(...readRuns(text.slice(end, link.start)));
        end = link.end;
        if (kind === 'chatItem') parts.push({ kind, tag: text.slice(link.start, end) });
        else parts.push({ kind, name: readRuns(name), info });
    }
    return [...parts, ...readRuns(text.slice(end))];
}

/** Replaces each item link of a chat text, as for a speech bubble. */
export function replaceItemLinks(text: string, replace: (tag: string) => string): string {
    let replaced = '';
    let end = 0;
    for (const link of findChatLinks(text)) {
        replaced += text.slice(end, link.start) + replace(text.slice(link.start, link.end));
        end = link.end;
    }
    return replaced + text.slice(end);
}
