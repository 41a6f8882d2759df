import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { setScreen, takeShot } from '../../../../tools/testing/useSampleGame';
import { Session } from '../../../core/state/Session';
import { getMessage } from '../../../db/lookups/messages';
import { PACKET } from '../../../network/packets/PACKET';
import { bag } from '../../../player/belongings/bag';
import { InputBox } from '../../../ui/boxes/InputBox/InputBox';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { pressBack } from '../../../ui/window/keyRouting';
import { Inventory } from '../../../windows/items/Inventory/Inventory';
import { Mail } from '../../../windows/mail/Mail/Mail';
import { ReadMail } from '../../../windows/mail/ReadMail';
import { ReadWodex } from '../../../windows/mail/ReadWodex';
import { Wodex } from '../../../windows/mail/Wodex/Wodex';
import { WriteWodex } from '../../../windows/mail/WriteWodex';
import { ItemHandlers } from '../items/ItemHandlers';
import { MailHandlers } from './MailHandlers';
import { WodexHandlers } from './WodexHandlers';

const { CZ, ZC } = PACKET;
const stay = useHandlers([ItemHandlers, MailHandlers, WodexHandlers], { date: 20_250_716 });

const DRAUGHTS = { index: 2, ITID: 501, type: 0, count: 5, IsIdentified: 1 };

const textsOf = (window: GUIComponent, selector: string) => window.queryAll(selector).map((el) => el.textContent);
const field = (window: GUIComponent, selector: string) => window.query<HTMLInputElement>(selector);
const expectLines = (...ids: number[]) => expect(stay.texts).toEqual(ids.map((id) => getMessage(id)));
const idsOf = (requests: readonly { MailID: number }[]) => requests.map(({ MailID }) => MailID);
const confirmPrompt = () =>
    document.querySelector('#WinPrompt')?.shadowRoot?.querySelector<HTMLElement>('.btn')?.click();

function click(window: GUIComponent, ...selectors: string[]): void {
    for (const selector of selectors) window.query(selector).click();
}

function fill(window: GUIComponent, values: Record<string, string>): void {
    for (const [selector, value] of Object.entries(values)) {
        Object.assign(field(window, selector), { value }).dispatchEvent(new Event('input'));
    }
}

function drop(target: HTMLElement, from: string, amount?: number): void {
    const dataTransfer = new DataTransfer();
    dataTransfer.setData('Text', JSON.stringify({ type: 'item', from, data: DRAUGHTS }));
    target.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }));
    if (amount !== undefined) InputBox.onSubmitRequest(amount);
}

beforeEach(() => {
    Session.zeny = 10_000;
    Inventory.append();
    bag.setItems([{ ...DRAUGHTS }]);
});

