import { expect, test } from 'vitest';
import { useHandlers } from '../../../tools/testing/useHandlers';
import { UIManager } from '../../ui/window/UIManager';
import { ChatBox } from '../../windows/chat/ChatBox/ChatBox';
import { Inventory } from '../../windows/items/Inventory/Inventory';
import { Navigation } from '../../windows/navigation/Navigation/Navigation';
import { Escape } from '../../windows/options/Escape/Escape';
import { Guild } from '../../windows/social/Guild/Guild';
import { mapWindows } from './mapWindows';

useHandlers([]);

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
    const listShown = () => openable.map(({ frame }) => frame.isShown);
    enter();
    expect(openable.map(({ __loaded }) => __loaded)).toEqual([false, false, false]);
    Inventory.toggle();
    Navigation.show();
    enter();
    expect(listShown()).toEqual([true, true, false]);
    Inventory.toggle();
    Navigation.hide();
    enter();
    expect([...listShown(), Inventory.__active, Navigation.__active]).toEqual(Array(5).fill(false));
    window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', keyCode: 27, bubbles: true }));
    expect(Escape.frame.isShown).toBe(true);
});
