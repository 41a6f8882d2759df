import { stripColorCodes } from '../../core/text/formatText';
import { ChatType } from '../../player/chat/lineKinds';
import { createMarkup } from '../../ui/kit/gameText';
import { hasItemTag, messageToHTML } from '../../windows/chat/chatMarkup';

const MAX_LINE_LENGTH = 140;
/** Some thousand characters of unclosed tags make a million elements. */
const MAX_MARKUP_LENGTH = 1000;
const { SELF, PUBLIC, PRIVATE, PARTY, GUILD, ANNOUNCE, ADMIN, CLAN } = ChatType;

/** The first row with a bit of the line's type gives its letter; a line of no row is not repeated. */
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

/** Only the words: no colour codes, no markup, and an item's name in place of its link. */
export function cleanChatText(text: string): string {
    const plain = stripColorCodes(text);
    if (hasItemTag(plain)) return createMarkup(messageToHTML(plain)).textContent ?? '';
    return plain.length > MAX_MARKUP_LENGTH ? plain : (createMarkup(plain).textContent ?? '');
}

/** The words of a chat line, as many as can be taken in at a glance. */
export function toGlance(line: string): string {
    const text = cleanChatText(line).trim();
    return text.length > MAX_LINE_LENGTH ? `${text.slice(0, MAX_LINE_LENGTH - 1)}…` : text;
}

/** What the chat pane shows of a chat line, if anything. */
export function toPaneLine(line: string, type = 0): PaneLine | undefined {
    const kind = KINDS.find(([bits]) => type & bits)?.[1];
    if (kind === undefined) return undefined;
    const text = toGlance(line);
    return text ? { kind, text } : undefined;
}
