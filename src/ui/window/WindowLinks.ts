import type { GUIComponent } from './GUIComponent';

/**
 * Functions of higher floors that windows and controls use. The launcher fills them in; `gameEngine` and `phoneLayer`
 * exist only in online play.
 */
export interface WindowLinks {
    /** Tells which entity is under the pointer; null means none. */
    entities?: { setOverEntity(entity: null): void };
    gameEngine?: { reload(): void };
    phoneLayer?: {
        /** Called for every new window before it has content. */
        restyleWindowRoot(root: ShadowRoot, window: GUIComponent): void;
        /** Makes an element scrollable by dragging. Further calls for the same element do nothing. */
        applyTouchScroll(element: HTMLElement): void;
    };
    aiDriver?: {
        HOM_AGGRESSIVE: boolean;
        MER_AGGRESSIVE: boolean;
        /** Adds a command to the queue of a companion's script. */
        setmsg(companionId: number, text: string): void;
        /** Runs Lua code in the scripts of the homunculus, or else of the mercenary. */
        exec(text: string, isHomunculus: boolean): void;
        reset(): void;
        /** Whether the player has no working scripts for the homunculus, or else for the mercenary. */
        lacksOwnScripts(isHomunculus: boolean): boolean;
    };
}

export const WindowLinks: WindowLinks = {};
