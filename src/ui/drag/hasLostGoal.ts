import { isPointerIn } from '../window/elementStyle';
import { isHeldBack } from '../window/holdBack';
import { UIManager } from '../window/UIManager';
import { findUnseenClosing } from '../window/unseenClosing';
import { MouseMode } from '../window/windowTypes';

/** The windows that the player saw at the press with which the last drag began, with their places at that time. */
let goals: readonly (readonly [window: HTMLElement, area: DOMRect])[] = [];

/** Notes for which windows a drag may be meant that begins with the present press. */
export function rememberGoals(): void {
    goals = [...UIManager.components.values()].flatMap(({ _host: host, isShown, mouseMode }) =>
        host && isShown && mouseMode !== MouseMode.CROSS ? [[host, host.getBoundingClientRect()] as const] : [],
    );
    const closed = findUnseenClosing();
    if (closed) goals = [...goals, [closed.host, closed.area]];
}

/** Whether a window that items can be dragged into has opened here by itself, and takes no drops yet. */
const isNewGoalAt = (drop: DragEvent): boolean =>
    [...UIManager.components.values()].some(
        ({ _host: host, isShown, phoneLook }) =>
            host &&
            isShown &&
            phoneLook.takesItems &&
            isHeldBack(host) &&
            isPointerIn(host.getBoundingClientRect(), drop),
    );

/**
 * Whether a drop was meant for a window that can't take it. Others can close it during the drag or just before, such as
 * the partner of a trade, and the windows beside it then move. Or the partner has agreed to the trade only during the
 * drag.
 */
export const hasLostGoal = (drop: DragEvent): boolean =>
    goals.some(([window, area]) => isPointerIn(area, drop) && !isPointerIn(window.getBoundingClientRect(), drop)) ||
    isNewGoalAt(drop);
