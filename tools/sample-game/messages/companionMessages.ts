/*
 * Supplies the texts about pets: hatching an egg, feeding, and the words for how hungry and how
 * fond a pet is.
 */
import type { Messages } from './writeMessages';

export const companionMessages: Messages = {
    584: 'Your Pet',
    591: 'You have no %s to give.',
    598: 'Worn',
    599: 'Which egg shall hatch?',
    600: 'None',
    601: 'Feed your companion now?',
    667: 'Starving',
    668: 'Peckish',
    669: 'So-so',
    670: 'Well fed',
    671: 'Bursting',
    672: 'Wary',
    673: 'Timid',
    674: 'Fond',
    675: 'Devoted',
    2577: 'Feeds itself',
};
