import { expect, onTestFinished, test } from 'vitest';
import { MouseState } from '../../core/input/MouseState';
import { Cursor } from '../../renderer/cursor/Cursor';
import { GUIComponent } from './GUIComponent';

const { ACTION } = Cursor;

test('the cursor changes over clickable elements, and then shows its old picture again', () => {
    Cursor.setType(ACTION.TALK);
    const panel = new GUIComponent('Buttons');
    panel.render = () =>
        '<button class="one"></button><span class="denied"><button class="two"></button></span><p class="plain"></p>';
    panel.append();
    const move = (from: string, to: string) => {
        const [source, target] = [panel.query(from), panel.query(to)];
        source.dispatchEvent(new MouseEvent('mouseout', { bubbles: true, relatedTarget: target }));
        target.dispatchEvent(new MouseEvent('mouseover', { bubbles: true, relatedTarget: source }));
        return Cursor.getActualType();
    };
    expect(move('.plain', '.one')).toBe(ACTION.CLICK);
    expect(move('.one', '.two')).toBe(ACTION.NOWALK);
    expect(move('.two', '.plain')).toBe(ACTION.TALK);
    move('.plain', '.one');
    panel.remove();
    expect(Cursor.getActualType()).toBe(ACTION.TALK);
});

test('on a window, the cursor never shows what it showed on the map beside the window', () => {
    const panel = new GUIComponent('Buttons');
    panel.render = () => '<button></button>';
    panel.append();
    onTestFinished(() => panel.remove());
    MouseState.intersect = true;
    Cursor.setType(ACTION.NOWALK);
    const button = panel.query('button');
    // When the pointer comes from the map, a browser sends `mouseover` before `mouseenter`.
    button.dispatchEvent(new MouseEvent('mouseover', { bubbles: true, composed: true }));
    panel._host!.dispatchEvent(new MouseEvent('mouseenter'));
    button.dispatchEvent(new MouseEvent('mouseout', { bubbles: true, composed: true }));
    expect(Cursor.getActualType()).toBe(ACTION.DEFAULT);
});
