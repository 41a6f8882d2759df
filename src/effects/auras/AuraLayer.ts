import { DEGREE } from '../effectMath';

const DEGREES_PER_STEP = 3;
const STEP_DISTANCE = 15;
const DEGREES_PER_LAYER = 23;

/** Growth of a layer in each step of its cycle. */
const REACHES = Array.from(
    { length: 360 / DEGREES_PER_STEP },
    (_, step) => STEP_DISTANCE * (0.8 + 0.1 * (Math.sin(step * DEGREES_PER_STEP * DEGREE) + 1)),
);

/** One of an aura's two discs. The first grows while the second shrinks, and after half a cycle they change roles. */
export class AuraLayer {
    /** The size in sprite pixels. */
    width: number;
    height: number;
    /** The rotation in radians. */
    readonly angle: number;
    private readonly initialSize: number;
    private readonly widthRate: number;
    private readonly heightRate: number;
    private direction: number;
    private step = 0;

    constructor(index: number, size: number, distance: number) {
        this.width = this.height = this.initialSize = size + (index + 1) * distance;
        this.angle = index * DEGREES_PER_LAYER * DEGREE;
        this.widthRate = Math.abs(Math.cos(this.angle) + Math.sin(this.angle)) / (size / 2);
        this.heightRate = Math.abs(Math.cos(this.angle) - Math.sin(this.angle)) / (size / 2);
        this.direction = index === 0 ? 1 : -1;
    }

    advance(): void {
        this.step = (this.step + 1) % REACHES.length;
        if (this.step % (REACHES.length / 2) === 0) {
            this.direction = -this.direction;
            // The disc grows and shrinks at different speeds, so its size would slowly drift away.
            if ((this.width - this.initialSize) * this.direction > 0) this.width = this.height = this.initialSize;
        }
        this.width += REACHES[this.step] * this.widthRate * this.direction;
        this.height += REACHES[this.step] * this.heightRate * this.direction;
    }
}
