import type { PressRules } from '../kit/recognizePress';

/** The party voice, as the menu and the party list use it. */
export interface HudVoice {
    isOn(): boolean;
    openParty(): void;
    toggleParty(): void;
    leaveParty(): void;
}

export interface HudEntry {
    readonly label: string;
    /** A key of the HUD's pictures or line icons. */
    readonly icon: string;
    readonly id?: string;
    /** The tooltip and the name for assistive technology, where they differ from the label. */
    readonly title?: string;
    readonly action: () => void;
    /** For a button that can be held too. */
    readonly press?: PressRules;
    /** Hands over each button that is made of the entry, for marks, counts and holds. */
    readonly onButton?: (button: HTMLButtonElement) => void;
}

interface HudServiceRecord {
    /** The game menu puts them in its own order, by their labels. */
    readonly menuEntries: HudEntry[];
    readonly combatShortcuts: HudEntry[];
    /** Beside the status card. */
    readonly progressionActions: HudEntry[];
    /** Between Camera and Settings. */
    readonly quickButtons: HudEntry[];
    /** Run whenever the game menu opens. */
    readonly onMenuOpen: (() => void)[];
    voice?: HudVoice;
    /** Filled by the game menu, for a service's "Back". */
    openGameMenu?: () => void;
}

/** What the online services add to the HUD, which imports none of them. They fill it before the HUD is built. */
export const HudServices: HudServiceRecord = {
    menuEntries: [],
    combatShortcuts: [],
    progressionActions: [],
    quickButtons: [],
    onMenuOpen: [],
};
