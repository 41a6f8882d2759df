import type { GR2LoadedFile } from '../container/loadGR2Sections';
import { keyOf, type SectionRef } from '../container/pointers';
import { type GR2Options, limitsOf } from '../gr2Limits';
import { readElements, readRoot, readTarget, textOf } from '../objects/followFields';
import { Gr2ParseError } from '../objects/readBudget';
import { type GR2Fields, readObject } from '../objects/readObject';
import { placeText, readTypeTree } from '../objects/readTypeTree';

const MAX_MAPS = 16;
const MAX_TEXTURE_REFS = 8;
/**
 * The most materials that may refer to each other in a chain: far more than any model has, yet safe for the call stack.
 */
const MAX_MAP_DEPTH = 256;

interface MaterialTexture {
    /** The name of the material's texture in the file, or empty. */
    readonly textureFile: string;
    readonly textureSize: readonly [width: number, height: number] | null;
}

export interface GR2Material extends MaterialTexture {
    /** The place in the file's list of materials, or -1 for one that was found only as part of another. */
    readonly index: number;
    readonly name: string;
}

const NO_TEXTURE: MaterialTexture = { textureFile: '', textureSize: null };

export const placeholderMaterial = (index: number): GR2Material => ({
    index,
    name: `Material_${index}`,
    ...NO_TEXTURE,
});

function describeTexture({ FromFileName, Width, Height }: GR2Fields): MaterialTexture {
    const [width, height] = [Width?.value, Height?.value];
    const hasSize = typeof width === 'number' && typeof height === 'number';
    return { textureFile: textOf(FromFileName), textureSize: hasSize ? [width, height] : null };
}

/** Reads all materials of the file, by the key of their place. */
export function extractMaterials(loaded: GR2LoadedFile, options: GR2Options = {}): Map<number, GR2Material> {
    const materials = new Map<number, GR2Material>();
    const list = readRoot(loaded, limitsOf(options).maxMaterials).Materials;
    if (!list?.reference_type || !list.element_refs) return materials;
    const members = readTypeTree(loaded, list.reference_type);
    const chain = new Set<number>();

    function findTexture(fields: GR2Fields): MaterialTexture {
        const texture = readTarget(loaded, fields.Texture, MAX_TEXTURE_REFS);
        if (texture) return describeTexture(texture);
        for (const map of readElements(loaded, fields.Maps, MAX_MAPS)) {
            const target = map.fields.Map?.target;
            const { textureFile, textureSize } = target ? readMaterial(target, -1) : NO_TEXTURE;
            if (textureFile) return { textureFile, textureSize };
        }
        return NO_TEXTURE;
    }

    function readMaterial(ref: SectionRef, index: number): GR2Material {
        const key = keyOf(ref);
        const known = materials.get(key);
        if (known) return known;
        if (members.length === 0 || chain.has(key)) return placeholderMaterial(index);
        if (chain.size >= MAX_MAP_DEPTH) {
            throw new Gr2ParseError(`material maps nest deeper than ${MAX_MAP_DEPTH} ${placeText(ref)}`);
        }
        const fields = readObject(loaded, members, ref, { maxArrayRefs: MAX_MAPS });
        chain.add(key);
        const material = { index, name: textOf(fields.Name) || `Material_${index}`, ...findTexture(fields) };
        chain.delete(key);
        materials.set(key, material);
        return material;
    }

    list.element_refs.forEach(readMaterial);
    return materials;
}
