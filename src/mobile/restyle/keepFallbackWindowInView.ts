import { listen } from '../../core/listen';
import { oncePerFrame } from '../../ui/kit/oncePerFrame';
import { moveAside } from '../../ui/window/moveAside';

const MARGIN_PX = 12;
const SLACK_PX = 0.5;

function moveIntoView(host: HTMLElement, root: ShadowRoot): void {
    const container = [...root.children].find((child) => !(child instanceof HTMLStyleElement));
    const box = container?.getBoundingClientRect();
    if (!box?.width || !box.height) return;
    const room = { left: innerWidth - box.width, top: innerHeight - box.height };
    for (const side of ['left', 'top'] as const) {
        const margin = Math.max(Math.min(MARGIN_PX, room[side] / 2), 0);
        const shift = Math.max(margin, Math.min(box[side], room[side] - margin)) - box[side];
        const place = Number.parseFloat(getComputedStyle(host)[side]) || 0;
        if (Math.abs(shift) > SLACK_PX) moveAside(host, { [side]: `${place + shift}px` });
    }
}

/** Keeps a window at a distance from the screen's edges. */
export function keepFallbackWindowInView(root: ShadowRoot): void {
    const host = root.host as HTMLElement;
    const checkSoon = oncePerFrame(() => moveIntoView(host, root));
    new ResizeObserver(checkSoon).observe(host);
    new MutationObserver(checkSoon).observe(host, { attributeFilter: ['style', 'hidden'] });
    listen(window, 'resize', checkSoon);
}
