import { listen } from '../../core/listen';

/** The events with which a player's touch, click or key lets a page make sounds. */
const GESTURES = ['pointerdown', 'pointerup', 'touchend', 'keydown'];

let context: AudioContext | undefined;
let isUnavailable = false;

/** The platform keeps a context silent until the player acts, and may silence it again at any time. */
function resumeOnGestures(suspended: AudioContext): void {
    const resume = () => {
        if (suspended.state !== 'running') void suspended.resume();
    };
    for (const type of GESTURES) listen(window, type, resume, { capture: true, passive: true });
}

/** The page's one audio context, or nothing where the platform has none. */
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
