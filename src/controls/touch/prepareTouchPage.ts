import { BrowserContext } from '../../core/BrowserContext';
import { listen } from '../../core/listen';

const PAGE_ZOOMED_CLASS = 'wo-page-zoomed';
/** A class of the page while the player uses fingers, which hides the game's cursor. */
export const TOUCH_INPUT_CLASS = 'wo-touch-input';
const VIEWPORT = 'width=device-width, initial-scale=1.0, maximum-scale=1.0, user-scalable=no';
/** A screen whose longer side is at most this long counts as a phone's. */
const SMALL_SCREEN_PIXELS = 800;
const ZOOMED_SCALE = 1.01;

/** Whether the player uses fingers at present. The browser also sends mouse events for them. */
export const isTouchInput = (): boolean => document.body.classList.contains(TOUCH_INPUT_CLASS);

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
    // On a device with a touch screen the class is set at once: the tap that opened the game was before this listener.
    if (matchMedia('(pointer: coarse)').matches) classList.add(TOUCH_INPUT_CLASS);
    listen(window, 'touchstart', () => classList.add(TOUCH_INPUT_CLASS), { capture: true, passive: true });
    const onPointerMove = ({ pointerType }: PointerEvent) => {
        if (pointerType === 'mouse') classList.remove(TOUCH_INPUT_CLASS);
    };
    listen(window, 'pointermove', onPointerMove, { capture: true, passive: true });
}

/** Prepares the page for fingers: the viewport, full screen on phones, and the classes that its styles need. */
export function prepareTouchPage(): void {
    if (Math.max(screen.availWidth, screen.availHeight) <= SMALL_SCREEN_PIXELS) {
        // Browsers allow full screen only at the end of a touch, since its start may still become a scroll.
        listen(window, 'touchend', () => BrowserContext.requestFullScreen(), { passive: true });
    }
    addViewport();
    if (window.visualViewport) trackPageZoom(window.visualViewport);
    trackInputKind();
}
