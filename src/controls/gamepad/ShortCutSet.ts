let currentSet: 1 | 2 = 1;

/** The half of the hotkey bar that the gamepad's buttons use now. */
export const ShortCutSet = {
    getCurrentSet: (): 1 | 2 => currentSet,

    /** Chooses set 1 or 2. Other numbers are ignored. */
    set(wanted: number): void {
        if (wanted === 1 || wanted === 2) currentSet = wanted;
    },

    toggle(): void {
        currentSet = currentSet === 1 ? 2 : 1;
    },
};
