export const DOUBLE_TAP_MS = 600;
const REPEAT_BLOCK_MS = 800;

export interface EmotionTaps {
    /** Counts a tap on an emotion. True at the second tap on the same one, unless that emotion was used just before. */
    tap(index: number, time: number): boolean;
    /** Forgets the last tap, so that the next one counts as a first tap. */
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
