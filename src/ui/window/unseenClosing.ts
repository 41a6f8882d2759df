import { clock } from '../../core/clock';
import { coverArea } from './coverLastPress';
import { isLaidOut } from './elementStyle';
import type { GUIComponent } from './GUIComponent';

/** The time in which a player may not yet have seen that a window has closed. */
const UNSEEN_MS = 500;
/** A drag that begins within this time was decided on before the window closed. */
const REACTION_MS = 300;

/** The window that has last closed without the player's doing. */
let closed: { readonly host: HTMLElement; readonly area: DOMRect; readonly time: number } | undefined;

const getAge = (): number => (closed ? clock.frameTime() - closed.time : Number.POSITIVE_INFINITY);

/**
 * To be called when something other than the player closes a window, such as the partner of a trade, while it is still
 * in sight. The player may be about to press one of its buttons or to drag an item into it, and must not hit what lay
 * beneath it.
 */
export function noteUnseenClosing(window: GUIComponent): void {
    if (!window._host || !window.isShown) return;
    closed = { host: window._host, area: window._host.getBoundingClientRect(), time: clock.frameTime() };
    for (const button of window.queryAll('ui-button').filter(isLaidOut))
        coverArea(button.getBoundingClientRect(), UNSEEN_MS);
}

/**
 * To be called for the place from which a window moves because another one has closed. The place takes no press as long
 * as the player may not have seen that. If the player has closed the other window, nothing happens.
 */
export function coverLeftPlace(area: DOMRect): void {
    const restMs = UNSEEN_MS - getAge();
    if (restMs > 0) coverArea(area, restMs);
}

/** Finds the closed window into which the player may still want to drag something when a drag begins now. */
export const findUnseenClosing = () => (getAge() < REACTION_MS ? closed : undefined);
