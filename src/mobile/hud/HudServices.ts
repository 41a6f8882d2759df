import type { PressRules } from '../../controls/touch/recognizePress';

/** What the menu and the party list need of the voice chat. */
export interface HudVoice {
    isOn(): boolean;
    openParty(): void;
    toggleParty(): void;
    leaveParty(): void;
}

export interface HudEntry {
    readonly label: string;
    /** The name of a picture in `HudPictures` or `HudLineIcons`. */
    readonly icon: string;
    readonly id?: string;
    /** The tooltip and the name for screen readers. By default this is the label. */
    readonly title?: string;
    readonly action: () => void;
    /** Further rules for presses, for a button that can also be held. */
    readonly press?: PressRules;
    /** Called with each button that is made for this entry, so that the service can change it later. */
    readonly onButton?: (button: HTMLButtonElement) => void;
}

interface HudServiceRecord {
    /** Entries for the game menu, which sorts them by an order of its own. */
    readonly menuEntries: HudEntry[];
    readonly combatShortcuts: HudEntry[];
    /** Buttons beside the status card. */
    readonly progressionActions: HudEntry[];
    /** Buttons between Camera and Settings. */
    readonly quickButtons: HudEntry[];
    /** Functions that run whenever the game menu opens. */
    readonly onMenuOpen: (() => void)[];
    voice?: HudVoice;
    /** Opens the game menu. The menu sets this, and the "Back" buttons of services use it. */
    openGameMenu?: () => void;
}

/** Entries that the online services add to the HUD before it is built, so that the HUD imports no service. */
export const HudServices: HudServiceRecord = {
    menuEntries: [],
    combatShortcuts: [],
    progressionActions: [],
    quickButtons: [],
    onMenuOpen: [],
};
