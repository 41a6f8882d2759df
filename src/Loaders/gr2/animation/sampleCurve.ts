import type { GR2Curve } from './readCurve';

const MIN_KNOT_DISTANCE = 1e-12;
const QUATERNION = 4;

const clampIndex = (index: number, count: number) => Math.max(Math.min(index, count - 1), 0);

/**
 * The weights of the control points around a time, in order; the last weight is for the control point at knot `next`.
 */
function findWeights({ knots, degree }: GR2Curve, next: number, time: number): number[] {
    const progress = (from: number, to: number) => {
        const start = knots[clampIndex(next + from, knots.length)];
        const span = knots[clampIndex(next + to, knots.length)] - start;
        return Math.abs(span) < MIN_KNOT_DISTANCE ? 0 : (time - start) / span;
    };
    if (knots.length === 1 || (degree !== 1 && degree !== 2)) return [1];
    const alpha = progress(-1, 0);
    if (degree === 1) return [1 - alpha, alpha];
    const beta = progress(-2, 0);
    const later = beta + alpha - alpha * beta;
    const last = alpha * progress(-1, 1);
    return [1 - later, later - last, last];
}

/** The value of a curve at a time in seconds; undefined when it has none. */
export function sampleCurve(curve: GR2Curve | null, time: number): number[] | undefined {
    if (!curve) return undefined;
    const { knots, controls, dimension, sampleValue } = curve;
    if (knots.length === 0 || controls.length === 0) return sampleValue.length > 0 ? [...sampleValue] : undefined;

    let next = 0;
    while (next < knots.length - 1 && knots[next] <= time) next++;
    const weights = findWeights(curve, next, time);
    const controlCount = Math.floor(controls.length / dimension);
    const value = new Array<number>(dimension).fill(0);
    for (let i = 0; i < weights.length; i++) {
        const start = clampIndex(next + 1 - weights.length + i, controlCount) * dimension;
        for (let c = 0; c < dimension; c++) value[c] += weights[i] * controls[start + c];
    }
    if (dimension !== QUATERNION) return value;
    // Brings the quaternion close to unit length. This approximation is good enough for a mix of neighbouring controls.
    const factor = (3 - value.reduce((sum, part) => sum + part * part, 0)) / 2;
    return value.map((part) => part * factor);
}
