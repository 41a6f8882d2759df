/*
 * Shows copying progress as a line whose width is the percentage, with a label that appears while
 * the pointer is over the line. Progress messages may come at any rate, but `update` drops those
 * that follow too soon. Both elements and their listeners register their cleanup in one
 * `Disposables`, so a single `dispose` takes everything off the page, after success or after a
 * failure notice.
 */
import { after } from '../after';
import { clock } from '../clock';
import { Disposables } from '../Disposables';
import { listen } from '../listen';
import type { CopyProgress } from './ThreadMessages';

const UPDATE_MS = 400;
const NOTICE_MS = 8_000;

/**
 * The transition lasts longer than `UPDATE_MS`, so with steady progress the line glides instead of
 * jumping.
 */
const BAR_STYLE = `
    position: fixed; top: 0; left: 0; z-index: 2147483647; width: 0; height: 3px;
    background: rgb(180, 0, 0); transition: width 500ms linear;`;
const LABEL_STYLE = `
    display: none; position: fixed; top: 3px; left: 20px; z-index: 2147483647; width: 160px; padding: 4px;
    color: white; text-shadow: 1px 1px black; font: 11px sans-serif; text-align: center;
    background: linear-gradient(rgb(180, 0, 0), rgb(110, 0, 0)); border-radius: 0 0 5px 5px;`;

/** A thin line along the top of the page while the worker copies the chosen files. */
export class SaveProgressBar {
    private readonly owned = new Disposables();
    private readonly bar = document.createElement('div');
    private readonly label = document.createElement('div');
    /**
     * Counts from construction, so updates in the first 400 ms are dropped too.
     */
    private updatedAt = clock.now();

    constructor() {
        this.bar.style.cssText = BAR_STYLE;
        this.label.style.cssText = LABEL_STYLE;
        this.describe('0.00');
        document.body.append(this.bar, this.label);
        this.owned.add(() => this.bar.remove());
        this.owned.add(() => this.label.remove());
        const show = (isShown: boolean) => {
            this.label.style.display = isShown ? 'block' : 'none';
        };
        this.owned.add(listen(this.bar, 'pointerenter', () => show(true)));
        this.owned.add(listen(this.bar, 'pointerleave', () => show(false)));
    }

    update(total: CopyProgress): void {
        const now = clock.now();
        // A dropped update isn't kept for later; the next one that passes carries the newer total.
        if (now - this.updatedAt <= UPDATE_MS) return;
        this.updatedAt = now;
        this.bar.style.width = `${total.perc}%`;
        this.describe(total.perc);
    }

    /** Replaces the bar by a text that says why copying failed. The text disappears by itself. */
    fail(reason: string): void {
        this.bar.remove();
        this.label.textContent = reason;
        this.label.style.display = 'block';
        // Owned like the listeners, so the notice's timer is covered if `dispose` is called
        // earlier.
        this.owned.add(after(NOTICE_MS, () => this.dispose()));
    }

    dispose(): void {
        this.owned.dispose();
    }

    private describe(percent: string): void {
        this.label.textContent = `Saving fullclient... (${percent} %)`;
    }
}
