/*
 * Turns the file's mesh entries into plain objects with vertices, indices, bone names, materials
 * and triangle groups. The materials are read once for the whole file and then looked up by place,
 * so meshes that bind the same material share one object. For each mesh the bone bindings come
 * first, because readVertices takes their number; a mesh without vertices is dropped before its
 * topology is read.
 */
import type { GR2LoadedFile } from '../container/loadGR2Sections';
import { keyOf } from '../container/pointers';
import { type GR2Options, limitsOf } from '../gr2Limits';
import { numberOf, readElements, readReferenced, readRoot, readTarget, textOf } from '../objects/followFields';
import type { GR2Fields } from '../objects/readObject';
import { readNumbers } from '../objects/readValues';
import { extractMaterials, type GR2Material, placeholderMaterial } from './extractMaterials';
import { type GR2Vertices, readVertices } from './readVertices';

const MAX_TRIANGLE_GROUPS = 4096;

export interface BoneBinding {
    readonly index: number;
    readonly name: string;
}

export interface TriangleGroup {
    readonly materialIndex: number;
    readonly triFirst: number;
    readonly triCount: number;
}

export interface GR2Mesh extends GR2Vertices {
    readonly name: string;
    readonly indexCount: number;
    readonly indices: readonly number[];
    readonly boneBindings: readonly BoneBinding[];
    readonly materials: readonly GR2Material[];
    readonly triangleGroups: readonly TriangleGroup[];
}

function readIndices(loaded: GR2LoadedFile, { Indices16, Indices }: GR2Fields): number[] {
    // Indices16 is used if it has entries, otherwise Indices. The choice also decides whether the
    // numbers are read as 16 or 32 bits.
    const field = Indices16?.count ? Indices16 : Indices;
    if (!field?.target || !field.count) return [];
    return readNumbers(loaded, field.target, field.count, field === Indices16 ? 'uint16' : 'uint32');
}

const toTriangleGroup = ({ MaterialIndex, TriFirst, TriCount }: GR2Fields): TriangleGroup => ({
    materialIndex: numberOf(MaterialIndex),
    triFirst: numberOf(TriFirst),
    triCount: numberOf(TriCount),
});

/** Reads the meshes that have vertices. */
export function extractMeshes(loaded: GR2LoadedFile, options: GR2Options = {}): GR2Mesh[] {
    const { maxMeshes, maxBones } = limitsOf(options);
    const materials = extractMaterials(loaded, options);
    // An empty list drops the mesh, but its position still counts: if the first mesh has no
    // vertices, an unnamed second one is called Mesh_1.
    return readReferenced(loaded, readRoot(loaded, maxMeshes).Meshes, maxMeshes).flatMap(({ fields }, position) => {
        const boneBindings = readElements(loaded, fields.BoneBindings, maxBones).map((binding, index) => ({
            index,
            name: textOf(binding.fields.BoneName) || `Bone_${index}`,
        }));
        const vertices = readVertices(
            loaded,
            readTarget(loaded, fields.PrimaryVertexData)?.Vertices,
            boneBindings.length,
        );
        if (!vertices) return [];
        // Without a topology the mesh keeps its vertices and gets no indices.
        const topology = readTarget(loaded, fields.PrimaryTopology) ?? {};
        const indices = readIndices(loaded, topology);
        return {
            name: textOf(fields.Name) || `Mesh_${position}`,
            ...vertices,
            indexCount: indices.length,
            indices,
            boneBindings,
            materials: readElements(loaded, fields.MaterialBindings, maxBones).map((binding, index) => {
                const target = binding.fields.Material?.target;
                // A binding keeps its place in the list even if its material isn't found. The
                // placeholder then takes the binding's index within this mesh, not a position in
                // the file's list of materials.
                return (target && materials.get(keyOf(target))) ?? placeholderMaterial(index);
            }),
            triangleGroups: readElements(loaded, topology.Groups, MAX_TRIANGLE_GROUPS).map((group) =>
                toTriangleGroup(group.fields),
            ),
        };
    });
}
