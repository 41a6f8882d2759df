import { createGameText, createMarkup } from '../../../ui/kit/gameText';

const STYLE_TAG = /<(font|i|b)[\s>]/i;

/** Formats colours and links. Everything else that looks like markup stays text. */
export const formatName = (text: string): DocumentFragment =>
    createGameText(text, { colors: 'nested', links: 'dialog' });

/** Formats a text of the quest table, which may also use `font`, `i` and `b`. */
export function formatQuestText(text: string): DocumentFragment {
    const nodes = formatName(text);
    const walker = document.createTreeWalker(nodes, NodeFilter.SHOW_TEXT);
    const styled: Text[] = [];
    for (let node = walker.nextNode(); node; node = walker.nextNode()) {
        if (node instanceof Text && STYLE_TAG.test(node.data)) styled.push(node);
    }
    for (const node of styled) node.replaceWith(createMarkup(node.data));
    return nodes;
}
