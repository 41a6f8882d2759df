import { afterEach, expect, test } from 'vitest';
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
