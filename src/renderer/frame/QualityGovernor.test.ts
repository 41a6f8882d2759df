import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { setDevicePowerState } from './devicePower';
import { QualityGovernor } from './QualityGovernor';
import { RefreshPacer } from './RefreshPacer';

const page = { hidden: false };
vi.stubGlobal('document', page);
vi.stubGlobal('localStorage', { getItem: () => null });
afterAll(() => vi.unstubAllGlobals());

const config = new Map<string, unknown>();
const store = {
    get: ((key: string) => config.get(key)) as typeof import('../../core/state/ConfigStore').ConfigStore.get,
    set: (key: string, value: unknown) => void config.set(key, value),
};
let resizes = 0;
const renderer = { resizeSoon: () => void resizes++ };
let now = 1000;

/** Draws frames that take the given times in turn, and returns the quality at the end. */
function play(seconds: number, fpsLimit: number, ...frameMs: number[]): unknown {
    const end = now + seconds * 1000;
    for (let i = 0; now < end; i++) {
        now += frameMs[i % frameMs.length];
        QualityGovernor.step(now, renderer, store, fpsLimit, true);
    }
    return config.get('quality');
}

function setUserQuality(quality: number): void {
    GraphicsPreferences.quality = quality;
    config.set('quality', quality);
    QualityGovernor.step(++now, renderer, store, 60, false);
}

beforeEach(() => {
    RefreshPacer.reset();
    setDevicePowerState({});
    setUserQuality(100);
    resizes = 0;
});

test('slow frames lower the quality step by step to a minimum, and fast ones raise it again', () => {
    expect(play(5.5, 60, 24)).toBe(90);
    expect(play(60, 60, 24)).toBe(60);
    expect(play(60, 60, 20)).toBe(60);
    expect(play(14, 60, 19)).toBe(60);
    expect(play(4, 60, 19)).toBe(65);
    expect(play(60, 60, 19)).toBe(100);
    expect(resizes).toBe(12);
});

const floors = [
    { quality: 70, floor: 50 },
    { quality: 40, floor: 40 },
];
for (const { quality, floor } of floors) {
    test(`the quality ${quality} never falls below ${floor}`, () => {
        setUserQuality(quality);
        expect(play(60, 60, 40)).toBe(floor);
    });
}

test('a player who chooses the lowered quality keeps it when the frames are calm again', () => {
    expect(play(5.5, 60, 24)).toBe(90);
    setUserQuality(90);
    expect(play(60, 60, 16)).toBe(90);
});

test('a hot device lowers the quality even with fast frames, and a warm one does not raise it', () => {
    setDevicePowerState({ thermal: 3 });
    expect(play(5.5, 30, 16)).toBe(90);
    setDevicePowerState({ thermal: 2 });
    expect(play(60, 30, 16)).toBe(90);
});

test('the player gets the chosen quality back while the page is hidden', () => {
    play(5.5, 60, 24);
    page.hidden = true;
    QualityGovernor.step(++now, renderer, store, 60, true);
    page.hidden = false;
    expect(config.get('quality')).toBe(100);
});

test('uneven frames that are caused by the display do not lower the quality', () => {
    // On a display with 75 refreshes a second, the limit of 60 is reached only with uneven frames.
    for (let refresh = 0; refresh < 31; refresh++) RefreshPacer.sample((refresh * 1000) / 75);
    expect(play(60, 60, 40 / 3, 40 / 3, 80 / 3, 40 / 3)).toBe(100);
    expect(play(6, 60, 80 / 3)).toBe(90);
});
