let currentSet: 1 | 2 = 1;

/** Which half of the hotkey bar the gamepad's buttons fire. */
export const ShortCutSet = {
    getCurrentSet: (): 1 | 2 => currentSet,

    /** Takes 1 or 2, and ignores other numbers. */
    set(wanted: number): void {
        if (wanted === 1 || wanted === 2) currentSet = wanted;
    },

    toggle(): void {
        currentSet = currentSet === 1 ? 2 : 1;
    },
};
