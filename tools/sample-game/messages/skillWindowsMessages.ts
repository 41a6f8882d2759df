/*
 * Supplies two texts, a prompt for a target and a title.
 */
import type { Messages } from './writeMessages';

export const skillWindowsMessages: Messages = {
    234: 'Choose a target.',
    283: 'Skill Tree',
};
