import type { ElementName } from './elements';
import { ELEMENT_WORDS, IDLE_WORDS, SHAPE_WORDS } from './lookWords';
import type { ShapeName } from './shapes';

/** The element and the shape that an effect's name tells. */
export interface Meaning {
    element?: ElementName;
    shape?: ShapeName;
}

const MEANINGS = new Map<string, Meaning>();

function learn(words: string, meaning: Meaning): void {
    for (const word of words.split(/\s+/).filter(Boolean)) MEANINGS.set(word, { ...MEANINGS.get(word), ...meaning });
}

learn(IDLE_WORDS, {});
for (const [element, words] of Object.entries(ELEMENT_WORDS)) learn(words, { element: element as ElementName });
for (const [shape, words] of Object.entries(SHAPE_WORDS)) learn(words, { shape: shape as ShapeName });

/** Names have their words run together: the longest that fits counts, so that no "agi" is seen in "magic". */
const WORD = new RegExp([...MEANINGS.keys()].sort((a, b) => b.length - a.length).join('|'), 'g');

/** The first word that tells an element counts, and the last that tells a shape: "fire ball", "storm kick". */
export function readName(name: string): Meaning {
    const meanings = (name.toLowerCase().match(WORD) ?? []).map((word) => MEANINGS.get(word) ?? {});
    return {
        element: meanings.find(({ element }) => element)?.element,
        shape: meanings.findLast(({ shape }) => shape)?.shape,
    };
}
