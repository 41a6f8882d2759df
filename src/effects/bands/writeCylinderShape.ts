import type { CylinderPart } from '../EffectPart';

const RISE = 1;
const OPEN = 2;
const SHRINK_AND_PULSE = 3;
const GROW = 4;
const PULSE = 5;

/** The time that a band takes to rise or to open, unless its life is shorter. */
const RAMP_MS = 1000;

type Shape = Pick<CylinderPart, 'animation' | 'bottomSize' | 'topSize' | 'height'>;

/** Writes the bottom radius, the top radius and the height that a band has at this time of its life. */
export function writeCylinderShape(out: Float32Array, part: Shape, elapsed: number, life: number): void {
    const { animation } = part;
    const progress = Math.min(elapsed / life, 1);
    const ramp = Math.min(elapsed / Math.min(life, RAMP_MS), 1);
    let width = 1;
    if (animation === SHRINK_AND_PULSE) width = 1 - progress;
    else if (animation === GROW) width = progress;
    let height = 1;
    if (animation === RISE) height = ramp;
    else if (animation === SHRINK_AND_PULSE || animation === PULSE) height = 1 - Math.abs(2 * progress - 1);
    out[0] = part.bottomSize * width;
    out[1] = part.topSize * (animation === OPEN ? ramp : width);
    out[2] = part.height * height;
}
