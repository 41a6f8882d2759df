import { type GameTextOptions, parseGameText, type TextLink, type TextRun } from '../../core/text/parseGameText';
import { getItemNameFromLink } from '../../db/lookups/items/itemLinks';
import { sanitizeMarkup } from '../../renderer/screens/sanitizeMarkup';

const CHAT_LINK_COLOR = '#FFFF63';

function createRun({ text, color }: TextRun): Node {
    if (!color) return document.createTextNode(text);
    const span = document.createElement('span');
    span.style.color = color;
    span.textContent = text;
    return span;
}

function createLink(link: TextLink): HTMLElement {
    const element = document.createElement('span');
    element.className = link.kind === 'navigation' ? 'navi-link' : 'item-link';
    element.dataset.noDrag = '';
    if (link.kind === 'chatItem') {
        element.dataset.item = link.tag;
        element.style.color = CHAT_LINK_COLOR;
        element.textContent = `<${getItemNameFromLink(link.tag) ?? 'Unknown Item'}>`;
    } else {
        element.dataset.info = link.info;
        element.append(...link.name.map(createRun));
    }
    return element;
}

/** Creates the nodes of a text with colour codes and links. Anything else that looks like markup stays text. */
export function createGameText(text: string, options?: GameTextOptions): DocumentFragment {
    const nodes = document.createDocumentFragment();
    for (const part of parseGameText(text, options)) {
        nodes.append(part.kind === 'text' ? createRun(part) : createLink(part));
    }
    return nodes;
}

/**
 * Creates the nodes of a text with `font`, `i` and `b`, such as an item's name. Of other elements, only the text is
 * kept.
 */
export function createMarkup(markup: string): DocumentFragment {
    const template = document.createElement('template');
    if (/[<&]/.test(markup)) template.innerHTML = sanitizeMarkup(markup);
    else template.content.append(markup);
    return template.content;
}

interface GameLinkListeners {
    /** Called for an item link in a dialog or a quest, if its id is above 0. */
    item?(itemId: number): void;
    navigation?(info: string, name: string): void;
    /** Called for an item link in the chat, with its tag, which `parseItemLink` reads. */
    chatItem?(tag: string): void;
}

/** Listens for clicks on links inside a container, including later ones. */
export function onGameLink(container: HTMLElement, listeners: GameLinkListeners): void {
    container.addEventListener('click', ({ target }) => {
        const link = (target as Element).closest<HTMLElement>('.item-link, .navi-link');
        if (!link) return;
        const { item, info = '' } = link.dataset;
        const itemId = Number.parseInt(info, 10);
        if (item !== undefined) listeners.chatItem?.(item);
        else if (link.classList.contains('navi-link')) listeners.navigation?.(info, link.textContent);
        else if (itemId > 0) listeners.item?.(itemId);
    });
}
