import { stripColorCodes } from '../../core/text/formatText';
import { ChatType } from '../../player/chat/lineKinds';
import { createMarkup } from '../../ui/kit/gameText';
import { hasItemTag, messageToHTML } from '../../windows/chat/chatMarkup';

const MAX_LINE_LENGTH = 140;
/** Longer texts are not parsed as markup: a few thousand characters of unclosed tags would make a million elements. */
const MAX_MARKUP_LENGTH = 1000;
const { SELF, PUBLIC, PRIVATE, PARTY, GUILD, ANNOUNCE, ADMIN, CLAN } = ChatType;

/**
 * The CSS class for each kind of line. The first row that shares a bit with the line's type counts; other lines aren't
 * shown.
 */
const KINDS = [
    [PRIVATE, 'w'],
    [PARTY, 'p'],
    [GUILD, 'g'],
    [ANNOUNCE | ADMIN, 'a'],
    [SELF | PUBLIC | CLAN, ''],
] as const;

interface PaneLine {
    readonly text: string;
    readonly kind: (typeof KINDS)[number][1];
}

/**
 * Returns a chat line as plain text, without colour codes. A link to an item becomes the item's name. Only a line that
 * is markup loses its tags: in any other, "<" is something that a player has typed.
 */
export function cleanChatText(text: string, isMarkup = false): string {
    const plain = stripColorCodes(text);
    if (hasItemTag(plain)) return createMarkup(messageToHTML(plain)).textContent ?? '';
    return isMarkup && plain.length <= MAX_MARKUP_LENGTH ? (createMarkup(plain).textContent ?? '') : plain;
}

/** Returns a chat line as plain text, cut to a length that is read at a glance. */
export function toGlance(line: string, isMarkup = false): string {
    const text = cleanChatText(line, isMarkup).trim();
    return text.length > MAX_LINE_LENGTH ? `${text.slice(0, MAX_LINE_LENGTH - 1)}…` : text;
}

/** Prepares a chat line for the chat pane. Undefined when the pane doesn't show lines of this type. */
export function toPaneLine(line: string, type = 0, isMarkup = false): PaneLine | undefined {
    const kind = KINDS.find(([bits]) => type & bits)?.[1];
    if (kind === undefined) return undefined;
    const text = toGlance(line, isMarkup);
    return text ? { kind, text } : undefined;
}
