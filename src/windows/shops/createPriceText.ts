import { groupThousands } from '../../core/text/formatText';
import { createElement } from '../../ui/kit/createElement';

/** By the number of digits, from one: a zero too many shows at a glance. */
const COLORS: readonly (readonly [text: string, shadow?: string])[] = [
    ['#000000', '#00ffff'],
    ['#0000ff', '#ce00ce'],
    ['#0000ff', '#00ffff'],
    ['#ff0000', '#ffff00'],
    ['#ff18ff'],
    ['#0000ff'],
    ['#000000', '#00ff00'],
    ['#ff0000'],
    ['#000000', '#cece63'],
    ['#ff0000', '#ff007b'],
];

/** A price of a player's shop, in its colours. */
export function createPriceText(price: number): HTMLElement {
    const [color, shadow] = COLORS[Math.min(String(Math.abs(price)).length, COLORS.length) - 1];
    const text = createElement('span', '', groupThousands(price));
    Object.assign(text.style, { color, textShadow: shadow ? `1px 0 ${shadow}` : '' });
    return text;
}
