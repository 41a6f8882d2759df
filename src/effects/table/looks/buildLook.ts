import type { EffectPart } from '../../EffectPart';
import type { Look } from './chooseLook';
import { ELEMENTS } from './elements';
import { SHAPES } from './shapes';

/** Parts that were already built, shared by all effects with the same look. */
const built = new Map<string, readonly EffectPart[]>();

/** Builds the parts of a look. Effects that are only heard have none. */
export function buildLook(look: Look | undefined): readonly EffectPart[] {
    if (!look) return [];
    const name = `${look.element} ${look.shape}`;
    const parts = built.get(name) ?? SHAPES[look.shape](ELEMENTS[look.element]);
    built.set(name, parts);
    return parts;
}
