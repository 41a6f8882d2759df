interface GuideText {
    readonly icon: string;
    readonly labelKey: string;
    readonly textKey: string;
    /** The id of one of the buttons that this text explains. */
    readonly example?: string;
}

/** Either a button of the overlay, or an icon with its own texts. */
export type GuideEntry = { readonly button: string } | GuideText;

interface GuideSection {
    readonly titleKey: string;
    readonly entries: readonly GuideEntry[];
}

export const GuideLayout: readonly GuideSection[] = [
    {
        titleKey: 'GUIDE_SECTION_GENERAL',
        entries: [
            { button: 'toggleUIButton' },
            { button: 'fullscreenButton' },
            { icon: '🕹️', labelKey: 'GUIDE_JOYSTICK_LABEL', textKey: 'GUIDE_JOYSTICK' },
        ],
    },
    {
        titleKey: 'GUIDE_SECTION_SKILLBAR',
        entries: [
            { icon: 'F1', labelKey: 'GUIDE_SKILLROWS_LABEL', textKey: 'GUIDE_SKILLROWS', example: 'f1Button' },
            { button: 'switchshorcutButton' },
        ],
    },
    {
        titleKey: 'GUIDE_SECTION_ACTIONS',
        entries: [{ button: 'attackButton' }, { button: 'pickupButton' }, { button: 'talktonpcButton' }],
    },
    {
        titleKey: 'GUIDE_SECTION_LEFT',
        entries: [{ button: 'f10Button' }, { button: 'f12Button' }, { button: 'insButton' }],
    },
    {
        titleKey: 'GUIDE_SECTION_RIGHT',
        entries: [
            { button: 'toggleStatusButton' },
            { button: 'toggleTargetingButton' },
            { button: 'toggleAutoFollowButton' },
            { button: 'toggleAutoTargetButton' },
        ],
    },
];
