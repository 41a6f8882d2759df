/*
 * Shows the current and the lowest frame rate for as long as the window is open. Each showing
 * starts a fresh `FrameRateMeter`, which gets a tick from the renderer with every frame; about
 * once a second it has new rates, and these are written into the window.
 */
import { RefreshPacer } from '../../../renderer/frame/RefreshPacer';
import { Renderer } from '../../../renderer/frame/Renderer';
import { Frame } from '../../../ui/kit/Frame';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import styles from './FPS.css?raw';
import { FrameRateMeter } from './FrameRateMeter';

const NO_RATE = '--';

class FPSWindow extends GUIComponent {
    readonly frame = new Frame(this, { defaults: { show: false, x: 100, y: 100 }, version: 1.1, handle: 'body' });

    override render(): string {
        return `<div id="FPS">
            <div><span class="rate">${NO_RATE}</span> FPS</div>
            <div><span class="lowest">${NO_RATE}</span> lowest</div>
        </div>`;
    }

    override init(): void {
        this.onShown(() => this.measure());
    }

    /**
     * Flips the window without an argument; the checkbox in the graphics settings passes the
     * wanted state.
     */
    toggle(isShown = !this.isShown): void {
        if (isShown) this.show();
        else this.hide();
        this.frame.save();
    }

    private measure(): void {
        const meter = new FrameRateMeter();
        const onFrame = (tick: number) => {
            if (meter.update(tick)) this.showRates(meter);
        };
        // The new meter has no lowest rate yet, so the one from the last showing is cleared.
        this.query('.lowest').textContent = NO_RATE;
        Renderer.render(onFrame);
        this.whileShown.add(() => Renderer.stop(onFrame));
    }

    private showRates(meter: FrameRateMeter): void {
        this.query('.rate').textContent = meter.rate.toFixed(1);
        // The lowest rate is infinite until the meter's warm-up has passed, and the dashes stay
        // until then.
        if (Number.isFinite(meter.lowest)) this.query('.lowest').textContent = meter.lowest.toFixed(1);
        this.query('#FPS').className = `fps-${meter.grade(RefreshPacer.targetRate(Renderer.frameLimit))}`;
    }
}

export const FPS = UIManager.addComponent(new FPSWindow('FPS', styles, { form: 'hud' }));
