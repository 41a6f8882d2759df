import type { ReadonlyVec3 } from 'gl-matrix';

/** The bounding box of a model or of one of its nodes. `offset`, `range` and `center` are zero until it is measured. */
export class Box {
    max = [-Infinity, -Infinity, -Infinity];
    min = [Infinity, Infinity, Infinity];
    /** The middle between `min` and `max`. */
    offset = [0, 0, 0];
    /** Half the size of the box. */
    range = [0, 0, 0];
    center = [0, 0, 0];

    /** Whether the box doesn't contain any point yet. */
    isEmpty(): boolean {
        return this.max[0] < this.min[0];
    }

    include(point: ReadonlyVec3): void {
        for (let axis = 0; axis < 3; axis++) {
            this.max[axis] = Math.max(this.max[axis], point[axis]);
            this.min[axis] = Math.min(this.min[axis], point[axis]);
        }
    }

    /** Computes the other fields from `min` and `max`. */
    measure(): void {
        if (this.isEmpty()) return;
        for (let axis = 0; axis < 3; axis++) {
            this.offset[axis] = (this.max[axis] + this.min[axis]) / 2;
            this.range[axis] = (this.max[axis] - this.min[axis]) / 2;
            this.center[axis] = this.min[axis] + this.range[axis];
        }
    }
}
