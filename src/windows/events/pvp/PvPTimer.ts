import { after } from '../../../core/after';
import { clock } from '../../../core/clock';
import { every } from '../../../core/every';
import { UIManager } from '../../../ui/window/UIManager';
import { drawActionFrame, type SpriteActions } from '../../kit/drawActionFrame';
import { PvPDisplay } from './PvPDisplay';
import { placeTime } from './pvpGlyphs';

/** The time is drawn more than once a second, so that no second is skipped. */
const REDRAW_MS = 250;
const BANNER = { x: 80, y: 80, frameMs: 100, lastFrameMs: 300 } as const;
const STYLES = `:host { top: 0; left: calc(50% - 180px); width: 360px; height: 250px; }
    .time { margin: 0 auto -12px; }`;

const nowInSeconds = () => Math.floor(clock.now() / 1000);

class PvPTimerWindow extends PvPDisplay {
    override staysInPage = true;
    private startSeconds = 0;
    private stopRedraws: (() => void) | undefined;
    private stopBanner: (() => void) | undefined;
    /** Whether the banner is still to be played. It plays once on each map. */
    private isBannerDue = true;

    override render(): string {
        return `<canvas class="time" width="300" height="110"></canvas>
            <canvas class="banner" width="360" height="128"></canvas>`;
    }

    /** Hides the window unless the time is running: the server may send the map's properties again meanwhile. */
    override onAppend(): void {
        if (!this.stopRedraws) super.hide();
    }

    override onRemove(): void {
        this.hide();
        this.isBannerDue = true;
        this.stopBanner?.();
        this.clear(this.query('.banner'));
    }

    /** Starts the time. If it is already running, it goes on. */
    override show(): void {
        if (!this.__active) return;
        super.show();
        if (!this.stopRedraws) {
            this.startSeconds = nowInSeconds();
            this.stopRedraws = every(REDRAW_MS, () => this.drawTime());
            this.drawTime();
        }
        this.withSprite('timeattack', (banner) => {
            if (!this.isBannerDue || !this.isShown) return;
            this.isBannerDue = false;
            this.playBanner(banner, 0);
        });
    }

    override hide(): void {
        this.clear(this.query('.time'));
        super.hide();
        this.stopRedraws?.();
        this.stopRedraws = undefined;
    }

    private drawTime(): void {
        this.withSprite('timefont', (font) => {
            const seconds = Math.max(nowInSeconds() - this.startSeconds, 0);
            if (this.stopRedraws) this.write(this.query('.time'), font, placeTime(seconds));
        });
    }

    /** Plays the banner from a frame on. After the last frame, the canvas is empty. */
    private playBanner(banner: SpriteActions, frame: number): void {
        const frames = banner.actions[0]?.animations ?? [];
        drawActionFrame(this.query('.banner'), banner.sprite, frames[frame], BANNER.x, BANNER.y);
        if (frame >= frames.length) return;
        const delayMs = frame === frames.length - 1 ? BANNER.lastFrameMs : BANNER.frameMs;
        this.stopBanner = after(delayMs, () => this.playBanner(banner, frame + 1));
    }
}

/** How long the player has held the first place. */
export const PvPTimer = UIManager.addComponent(new PvPTimerWindow('PvPTimer', STYLES));
