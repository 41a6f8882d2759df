import { listFrames, type Phase } from '../workbench/PhasePlayer';

const frames = (name: string, first: number, last: number) =>
    listFrames(`refining_renewal/bg_refining${name}_`, first, last);

/** In the names of the pictures, "a" means with the blessing and "b" without it. */
export const listRefinePhases = () =>
    ({
        waiting: { frames: frames('_wait', 0, 3), delayMs: 250, loops: true },
        readya: { frames: frames('a_ready', 0, 2), delayMs: 250 },
        readyb: { frames: frames('b_ready', 0, 2), delayMs: 250 },
        processa: { frames: [...frames('a_process', 0, 8), ...frames('_process', 9, 13)], delayMs: 50 },
        processb: { frames: [...frames('b_process', 0, 8), ...frames('_process', 9, 13)], delayMs: 50 },
        success: { frames: frames('_success', 0, 8), delayMs: 50 },
        fail: { frames: frames('_fail', 0, 14), delayMs: 50 },
        success_wait: { frames: frames('_success', 9, 16), delayMs: 75, loops: true },
        fail_wait: { frames: frames('_fail', 15, 19), delayMs: 75, loops: true },
    }) satisfies Record<string, Phase>;

export type RefinePhase = keyof ReturnType<typeof listRefinePhases>;
