import { mat4 } from 'gl-matrix';
import { type GR2Rig, poseAt } from '../../Loaders/gr2/animation/poseAt';
import { PALETTE_BONES } from './GR2ModelRenderer.glsl';

const STEPS_PER_SECOND = 40;
/**
 * The factor that makes one key of a time step and a slot. It is larger than the number of slots, the rest pose
 * included.
 */
const KEYS_PER_STEP = 8;
const MATRIX_FLOATS = 16;

interface CachedPose {
    readonly bones: Float32Array;
    isUsed: boolean;
}

function buildBones(rig: GR2Rig, slot: number, time: number): Float32Array {
    const matrices = poseAt(rig, slot, time).skinningMatrices.slice(0, PALETTE_BONES);
    // Vertices that name no bone are bound to the first.
    if (matrices.length === 0) matrices.push(mat4.create());
    const bones = new Float32Array(matrices.length * MATRIX_FLOATS);
    for (const [index, matrix] of matrices.entries()) bones.set(matrix, index * MATRIX_FLOATS);
    return bones;
}

function dropIfUnused(pose: CachedPose, key: number, poses: Map<number, CachedPose>): void {
    if (!pose.isUsed) poses.delete(key);
    pose.isUsed = false;
}

/** The bone matrices of one model. Instances that show the same moment of an animation share them. */
export class PoseCache {
    private readonly poses = new Map<number, CachedPose>();

    /** The time is in seconds; the slot -1 is the rest pose. */
    get(rig: GR2Rig, slot: number, time: number): Float32Array {
        const key = slot < 0 ? 0 : Math.round(time * STEPS_PER_SECOND) * KEYS_PER_STEP + slot + 1;
        let pose = this.poses.get(key);
        if (!pose) {
            pose = { bones: buildBones(rig, slot, time), isUsed: true };
            this.poses.set(key, pose);
        }
        pose.isUsed = true;
        return pose.bones;
    }

    /** Drops all poses that were not used in this frame. */
    endFrame(): void {
        this.poses.forEach(dropIfUnused);
    }

    clear(): void {
        this.poses.clear();
    }
}
