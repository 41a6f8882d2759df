import type { Page } from 'playwright';

/**
 * Names the controls in sight that lie off the screen, or that a touch at their centre or near a corner misses. What is
 * scrolled out of a list is not in sight, nor is what a window scrolls to while the keyboard is up. `within` is a
 * selector, which reaches into windows.
 */
export function findUnreachable(page: Page, within: string): Promise<string[]> {
    return page.locator(`${within} :is(button, ui-button, select, #joystickBase):visible`).evaluateAll((controls) =>
        controls.flatMap((control) => {
            const { left, top, right, bottom } = control.getBoundingClientRect();
            const list = control.closest('.hvl-swipe-surface')?.getBoundingClientRect();
            // A window's footer lies over the end of what scrolls in it.
            const footer = control.closest('.ui-window')?.querySelector('.footer');
            const isOverList = footer && !footer.contains(control) && footer.getClientRects().length > 0;
            const end = isOverList ? footer.getBoundingClientRect().top : Number.POSITIVE_INFINITY;
            if (
                list &&
                (left < list.left || right > list.right || top < list.top || bottom > Math.min(list.bottom, end) + 1)
            )
                return [];
            const form = control.closest('.ui-window');
            const scrolls =
                form && getComputedStyle(form).overflowY === 'auto' && form.scrollHeight > form.clientHeight;
            if (scrolls && !control.closest('.titlebar, .footer')) return [];
            const isOnScreen = left >= 0 && top >= 0 && right <= innerWidth && bottom <= innerHeight;
            const root = control.getRootNode() as ShadowRoot;
            const isHit = ([x, y]: readonly number[]) =>
                control.contains(root.elementFromPoint(left + x * (right - left), top + y * (bottom - top)));
            const points = [0.2, 0.8].flatMap((x) => [0.2, 0.8].map((y) => [x, y]));
            return isOnScreen && [[0.5, 0.5], ...points].every(isHit)
                ? []
                : (control.ariaLabel ?? control.outerHTML.slice(0, 80));
        }),
    );
}

/** Whether the field that is typed into is fully on the screen and not covered. */
export function isTypedFieldSeen(page: Page): Promise<boolean> {
    return page.evaluate(() => {
        let field = document.activeElement;
        while (field?.shadowRoot?.activeElement) field = field.shadowRoot.activeElement;
        if (!field?.matches('input, textarea')) return false;
        const { left, top, right, bottom } = field.getBoundingClientRect();
        const hit = (field.getRootNode() as ShadowRoot).elementFromPoint((left + right) / 2, (top + bottom) / 2);
        return hit === field && left >= 0 && top >= 0 && right <= innerWidth && bottom <= innerHeight;
    });
}

/** Names the pairs of visible elements that overlap by more than an edge. */
export function findOverlaps(page: Page, selector: string): Promise<string[]> {
    return page.locator(`:is(${selector}):visible`).evaluateAll((elements) => {
        const rimPx = 6;
        const parts = elements.map((part) => {
            const { x, y, width, height } = part.getBoundingClientRect();
            // For a circle, the square inside it is measured.
            const corner = getComputedStyle(part).borderRadius === '50%' ? 0.15 * width : 0;
            const box = new DOMRect(x + corner, y + corner, width - 2 * corner, height - 2 * corner);
            return { name: part.id || part.className, box };
        });
        const [x, y] = [innerWidth / 2, innerHeight / 2];
        parts.push({ name: 'the player', box: new DOMRect(x - 20, y - 40, 40, 60) });
        const overlap = (a: DOMRect, b: DOMRect) =>
            Math.min(a.right - b.left, b.right - a.left, a.bottom - b.top, b.bottom - a.top) > rimPx;
        return parts.flatMap((a, at) =>
            parts.slice(at + 1).flatMap((b) => (overlap(a.box, b.box) ? `${a.name} and ${b.name}` : [])),
        );
    });
}
