import { groupThousands } from '../../core/text/formatText';
import { createElement } from '../../ui/kit/createElement';

/** The colours by the number of digits, beginning with one digit. The player then notices a zero too many at once. */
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

/** Creates the text of a price in a player's shop. Its colour depends on the price. */
export function createPriceText(price: number): HTMLElement {
    const [color, shadow] = COLORS[Math.min(String(Math.abs(price)).length, COLORS.length) - 1];
    const text = createElement('span', '', groupThousands(price));
    Object.assign(text.style, { color, textShadow: shadow ? `1px 0 ${shadow}` : '' });
    return text;
}
