/** The free space around the tip in pixels. */
const MARGIN = 8;

let shownTip: HTMLElement | undefined;

/** Shows a button's explanation above it, or below it where there is no room above. */
export function showButtonTip(button: HTMLElement): void {
    const text = button.dataset.tip;
    const tip = (button.getRootNode() as ShadowRoot).querySelector<HTMLElement>('#buttonTip');
    if (!text || !tip) return;
    shownTip = tip;
    tip.textContent = text;
    tip.classList.remove('disabled');
    // The tip is measured at the left edge, where its text has the whole width and isn't wrapped early.
    tip.style.left = '0px';
    const { width, height } = tip.getBoundingClientRect();
    const box = button.getBoundingClientRect();
    const left = Math.min(box.left + box.width / 2 - width / 2, window.innerWidth - width - MARGIN);
    const above = box.top - height - MARGIN;
    tip.style.left = `${Math.max(left, MARGIN)}px`;
    tip.style.top = `${above < MARGIN ? box.bottom + MARGIN : above}px`;
}

export function hideButtonTip(): void {
    shownTip?.classList.add('disabled');
}
