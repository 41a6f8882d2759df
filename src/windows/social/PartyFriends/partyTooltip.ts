const OFFSET_PX = { x: 10, y: 15 } as const;
const STYLE =
    'position:fixed;z-index:20000;padding:2px 4px;background:rgba(0,0,0,0.8);color:white;font-size:11px;' +
    'white-space:nowrap;pointer-events:none';

/** The tooltip that the list and all frames share. It stands in the page, because it reaches beyond their edges. */
let tooltip: HTMLElement | undefined;

export function hidePartyTooltip(): void {
    if (tooltip) tooltip.hidden = true;
}

function followPointer({ target, clientX, clientY, pointerType }: PointerEvent): void {
    const text = (target as Element).closest<HTMLElement>('[data-tooltip]')?.dataset.tooltip;
    // A finger does not move off an element as a mouse does, so the tooltip would stay.
    if (!text || pointerType === 'touch') {
        hidePartyTooltip();
        return;
    }
    tooltip ??= Object.assign(document.createElement('div'), { id: 'wo-tooltip-party', className: 'wo-tooltip' });
    if (!tooltip.isConnected) document.body.append(tooltip);
    tooltip.style.cssText = `${STYLE};left:${clientX + OFFSET_PX.x}px;top:${clientY + OFFSET_PX.y}px`;
    tooltip.textContent = text;
    tooltip.hidden = false;
}

/** Shows the `data-tooltip` of the element under the pointer, for everything in a container. */
export function attachPartyTooltip(container: HTMLElement): void {
    container.addEventListener('pointerover', followPointer);
    container.addEventListener('pointermove', followPointer);
    container.addEventListener('pointerleave', hidePartyTooltip);
}
