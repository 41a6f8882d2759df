import { after } from '../../../core/after';
import { Disposables } from '../../../core/Disposables';
import { listen } from '../../../core/listen';
import { ContextMenu } from '../../../ui/boxes/ContextMenu/ContextMenu';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import styles from './memberRows.css?raw';
import { followPointer } from './whenTapped';

const START_PX = 5;
/** How long a finger must rest on a row before it can pull it out. One that moves earlier scrolls the list. */
const HOLD_MS = 300;
/** A row is pulled out of the list if it is dropped further than this outside the window. */
const MARGIN_PX = 10;

function isOutside({ clientX: x, clientY: y }: PointerEvent, { left, top, right, bottom }: DOMRect): boolean {
    return Math.max(left - x, x - right, top - y, y - bottom) > MARGIN_PX;
}

/**
 * Shows a copy of the row under the pointer, on a transparent layer that keeps the pointer from the map and other
 * windows.
 */
function showGhost(row: HTMLElement, { width, height }: DOMRect, owned: Disposables): HTMLElement {
    const shield = document.createElement('div');
    shield.style.cssText = 'position:fixed;inset:0;z-index:10000;cursor:grabbing';
    const ghost = Object.assign(document.createElement('div'), { id: 'PartyFriends' });
    ghost.className = 'drag-ghost-wrapper info-v2';
    ghost.style.cssText = `position:absolute;opacity:0.6;width:${width}px;height:${height}px`;
    ghost.append(row.cloneNode(true));
    const bar = row.querySelector('canvas');
    if (bar) ghost.querySelector('canvas')?.getContext('2d')?.drawImage(bar, 0, 0);
    const style = Object.assign(document.createElement('style'), { textContent: styles });
    shield.attachShadow({ mode: 'open' }).append(style, ghost);
    document.body.append(shield);
    owned.add(() => shield.remove());
    return ghost;
}

/** Follows a press on a member's row, and calls back when the row has been pulled out of the list. */
export function startMemberDrag(
    list: GUIComponent,
    row: HTMLElement,
    press: PointerEvent,
    onPulledOut: () => void,
): void {
    const box = row.getBoundingClientRect();
    const frame = list.query('#PartyFriends');
    const owned = new Disposables();
    let ghost: HTMLElement | undefined;
    let isHeld = press.pointerType !== 'touch';
    if (!isHeld) {
        owned.add(
            after(HOLD_MS, () => {
                isHeld = true;
            }),
        );
    }

    const follow = followPointer(press, owned);
    follow('pointermove', (event) => {
        const { clientX, clientY } = event;
        const dx = clientX - press.clientX;
        const dy = clientY - press.clientY;
        if (!ghost) {
            if (Math.max(Math.abs(dx), Math.abs(dy)) <= START_PX) return;
            if (!isHeld) {
                owned.dispose();
                return;
            }
            ContextMenu.hide();
            ghost = showGhost(row, box, owned);
        }
        // Otherwise, the list would scroll while its row is dragged.
        event.stopPropagation();
        Object.assign(ghost.style, { left: `${box.left + dx}px`, top: `${box.top + dy}px` });
    });
    follow('pointerup', (event) => {
        owned.dispose();
        if (ghost && isOutside(event, frame.getBoundingClientRect())) onPulledOut();
    });
    const keepFromScrolling = (event: TouchEvent) => isHeld && event.cancelable && event.preventDefault();
    owned.add(listen(window, 'touchmove', keepFromScrolling, { capture: true, passive: false }));
    follow('pointercancel', () => owned.dispose());
    owned.add(list.onHidden(() => owned.dispose()));
}
