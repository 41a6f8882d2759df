/*
 * Supplies the texts for logging in, for choosing, creating and deleting characters, and for the
 * PIN. Most ids have a text of their own, written by hand, while a long list of refusals is filled
 * from one template that names the id. The record is keyed by id, and writeMessages later turns
 * the id into a position in the message file.
 */
import type { Messages } from './writeMessages';

/** Ids of refusals that never come from the practice server. They share one text. */
const RARE_REFUSALS =
    `241 264 266 305 310 368 439 440 529 530 575 576 577 578 579 606 607 678 681 703 704 705 706 707 708
    709 764 809 810 811 823 859 860 1123 1178 1179 1293 1309 1310 1311 1350 1351 1352 1353 1354 1364 1372 1373 1380 1381
    1393 1394 1429 1582 1583 1589 1751 1752 1786 1789 1793 1794 1830 1838 1839 1840 1841 1865 2410 2682 2731 2732 2929
    3196 3197 3198 3199 3200 3201 3202 3214 3314 3315 3316 3317 3318 3319 3320 3321 3322 3323 3324 3325 3326 3327 3328
    3439 3440 3453 3534 3539 3687 3818 3911 4190`.split(/\s+/);

/**
 * The template texts are spread in first, so that a text written out below replaces the one for
 * the same id. The test for doubled messages would not notice this, because it sees the finished
 * record. The ids are strings here: "241" gives "The server does not let you play just now (reason
 * 241)." The split takes line breaks and indents as one gap, but a space at either end of the list
 * would add an empty id.
 */
export const loginMessages: Messages = {
    ...Object.fromEntries(RARE_REFUSALS.map((id) => [id, `The server does not let you play just now (reason ${id}).`])),
    1: 'The server cannot be reached.',
    2: 'The character server has turned you away.',
    3: 'The server has ended the connection.',
    4: 'The server has closed.',
    5: 'Somebody else has logged in with this account.',
    6: 'There is no account of this name.',
    8: 'This account has run out.',
    9: 'The server has turned you away.',
    10: 'This name is taken.',
    11: 'This character cannot be created.',
    19: 'Delete this character for good?',
    208: 'This account may not enter this world.',
    267: 'The password is wrong.',
    296: 'The character is deleted in %d seconds.',
    298: 'This account is too young for such a character.',
    449: 'This account is blocked until %s.',
    482: '[New]',
    483: '(%d playing)',
    484: ': closed for repairs',
    1012: 'PIN',
    1013: 'New PIN',
    1014: 'New PIN again',
    1272: 'A name cannot have these signs.',
    1355: 'This slot cannot be used.',
    1811: 'The map of this character is closed just now.',
    1887: 'A PIN has 4 to 6 digits. A new one must differ from the old one, and be the same both times.',
    1889: 'Your PIN is set.',
    1891: 'Your PIN is changed.',
    1892: 'The PIN is wrong.',
    1893: 'This PIN could not be set.',
    1896: 'This PIN is not allowed.',
    1897: 'This PIN is too easy to guess.',
    1899: 'PIN',
    1900: 'Choose a PIN to guard your characters.',
    1905: 'Enter your PIN of 4 to 6 digits on the keypad.',
    1906: 'After three wrong ones you have to log in again.',
    2345: 'It is time to change your PIN.',
};
