import type { EffectPart } from '../../EffectPart';
import type { Look } from './chooseLook';
import { ELEMENTS } from './elements';
import { SHAPES } from './shapes';

/** Many effects look alike, and share their parts. */
const built = new Map<string, readonly EffectPart[]>();

/** The parts of a look; none for what is only heard. */
export function buildLook(look: Look | undefined): readonly EffectPart[] {
    if (!look) return [];
    const name = `${look.element} ${look.shape}`;
    const parts = built.get(name) ?? SHAPES[look.shape](ELEMENTS[look.element]);
    built.set(name, parts);
    return parts;
}
