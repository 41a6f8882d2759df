import type { ElementName } from './elements';
import { ELEMENT_WORDS, IDLE_WORDS, SHAPE_WORDS } from './lookWords';
import type { ShapeName } from './shapes';

/** The element and the shape that an effect's name tells. */
export interface Meaning {
    element?: ElementName;
    shape?: ShapeName;
}

/**
 * Creates a function that lists what the words of a name mean. Names have their words run together: the longest that
 * fits counts, so that no "agi" is seen in "magic".
 */
function createReader<Value extends string>(
    lists: Readonly<Partial<Record<Value, string>>>,
): (name: string) => Value[] {
    const meanings = new Map<string, Value | undefined>();
    const learn = (words: string, meaning?: Value) => {
        for (const word of words.split(/\s+/).filter(Boolean)) meanings.set(word, meaning);
    };
    learn(IDLE_WORDS);
    for (const meaning of Object.keys(lists) as Value[]) learn(lists[meaning] ?? '', meaning);
    const anyWord = new RegExp([...meanings.keys()].sort((a, b) => b.length - a.length).join('|'), 'g');
    return (name) => (name.match(anyWord) ?? []).flatMap((word) => meanings.get(word) ?? []);
}

// Elements and shapes are read apart: "fallingstar" is a shape, and its end still tells the element.
const readElements = createReader(ELEMENT_WORDS);
const readShapes = createReader(SHAPE_WORDS);

/** The first word that tells an element counts, and the last that tells a shape: "fire ball", "storm kick". */
export function readName(name: string): Meaning {
    const lower = name.toLowerCase();
    return { element: readElements(lower)[0], shape: readShapes(lower).at(-1) };
}
