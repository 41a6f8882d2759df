import type { GR2LoadedFile } from '../container/loadGR2Sections';
import { type GR2Options, limitsOf } from '../gr2Limits';
import { numberOf, placeOf, readElements, readReferenced, readRoot, textOf } from '../objects/followFields';
import type { GR2Object } from '../objects/readObject';
import { type GR2Transform, readFloats, readTransform } from '../objects/readValues';

export interface GR2Bone {
    readonly index: number;
    readonly name: string;
    /** -1 for a root. */
    readonly parentIndex: number;
    /** At rest, against its parent. */
    readonly transform: GR2Transform;
    /** 16 numbers, or none. */
    readonly inverseWorldTransform: readonly number[];
}

export interface GR2Skeleton {
    readonly name: string;
    readonly bones: readonly GR2Bone[];
    readonly lodType: number;
}

const readBone = (loaded: GR2LoadedFile, bone: GR2Object, index: number): GR2Bone => ({
    index,
    name: textOf(bone.fields.Name) || `Bone_${index}`,
    parentIndex: numberOf(bone.fields.ParentIndex, -1),
    transform: readTransform(loaded, placeOf(bone, 'Transform')),
    inverseWorldTransform: readFloats(loaded, placeOf(bone, 'InverseWorldTransform'), 16),
});

/** A bone comes after its parent; one that names any other is a root, so that no chain of parents is a ring. */
export const parentOf = (bones: readonly GR2Bone[], index: number): number => {
    const { parentIndex } = bones[index];
    return Number.isInteger(parentIndex) && parentIndex >= 0 && parentIndex < index ? parentIndex : -1;
};

export function extractSkeletons(loaded: GR2LoadedFile, options: GR2Options = {}): GR2Skeleton[] {
    const { maxSkeletons, maxBones } = limitsOf(options);
    const skeletons = readReferenced(loaded, readRoot(loaded, maxSkeletons).Skeletons, maxSkeletons, maxBones);
    return skeletons.map(({ fields }, index) => ({
        name: textOf(fields.Name) || `Skeleton_${index}`,
        bones: readElements(loaded, fields.Bones, maxBones).map((bone, i) => readBone(loaded, bone, i)),
        lodType: numberOf(fields.LODType),
    }));
}
