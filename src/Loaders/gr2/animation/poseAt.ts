import { mat4, type ReadonlyQuat, type ReadonlyVec3 } from 'gl-matrix';
import { type GR2Skeleton, parentOf } from '../model/extractSkeletons';
import { type GR2Transform, IDENTITY_TRANSFORM } from '../objects/readValues';
import type { GR2Animation, GR2TransformTrack } from './readAnimations';
import { sampleCurve } from './sampleCurve';

const ALL_PARTS = 7;

export interface GR2Rig {
    readonly skeletons: readonly GR2Skeleton[];
    readonly animations: readonly (GR2Animation | undefined)[];
}

/** The pose of a skeleton; each list is in the order of the bones. */
interface GR2Pose {
    readonly localTransforms: readonly GR2Transform[];
    readonly worldMatrices: readonly mat4[];
    /** For each bone, the transform from the bind pose to this pose. */
    readonly skinningMatrices: readonly mat4[];
}

function sampleTrack(track: GR2TransformTrack, time: number): GR2Transform {
    const position = sampleCurve(track.positionCurve, time);
    const orientation = sampleCurve(track.orientationCurve, time);
    const scale = sampleCurve(track.scaleShearCurve, time);
    const scaleShear = scale?.length === 3 ? [scale[0], 0, 0, 0, scale[1], 0, 0, 0, scale[2]] : scale;
    return {
        flags: ALL_PARTS,
        position: position?.length === 3 ? position : IDENTITY_TRANSFORM.position,
        orientation: orientation?.length === 4 ? orientation : IDENTITY_TRANSFORM.orientation,
        scaleShear: scaleShear?.length === 9 ? scaleShear : IDENTITY_TRANSFORM.scaleShear,
    };
}

const shear = mat4.create();

/**
 * The matrix translation × rotation × scale-shear. The scale-shear is given by rows, and the quaternion isn't
 * normalised.
 */
export function composeTransform({ position, orientation, scaleShear: s }: GR2Transform): mat4 {
    const matrix = mat4.fromRotationTranslation(mat4.create(), orientation as ReadonlyQuat, position as ReadonlyVec3);
    mat4.set(shear, s[0], s[3], s[6], 0, s[1], s[4], s[7], 0, s[2], s[5], s[8], 0, 0, 0, 0, 1);
    return mat4.multiply(matrix, matrix, shear);
}

/** The pose of the first skeleton at a time in seconds. If there is no such animation, it is the pose at rest. */
export function poseAt(parsed: GR2Rig, animationIndex: number, time: number): GR2Pose {
    const bones = parsed.skeletons.at(0)?.bones;
    if (!bones) throw new Error('poseAt: parsed.skeletons[0] is missing');
    const tracks = new Map<string, GR2TransformTrack>();
    for (const group of parsed.animations[animationIndex]?.trackGroups ?? []) {
        for (const track of group.transformTracks) tracks.set(track.name, track);
    }
    const localTransforms = bones.map(({ name, transform }) => {
        const track = tracks.get(name);
        return track ? sampleTrack(track, time) : transform;
    });
    const worldMatrices = localTransforms.map(composeTransform);
    for (const [index, matrix] of worldMatrices.entries()) {
        const parent = parentOf(bones, index);
        if (parent >= 0) mat4.multiply(matrix, worldMatrices[parent], matrix);
    }
    const skinningMatrices = bones.map(({ inverseWorldTransform: inverse }, index) => {
        const matrix = mat4.clone(worldMatrices[index]);
        return inverse.length === 16 ? mat4.multiply(matrix, matrix, inverse as mat4) : matrix;
    });
    return { localTransforms, worldMatrices, skinningMatrices };
}
