/*
 * Looks up shipped files in the index, fetches them and lets the browser decode the pictures, then
 * checks signature, size and colour.
 */
import { expect, test } from 'vitest';

async function fetchShipped(name: string): Promise<Blob> {
    const index: Record<string, string> = await (await fetch('/asset-index.json')).json();
    // The array makes the name a single key; as a plain string, its dots would be read as a path.
    expect(index).toHaveProperty([name]);
    return (await fetch(`/${index[name]}`)).blob();
}

/** Width, height and the colour in the middle, as the browser decodes them. */
async function decode(file: Blob): Promise<number[]> {
    const image = await createImageBitmap(file);
    const context = new OffscreenCanvas(image.width, image.height).getContext('2d')!;
    context.drawImage(image, 0, 0);
    // One pixel comes as four bytes; the fourth, alpha, is left out.
    const [red, green, blue] = context.getImageData(image.width / 2, image.height / 2, 1, 1).data;
    return [image.width, image.height, red, green, blue];
}

const INTERFACE = 'data/texture/\xe0\xaf\xe0\xfa\xe0\xee\xe5\xed\xe6\xe4\xe0\xec\xbd\xba';

test('a script of the page finds the sample game through the index of files, and its pictures can be decoded', async () => {
    const cursors = new Uint8Array(await (await fetchShipped('data/sprite/cursors.spr')).arrayBuffer());
    expect(String.fromCharCode(...cursors.subarray(0, 2))).toBe('SP');

    const [width, height, ...paper] = await decode(await fetchShipped(`${INTERFACE}/win_msgbox.bmp`));
    expect([width, height]).toEqual([280, 120]);
    // The darkest channel is above 200, so the middle of the window is light.
    expect(Math.min(...paper)).toBeGreaterThan(200);

    const [side, , red, green, blue] = await decode(await fetchShipped('data/texture/hearthvale/grass.jpg'));
    expect(side).toBe(256);
    // JPEG changes colours slightly, so the channels are compared with each other and not with
    // exact values.
    expect(green).toBeGreaterThan(Math.max(red, blue));
});
