import { classicMail } from '../../../practice-server/subjects/commerce/classicMail';
import { wodexMail } from '../../../practice-server/subjects/commerce/wodexMail';
import { type Deeds, FIRST_BOX_BUTTON } from './Deed';
import type { Hand } from './Hand';

const openMail = ({ visitor }: Hand) => visitor.read(({ openWindowEntry }) => openWindowEntry('mail'));
/** The title of the next letter, such as "Tea 3" when the mailbox has two. */
const nameNext = (letters: readonly unknown[]) => `Tea ${letters.length + 1}`;
const titleRow = (window: string, letters: readonly { readonly title: string }[]) =>
    `${window} .subject:text-is("${letters[0]?.title}")`;

export const mailDeeds: Deeds = {
    letter: {
        ids: [0x0a6e, 0x09ed],
        async prepare(hand) {
            await openMail(hand);
            await hand.press('#Wodex .write');
            // If the server never confirmed the last letter, its window is still open. The game then asks whether to
            // discard that letter.
            await hand.pressIfSeen(FIRST_BOX_BUTTON);
            await hand.visitor.page.locator('#WriteWodex .confirm').waitFor();
            await hand.fill('#WriteWodex .name', 'Rowan');
            await hand.press('#WriteWodex .confirm');
            await hand.visitor.page.locator('#WriteWodex .balloon').waitFor();
            await hand.fill('#WriteWodex .subject', nameNext(hand.world.use(wodexMail).lettersOf(hand.player)));
            await hand.fill('#WriteWodex .zeny', '100');
        },
        buttons: ['#WriteWodex .send'],
        close: '#Wodex .close',
    },
    "letter's zeny": {
        ids: [0x09f1, 0x09f2],
        async prepare(hand) {
            await openMail(hand);
            await hand.press(titleRow('#Wodex', hand.world.use(wodexMail).lettersOf(hand.player)));
            await hand.visitor.page.locator('#ReadWodex .take-zeny').waitFor();
        },
        buttons: ['#ReadWodex .take-zeny'],
        close: '#Wodex .close',
    },
    'classic letter': {
        ids: [0x0248, 0x0249],
        async prepare(hand) {
            hand.world.use(classicMail).open(hand.player);
            await hand.press('#Mail .to-compose');
            await hand.fill('#Mail .header', nameNext(hand.world.use(classicMail).lettersOf(hand.player)));
            await hand.fill('#Mail .to', 'Rowan');
            await hand.press('#Mail .enter-zeny');
            await hand.fill('#Mail .zeny', '100');
            await hand.press('#Mail .confirm-zeny');
        },
        buttons: ['#Mail .send'],
        close: '#Mail .close',
    },
    "classic letter's zeny": {
        ids: [0x0244, 0x0245],
        async prepare(hand) {
            hand.world.use(classicMail).open(hand.player);
            await hand.press(titleRow('#Mail', hand.world.use(classicMail).lettersOf(hand.player)));
            await hand.visitor.page.locator('#ReadMail .carried.filled').waitFor();
        },
        buttons: ['#ReadMail .carried'],
        close: '#Mail .close',
    },
    'deletion of a letter': {
        ids: [0x09f5, 0x09f6],
        async prepare(hand) {
            await openMail(hand);
            await hand.press(titleRow('#Wodex', hand.world.use(wodexMail).lettersOf(hand.player)));
            await hand.visitor.page.locator('#ReadWodex .delete').waitFor();
            await hand.press('#ReadWodex .delete');
        },
        buttons: [FIRST_BOX_BUTTON],
        close: '#Wodex .close',
    },
    'deletion of a classic letter': {
        ids: [0x0243, 0x0257],
        async prepare(hand) {
            hand.world.use(classicMail).open(hand.player);
            await hand.press(titleRow('#Mail', hand.world.use(classicMail).lettersOf(hand.player)));
            await hand.visitor.page.locator('#ReadMail .delete').waitFor();
        },
        buttons: ['#ReadMail .delete'],
        close: '#Mail .close',
    },
};
