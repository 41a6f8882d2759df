import { COLOR_CODE } from './formatText';

export interface TextRun {
    readonly kind: 'text';
    readonly text: string;
    /** "#RRGGBB"; without one the text has the colour of its place. */
    readonly color?: string;
}

export type TextLink =
    | { readonly kind: 'item' | 'navigation'; readonly name: readonly TextRun[]; readonly info: string }
    | { readonly kind: 'chatItem'; readonly tag: string };

export interface GameTextOptions {
    /**
     * "flat", unless given: a code holds up to the next one, and "^000000" is black. "nested": "^000000" ends the
     * innermost colour. "none": the codes are left out.
     */
    readonly colors?: 'flat' | 'nested' | 'none';
    /** "dialog": named item and navigation links. "chat": item links in all their forms. No links unless given. */
    readonly links?: 'dialog' | 'chat';
}

const BLACK = '000000';
const LINKS = {
    // A name ends at the first <INFO>: trying each later one too takes minutes over a packet of unclosed links.
    dialog: /<(ITEMLINK|ITEM)>((?:(?!<INFO>).)*)<INFO>(.*?)<\/INFO><\/\1>|<NAVI>([^<]+)<INFO>([^<]+)<\/INFO><\/NAVI>/gs,
    chat: /<(ITEMLINK|ITEML|ITEM)>.*?<\/\1>/gi,
};

/** Cuts one piece of a text after another into runs; a colour goes on from piece to piece. */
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

/** The parts of a text of the game, in order. */
export function parseGameText(text: string, { colors, links }: GameTextOptions = {}): (TextRun | TextLink)[] {
    const readRuns = createRunReader(colors);
    const parts: (TextRun | TextLink)[] = [];
    let end = 0;
    for (const match of links ? text.matchAll(LINKS[links]) : []) {
        const [tag, itemTag, itemName, itemInfo, placeName, placeInfo] = match;
        parts.push(...readRuns(text.slice(end, match.index)));
        end = match.index + tag.length;
        if (links === 'chat') parts.push({ kind: 'chatItem', tag });
        else if (itemTag) parts.push({ kind: 'item', name: readRuns(itemName), info: itemInfo });
        else parts.push({ kind: 'navigation', name: readRuns(placeName), info: placeInfo });
    }
    return [...parts, ...readRuns(text.slice(end))];
}

/** The text with each item link of the chat replaced, as for a speech bubble. */
export const replaceItemLinks = (text: string, replace: (tag: string) => string): string =>
    text.replace(LINKS.chat, (tag) => replace(tag));
