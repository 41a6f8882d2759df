import { clamp, DEGREE, drawBetween } from '../effectMath';

const DRIFT = 0.15;
/**
 * Above this height, a spark fades: for each unit of height, `FADE_RATE` is subtracted from its alpha of at most 255.
 */
const FADE_HEIGHT = 20;
const FADE_RATE = 30;
const FULL_ALPHA = 250;

/** Motion of a spark, in its own units and for each step. */
interface SparkMotion {
    readonly riseSpeed: number;
    /** Greatest depth under the ground at which a spark starts. */
    readonly seedRange: number;
    /** The height at which a spark starts again from below. */
    readonly top: number;
}

const drawAngle = () => drawBetween(0, 360);

/** An angle that turns to one random target after another. */
class Phase {
    degrees = drawAngle();
    private target = drawAngle();

    reset(): void {
        this.degrees = drawAngle();
        this.target = drawAngle();
    }

    advance(steps: number): void {
        const turn = ((this.target - this.degrees + 540) % 360) - 180;
        const stride = drawBetween(2, 3) * steps;
        if (Math.abs(turn) > stride) {
            this.degrees = (this.degrees + Math.sign(turn) * stride + 360) % 360;
        } else {
            this.degrees = this.target;
            this.target = drawAngle();
        }
    }
}

/** A spark that waits under the ground, rises while it drifts sideways, fades, and starts again. */
export class LightSpark {
    x = 0;
    y = 0;
    /** Height over the ground; negative while the spark waits. */
    height: number;
    private readonly motion: SparkMotion;
    private readonly signs: readonly number[];
    private readonly phaseX = new Phase();
    private readonly phaseY = new Phase();

    /** `signs` gives the direction of the spark's drift along each of the map's two axes: 1 or -1. */
    constructor(motion: SparkMotion, signs: readonly number[]) {
        this.motion = motion;
        this.signs = signs;
        this.height = -drawBetween(0, motion.seedRange);
    }

    get alpha(): number {
        if (this.height < 0) return 0;
        return clamp(FULL_ALPHA - FADE_RATE * (this.height - FADE_HEIGHT), 0, FULL_ALPHA) / 255;
    }

    /** Moves the spark on by a number of steps, which may be a fraction. */
    advance(steps: number): void {
        const { motion, signs, phaseX, phaseY } = this;
        phaseX.advance(steps);
        phaseY.advance(steps);
        if (this.height > 0) {
            this.x += signs[0] * DRIFT * Math.sin(phaseX.degrees * DEGREE) * steps;
            this.y += signs[1] * DRIFT * Math.sin(phaseY.degrees * DEGREE) * steps;
        }
        this.height += motion.riseSpeed * steps;
        if (this.height <= motion.top) return;
        this.x = this.y = 0;
        this.height = -drawBetween(0, motion.seedRange);
        phaseX.reset();
        phaseY.reset();
    }
}
