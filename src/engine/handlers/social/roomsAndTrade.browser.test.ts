import { beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { setScreen, takeShot } from '../../../../tools/testing/useSampleGame';
import { Session } from '../../../core/state/Session';
import { getMessage } from '../../../db/lookups/messages';
import { Entity } from '../../../entities/Entity';
import { PACKET } from '../../../network/packets/PACKET';
import { bag } from '../../../player/belongings/bag';
import { chatRoom } from '../../../player/company/chatRoom';
import { ContextMenu } from '../../../ui/boxes/ContextMenu/ContextMenu';
import { InputBox } from '../../../ui/boxes/InputBox/InputBox';
import { isPressCover } from '../../../ui/window/coverLastPress';
import { ChatBox } from '../../../windows/chat/ChatBox/ChatBox';
import { ChatRoom } from '../../../windows/social/ChatRoom/ChatRoom';
import { ChatRoomCreate } from '../../../windows/social/ChatRoomCreate/ChatRoomCreate';
import { Clan } from '../../../windows/social/Clan/Clan';
import { Trade } from '../../../windows/social/Trade/Trade';
import { onOwnChat } from '../player/serverLines';
import { EntityHandlers } from '../units/EntityHandlers';
import { ChatRoomHandlers } from './ChatRoomHandlers';
import { ClanHandlers } from './ClanHandlers';
import { TradeHandlers } from './TradeHandlers';

const { CZ, ZC } = PACKET;
const stay = useHandlers([EntityHandlers, ChatRoomHandlers, TradeHandlers, ClanHandlers]);

const HOSTILE = '<img src=x onerror=a()>';
const textsOf = (elements: readonly Element[]) => elements.map(({ textContent }) => textContent);

const pressOk = () => document.getElementById('WinMSG')?.shadowRoot?.querySelector<HTMLElement>('.btn')?.click();

beforeEach(() => setScreen(800, 600));

test('a room needs a title, opens with its owner, and is left by /q', async () => {
    ChatBox.append();
    ChatRoomCreate.show();
    await userEvent.keyboard('{Enter}');
    expect(document.querySelectorAll('.win_popup_overlay')).toHaveLength(1);
    await userEvent.keyboard(`{Enter}${HOSTILE}`);
    await takeShot('room-create');
    await userEvent.keyboard('{Enter}');
    expect(document.querySelector('.win_popup_overlay')).toBeNull();
    expect(stay.requests).toMatchObject([{ title: HOSTILE, size: 20, type: 1, passwd: '' }]);

    stay.receive(ZC.ACK_CREATE_CHATROOM);
    stay.receive(ZC.MEMBER_NEWENTRY, { curcount: 2, name: 'Hazel' });
    onOwnChat({ msg: 'Rowan : <b>tea</b>?' });
    await takeShot('room');
    expect(ChatRoom.query('.titlebar').textContent).toBe(`${HOSTILE}(2/20)`);
    expect(textsOf(ChatRoom.queryAll('.join, .self'))).toEqual(['Hazel has come in.', 'Rowan : <b>tea</b>?']);
    await userEvent.keyboard('/q{Enter}');
    expect([chatRoom.isEntered, stay.sent(CZ.EXIT_ROOM).length]).toEqual([false, 1]);
});

test('the menu for members depends on who owns the room, and changing a room keeps a limit that is not in the list', () => {
    const memberList = [
        { role: 1, name: 'Rowan' },
        { role: 0, name: 'Hazel' },
    ];
    stay.receive(ZC.ENTER_ROOM, { roomID: 5, memberList });
    stay.receive(ZC.CHANGE_CHATROOM, { roomID: 5, title: 'Tea', maxcount: 5, curcount: 2 });
    stay.receive(ZC.CHANGE_CHATROOM, { roomID: 6, title: "Another room's", maxcount: 9, curcount: 9 });
    const menuOf = (name: string) => {
        ChatRoom.query(`[data-name="${name}"]`).dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }));
        return ContextMenu.queryAll('.entry');
    };
    expect(textsOf(ChatRoom.queryAll('.member'))).toEqual(['Hazel', 'Rowan']);
    expect(textsOf(menuOf('Rowan'))).toEqual(['See what Rowan wears']);
    stay.receive(ZC.ROLE_CHANGE, { name: 'Rowan' });
    expect(menuOf('Hazel')).toHaveLength(5);
    menuOf('Rowan')[0].click();
    ChatRoomCreate.submitRoom();
    pressOk();
    expect(stay.sent(CZ.CHANGE_CHATROOM)).toEqual([]);
    ChatRoomCreate.query<HTMLInputElement>('[name="password"]').value = 'leaves';
    ChatRoomCreate.submitRoom();
    ChatRoom.openRoomSettings();
    ChatRoomCreate.submitRoom();
    const change = { title: 'Tea', size: 5, type: 0, passwd: 'leaves' };
    expect(stay.sent(CZ.CHANGE_CHATROOM)).toMatchObject([change, change]);
    expect([ChatRoomCreate.editMode, ChatRoomCreate.queryAll('[name="limit"] option').length]).toEqual([false, 5]);
});

