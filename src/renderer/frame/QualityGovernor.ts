import type { ConfigStore } from '../../core/state/ConfigStore';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { adaptiveResolution } from '../../preferences/MobilePerformancePresets';
import { capFrameRate, devicePower, HOT } from './devicePower';
import { RefreshPacer } from './RefreshPacer';

const MAX_SAMPLES = 120;
const FEWEST_SAMPLES = 30;
const LONGEST_SAMPLE_MS = 250;
/** A longer time between two frames is a pause and isn't measured. */
const PAUSE_MS = 2000;
const SWITCH_CHECK_MS = 1000;
const EVALUATION_MS = 1000;
/** How long frames are measured before the first decision, and after each change. */
const MEASURING_MS = 5000;
const CALM_MS = 15_000;
const USUAL_FRAME_RATE = 60;
/**
 * Limits for the measured frame time, as multiples of the wanted one. Above the first, fewer pixels are drawn; below
 * the second, more.
 */
const OVERLOAD = 1.4;
const CALM = 1.15;
const WARM = 2;
const STEP_DOWN = 10;
const STEP_UP = 5;

type Config = Pick<typeof ConfigStore, 'get' | 'set'>;
type Resizable = { resizeSoon(): void };

/** The quality that the player has chosen, in percent; 0 before the first frame. */
let userQuality = 0;
/**
 * The player's setting when it was last read. It shows that the player has chosen a quality, even if this equals the
 * reduced one in use.
 */
let chosenQuality = 0;
let quality = 0;
let lastFrame = 0;
let measuringSince = 0;
let lastChange = 0;
let calmSince = 0;
let lastEvaluation = 0;
let switchReadAt = 0;
let isEnabled = true;
const samples: number[] = [];

function readSwitch(now: number): void {
    if (now - switchReadAt <= SWITCH_CHECK_MS) return;
    switchReadAt = now;
    isEnabled = adaptiveResolution.get() === 'on';
}

function restartMeasuring(now: number): void {
    measuringSince = now;
    samples.length = 0;
}

function setQuality(value: number, renderer: Resizable, config: Config): void {
    quality = value;
    config.set('quality', value);
    renderer.resizeSoon();
}

function takeSample(now: number): void {
    const frameMs = lastFrame === 0 ? 0 : now - lastFrame;
    lastFrame = now;
    if (frameMs <= 0 || frameMs >= PAUSE_MS) return;
    samples.push(Math.min(frameMs, LONGEST_SAMPLE_MS));
    if (samples.length > MAX_SAMPLES) samples.shift();
}

/** The frame time for decisions: the slowest tenth, or the mean if the display makes frames uneven anyway. */
function measureFrameTime(limit: number): number {
    const interval = RefreshPacer.refreshInterval();
    if (limit > 0 && interval > 0 && !RefreshPacer.canPace(limit, interval)) {
        return samples.reduce((sum, frameMs) => sum + frameMs, 0) / samples.length;
    }
    return [...samples].sort((a, b) => a - b)[Math.floor(samples.length * 0.9)];
}

function chooseQuality(now: number, fpsLimit: number): number {
    const limit = capFrameRate(fpsLimit);
    const frameMs = measureFrameTime(limit);
    const targetMs = 1000 / (limit > 0 ? limit : USUAL_FRAME_RATE);
    if (frameMs > OVERLOAD * targetMs || devicePower.thermalLevel >= HOT) {
        calmSince = 0;
        const floor = Math.min(userQuality, Math.max(50, 0.6 * userQuality));
        return Math.max(floor, quality - STEP_DOWN);
    }
    if (frameMs >= CALM * targetMs || devicePower.thermalLevel >= WARM) {
        calmSince = 0;
        return quality;
    }
    calmSince ||= now;
    return now - calmSince >= CALM_MS ? Math.min(userQuality, quality + STEP_UP) : quality;
}

/** Lowers the resolution while frames are slow or the phone is hot. It never exceeds the player's setting. */
export const QualityGovernor = {
    /** Must be called once in every drawn frame. `now` is frame time. */
    step(now: number, renderer: Resizable, config: Config, fpsLimit: number, isPlaying: boolean): void {
        const configured = Number(config.get('quality', 100));
        readSwitch(now);
        if (userQuality === 0 || configured !== quality || GraphicsPreferences.quality !== chosenQuality) {
            userQuality = quality = configured;
            chosenQuality = GraphicsPreferences.quality;
            restartMeasuring(now);
        }
        if (!isPlaying || document.hidden || !isEnabled) {
            lastFrame = 0;
            calmSince = 0;
            restartMeasuring(now);
            if (quality !== userQuality) setQuality(userQuality, renderer, config);
            return;
        }
        takeSample(now);
        const isMeasuring = now - measuringSince < MEASURING_MS || now - lastChange < MEASURING_MS;
        if (isMeasuring || now - lastEvaluation < EVALUATION_MS || samples.length < FEWEST_SAMPLES) return;
        lastEvaluation = now;
        const next = chooseQuality(now, fpsLimit);
        if (next === quality) return;
        lastChange = now;
        samples.length = 0;
        setQuality(next, renderer, config);
    },
};
