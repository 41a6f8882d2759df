import { afterEach, expect, test } from 'vitest';
import { GUIComponent } from './GUIComponent';
import { WindowLinks } from './WindowLinks';

const ACTION = {
    DEFAULT: 0,
    TALK: 1,
    CLICK: 2,
    LOCK: 3,
    ROTATE: 4,
    ATTACK: 5,
    WARP: 7,
    PICK: 9,
    TARGET: 10,
    NOWALK: 13,
};

afterEach(() => {
    WindowLinks.cursor = undefined;
});

test('the cursor shows what can be clicked, and again what it showed before', () => {
    let shown: number = ACTION.TALK;
    WindowLinks.cursor = {
        ACTION: ACTION as NonNullable<typeof WindowLinks.cursor>['ACTION'],
        freeze: false,
        getActualType: () => shown,
        setType: (action) => {
            shown = action;
        },
    };
    const panel = new GUIComponent('Buttons');
    panel.render = () =>
        '<button class="one"></button><span class="denied"><button class="two"></button></span><p class="plain"></p>';
    panel.append();
    const move = (from: string, to: string) => {
        const [source, target] = [panel.query(from), panel.query(to)];
        source.dispatchEvent(new MouseEvent('mouseout', { bubbles: true, relatedTarget: target }));
        target.dispatchEvent(new MouseEvent('mouseover', { bubbles: true, relatedTarget: source }));
        return shown;
    };
    expect(move('.plain', '.one')).toBe(ACTION.CLICK);
    expect(move('.one', '.two')).toBe(ACTION.NOWALK);
    expect(move('.two', '.plain')).toBe(ACTION.TALK);
    move('.plain', '.one');
    panel.remove();
    expect(shown).toBe(ACTION.TALK);
});
