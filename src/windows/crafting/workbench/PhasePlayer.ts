import { after } from '../../../core/after';
import { loadInterfacePicture, toBackground } from '../../../ui/elements/interfacePictures';

/** A row of pictures of the interface folder. */
export interface Phase {
    readonly frames: readonly string[];
    readonly delayMs: number;
    readonly loops?: boolean;
}

/** The names from `start` + first to `start` + last. */
export const listFrames = (start: string, first: number, last: number, digits = 2): string[] =>
    Array.from({ length: last - first + 1 }, (_, i) => `${start}${String(first + i).padStart(digits, '0')}.bmp`);

/** Plays one phase at a time as the background of an element. Each frame is timed from the arrival of the one before. */
export class PhasePlayer {
    private readonly getStage: () => HTMLElement;
    private running: { cancel?: () => void } | undefined;

    constructor(getStage: () => HTMLElement) {
        this.getStage = getStage;
    }

    /** A phase that doesn't loop calls `onEnd` as soon as its last frame shows. */
    play({ frames, delayMs, loops }: Phase, onEnd?: () => void): void {
        this.stop();
        const run: { cancel?: () => void } = {};
        this.running = run;
        const load = (frame: number) => {
            // A missing picture takes its time like any other, and leaves the one before in place.
            const goOn = (address?: string) => {
                if (this.running !== run) return;
                if (address) this.paint(address);
                const next = (frame + 1) % frames.length;
                if (next > 0 || loops) run.cancel = after(delayMs, () => load(next));
                else onEnd?.();
            };
            loadInterfacePicture(frames[frame], goOn, () => goOn());
        };
        load(0);
    }

    /** The last frame stays, and pictures that are still on their way are ignored. */
    stop(): void {
        this.running?.cancel?.();
        this.running = undefined;
    }

    private paint(address: string): void {
        const stage = this.getStage();
        stage.style.backgroundImage = toBackground(address);
        stage.dataset.pictured = '';
    }
}
