// Functions that read the value of an object's field, or the objects that it refers to. A missing field, or one of
// another kind, gives an empty result.

import type { GR2LoadedFile } from '../container/loadGR2Sections';
import type { SectionRef } from '../container/pointers';
import { type GR2Field, type GR2Fields, type GR2Object, readObject, readObjectArray } from './readObject';
import { readTypeTree } from './readTypeTree';

export const textOf = (field: GR2Field | undefined) => (typeof field?.value === 'string' ? field.value : '');

export const numberOf = (field: GR2Field | undefined, absent = 0) =>
    typeof field?.value === 'number' ? field.value : absent;

/** The place of a member. A missing member counts as the start of the object's section. */
export const placeOf = ({ ref, fields }: GR2Object, name: string): SectionRef => ({
    section: ref.section,
    offset: fields[name]?.offset ?? 0,
});

export function readRoot(loaded: GR2LoadedFile, maxArrayRefs?: number): GR2Fields {
    const { root_type, root_object } = loaded.file.header;
    return readObject(loaded, readTypeTree(loaded, root_type), root_object, { maxArrayRefs });
}

/** The object that a reference leads to. */
export function readTarget(
    loaded: GR2LoadedFile,
    field: GR2Field | undefined,
    maxArrayRefs?: number,
): GR2Fields | undefined {
    if (!field?.target || !field.reference_type) return undefined;
    return readObject(loaded, readTypeTree(loaded, field.reference_type), field.target, { maxArrayRefs });
}

/** The objects of an array that a reference leads to. */
export const readElements = (
    loaded: GR2LoadedFile,
    field: GR2Field | undefined,
    maxCount: number,
    maxArrayRefs?: number,
) => readObjectArray(loaded, field?.target, field?.count ?? 0, field?.reference_type, { maxCount, maxArrayRefs });

/** The objects that an array of references leads to. */
export function readReferenced(
    loaded: GR2LoadedFile,
    field: GR2Field | undefined,
    maxCount: number,
    maxArrayRefs?: number,
): GR2Object[] {
    if (!field?.reference_type || !field.element_refs) return [];
    const members = readTypeTree(loaded, field.reference_type);
    return field.element_refs
        .slice(0, maxCount)
        .map((ref) => ({ ref, fields: readObject(loaded, members, ref, { maxArrayRefs }) }));
}
