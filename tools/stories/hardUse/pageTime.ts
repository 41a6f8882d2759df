import type { Page } from 'playwright';

/** The longest wait between two attempts to reconnect, and the time that one may take. */
const LONG_WAIT_MS = 5000;
const HURRY = 50;

/** Few pixels, more frames and no fades, so that everything for which the runs wait happens sooner. */
export const FAST_MOTION = {
    screen: 'phoneSideways',
    config: { transitionDuration: 1 },
    graphics: { quality: 25, fpslimit: 20 },
} as const;

/** Puts the page's wall clock forward, as a phone finds it after a pause. */
export async function skipTime(page: Page, skippedMs: number): Promise<void> {
    await page.evaluate((ms) => {
        const clock = Date as DateConstructor & { skippedMs?: number };
        const { now } = Date;
        if (clock.skippedMs === undefined) clock.now = () => now() + (clock.skippedMs ?? 0);
        clock.skippedMs = (clock.skippedMs ?? 0) + ms;
    }, skippedMs);
}

/** Waits of whole seconds end much sooner. Long ones are time limits, which a slow machine needs in full. */
export async function hurryWaits(page: Page): Promise<void> {
    await page.evaluate(
        ([longMs, hurry]) => {
            const { setTimeout } = window;
            const shorten = (ms: number) => (ms % 1000 === 0 && ms < longMs ? ms / hurry : ms);
            Object.assign(window, { setTimeout: (task: () => void, ms = 0) => setTimeout(task, shorten(ms)) });
        },
        [LONG_WAIT_MS, HURRY],
    );
}
