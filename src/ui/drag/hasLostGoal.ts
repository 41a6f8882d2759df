import { UIManager } from '../window/UIManager';
import { MouseMode } from '../window/windowTypes';

/** The windows that were in sight at the press with which the last drag began, with their places at that time. */
let goals: readonly (readonly [window: HTMLElement, area: DOMRect])[] = [];

const isIn = ({ left, top, right, bottom }: DOMRect, { clientX: x, clientY: y }: MouseEvent): boolean =>
    x >= left && x <= right && y >= top && y <= bottom;

/** Notes for which windows a drag may be meant that begins with the present press. */
export function rememberGoals(): void {
    goals = [...UIManager.components.values()].flatMap(({ _host: host, isShown, mouseMode }) =>
        host && isShown && mouseMode !== MouseMode.CROSS ? [[host, host.getBoundingClientRect()] as const] : [],
    );
}

/**
 * Whether a drop was meant for a window that is no longer there. Others can close it during the drag, such as the partner
 * of a trade, and the windows beside it then move.
 */
export const hasLostGoal = (drop: DragEvent): boolean =>
    goals.some(([window, area]) => isIn(area, drop) && !isIn(window.getBoundingClientRect(), drop));
