import { after } from '../../../core/after';
import { loadInterfacePicture, toBackground } from '../../../ui/elements/interfacePictures';

/** An animation: a series of pictures from the interface folder. */
export interface Phase {
    readonly frames: readonly string[];
    readonly delayMs: number;
    readonly loops?: boolean;
}

/** File names: `start` with each number from `first` to `last`. */
export const listFrames = (start: string, first: number, last: number, digits = 2): string[] =>
    Array.from({ length: last - first + 1 }, (_, i) => `${start}${String(first + i).padStart(digits, '0')}.bmp`);

/**
 * Plays one phase at a time as the background of an element. The time of a frame begins when its picture has arrived.
 */
export class PhasePlayer {
    private readonly getStage: () => HTMLElement;
    private running: { cancel?: () => void } | undefined;

    constructor(getStage: () => HTMLElement) {
        this.getStage = getStage;
    }

    /** Plays a phase. If it doesn't loop, `onEnd` is called as soon as its last frame shows. */
    play({ frames, delayMs, loops }: Phase, onEnd?: () => void): void {
        this.stop();
        const run: { cancel?: () => void } = {};
        this.running = run;
        const load = (frame: number) => {
            // A missing picture takes as long as any other. Meanwhile, the picture before it stays.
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

    /** Stops the phase. The last frame stays, and pictures that arrive later are ignored. */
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
