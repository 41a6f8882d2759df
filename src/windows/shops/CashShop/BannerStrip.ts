import { every } from '../../../core/every';
import type { CashShopBanner } from '../../../db/state/contentRecords';
import { applyAllDataAttributes } from '../../../ui/elements/applyDataAttributes';
import { createElement } from '../../../ui/kit/createElement';
import { showPicture } from '../../../ui/kit/showPicture';
import { openWebPage } from './openWebPage';

const ROTATION_MS = 5000;

/** The shop's advertisements, one at a time, with a dot for each. */
export class BannerStrip {
    private readonly slides: HTMLElement[];
    private readonly dots: HTMLElement[];
    private current = 0;
    private endRotation: (() => void) | undefined;

    constructor(strip: HTMLElement, banners: readonly CashShopBanner[]) {
        this.slides = banners.map(({ bmp, url }) => {
            const slide = createElement('div', 'slide');
            slide.dataset.background = `cashshop/${bmp}`;
            slide.addEventListener('click', () => openWebPage(url ?? ''));
            return slide;
        });
        this.dots = banners.map((_, index) => {
            const dot = createElement('button', 'dot');
            dot.addEventListener('click', () => this.goToBanner(index));
            return dot;
        });
        const row = createElement('div', 'dots');
        row.append(...this.dots);
        strip.append(...this.slides, row);
        applyAllDataAttributes(strip, true);
        this.show(0);
    }

    start(): void {
        this.stop();
        const count = this.slides.length;
        if (count > 1) this.endRotation = every(ROTATION_MS, () => this.show((this.current + 1) % count));
    }

    stop(): void {
        this.endRotation?.();
    }

    /** Shows a banner. If the player has chosen it, it stays for a whole period. */
    private goToBanner(index: number): void {
        if (index === this.current) return;
        this.show(index);
        this.start();
    }

    private show(index: number): void {
        this.current = index;
        for (const [at, dot] of this.dots.entries()) {
            this.slides[at].classList.toggle('active', at === index);
            dot.classList.toggle('active', at === index);
            showPicture(dot, `cashshop/btn_ad_${at === index ? 'on' : 'off'}.bmp`);
        }
    }
}
