/*
 * Reads the file's models and turns their pointers to skeletons and meshes into list positions. A
 * lookup from place to position is built once for each of the two lists, and the pointers of all
 * models and their mesh bindings are then resolved through it.
 */
import type { GR2LoadedFile } from '../container/loadGR2Sections';
import { keyOf } from '../container/pointers';
import { type GR2Options, limitsOf } from '../gr2Limits';
import { placeOf, readElements, readReferenced, readRoot, textOf } from '../objects/followFields';
import type { GR2Field } from '../objects/readObject';
import { type GR2Transform, readTransform } from '../objects/readValues';

/** A model. Its numbers are positions in the file's own lists, where meshes without vertices count too; -1 for none. */
export interface GR2Model {
    readonly name: string;
    readonly skeletonIdx: number;
    readonly initialPlacement: GR2Transform;
    readonly meshBindings: readonly { readonly meshIdx: number }[];
}

function createFinder(list: GR2Field | undefined) {
    // A missing list gives an empty map, so searches in it end with -1. If a place is listed
    // twice, its last position counts.
    const positions = new Map(list?.element_refs?.map((ref, position) => [keyOf(ref), position]));
    // Position 0 is a valid result, which || would turn into -1.
    return (field: GR2Field | undefined) => (field?.target && positions.get(keyOf(field.target))) ?? -1;
}

export function extractModels(loaded: GR2LoadedFile, options: GR2Options = {}): GR2Model[] {
    const { maxModels, maxBindings } = limitsOf(options);
    const root = readRoot(loaded);
    const findSkeleton = createFinder(root.Skeletons);
    const findMesh = createFinder(root.Meshes);
    return readReferenced(loaded, root.Models, maxModels).map((model, index) => ({
        name: textOf(model.fields.Name) || `Model_${index}`,
        skeletonIdx: findSkeleton(model.fields.Skeleton),
        initialPlacement: readTransform(loaded, placeOf(model, 'InitialPlacement')),
        meshBindings: readElements(loaded, model.fields.MeshBindings, maxBindings).map(({ fields }) => ({
            meshIdx: findMesh(fields.Mesh),
        })),
    }));
}