test('a private room may do without a password, also when it is changed', () => {
    ChatRoomCreate.show();
    ChatRoomCreate.prefill('Tea', 4, 0);
    ChatRoomCreate.submitRoom();
    expect(stay.sent(CZ.CREATE_CHATROOM)).toMatchObject([{ title: 'Tea', type: 0, passwd: '' }]);
    stay.receive(ZC.ACK_CREATE_CHATROOM, { result: 0 });
    ChatRoom.openRoomSettings();
    ChatRoomCreate.submitRoom();
    expect(stay.sent(CZ.CHANGE_CHATROOM)).toMatchObject([{ title: 'Tea', type: 0, passwd: '' }]);
});

test('the room of the player is told apart from others, and forgotten when the player is sent out', () => {
    const [before, after, other] = [7, 8, 9].map((id) => stay.addUnit(id, { objecttype: Entity.TYPE_PC }));
    const sign = { roomID: 5, maxcount: 4, curcount: 1, type: 1, title: 'Tea' };
    stay.receive(ZC.ROOM_NEWENTRY, { ...sign, AID: 7, title: 'Old' });
    stay.receive(ZC.DESTROY_ROOM, sign);
    stay.receive(ZC.ROOM_NEWENTRY, { ...sign, AID: 8 });
    stay.receive(ZC.ROOM_NEWENTRY, { ...sign, AID: 9, roomID: 6, title: 'Wool' });
    after.onRoomEnter();
    other.onRoomEnter();
    const memberList = [
        { role: 0, name: 'Hazel' },
        { role: 1, name: 'Rowan' },
    ];
    stay.receive(ZC.ENTER_ROOM, { roomID: 5, memberList });
    stay.receive(ZC.REFUSE_ENTER_ROOM);
    expect(ChatRoom.query('.titlebar').textContent).toBe('Tea(2/4)');
    expect([before, after, other].map(({ room }) => room.node?.__active)).toEqual([false, false, true]);
    stay.receive(ZC.MEMBER_EXIT, { curcount: 1, name: 'Rowan', type: 1 });
    expect([chatRoom.isEntered, stay.sent(CZ.EXIT_ROOM)]).toEqual([false, []]);
});

test('a room takes the settings with which it was asked for', () => {
    const submit = (title: string) => {
        ChatRoomCreate.prefill(title);
        ChatRoomCreate.submitRoom();
    };
    submit('Tea');
    submit('Wool');
    stay.receive(ZC.ACK_CREATE_CHATROOM);
    expect([chatRoom.facts.title, stay.sent(CZ.CREATE_CHATROOM).length]).toEqual(['Tea', 1]);
    stay.addUnit(7, { objecttype: Entity.TYPE_PC }).display.name = 'Hazel';
    for (const AID of [7, Number(stay.player.GID), 7])
        stay.receive(ZC.CHANGE_CHATROOM, { AID, roomID: AID, title: `${AID}` });
    expect(chatRoom.facts.title, 'the change that is its own').toBe(String(stay.player.GID));
    ChatRoom.remove();
});

