import { mat4 } from 'gl-matrix';
import { afterEach, expect, test } from 'vitest';
import { Renderer } from '../../renderer/frame/Renderer';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { EntityDialog } from './EntityDialog';

afterEach(() => {
    TickTimers.free();
    TickTimers.process(0);
});

const LINE = 17;
const FRAME = 8;

test.each([
    { name: 'a short text', text: 'Hello!', lines: 1 },
    { name: 'words', text: 'word '.repeat(20), lines: 3 },
    { name: 'a word that is too long', text: 'W'.repeat(50), lines: 3 },
])('$name takes $lines lines', ({ text, lines }) => {
    const dialog = new EntityDialog();
    dialog.set(text);
    expect((dialog.canvas.height - FRAME) / LINE).toBe(lines);
    expect(dialog.canvas.width).toBeLessThanOrEqual(264);
});

test('a short line after a long one looks as it does in a new bubble', () => {
    const [used, fresh] = [new EntityDialog(), new EntityDialog()];
    used.set('a rather long line of talk');
    const { width, height } = used.canvas;
    const [usedPixels, freshPixels] = [used, fresh].map((dialog) => {
        dialog.set('Hi!', 'yellow');
        return dialog.canvas.getContext('2d')!.getImageData(0, 0, width, height).data;
    });
    // A corner at the canvas's edge is smoothed a little differently.
    expect(usedPixels.filter((value, i) => Math.abs(value - freshPixels[i]) > 8).length).toBe(0);
});

test('a bubble keeps its text while a crowd talks', () => {
    const read = ({ canvas }: EntityDialog) =>
        canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height).data.join();
    const crowd = Array.from({ length: 50 }, () => new EntityDialog());
    const [first, second] = crowd;
    first.set('mine');
    const mine = read(first);
    for (const [i, dialog] of crowd.entries()) if (i > 0) dialog.set(`line ${i}`);
    second.set('mine');
    second.remove();
    for (const dialog of crowd.slice(2)) dialog.set(`${dialog.text} again`);
    expect(read(first)).toBe(mine);
});

test('a bubble lasts five seconds from its last text', () => {
    const dialog = new EntityDialog();
    dialog.set('one');
    TickTimers.process(3000);
    dialog.set('two');
    TickTimers.process(7999);
    expect([dialog.display, dialog.text]).toEqual([true, 'two']);
    TickTimers.process(8000);
    expect([dialog.display, dialog.text]).toEqual([false, '']);
});

test('bubbles keep clear of each other and of the edges, and leave the screen only with their speakers', () => {
    const [width, height] = [innerWidth, innerHeight];
    Object.assign(Renderer, { width, height });
    const speakAt = (x: number, y: number) => {
        const dialog = new EntityDialog();
        dialog.set('I have been standing here for quite a while.');
        const clipMatrix = mat4.fromTranslation(mat4.create(), [(2 * x) / width - 1, 1 - (2 * y) / height, 0]);
        dialog.render(mat4.scale(clipMatrix, clipMatrix, [1, 0, 1])); // of no height, so that the head is at the feet
        const { left, top, width: own, height: high } = dialog.overlay;
        return { left, top, right: left + own, bottom: top + high };
    };
    const [x, y] = [width / 2, height / 2];
    const bubbles = [speakAt(x, y), speakAt(x + 30, y), speakAt(x - 30, y + 10), speakAt(5, y), speakAt(width - 5, 5)];
    const isOver = (one: (typeof bubbles)[0], other: (typeof bubbles)[0]) =>
        one !== other &&
        one.left < other.right &&
        other.left < one.right &&
        one.top < other.bottom &&
        other.top < one.bottom;
    for (const bubble of bubbles) {
        expect(bubbles.filter((other) => isOver(bubble, other))).toEqual([]);
        expect(bubble.left >= 0 && bubble.top >= 0 && bubble.right <= width && bubble.bottom <= height).toBe(true);
    }
    expect(speakAt(-300, y).right).toBeLessThanOrEqual(0);
});
