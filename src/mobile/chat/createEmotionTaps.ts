export const DOUBLE_TAP_MS = 600;
const REPEAT_BLOCK_MS = 800;

export interface EmotionTaps {
    /** True when this tap uses the emotion: it is the second on it, and the emotion has not just been used. */
    tap(index: number, time: number): boolean;
    /** The next tap is a first one. */
    forget(): void;
}

interface Moment {
    readonly index: number;
    readonly time: number;
}

export function createEmotionTaps(): EmotionTaps {
    let tapped: Moment | undefined;
    let used: Moment | undefined;
    return {
        tap(index, time) {
            const isSecond = tapped?.index === index && time - tapped.time <= DOUBLE_TAP_MS;
            tapped = isSecond ? undefined : { index, time };
            if (!isSecond || (used?.index === index && time - used.time < REPEAT_BLOCK_MS)) return false;
            used = { index, time };
            return true;
        },
        forget() {
            tapped = undefined;
        },
    };
}
