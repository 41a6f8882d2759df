import { listen } from '../../core/listen';

/** The events after which browsers allow a page to make sounds. */
const GESTURES = ['pointerdown', 'pointerup', 'touchend', 'keydown'];

let context: AudioContext | undefined;
let isUnavailable = false;

/** Browsers keep an audio context silent until the player acts, and may silence it again later. */
function resumeOnGestures(suspended: AudioContext): void {
    const resume = () => {
        if (suspended.state !== 'running') void suspended.resume();
    };
    for (const type of GESTURES) listen(window, type, resume, { capture: true, passive: true });
}

/** The page's only audio context. Undefined in browsers without one. */
export function getAudioContext(): AudioContext | undefined {
    if (!context && !isUnavailable) {
        try {
            context = new AudioContext();
            resumeOnGestures(context);
        } catch (error) {
            isUnavailable = true;
            console.warn('Sound effects are not available:', error);
        }
    }
    return context;
}
