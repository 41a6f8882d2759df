import { BrowserContext } from '../../core/BrowserContext';
import { listen } from '../../core/listen';

const PAGE_ZOOMED_CLASS = 'wo-page-zoomed';
/** The game's cursor is hidden while the player uses the fingers. */
export const TOUCH_INPUT_CLASS = 'wo-touch-input';
const VIEWPORT = 'width=device-width, initial-scale=1.0, maximum-scale=1.0, user-scalable=no';
/** The longer side of a phone's screen, at most. */
const SMALL_SCREEN_PIXELS = 800;
const ZOOMED_SCALE = 1.01;

export const isPageZoomed = (): boolean => document.body.classList.contains(PAGE_ZOOMED_CLASS);

function addViewport(): void {
    if (document.head.querySelector('meta[name="viewport"]')) return;
    const meta = document.createElement('meta');
    meta.name = 'viewport';
    meta.content = VIEWPORT;
    document.head.append(meta);
}

function trackPageZoom(viewport: VisualViewport): void {
    const update = () => document.body.classList.toggle(PAGE_ZOOMED_CLASS, viewport.scale > ZOOMED_SCALE);
    listen(viewport, 'resize', update);
    update();
}

function trackInputKind(): void {
    const { classList } = document.body;
    // The tap that brought the player here is over.
    if (matchMedia('(pointer: coarse)').matches) classList.add(TOUCH_INPUT_CLASS);
    listen(window, 'touchstart', () => classList.add(TOUCH_INPUT_CLASS), { capture: true, passive: true });
    const onPointerMove = ({ pointerType }: PointerEvent) => {
        if (pointerType === 'mouse') classList.remove(TOUCH_INPUT_CLASS);
    };
    listen(window, 'pointermove', onPointerMove, { capture: true, passive: true });
}

/** Makes the page ready for fingers: its viewport, full screen on phones, and what its styles follow. */
export function prepareTouchPage(): void {
    if (Math.max(screen.availWidth, screen.availHeight) <= SMALL_SCREEN_PIXELS) {
        // Browsers refuse it at the start of a touch, which may still become a scroll.
        listen(window, 'touchend', () => BrowserContext.requestFullScreen(), { passive: true });
    }
    addViewport();
    if (window.visualViewport) trackPageZoom(window.visualViewport);
    trackInputKind();
}
