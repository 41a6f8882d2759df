import type { FoundAnimation, FoundEffect } from '../../core/files/nameSearch';
import type { EffectPart, StrPart } from '../EffectPart';
import { nameEffect } from './looks/chooseLook';

const createAnimation = ({ isFloor, isAttached, ...animation }: FoundAnimation): StrPart => ({
    type: 'STR',
    ...animation,
    ...(isFloor && { renderBeforeEntities: true }),
    ...(isAttached && { attachedEntity: true }),
});

/** Creates the effect table's entry for an effect whose files were found by their names. */
export function createFoundParts({ key, animations = [], sprite, sound }: FoundEffect): EffectPart[] {
    const parts: EffectPart[] = animations.map(createAnimation);
    // The sprite of a hit stays where the hit landed.
    if (sprite)
        parts.push({ type: 'SPR', file: sprite, ...(!nameEffect(key).endsWith('hit') && { attachedEntity: true }) });
    if (sound) parts.push({ wav: sound });
    return parts;
}
