import { getMessage } from '../../../db/lookups/messages';
import { Cursor } from '../../../renderer/cursor/Cursor';
import { attachHint } from '../../../ui/kit/attachHint';
import { clampTo } from '../../../ui/kit/clampTo';

const MSG_RESTRICTIONS = 2796;
/** The distance from the pointer to the tooltip's corner. */
const ENTER_DX = 15;
const MOVE_DX = 20;
const DY = 2;

/** The tooltip has inline styles, because it stands in the page itself, which no window's stylesheet reaches. */
const LOOK: Partial<CSSStyleDeclaration> = {
    position: 'fixed',
    zIndex: '9999',
    padding: '4px 6px',
    border: '1px solid #8d9bbd',
    background: '#e9e9fb',
    color: '#1b2a6b',
    whiteSpace: 'pre',
    pointerEvents: 'none',
};

let tooltip: HTMLElement | undefined;

function place({ clientX, clientY }: MouseEvent, dx: number): void {
    if (!tooltip) return;
    tooltip.style.left = `${clampTo(clientX + dx, { min: 0, max: window.innerWidth - tooltip.offsetWidth })}px`;
    tooltip.style.top = `${clampTo(clientY + DY, { min: 0, max: window.innerHeight - tooltip.offsetHeight })}px`;
}

function show(lines: readonly string[], event: MouseEvent): void {
    if (!tooltip) {
        tooltip = document.createElement('div');
        tooltip.id = 'moveinfo-tooltip';
        Object.assign(tooltip.style, LOOK);
    }
    tooltip.textContent = lines.join('\n');
    document.body.append(tooltip);
    place(event, ENTER_DX);
    Cursor.setType(Cursor.ACTION.CLICK);
}

/** A tooltip with the places where an item may not go. It follows the pointer over its label. */
export const MoveInfoTooltip = {
    createLabel(lines: readonly string[]): HTMLElement {
        const label = document.createElement('div');
        label.className = 'moveinfo-label';
        label.textContent = getMessage(MSG_RESTRICTIONS);
        attachHint(label, {
            show: (event) => show(lines, event),
            follow: (event) => place(event, MOVE_DX),
            hide: MoveInfoTooltip.hide,
        });
        return label;
    },

    hide(): void {
        if (!tooltip?.isConnected) return;
        tooltip.remove();
        Cursor.setType(Cursor.ACTION.DEFAULT);
    },
};
