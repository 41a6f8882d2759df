import { drawBetween, turnAt } from '../effectMath';
import { SpinningRing } from './SpinningRing';

const SPIN_MS_PER_DEGREE = 8;
const BREATH_MS_PER_RADIAN = 360 * Math.PI;
const SMALLEST_WIDTH = 0.5;
const ALPHA = 0.42;
/** Neighbouring rings are turned against each other, so that a field of them shows no pattern. */
const SLOT_COUNT = 16;

let ringCount = 0;

/** The ring that widens and narrows on a cell of an elemental field. It stays until it is removed. */
export class RingCylinderEffect extends SpinningRing {
    private readonly sizeRandomize = drawBetween(0, 10);
    private readonly ix = ringCount++ % SLOT_COUNT;

    render(gl: WebGL2RenderingContext, tick: number): void {
        const angle = (this.ix / SLOT_COUNT) * 2 * Math.PI + turnAt(tick, SPIN_MS_PER_DEGREE);
        const width = Math.max(Math.sin(tick / BREATH_MS_PER_RADIAN + this.sizeRandomize), SMALLEST_WIDTH);
        this.drawRing(gl, angle, width, ALPHA);
    }
}
