import { createGameText, createMarkup } from '../../../ui/kit/gameText';

const STYLE_TAG = /<(font|i|b)[\s>]/i;

/** Colours and links; whatever else looks like markup stays text. */
export const formatName = (text: string): DocumentFragment =>
    createGameText(text, { colors: 'nested', links: 'dialog' });

/** The quest table's own texts may also hold `font`, `i` and `b`. */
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
