/*
 * The tests open signs through an entity's `room` and check their window in the page: its title,
 * its place and its answer to the mouse. Loading is replaced by a queue, so a test decides when
 * icons arrive and in which order. This matters because a sign gets its title and counts as
 * displayed only once its icon is there. The sign is cleaned after each test.
 */
import { mat4 } from 'gl-matrix';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Client } from '../../core/files/Client';
import { Renderer } from '../../renderer/frame/Renderer';
import { Entity } from '../Entity';
import { EntityRoomSign } from './EntityRoomSign';

const ICON = 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAACAkQBADs=';
const { PUBLIC_CHAT, BUY_SHOP } = EntityRoomSign.Type;

/** The icons that were asked for and have not loaded yet. */
let pending: [name: string, onload: (icon: string) => void][] = [];
let owner: Entity;

function loadIcons(): void {
    // `splice` empties the queue first, so each request is answered only once.
    for (const [, onload] of pending.splice(0)) onload(ICON);
}

beforeEach(() => {
    pending = [];
    owner = new Entity();
    vi.spyOn(Client, 'loadFile').mockImplementation((name, onload) => {
        pending.push([name, onload as (icon: unknown) => void]);
        return undefined;
    });
});
afterEach(() => {
    owner.room.clean();
    vi.restoreAllMocks();
});

const textOf = ({ node }: EntityRoomSign) => node?.query('.title').textContent;
const countSigns = () => document.querySelectorAll('#EntityRoom').length;

test('a sign is shown with its icon, and only the last request counts', () => {
    const { room } = owner;
    room.create('first', 7, BUY_SHOP, true);
    room.create('second', 7, 9, true);
    // There is no kind 9, so the second sign falls back to the default icon.
    expect(pending.map(([name]) => name.replace(/.*\//, ''))).toEqual(['shop.bmp', 'chat_open.bmp']);
    // The icon of the second request now arrives first. The late one of the first request must not
    // bring back the old title.
    pending.reverse();
    loadIcons();
    expect([room.display, textOf(room), countSigns()]).toEqual([true, 'second', 1]);

    room.create('third', 7, PUBLIC_CHAT, true);
    // Removing the sign also makes the request that is still loading out of date, so its icon
    // cannot show the sign again.
    room.remove();
    loadIcons();
    expect([room.display, countSigns()]).toEqual([false, 0]);
});

test('a double click on the sign enters the room if the visitor may, and no press reaches the map', () => {
    const onRoomEnter = vi.spyOn(owner, 'onRoomEnter').mockReturnValue();
    const onPress = vi.fn();
    window.addEventListener('mousedown', onPress);
    const use = (isEnterable: boolean) => {
        owner.room.create('room', 7, PUBLIC_CHAT, isEnterable);
        const button = owner.room.node?.query('button');
        for (const type of ['mousedown', 'dblclick']) {
            // The events bubble and are composed, so a press would reach the window, even out of a
            // shadow tree, if the sign did not stop it.
            button?.dispatchEvent(new MouseEvent(type, { bubbles: true, composed: true, cancelable: true }));
        }
        // The count runs on over the calls. A handler added again by each `create`, instead of
        // replaced, would make the last number 3.
        return onRoomEnter.mock.calls.length;
    };
    expect([use(false), use(true), use(true)]).toEqual([0, 1, 2]);
    window.removeEventListener('mousedown', onPress);
    expect(onPress).not.toHaveBeenCalled();
});

test('a title that is cut shows in full under the pointer', () => {
    const { room } = owner;
    const isShownInFull = (title: string) => {
        room.create(title, 7, PUBLIC_CHAT, true);
        loadIcons();
        // This event does not bubble, so it has to be sent to the title itself.
        room.node?.query('.title').dispatchEvent(new PointerEvent('pointerenter'));
        return room.node?.query('.overlay').style.display === 'block';
    };
    // Both titles use the same window, so the second result also shows that the overlay of the
    // first does not stay open.
    expect([isShownInFull('a very long title that nobody can read'), isShownInFull('short')]).toEqual([true, false]);
});

test('the sign stands over its owner, out of sight before, and hides with it', () => {
    const { room } = owner;
    // There is no window yet; the sign remembers this and applies it in `create`.
    room.setHidden(true);
    room.create('room', 7, PUBLIC_CHAT, true);
    const host = room.node!._host!;
    // An element without display has an empty rectangle at 0, so its right edge is not below 0.
    expect([host.style.display, host.getBoundingClientRect().right < 0]).toEqual(['none', false]);
    room.setHidden(false);
    expect(host.getBoundingClientRect().right).toBeLessThan(0);
    room.render(mat4.create());
    expect(host.getBoundingClientRect().right).toBeGreaterThan(0);
});

test("the owner's speech bubble stands over the sign, unless there is room below it", () => {
    const { room, dialog } = owner;
    Object.assign(Renderer, { width: 400, height: 600 });
    room.create('room', 7, PUBLIC_CHAT, true);
    loadIcons();
    dialog.set('Hello!');
    const place = (pixelsPerUnit: number) => {
        // Half the view is 200 by 300 pixels, so this scale makes one unit `pixelsPerUnit` pixels
        // long.
        const clipMatrix = mat4.fromScaling(mat4.create(), [pixelsPerUnit / 200, pixelsPerUnit / 300, 1]);
        dialog.render(clipMatrix);
        // The sign tells the bubble which rows to avoid only here, so both are rendered before
        // measuring.
        room.render(clipMatrix);
        const { overlay, canvas } = dialog;
        const bubble = { top: overlay.top, bottom: overlay.top + canvas.height / overlay.pixelRatio };
        return [bubble, room.node!._host!.getBoundingClientRect()];
    };
    const [bubble, sign] = place(30);
    expect(bubble.bottom).toBeLessThanOrEqual(sign.top);
    // The head is 120 / 35 units up. At 30 pixels per unit the sign's top is at 300 - 103 = 197,
    // but at 80 it is at 300 - 274 = 26, with little room above.
    const [nearBubble, nearSign] = place(80);
    expect(nearSign.bottom).toBeLessThanOrEqual(nearBubble.top);
});
