/*
 * Small coloured squares are put on the shared overlay in a real browser, and the tests read back
 * the pixels and the size of its one canvas. Placing, hiding or removing a square only queues a
 * drawing, so the tests wait for it through `readRow`. The layer and its set of pictures outlive a
 * test, so both tests remove what they placed.
 */
import { expect, test } from 'vitest';
import { EntityOverlay } from './EntityOverlay';
import { OverlayCanvas } from './OverlayCanvas';

function place(color: string, left: number): OverlayCanvas {
    const picture = new OverlayCanvas(color);
    Object.assign(picture.canvas, { width: 4, height: 4 });
    const context = picture.getContext();
    context.fillStyle = color;
    context.fillRect(0, 0, 4, 4);
    picture.place(left, 5);
    return picture;
}

/** Waits until the overlay has been drawn. Returns a letter for the colour of each pixel in one row of the pictures. */
async function readRow(): Promise<string> {
    // The drawing was queued as a microtask before this one, so it is done when the wait ends.
    await Promise.resolve();
    const canvas = EntityOverlay.getLayer().querySelector('canvas')!;
    // Subtracting the canvas's offset gives pixels 0 to 11 of page row 6, which crosses squares
    // placed at 5.
    const { data } = canvas.getContext('2d')!.getImageData(-canvas.offsetLeft, 6 - canvas.offsetTop, 12, 1);
    const names = ['red', 'green', 'blue'];
    return Array.from({ length: 12 }, (_, x) => {
        const strongest = names.findIndex((_name, channel) => data[x * 4 + channel] > 100);
        return names[strongest]?.[0] ?? '.';
    }).join('');
}

test('the layer shows each picture at its place, in its order, until it is hidden or gone', async () => {
    const red = place('red', 1);
    const blue = place('blue', 3);
    expect(await readRow()).toBe('.rrbbbb.....');
    // This alone requests no drawing; the move of the blue square does.
    red.isOnTop = true;
    blue.place(4, 5);
    expect(await readRow()).toBe('.rrrrbbb....');
    red.setHidden(true);
    red.place(6, 5);
    expect(await readRow()).toBe('....bbbb....');
    red.setHidden(false);
    blue.remove();
    expect(await readRow()).toBe('......rrrr..');
    red.getContext().clearRect(0, 0, 2, 4);
    expect(await readRow()).toBe('........rr..');
    red.remove();
    expect(await readRow()).toBe('............');
});

test('the layer takes no more memory than its pictures need, wherever they move', async () => {
    const canvas = () => EntityOverlay.getLayer().querySelector('canvas')!.getBoundingClientRect();
    const [one, other] = [place('red', 200), place('blue', 210)];
    await readRow();
    // The canvas reaches from 200 - 64 = 136 to 214 + 64 = 278, so it is 142 pixels wide.
    expect(canvas().width).toBeLessThan(200);
    other.place(innerWidth - 2, 300);
    await readRow();
    expect([canvas().right, canvas().left <= 200, canvas().bottom >= 304]).toEqual([innerWidth, true, true]);
    // A picture behind the camera is put far to the left.
    one.place(-5000, 5);
    // Only 2 by 4 pixels are needed now, so a canvas of more than (8 + 64 ** 2) * 6 = 24,624
    // square pixels is made smaller.
    await readRow();
    expect(canvas().left).toBeGreaterThan(200);
    for (const picture of [one, other]) picture.remove();
});
