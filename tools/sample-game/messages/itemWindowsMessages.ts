import type { Messages } from './writeMessages';

/** Item details, cart and storage. */
export const itemWindowsMessages: Messages = {
    169: 'Storage',
    222: 'Cart',
    1255: '^ff0000Yours until %s.^000000',
    1294: 'Read',
    1295: 'Read aloud',
    2788: 'Cannot be dropped',
    2789: 'Cannot be stored',
    2790: 'Cannot go into a cart',
    2791: 'Cannot be mailed',
    2792: 'Cannot be traded',
    2794: 'Cannot go into the guild storage',
    2795: 'Cannot be sold to a trader',
    2796: 'Restrictions',
    2922: 'Try on',
};
