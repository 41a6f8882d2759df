import type { Messages } from './writeMessages';

/** The boxes, the menus on the map and the look-ups that all windows use. */
export const commonMessages: Messages = {
    87: 'Trade with %s',
    88: 'Invite %s to the party',
    187: 'Unknown place',
    189: 'Close the equipment window first.',
    243: 'You carry too much to fight.',
    300: 'Enter the mail password',
    358: 'Add as a friend',
    360: 'Whisper',
    382: 'Invite %s to the guild',
    399: 'Offer an alliance',
    403: 'Declare a feud',
    592: 'Feed',
    593: 'Do a trick',
    594: 'Return to the egg',
    595: 'Take off the accessory',
    596: 'Look at the pet',
    756: 'Bound',
    1259: 'Enter a number',
    1360: 'See what %s wears',
    1807: 'min',
    1808: 'sec',
    1815: 'Enter your birth date',
};
