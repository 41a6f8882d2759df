import { clock } from '../../core/clock';

/** Items that make the server open a dialog when they are used. */
const GuardedItemIds: readonly number[] = [62000, 62006, 62055];

export const isGuardedItem = (itemId: number | string): boolean => GuardedItemIds.includes(Number(itemId));

/** Decides when the HUD's buttons must do nothing because of a dialog of the game. */
export interface DialogGuard {
    /** Whether the buttons must do nothing: a dialog is open or expected, or has only just closed. */
    readonly blocked: boolean;
    /**
     * Milliseconds until the buttons work again by themselves. 0 if they work already, and while a dialog is open,
     * since nobody knows when the player will close it.
     */
    readonly remainingMs: number;
    observe(isDialogOpen: boolean): void;
    /**
     * Called before an item is used. Returns false if the item must not be used now, because the buttons are blocked.
     * An item that opens a dialog blocks them at once, so that it isn't used again before its dialog comes.
     */
    beginItem(itemId: number): boolean;
    cancelPending(): void;
    reset(): void;
}

export function createDialogGuard({
    now = () => clock.frameTime(),
    pendingMs = 3000,
    settleMs = 400,
} = {}): DialogGuard {
    let isOpen = false;
    let pendingUntil = 0;
    let settledAt = 0;
    const getRemainingMs = () => (isOpen ? 0 : Math.max(0, Math.max(pendingUntil, settledAt) - now()));
    const isBlocked = () => isOpen || getRemainingMs() > 0;

    return {
        get blocked() {
            return isBlocked();
        },
        get remainingMs() {
            return getRemainingMs();
        },
        observe(isDialogOpen) {
            if (isDialogOpen) pendingUntil = 0;
            else if (isOpen) settledAt = now() + settleMs;
            isOpen = isDialogOpen;
        },
        beginItem(itemId) {
            if (isBlocked()) return false;
            if (isGuardedItem(itemId)) pendingUntil = now() + pendingMs;
            return true;
        },
        cancelPending() {
            pendingUntil = 0;
        },
        reset() {
            isOpen = false;
            pendingUntil = settledAt = 0;
        },
    };
}
