import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { sanitizeMarkup } from '../../../renderer/screens/sanitizeMarkup';
import { createMarkup } from '../../../ui/kit/gameText';
import { filterDescriptionByJob } from './filterDescriptionByJob';

/** All codes are found in one pass, since an item's id of six digits looks like a colour. */
const CODES = /(\^nItemID\^\d+|\^[0-9a-fA-F]{6}|\n)/;
const ITEM_PREFIX = '^nItemID^';

/** Creates the elements of a skill's description for a job, with its colours, item names and line breaks. */
export function formatSkillDescription(text: string, job: number | undefined): DocumentFragment {
    let color = '';

    function createRun(run: string): Node | string {
        if (!color || !run) return run;
        const span = document.createElement('span');
        span.style.color = color;
        span.textContent = run;
        return span;
    }

    function readCode(code: string): Node | string {
        if (code === '\n') return document.createElement('br');
        if (code.startsWith(ITEM_PREFIX)) {
            return createRun(getItemInfo(Number(code.slice(ITEM_PREFIX.length))).identifiedDisplayName);
        }
        color = `#${code.slice(1)}`;
        return '';
    }

    function expandCodes(parent: Node): void {
        for (const node of [...parent.childNodes]) {
            if (node instanceof Text) {
                node.replaceWith(...node.data.split(CODES).map((part, at) => (at % 2 ? readCode : createRun)(part)));
                continue;
            }
            const outside = color;
            if (node instanceof Element && node.hasAttribute('color')) color = '';
            expandCodes(node);
            color ||= outside;
        }
    }

    // The text is cleaned again after the filter, which may have cut a tag in two.
    const nodes = createMarkup(filterDescriptionByJob(sanitizeMarkup(text), job));
    expandCodes(nodes);
    return nodes;
}
