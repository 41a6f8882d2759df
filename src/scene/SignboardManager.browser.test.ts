/*
 * Checks where signs land on the page and whether they take the pointer, using real elements and
 * plain camera matrices. `hang` adds one sign and returns its element with a `look` function,
 * which renders and then reads the place back from the element's style. The signs are module state
 * shared by the tests, so they are freed after each one.
 */
import { mat4 } from 'gl-matrix';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Client } from '../core/files/Client';
import { Renderer } from '../renderer/frame/Renderer';
import { VerticalFlip } from '../renderer/postprocess/VerticalFlip';
import { SignboardManager } from './SignboardManager';

const GL = {} as WebGL2RenderingContext;
const [ICON, TITLE] = [1, 2];

beforeEach(() => {
    vi.spyOn(Client, 'loadFile').mockReturnValue(undefined);
    Renderer.width = 400;
    Renderer.height = 300;
});
afterEach(() => {
    SignboardManager.free();
    VerticalFlip.setActive(false);
    vi.restoreAllMocks();
});

/** Hangs a sign over cell 0, 0 and looks at it from `distance` in front of it, or from behind with a negative one. */
function hang(type: number, distance = 10): { element: HTMLElement; look(): number[] } {
    const record = { icon_location: 'sign.bmp', description: 'Tools', mapname: '', height: 0, color: null };
    SignboardManager.add(0, 0, { ...record, type, x: 0, y: 0 });
    const [element] = [...document.querySelectorAll<HTMLElement>('#EntitySignboard')].slice(-1);
    // The centre of the cell is at 0.5, 0.5, so this shift puts the sign's foot straight ahead and
    // thus at 200, 150 on the 400 by 300 screen.
    const modelView = mat4.fromTranslation(mat4.create(), [-0.5, 0, -distance - 0.5]);
    const projection = mat4.perspective(mat4.create(), Math.PI / 2, 4 / 3, 1, 100);
    const look = () => {
        SignboardManager.render(GL, modelView, projection);
        return [element.style.left, element.style.top].map((place) => Number.parseInt(place, 10));
    };
    return { element, look };
}

test('a sign hangs over its cell, also on the flipped screen, and is not seen from behind', () => {
    const title = hang(TITLE);
    // A lift of 140 is 4 cells of 35. At distance 10 the 90 degree view shows 10 units in 150
    // pixels, so 4 units make 60.
    expect(title.look()).toEqual([200 - 70, 150 - 60]);
    VerticalFlip.setActive(true);
    expect(title.look()).toEqual([200 - 70, 150 + 60]);
    expect(hang(TITLE, -10).look()[0]).toBeLessThan(-1000);
});

test('only signs with a caption keep the pointer from the map', async () => {
    const isHit = async (type: number) => {
        const { element, look } = hang(type);
        look();
        // A sign takes no press at first.
        await expect.poll(() => element.inert).toBe(false);
        const { left, top } = element.getBoundingClientRect();
        return document.elementFromPoint(left + 5, top + 5) === element;
    };
    expect([await isHit(ICON), await isHit(TITLE)]).toEqual([false, true]);
});