test('a trade from the request to the exchange', async () => {
    stay.player.money = 5000;
    const wool = { index: 2, ITID: 909, type: 3, count: 5, IsIdentified: 1 };
    bag.setItems([wool]);
    Trade.reqExchange(7, 'Hazel');
    stay.receive(ZC.ACK_EXCHANGE_ITEM2, { result: 3, GID: 150_002, level: 9 });
    expect(Trade.query('.titlebar').textContent).toMatch(/^Trade : Hazel {2}Lv9 \([A-Z]{6}\)$/);

    const drop = (typed: number) => {
        const dataTransfer = new DataTransfer();
        dataTransfer.setData('Text', JSON.stringify({ type: 'item', from: 'Inventory', data: wool }));
        Trade.query('.box').dispatchEvent(new DragEvent('drop', { bubbles: true, dataTransfer }));
        InputBox.onSubmitRequest(typed);
    };
    drop(0);
    drop(9);
    drop(1);
    stay.receive(ZC.ACK_ADD_EXCHANGE_ITEM, { Index: 2, result: 1 });
    drop(2);
    stay.receive(ZC.ACK_ADD_EXCHANGE_ITEM, { Index: 2 });
    expect(stay.texts).toEqual([
        'You have asked Hazel to trade.',
        'You have offered that already.',
        'Your partner cannot carry that much.',
    ]);
    expect([bag.carried.get(2)?.count, Trade.query('.send .count').textContent]).toEqual([3, '2']);

    stay.receive(ZC.ADD_EXCHANGE_ITEM5, { ITID: 1201, type: 5, count: 1, IsIdentified: 1, grade: 4 });
    stay.receive(ZC.ADD_EXCHANGE_ITEM5, { ITID: 0, count: 1_234_567 });
    expect(Trade.query('.recv .name').textContent).toContain('[A]');
    stay.receive(ZC.CONCLUDE_EXCHANGE_ITEM, { who: 1 });
    await userEvent.fill(Trade.query('.zeny.send'), '9,000');
    await takeShot('trade');
    expect(Trade.query('.trade.enabled').hidden).toBe(true);
    await userEvent.click(Trade.query('.ok.enabled'));
    expect(stay.sent(CZ.ADD_EXCHANGE_ITEM).map(({ count }) => count)).toEqual([5, 2, 5000]);
    stay.receive(ZC.CONCLUDE_EXCHANGE_ITEM);
    expect(Trade.receiveInventoryItemStack(wool)).toBe(false);
    await setScreen(360, 640);
    await userEvent.click(Trade.query('.trade.enabled'));
    stay.receive(ZC.EXEC_EXCHANGE_ITEM);
    expect([stay.sent(CZ.EXEC_EXCHANGE_ITEM).length, Trade.isShown]).toEqual([1, false]);
});

test('a trade opens without taking a press that was meant for the map, and leaves no question behind', () => {
    const questions = () => document.querySelectorAll('#WinPrompt').length;
    for (const name of ['Wren', 'Hazel']) stay.receive(ZC.REQ_EXCHANGE_ITEM2, { name });
    expect(questions(), 'the answer would go to the last one').toBe(1);
    stay.receive(ZC.ACK_EXCHANGE_ITEM2, { result: 3 });
    expect([questions(), Trade.isShown, Trade._host?.inert]).toEqual([0, true, true]);
});

test('the last card of an item with a long name can be read in the trade', () => {
    Trade.append();
    const slot = { card1: 4001, card2: 4700, card3: 4701, card4: 4710 };
    const knife = { ITID: 1201, type: 5, count: 1, IsIdentified: 1, RefiningLevel: 10, grade: 4, slot };
    stay.receive(ZC.ADD_EXCHANGE_ITEM5, knife);
    const name = Trade.query('.recv .name');
    expect(name.textContent).toMatch(/\(Rune of Wit\)$/);
    expect(name.scrollHeight).toBeLessThanOrEqual(name.clientHeight);
});

