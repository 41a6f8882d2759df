import { expect, test } from 'vitest';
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
