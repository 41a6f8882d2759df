import type { ReadonlyMat4 } from 'gl-matrix';
import { clock } from '../../core/clock';
import { OverlayCanvas } from './OverlayCanvas';
import { findScreenPoint, screenPoint } from './screenPoint';

const WIDTH = 60;
const HEIGHT = 6;
const INNER_WIDTH = WIDTH - 2;
const HEAD_HEIGHT = 90 / 35;
const DEFAULT_COLOR = '#00FF00';

/** The bar over an entity that casts a skill. */
export class EntityCast {
    /** Start and duration of the cast in milliseconds. */
    tick = 0;
    delay = 0;
    /** The progress that the bar shows, from 0 to 1; -1 before it is drawn. */
    percent = -1;
    display = false;
    color = DEFAULT_COLOR;
    /** Runs once when the cast has reached its end. */
    onComplete: (() => void) | null = null;
    readonly overlay = new OverlayCanvas('entity-cast');
    readonly canvas = this.overlay.canvas;

    set(delayMs: number, color = DEFAULT_COLOR): void {
        this.display = true;
        this.tick = clock.now();
        this.delay = delayMs;
        this.color = color;
        this.percent = -1;
        this.onComplete = null;
    }

    remove(): void {
        this.percent = -1;
        this.display = false;
        this.onComplete = null;
        this.overlay.remove();
    }

    clean(): void {
        this.remove();
    }

    update(progress: number): void {
        const { canvas } = this;
        if (canvas.width !== WIDTH) canvas.width = WIDTH;
        if (canvas.height !== HEIGHT) canvas.height = HEIGHT;
        const context = this.overlay.getContext();
        context.fillStyle = '#10189c';
        context.fillRect(0, 0, WIDTH, HEIGHT);
        context.fillStyle = '#424242';
        context.fillRect(1, 1, INNER_WIDTH, HEIGHT - 2);
        context.fillStyle = this.color;
        context.fillRect(1, 1, Math.round(INNER_WIDTH * progress), HEIGHT - 2);
    }

    /**
     * Ends the cast if its time is over. Returns whether it did. Called every frame, even for entities that are not
     * drawn.
     */
    finishIfDue(): boolean {
        if (!this.display || clock.now() - this.tick < Math.max(this.delay, 1)) return false;
        const { onComplete } = this;
        this.remove();
        onComplete?.();
        return true;
    }

    render(clipMatrix: ReadonlyMat4): void {
        if (this.finishIfDue()) return;
        const progress = this.findProgress();
        if (progress !== this.percent) {
            this.percent = progress;
            this.update(progress);
        }
        findScreenPoint(clipMatrix, HEAD_HEIGHT);
        this.overlay.place(screenPoint.x - WIDTH / 2, screenPoint.y);
    }

    /** The progress is rounded to hundredths, because the bar has no finer steps. */
    private findProgress(): number {
        const elapsed = Math.max(clock.now() - this.tick, 0);
        return Math.round((elapsed / Math.max(this.delay, 1)) * 100) / 100;
    }
}
