/** What windows and controls use of the layers above them; until a layer is there, its steps are left out. */
export interface WindowLinks {
    /** With null there is no entity under the pointer. */
    entities?: { setOverEntity(entity: null): void };
    gameEngine?: { reload(): void };
    phoneLayer?: {
        /** Gets every window's root while it is still empty. */
        restyleWindowRoot(root: ShadowRoot): void;
        /** Lets an element scroll by dragging; calling it again on the same element does nothing. */
        applyTouchScroll(element: HTMLElement): void;
    };
    /** Queues a command for a companion's script. */
    aiDriver?: { setmsg(companionId: number, text: string): void };
    slashCommands?: {
        add(
            name: string,
            description: string,
            callback: () => void,
            aliases?: readonly string[],
            isCustom?: boolean,
        ): void;
        /** Takes a command without its slash. */
        processCommand(text: string): void;
    };
    keyShortcuts?: {
        /** Runs what is bound to a key code; false when nothing is. */
        process(keyCode: number): boolean;
    };
}

export const WindowLinks: WindowLinks = {};
