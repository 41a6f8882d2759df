import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { useHandlers } from '../../../tools/testing/useHandlers';
import { Session } from '../../core/state/Session';
import { EFST_IDs } from '../../db/tables/skills/EFST_IDs';
import { PACKET } from '../../network/packets/PACKET';
import { ContextMenu } from '../../ui/boxes/ContextMenu/ContextMenu';
import { pressBack } from '../../ui/window/keyRouting';
import { UIManager } from '../../ui/window/UIManager';
import { ChatBox } from '../../windows/chat/ChatBox/ChatBox';
import { ItemSelection } from '../../windows/crafting/choices/ItemSelection';
import { CartItems } from '../../windows/items/CartItems/CartItems';
import { Inventory } from '../../windows/items/Inventory/Inventory';
import { WodexIcon } from '../../windows/mail/WodexIcon';
import { WriteWodex } from '../../windows/mail/WriteWodex';
import { Navigation } from '../../windows/navigation/Navigation/Navigation';
import { WorldMap } from '../../windows/navigation/WorldMap/WorldMap';
import { Escape } from '../../windows/options/Escape/Escape';
import { Achievement } from '../../windows/quests/Achievement/Achievement';
import { Reputation } from '../../windows/quests/Reputation/Reputation';
import { Vending } from '../../windows/shops/Vending/Vending';
import { ChatRoomCreate } from '../../windows/social/ChatRoomCreate/ChatRoomCreate';
import { Guild } from '../../windows/social/Guild/Guild';
import { Trade } from '../../windows/social/Trade/Trade';
import { WodexHandlers } from '../handlers/mail/WodexHandlers';
import { EntityHandlers } from '../handlers/units/EntityHandlers';
import { mapWindows } from './mapWindows';

const stay = useHandlers([WodexHandlers, EntityHandlers]);

const enter = () => {
    UIManager.removeComponents();
    mapWindows.append();
};

test('what the server says before the first map is seen stands in the chat', async () => {
    mapWindows.start();
    ChatBox.addText('Welcome back', ChatBox.TYPE.PUBLIC);
    await new Promise(requestAnimationFrame);
    enter();
    expect(ChatBox._shadow?.textContent).toContain('Welcome back');
});

test('the next map has the windows that were left open, and builds none that was not', () => {
    const openable = [Inventory, Navigation, Guild];
    const listShown = () => openable.map(({ isShown }) => isShown);
    enter();
    expect(openable.map(({ __loaded }) => __loaded)).toEqual([false, false, false]);
    Inventory.toggle();
    Navigation.show();
    enter();
    expect(listShown()).toEqual([true, true, false]);
    Inventory.toggle();
    Navigation.hide();
    enter();
    expect([...listShown(), Inventory.isShown, Navigation.isShown]).toEqual(Array(5).fill(false));
    window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', keyCode: 27, bubbles: true }));
    expect(Escape.isShown).toBe(true);
});

test('a window that is opened to be written in has the cursor, also on the next map, until its key closes it', async () => {
    enter();
    const pressKey = () => userEvent.keyboard('{Alt>}c{/Alt}');
    await pressKey();
    await userEvent.keyboard('Berry');
    enter();
    await userEvent.keyboard(' picking');
    expect(ChatRoomCreate.query<HTMLInputElement>('[name="title"]').value).toBe('Berry picking');
    await pressKey();
    expect(ChatRoomCreate.isShown).toBe(false);
});

test.each([
    { name: 'a letter', window: WriteWodex, open: () => WriteWodex.initData({ receiveName: '' }), field: '.name' },
    {
        name: 'an answer',
        window: WriteWodex,
        open: () => WriteWodex.initData({ receiveName: 'Ann' }),
        field: '.letter',
    },
    { name: 'a stall', window: Vending, open: () => Vending.onVendingSkill({ itemcount: 3 }), field: '.shopname' },
])('who opens $name can write into its first empty field at once', ({ window, open, field }) => {
    enter();
    open();
    expect(window.getRoot()?.activeElement).toBe(window.query(field));
});

test('Escape closes the topmost window, one with each press, and then opens the menu, which "Back" does not', async () => {
    enter();
    Inventory.show();
    await userEvent.click(Inventory.query('.titlebar .text'));
    for (const window of [WorldMap, Navigation]) window.show();
    const listAfter = async (press: () => unknown) => {
        await press();
        return [Inventory, WorldMap, Navigation, Escape].filter(({ isShown }) => isShown).map(({ name }) => name);
    };
    const pressEscape = () => userEvent.keyboard('{Escape}');
    expect(await listAfter(pressEscape)).toEqual([Inventory.name, 'WorldMap']);
    expect(await listAfter(pressEscape)).toEqual([Inventory.name]);
    expect(await listAfter(pressBack)).toEqual([]);
    expect(await listAfter(pressBack)).toEqual([]);
    expect(await listAfter(pressEscape)).toEqual(['Escape']);
    expect(await listAfter(pressBack)).toEqual([]);
});

test.each([
    { key: 'Escape', press: () => userEvent.keyboard('{Escape}'), windows: [Achievement, Reputation, ContextMenu] },
    { key: '"Back"', press: pressBack, windows: [Achievement, Reputation, ContextMenu, ItemSelection, Trade] },
])('$key closes a window without keys of its own, and not the one beneath it', async ({ press, windows }) => {
    enter();
    Inventory.show();
    for (const window of windows) {
        window.show();
        await press();
        expect([window.isShown, Inventory.isShown], window.name).toEqual([false, true]);
    }
});

test('the notice of new mail stands on every map until the server takes it down', () => {
    const tell = (show: number) => stay.receive(PACKET.ZC.WODEX_ICON, { show });
    tell(1);
    enter();
    expect(WodexIcon.isShown).toBe(true);
    tell(0);
    enter();
    expect(WodexIcon.isShown).toBe(false);
});

test('the cart window goes and comes with the cart, unless the player has closed it', () => {
    const setCart = (state: number) =>
        stay.receive(PACKET.ZC.MSG_STATE_CHANGE, { AID: Session.AID, index: EFST_IDs.ON_PUSH_CART, state });
    const follow = () =>
        [0, 1].map((state) => {
            setCart(state);
            return CartItems.isShown;
        });
    setCart(1);
    CartItems.show();
    expect(follow()).toEqual([false, true]);
    setCart(0);
    enter();
    setCart(1);
    expect(CartItems.isShown).toBe(true);
    CartItems.frame.close();
    expect(follow()).toEqual([false, false]);
});
