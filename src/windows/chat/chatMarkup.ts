import { parseGameText } from '../../core/text/parseGameText';
import { parseItemLink } from '../../db/lookups/items/itemLinks';

const ESCAPES: Readonly<Record<string, string>> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };

/** Escapes a text for use between tags and in attributes with double quotes. Single quotes stay as they are. */
export const escapeHTML = (text: string): string => text.replace(/[&<>"]/g, (character) => ESCAPES[character]);

const parseMessage = (text: string) => parseGameText(text, { colors: 'none', links: 'chat' });

export const hasItemTag = (text: string): boolean => parseMessage(text).some(({ kind }) => kind === 'chatItem');

/** A tag that cannot be read is shown as it was written. */
function itemTagToHTML(tag: string): string {
    const item = parseItemLink(tag);
    if (!item) return escapeHTML(tag);
    const attributes = `class="item-link" data-item="${escapeHTML(tag)}" style="color:#FFFF63; cursor:pointer;"`;
    return `<span ${attributes}>&lt;${escapeHTML(item.name)}&gt;</span>`;
}

/** Turns a player's message into markup. Colour codes are removed, and only item links become elements. */
export function messageToHTML(text: string): string {
    let markup = '';
    for (const part of parseMessage(text)) {
        if (part.kind === 'text') markup += escapeHTML(part.text);
        else if (part.kind === 'chatItem') markup += itemTagToHTML(part.tag);
    }
    return markup;
}

/** A name that opens a whisper window when it is clicked in the chat box. */
export function nicknameToHTML(name: string): string {
    // A name may contain characters that the chat box would read as a colour code.
    const escaped = escapeHTML(name).replaceAll('^', '&#94;');
    const style = 'cursor:pointer; text-decoration:underline;';
    return `<span class="nickname-link" data-nickname="${escaped}" style="${style}">${escaped}</span>`;
}