describe('the newer system', () => {
    const mail = (MailID: number, more = {}) => ({
        ...{ openType: 0, MailID, Isread: MailID % 2, type: 0, SenderName: '<b>Hazel</b>' },
        ...{ expireDateTime: 172_799, Titlelength: 0, title: `Letter ${MailID}`, ...more },
    });
    const list = (...MailList: ReturnType<typeof mail>[]) => stay.receive(ZC.ACK_WODEX_LIST3, { MailList });
    const many = (count: number, more = {}) => Array.from({ length: count }, (_, at) => mail(at + 1, more));

    test('a new list keeps the chosen tab, and the page if it still exists', async () => {
        Wodex.toggle();
        list(...many(7, { openType: 1, type: 6 }), mail(8));
        expect(textsOf(Wodex, '.row')).toEqual(['Letter 8<b>Hazel</b>1 days']);
        click(Wodex, '.ui-tabs button');
        await takeShot('wodex-list');
        click(Wodex, '.next', '.next');
        expect(textsOf(Wodex, '.subject')).toEqual(['Letter 7']);
        list(mail(1, { openType: 1 }), mail(8));
        expect(textsOf(Wodex, '.subject')).toEqual(['Letter 1']);
        click(Wodex, '.close');
        expect([stay.sent(CZ.OPEN_WODEXBOX).length, stay.sent(CZ.CLOSE_WODEXBOX).length]).toEqual([1, 1]);
    });

    test('a list that was asked for does not open the mailbox again, and one that the server sends by itself does', () => {
        Wodex.toggle();
        click(Wodex, '.refresh', '.close');
        const shown = [1, 2, 3].map((id) => {
            list(mail(id));
            return Wodex.isShown;
        });
        expect(shown).toEqual([false, false, true]);
    });

    test('a question about all mails closes with the next one, and with the mailbox', () => {
        const asked = () => document.querySelectorAll('#WinPrompt').length;
        Wodex.toggle();
        click(Wodex, '.retrieve-all', '.delete-all');
        expect(asked()).toBe(1);
        click(Wodex, '.close');
        expect(asked()).toBe(0);
    });

    test('a list that was lost with the connection does not count against one that the server sends by itself', () => {
        Wodex.toggle();
        click(Wodex, '.close');
        stay.resume();
        list(mail(1));
        expect(Wodex.isShown).toBe(true);
    });

    test.each([
        ['r 2', 1, ['Letter 2']],
        ['r 2', 2, []],
        ['Wre', 2, ['Letter 2']],
        [' 2', 1, ['Letter 1']],
    ])('searching "%s" by choice %i', (text, choice, titles) => {
        list(mail(1), mail(2, { openType: 2, SenderName: 'Wren' }));
        fill(Wodex, { '.search-text': text });
        click(Wodex, `.choice:nth-child(${choice})`, '.search');
        expect(textsOf(Wodex, '.subject')).toEqual(titles);
    });

    test('"take all" and "delete all" choose the mails by their attachments', () => {
        list(...[0, 2, 4, 6, 12].map((type) => mail(100 + type, { type })));
        for (const button of ['.retrieve-all', '.delete-all']) {
            click(Wodex, button);
            confirmPrompt();
        }
        expect(idsOf(stay.sent(CZ.REQ_ZENY_FROM_WODEX))).toEqual([102, 106]);
        expect(idsOf(stay.sent(CZ.REQ_ITEM_FROM_WODEX))).toEqual([104, 106]);
        expect(idsOf(stay.sent(CZ.REQ_DELETE_WODEX))).toEqual([100]);
        expectLines(2612, 2612, 2612, 2612);
    });

    test('a mail that was emptied or deleted is not requested again', () => {
        const pressAll = (button: string) => {
            click(Wodex, button);
            confirmPrompt();
        };
        list(mail(1, { type: 2 }));
        for (const _press of [1, 2]) pressAll('.retrieve-all');
        stay.receive(ZC.ACK_READ_WODEX2, { MailID: 1, zeny: 5 });
        click(ReadWodex, '.take-zeny');
        stay.receive(ZC.ACK_ZENY_FROM_WODEX, { MailID: 1 });
        pressAll('.retrieve-all');
        for (const _press of [1, 2]) pressAll('.delete-all');
        stay.receive(ZC.ACK_DELETE_WODEX, { MailID: 1 });
        pressAll('.delete-all');
        expect([stay.sent(CZ.REQ_ZENY_FROM_WODEX), stay.sent(CZ.REQ_DELETE_WODEX)].map(idsOf)).toEqual([[1], [1]]);
        expectLines(2591, 1038);
    });

    test('a row shows at once that its mail was read and emptied, and stays marked as deleted', async () => {
        list(mail(2, { type: 6 }));
        const picture = (part: string) => Wodex.query(`.row .${part}`).style.backgroundImage;
        await expect.poll(() => [picture('state'), picture('carried')]).not.toContain('');
        const unread = picture('state');
        stay.receive(ZC.ACK_READ_WODEX2, { MailID: 2, zeny: 5 });
        await expect.poll(() => picture('state')).not.toBe(unread);
        stay.receive(ZC.ACK_DELETE_WODEX, { MailID: 2 });
        for (const answer of [ZC.ACK_ZENY_FROM_WODEX, ZC.ACK_ITEM_FROM_WODEX]) stay.receive(answer, { MailID: 2 });
        await expect.poll(() => picture('carried')).toBe('');
        expect(textsOf(Wodex, '.texts')).toEqual([getMessage(2907)]);
    });

    test('answers and prompts act on the mail that they are about', () => {
        list(mail(1));
        stay.receive(ZC.ACK_READ_WODEX2, { MailID: 1, zeny: 1_234_567 });
        stay.receive(ZC.ACK_ZENY_FROM_WODEX, { MailID: 2 });
        stay.receive(ZC.ACK_ZENY_FROM_WODEX, { MailID: 1, result: 2 });
        expect(textsOf(ReadWodex, '.zeny')).toEqual(['1,234,567']);
        stay.receive(ZC.ACK_ZENY_FROM_WODEX, { MailID: 1, result: 3 });
        expect(textsOf(ReadWodex, '.zeny')).toEqual(['']);

        click(ReadWodex, '.delete');
        stay.receive(ZC.ACK_READ_WODEX2, { MailID: 2 ** 40, openType: 2 });
        expect(ReadWodex).toMatchObject({ MailID: 2 ** 40, openType: 2, SenderName: '' });
        confirmPrompt();
        expect(idsOf(stay.sent(CZ.REQ_DELETE_WODEX))).toEqual([1]);
        stay.receive(ZC.ACK_DELETE_WODEX, { MailID: 1 });
        expect([textsOf(Wodex, '.texts'), ReadWodex.isShown]).toEqual([[getMessage(2907)], true]);
        stay.receive(ZC.ACK_DELETE_WODEX, { MailID: 2 ** 40 });
        expect(ReadWodex.isShown).toBe(false);
        expectLines(2591, 2593, 2591, 1038, 1038);
    });

    test('a letter is deleted only when it holds nothing, also after a refused or a partial "Take"', () => {
        const look = { location: 0, viewSprite: 0, IsDamaged: 0, RefiningLevel: 0, bindOnEquipType: 0, Options: [] };
        const attached = { ...DRAUGHTS, ...look, slot: { card1: 0, card2: 0, card3: 0, card4: 0 } };
        const isDeleted = () => {
            click(ReadWodex, '.delete');
            confirmPrompt();
            return stay.sent(CZ.REQ_DELETE_WODEX).length > 0;
        };
        const take = (part: string, answer: typeof ZC.ACK_ITEM_FROM_WODEX, result: number) => {
            click(ReadWodex, part);
            stay.receive(answer, { MailID: 1, result });
            return isDeleted();
        };
        stay.receive(ZC.ACK_READ_WODEX2, { MailID: 1, zeny: 5, ItemList: [attached] });
        expect([
            isDeleted(),
            take('.take-items', ZC.ACK_ITEM_FROM_WODEX, 2),
            take('.take-zeny', ZC.ACK_ZENY_FROM_WODEX, 0),
            take('.take-items', ZC.ACK_ITEM_FROM_WODEX, 0),
        ]).toEqual([false, false, false, true]);
        expectLines(2612, 2590, 2612, 2591, 2612, 2588);
    });

    test('a letter goes only to the confirmed name, and only when it can be paid', async () => {
        stay.receive(ZC.ACK_OPEN_WRITE_WODEX, { receiveName: '%Ha\tzel' });
        click(WriteWodex, '.send', '.confirm');
        await takeShot('wodex-write');
        fill(WriteWodex, { '.name': 'Wren', '.subject': `é${'x'.repeat(29)}`, '.zeny': '9805' });
        stay.receive(ZC.CHECK_RECEIVE_CHARACTER_NAME, { CharID: 7 });
        expect(field(WriteWodex, '.name')).toMatchObject({ value: 'Hazel', readOnly: true });
        expect(textsOf(WriteWodex, '.tax-text.too-much')).toEqual(['196']);
        click(WriteWodex, '.send');
        expectLines(2611, 2643);
        fill(WriteWodex, { '.zeny': '9804' });
        click(WriteWodex, '.send');
        expect(stay.sent(CZ.REQ_SEND_WODEX2)).toMatchObject([
            { receiver: 'Hazel', sender: 'Rowan', CharID: 7, zeny: 9804, Titlelength: 25, Bodylength: 1, body: '\0' },
        ]);
    });

    test('the answer about a name counts only for that name, and for the letter that asked', () => {
        stay.receive(ZC.ACK_OPEN_WRITE_WODEX, { receiveName: 'Hazel' });
        click(WriteWodex, '.confirm');
        fill(WriteWodex, { '.name': 'Wern' });
        click(WriteWodex, '.confirm');
        stay.receive(ZC.CHECK_RECEIVE_CHARACTER_NAME, { CharID: 7 });
        expect(WriteWodex).toMatchObject({ receiver: 'Hazel', CharID: 7 });

        stay.receive(ZC.ACK_OPEN_WRITE_WODEX, { receiveName: 'Hazel' });
        click(WriteWodex, '.confirm', '.close');
        stay.receive(ZC.ACK_OPEN_WRITE_WODEX, { receiveName: 'Wren' });
        stay.receive(ZC.CHECK_RECEIVE_CHARACTER_NAME2, { CharID: 7, name: 'Hazel' });
        expect([field(WriteWodex, '.name').value, WriteWodex.receiver]).toEqual(['Wren', undefined]);
        click(WriteWodex, '.confirm');
        stay.receive(ZC.CHECK_RECEIVE_CHARACTER_NAME);
        click(WriteWodex, '.confirm');
        expect(stay.sent(CZ.CHECK_RECEIVE_CHARACTER_NAME).length).toBe(4);
    });

    test.each(['.subject', '.letter'])('a letter with something in %s goes only when the player says so', (part) => {
        stay.receive(ZC.ACK_OPEN_WRITE_WODEX, { receiveName: 'Hazel' });
        fill(WriteWodex, { [part]: 'Dear' });
        Wodex.requestOpenWriteWodex('Wren');
        expect(stay.sent(CZ.REQ_OPEN_WRITE_WODEX)).toEqual([]);
        confirmPrompt();
        stay.receive(ZC.ACK_OPEN_WRITE_WODEX, { receiveName: 'Wren' });
        // An answer about an earlier letter must not close the new one.
        stay.receive(ZC.ACK_SEND_WODEX);
        expect([stay.sent(CZ.REQ_OPEN_WRITE_WODEX).length, WriteWodex.isShown]).toEqual([1, true]);
    });

    test.each([
        {
            name: 'that is refused',
            end() {
                click(WriteWodex, '.send');
                stay.receive(ZC.ACK_SEND_WODEX, { result: 1 });
            },
        },
        { name: 'that a warp cuts short', end: () => WriteWodex.remove() },
        { name: 'that "Back" closes', end: pressBack },
    ])('a letter $name leaves its text to the next one, unless that goes to somebody else', ({ end }) => {
        stay.receive(ZC.ACK_OPEN_WRITE_WODEX, { receiveName: 'Hazel' });
        click(WriteWodex, '.confirm');
        stay.receive(ZC.CHECK_RECEIVE_CHARACTER_NAME, { CharID: 7 });
        fill(WriteWodex, { '.letter': 'Dear' });
        end();
        expect(WriteWodex.isShown).toBe(false);
        const letters = ['Wren', '', ''].map((receiveName) => {
            stay.receive(ZC.ACK_OPEN_WRITE_WODEX, { receiveName });
            return field(WriteWodex, '.letter').value;
        });
        expect(letters).toEqual(['', 'Dear', '']);
    });

    test('a letter stands beside the mailbox, however wide that is', async () => {
        const measure = () => [Wodex, WriteWodex].map((shown) => shown._host!.getBoundingClientRect());
        await setScreen(640, 360);
        Wodex.toggle();
        stay.receive(ZC.ACK_OPEN_WRITE_WODEX);
        const [besideSmall, small] = measure();
        expect(small.right).toBeLessThanOrEqual(besideSmall.left);
        await setScreen(1280, 720);
        Wodex.ui?.css({ left: 100, width: 400 });
        stay.receive(ZC.ACK_OPEN_WRITE_WODEX);
        const [mailbox, letter] = measure();
        expect([mailbox.width, letter.left - mailbox.right]).toEqual([400, 21]);
    });

    test("no more pieces are attached than the stack has, and the window follows the server's answers", () => {
        stay.receive(ZC.ACK_OPEN_WRITE_WODEX);
        drop(WriteWodex.query('.attachments'), 'CartItems');
        drop(WriteWodex.query('.attachments'), 'Inventory', 65_537);
        expect(stay.sent(CZ.REQ_ADD_ITEM_WODEX)).toMatchObject([{ index: 2, count: 5 }]);
        for (const count of [3, 2]) stay.receive(ZC.ACK_ADD_ITEM_WODEX2, { ...DRAUGHTS, count, weight: 35, grade: 2 });
        stay.receive(ZC.ACK_REMOVE_WODEX_ITEM, { result: 0, index: 2, count: 5 });
        expect(textsOf(WriteWodex, '.count, .weight-text, .tax-text')).toEqual(['5', '35  2000', '2500']);
        expect(WriteWodex.getItemByIndex(2)?.enchantgrade).toBe(2);
        drop(Inventory.query('.ui-window'), 'WriteWodex', 65_537);
        expect(stay.sent(CZ.REQ_REMOVE_WODEX_ITEM)).toMatchObject([{ index: 2, count: 5 }]);
        stay.receive(ZC.ACK_REMOVE_WODEX_ITEM, { result: 1, index: 2, count: 5 });
        expect(textsOf(WriteWodex, '.count, .tax-text')).toEqual(['0']);
        expectLines(2594, 2594, 2589, 2588);
    });
});

