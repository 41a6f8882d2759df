import type { GR2LoadedFile } from '../container/loadGR2Sections';
import { type GR2Options, limitsOf } from '../gr2Limits';
import { numberOf, placeOf, readElements, readReferenced, readRoot, textOf } from '../objects/followFields';
import type { GR2Object } from '../objects/readObject';
import { type GR2Transform, readFloats, readTransform } from '../objects/readValues';

export interface GR2Bone {
    readonly index: number;
    readonly name: string;
    /** The parent's index; -1 for a root bone. */
    readonly parentIndex: number;
    /** The bone's transform relative to its parent, at rest. */
    readonly transform: GR2Transform;
    /** A matrix of 16 numbers, or an empty list. */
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

/**
 * The index of a bone's parent. A parent must come before its bone; otherwise the bone counts as a root, so that there
 * are no circles.
 */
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
