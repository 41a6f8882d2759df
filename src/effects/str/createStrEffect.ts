/*
 * Turns the description of an STR part into a running animation, with an ordered list of files to
 * try.
 */
import { MapPreferences } from '../../preferences/MapPreferences';
import { EFFECT_TEXTURES } from '../drawing/textureStyles';
import type { StrPart } from '../EffectPart';
import { drawVariant } from '../effectMath';
import type { PartInstance } from '../effectTypes';
import { StrAnimationEffect } from './StrAnimationEffect';

/**
 * Keeps the closing slash: 'a/b' gives 'a/', and a name without a slash gives an empty string.
 */
const folderOf = (name: string) => name.slice(0, name.lastIndexOf('/') + 1);

/** Plays the first file that loads: the reduced variant, the part's own file, or a fallback. */
export function createStrEffect(part: StrPart, { position, startTick }: PartInstance): StrAnimationEffect {
    const { file, min, fallback = [], texturePath = '' } = part;
    const vary = drawVariant(part.rand);
    const toSource = (name: string, folder: string) => ({
        filename: `${EFFECT_TEXTURES}${name}.str`,
        texturePath: folder,
    });
    // The reduced file comes first only if the preference is on and the part has one; the full
    // file stays behind it.
    const own = (MapPreferences.mineffect && min ? [min, file] : [file]).map(vary);
    // `own` has at least one name, so `first` is always defined.
    const [first, ...others] = [
        ...own.map((name) => toSource(name, texturePath)),
        ...fallback.map(vary).map((name) => toSource(name, folderOf(name))),
    ];
    return new StrAnimationEffect(first.filename, position, startTick, first.texturePath, others);
}
