import { groupThousands } from '../../core/text/formatText';
import type { Measure } from '../../player/status/character';
import { clampTo } from '../../ui/kit/clampTo';

const PERCENT = { min: 0, max: 100 };
const LOW_PERCENT = 25;
export const SEGMENT_COUNT = 20;

const UNITS = [
    [1_000_000_000, 'b'],
    [1_000_000, 'm'],
    [1_000, 'k'],
] as const;

const toPercent = ({ value, max }: Measure) => (max > 0 ? clampTo((value * 100) / max, PERCENT) : 0);

export function describeGauge(points: Measure) {
    const [value, max] = [Math.max(points.value, 0), Math.max(points.max, 0)];
    const percent = toPercent(points);
    const text = `${groupThousands(value)} / ${groupThousands(max)}`;
    return { percent, text, isLow: percent < LOW_PERCENT, now: Math.min(value, max), max: max || 1 };
}

/** The experience in percent with one decimal. At the highest level there is none to gain, so `available` is false. */
export function describeExperience(experience: Measure) {
    return { percentage: Number(toPercent(experience).toFixed(1)), available: experience.max !== 0 };
}

/** How full a segment of the experience bar is, in percent of the segment's width. */
export const fillOfSegment = (percentage: number, segment: number): number =>
    Math.round(clampTo(SEGMENT_COUNT * percentage - 100 * segment, PERCENT));

/** Shortens a number, always rounding down: 1,999 becomes "1.9k". Anything that is no number becomes "0". */
export function formatShortNumber(value: number | string): string {
    const amount = Math.floor(Number(String(value).replaceAll(',', '')));
    if (!Number.isFinite(amount) || amount < 0) return '0';
    const unit = UNITS.find(([size]) => amount >= size);
    return unit ? `${Math.floor(amount / (unit[0] / 10)) / 10}${unit[1]}` : String(amount);
}