describe('the classic system', () => {
    const compose = () => {
        stay.receive(ZC.MAIL_WINDOWS);
        click(Mail, '.to-compose');
    };

    test('the inbox is paged, and a mail that carries something is not deleted', async () => {
        await setScreen(640, 360);
        stay.receive(ZC.MAIL_WINDOWS);
        const mailList = Array.from({ length: 8 }, (_, at) => ({
            ...{ MailID: at + 1, HEADER: '<i>A very long greeting</i>', isOpen: at % 2 },
            ...{ FromName: 'Hazel of the Meadow', DeleteTime: 1_709_640_000 },
        }));
        stay.receive(ZC.MAIL_REQ_GET_LIST, { mailList });
        stay.receive(ZC.MAIL_REQ_OPEN, {
            MailID: 8,
            Header: 'Hello',
            FromName: 'Hazel',
            Money: 25_000,
            msg: '(no message)',
        });
        await takeShot('mail-inbox');
        click(Mail, '.next', '.next', '.subject');
        expect(textsOf(Mail, '.row a, .pages')).toEqual(['Hazel of the Me...', '<i>A very long greeting...', '2/2']);
        expect(idsOf(stay.sent(CZ.MAIL_OPEN))).toEqual([8]);
        expect([field(ReadMail, '.zeny').value, ...textsOf(ReadMail, '.letter')]).toEqual(['25,000', '']);

        click(ReadMail, '.delete', '.carried');
        stay.receive(ZC.MAIL_REQ_GET_ITEM, { Result: 1 });
        click(ReadMail, '.delete', '.carried', '.carried');
        stay.receive(ZC.MAIL_REQ_GET_ITEM);
        click(ReadMail, '.carried', '.delete');
        click(ReadMail, '.delete', '.return');
        expect([stay.sent(CZ.MAIL_GET_ITEM), stay.sent(CZ.MAIL_DELETE)].map(idsOf)).toEqual([[8, 8], [8]]);
        stay.receive(ZC.MAIL_REQ_OPEN, { MailID: 7, Header: 'Tea', FromName: 'Wren' });
        stay.receive(ZC.ACK_MAIL_DELETE, { MailID: 8 });
        expect([ReadMail.isShown, stay.sent(CZ.REQ_MAIL_RETURN)], 'the next letter stays open').toEqual([true, []]);
        expectLines(1105, 1105, 1038);
    });

    test('a letter that may have kept something is read again before it can be deleted', () => {
        const open = (Money: number) => stay.receive(ZC.MAIL_REQ_OPEN, { MailID: 8, FromName: 'Hazel', Money });
        open(5000);
        click(ReadMail, '.carried');
        stay.receive(ZC.MAIL_REQ_GET_ITEM, { Result: 2 });
        click(ReadMail, '.delete');
        expect([idsOf(stay.sent(CZ.MAIL_OPEN)), stay.sent(CZ.MAIL_DELETE)]).toEqual([[8], []]);
        open(0);
        click(ReadMail, '.delete');
        expect(idsOf(stay.sent(CZ.MAIL_DELETE))).toEqual([8]);
        open(5000);
        click(ReadMail, '.carried', '.close');
        stay.receive(ZC.MAIL_REQ_GET_ITEM, { Result: 2 });
        expect(stay.sent(CZ.MAIL_OPEN), 'a closed letter stays closed').toHaveLength(1);
        open(5000);
        click(ReadMail, '.carried');
        stay.receive(ZC.MAIL_REQ_GET_ITEM, { Result: 2 });
        click(ReadMail, '.close');
        open(700);
        expect(ReadMail.isShown, 'also when it is closed while it is read again').toBe(false);
        open(700);
        expect(ReadMail.isShown, 'until the player opens it').toBe(true);
    });

    test.each([
        {
            name: 'when it is read again without an answer',
            take() {
                vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
                onTestFinished(() => void vi.useRealTimers());
                stay.receive(ZC.MAIL_REQ_GET_ITEM, { Result: 2 });
                vi.advanceTimersByTime(10_000);
            },
        },
        {
            name: 'when the answer about an earlier letter comes late',
            take() {
                stay.receive(ZC.MAIL_REQ_OPEN, { MailID: 9, FromName: 'Hazel', Money: 700 });
                click(ReadMail, '.carried');
                for (const Result of [0, 1]) stay.receive(ZC.MAIL_REQ_GET_ITEM, { Result });
            },
        },
    ])('a letter that still holds something is not deleted $name', ({ take }) => {
        stay.receive(ZC.MAIL_REQ_OPEN, { MailID: 8, FromName: 'Hazel', Money: 5000 });
        click(ReadMail, '.carried');
        take();
        click(ReadMail, '.delete');
        expect(stay.sent(CZ.MAIL_DELETE)).toEqual([]);
    });

    test('only items of the inventory can be attached, and refused ones return to it', () => {
        compose();
        fill(Mail, { '.letter': 'Dear' });
        drop(Mail.query('.letter'), 'SkillList');
        drop(Mail.query('.attachments'), 'CartItems');
        drop(Mail.query('.attachments'), 'Inventory', 99);
        expect(bag.carried.get(2)).toBeUndefined();
        stay.receive(ZC.ACK_MAIL_ADD_ITEM, { Index: 2, result: 1 });
        drop(Mail.query('.attachments'), 'Inventory', 2);
        stay.receive(ZC.ACK_MAIL_ADD_ITEM, { Index: 2 });
        expect(stay.sent(CZ.MAIL_ADD_ITEM).map(({ count }) => count)).toEqual([5, 2]);
        expect([bag.carried.get(2)?.count, ...textsOf(Mail, '.count')]).toEqual([3, '2']);
        expect(field(Mail, '.letter').value).toBe('Dear');
    });

    test.each([
        ['nothing', [], []],
        ['an item that is not answered for', ['drop'], [1, 0]],
        ['an item', ['drop', 'answer'], [1, 0]],
    ])('closing a letter with %s attached brings everything back into the inventory', (_, steps, resets) => {
        compose();
        if (steps.includes('drop')) drop(Mail.query('.attachments'), 'Inventory', 2);
        if (steps.includes('answer')) stay.receive(ZC.ACK_MAIL_ADD_ITEM, { Index: 2 });
        click(Mail, '.close');
        expect(stay.sent(CZ.MAIL_RESET_ITEM).map(({ Type }) => Type)).toEqual([0, ...resets]);
        expect(Mail.isShown).toBe(false);
    });

    test('a letter is sent only with a title and confirmed zeny, and its text is cut to fit the length byte', () => {
        compose();
        click(Mail, '.enter-zeny', '.send');
        fill(Mail, { '.zeny': '15,000', '.to': '%Ha\tzel', '.letter': `$${'é'.repeat(190)}` });
        click(Mail, '.confirm-zeny', '.send');
        fill(Mail, { '.header': 'Hello' });
        click(Mail, '.send', '.send');
        expect(stay.sent(CZ.MAIL_ADD_ITEM)).toMatchObject([{ index: 0, count: 10_000 }]);
        expect(stay.sent(CZ.MAIL_SEND)).toMatchObject([{ ReceiveName: 'Hazel', msg_len: 254, msg: 'é'.repeat(127) }]);
        stay.receive(ZC.MAIL_REQ_SEND, { Result: 1 });
        click(Mail, '.send');
        expect([stay.sent(CZ.MAIL_SEND).length, field(Mail, '.zeny').value]).toEqual([2, '0']);
        expectLines(1110, 1106, 1032);
    });

    test('only the letter to a friend has no way back to the inbox', async () => {
        Mail.replyNewMailFriends('Hazel');
        await expect.poll(() => field(Mail, '.to').value).toBe('Hazel');
        click(Mail, '.to-inbox');
        expect(Mail.query('.inbox').hidden).toBe(true);
        click(Mail, '.cancel');
        expect(Mail.isShown).toBe(false);
        compose();
        click(Mail, '.cancel');
        expect([Mail.isShown, Mail.query('.inbox').hidden]).toEqual([true, false]);
    });
});

test('no handler throws on empty or unknown values', () => expect(stay.findThrowingHandlers()).toEqual([]));