test('when the partner cancels, a press on a button of the trade hits nothing that lay beneath it', () => {
    Trade.append();
    const { x, y } = Trade.query('.cancel').getBoundingClientRect();
    stay.receive(ZC.CANCEL_EXCHANGE_ITEM);
    expect([Trade.isShown, isPressCover(document.elementFromPoint(x + 1, y + 1))]).toEqual([false, true]);
});

test('what was offered in a cancelled trade is in the bag once, however late the answers are', () => {
    const wool = { index: 2, ITID: 909, type: 3, count: 5, IsIdentified: 1 };
    bag.setItems([wool]);
    Trade.append();
    Trade.receiveInventoryItemStack(wool);
    Trade.query('.cancel').click();
    for (const _answer of [1, 2]) stay.receive(ZC.ACK_ADD_EXCHANGE_ITEM, { Index: 2 });
    bag.addItem({ ...wool });
    stay.receive(ZC.CANCEL_EXCHANGE_ITEM);
    expect(bag.carried.get(2)?.count).toBe(5);
});

test('a trade or a room that a lost connection has ended closes, and the player is told', () => {
    stay.resume();
    Trade.append();
    stay.resume();
    expect([Trade.isShown, stay.texts]).toEqual([false, [getMessage(74)]]);
    stay.receive(ZC.ENTER_ROOM, { roomID: 5, memberList: [{ role: 0, name: 'Hazel' }] });
    stay.resume();
    const line = 'You have left the room, because the connection was lost.';
    expect([ChatRoom.isShown, stay.sent(CZ.EXIT_ROOM), stay.texts.at(-1)]).toEqual([false, [], line]);
});

test('an eleventh item is refused, but the money still goes with the ten', () => {
    stay.player.money = 30;
    Trade.append();
    for (let index = 10; index <= 20; index++) {
        Trade.receiveInventoryItemStack({ index, ITID: 501, type: 0 });
        stay.receive(ZC.ACK_ADD_EXCHANGE_ITEM, { Index: index });
    }
    Trade.query<HTMLInputElement>('.zeny.send').value = '20';
    Trade.query('.ok.enabled').click();
    expect([Trade.queryAll('.send .item').length, stay.texts.length]).toEqual([10, 1]);
    expect(stay.sent(CZ.ADD_EXCHANGE_ITEM).at(-1)).toMatchObject({ index: 0, count: 20 });
});

test.each(['Enter', 'Escape'])('%s leaves the field for money, and the trade goes on', async (key) => {
    Trade.append();
    await userEvent.click(Trade.query('.zeny.send'));
    await userEvent.keyboard(`{${key}}`);
    expect([Trade.isEditableFocused(), Trade.isShown]).toEqual([false, true]);
});

test('the clan window opens only while there is a clan', async () => {
    stay.receive(ZC.NOTIFY_CLAN_CONNECTINFO, { membersOnline: 3, membersTotal: 40 });
    const clan = { clanId: 1, name: 'Oak', master: 'Alder', territory: 'grove.gat', allyList: ['Elm', HOSTILE] };
    stay.receive(ZC.CLANINFO, clan);
    expect(Clan.isShown).toBe(false);
    Clan.toggle();
    await takeShot('clan');
    expect(textsOf(Clan.queryAll('.maxMember, .territory .value, .ally_list > *'))).toEqual([
        ...['40', 'Grove'],
        ...clan.allyList,
    ]);
    stay.receive(ZC.ACK_CLAN_LEAVE);
    Clan.toggle();
    expect([Session.hasClan, Clan.isShown]).toEqual([false, false]);
});

test('no packet makes a handler throw', () => {
    expect(stay.findThrowingHandlers()).toEqual([]);
    for (const prompt of document.querySelectorAll('#WinPrompt')) prompt.remove();
});
