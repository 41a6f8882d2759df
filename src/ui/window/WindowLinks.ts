import type { GUIComponent } from './GUIComponent';

/** What windows and controls ask of the floors above; the launcher fills it, `gameEngine` and `phoneLayer` only online. */
export interface WindowLinks {
    /** With null there is no entity under the pointer. */
    entities?: { setOverEntity(entity: null): void };
    gameEngine?: { reload(): void };
    phoneLayer?: {
        /** Gets every window's root while it is still empty. */
        restyleWindowRoot(root: ShadowRoot, window: GUIComponent): void;
        /** Lets an element scroll by dragging; calling it again on the same element does nothing. */
        applyTouchScroll(element: HTMLElement): void;
    };
    aiDriver?: {
        HOM_AGGRESSIVE: boolean;
        MER_AGGRESSIVE: boolean;
        /** Queues a command for a companion's script. */
        setmsg(companionId: number, text: string): void;
        /** Runs a text of Lua in the homunculus's scripts, or else in the mercenary's. */
        exec(text: string, isHomunculus: boolean): void;
        reset(): void;
    };
}

export const WindowLinks: WindowLinks = {};
