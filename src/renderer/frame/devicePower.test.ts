/*
 * Runs one test for each row of a table: the state is set, then the limit goes through the cap.
 */
import { expect, test } from 'vitest';
import { capFrameRate, type DevicePowerState, setDevicePowerState } from './devicePower';

/**
 * A level of exactly 0.15 already counts as low. 'warm' is not a number, so it becomes level 0 and
 * the limit stays.
 */
const cases: { state: DevicePowerState | undefined; limit: number; capped: number }[] = [
    { state: undefined, limit: -1, capped: -1 },
    { state: { powerSave: true }, limit: -1, capped: 30 },
    { state: { powerSave: true }, limit: 20, capped: 20 },
    { state: { level: 0.15 }, limit: 60, capped: 30 },
    { state: { level: 0.15, charging: true }, limit: 60, capped: 60 },
    { state: { thermal: '3' }, limit: 0, capped: 30 },
    { state: { thermal: 'warm' }, limit: 0, capped: 0 },
];
for (const { state, limit, capped } of cases) {
    test(`${JSON.stringify(state)} turns the limit ${limit} into ${capped}`, () => {
        setDevicePowerState(state);
        expect(capFrameRate(limit)).toBe(capped);
    });
}
