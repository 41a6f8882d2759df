import { clock } from '../../core/clock';

/** Items that make the server open a dialog when they are used. */
const GuardedItemIds: readonly number[] = [62000, 62006, 62055];

export const isGuardedItem = (itemId: number | string): boolean => GuardedItemIds.includes(Number(itemId));

export interface DialogGuard {
    /** True while a dialog is open or expected, and shortly after it has closed. */
    readonly blocked: boolean;
    /** The time until `blocked` ends by itself. 0 when nothing is blocked, or when an open dialog must close first. */
    readonly remainingMs: number;
    observe(isDialogOpen: boolean): void;
    /**
     * Asks whether an item may be used now; false while blocked. After an item that opens a dialog, that dialog is
     * expected.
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
