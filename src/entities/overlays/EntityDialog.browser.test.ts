/*
 * Checks the size, pixels, lifetime and place of speech bubbles on real canvases. Painted bubbles
 * and the list of the newest ones are shared by all dialogs, so a `set` on one can affect the
 * canvas or the place of another. Texts expire by the time that is given to `TickTimers.process`.
 * Places come from `render`, with matrices that put the speaker at a chosen pixel.
 */
import { mat4 } from 'gl-matrix';
import { afterEach, expect, onTestFinished, test } from 'vitest';
import { Session } from '../../core/state/Session';
import { Renderer } from '../../renderer/frame/Renderer';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { Entity } from '../Entity';
import { EntityDialog } from './EntityDialog';

afterEach(() => {
    TickTimers.free();
    // Puts the timers' time back to 0, from which the five-second test counts.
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
    // At a pixel ratio of 1, one line gives a height of 25 and three give 59.
    expect((dialog.canvas.height - FRAME) / LINE).toBe(lines);
    // 250 for the text and 7 on each side.
    expect(dialog.canvas.width).toBeLessThanOrEqual(264);
});

test('a short line after a long one looks as it does in a new bubble', () => {
    const [used, fresh] = [new EntityDialog(), new EntityDialog()];
    used.set('a rather long line of talk');
    // The long bubble's size is kept, so that the area beyond the short one is compared too.
    const { width, height } = used.canvas;
    const [usedPixels, freshPixels] = [used, fresh].map((dialog) => {
        dialog.set('Hi!', 'yellow');
        return dialog.canvas.getContext('2d')!.getImageData(0, 0, width, height).data;
    });
    // Small differences are allowed, because a corner at the canvas's edge is smoothed a little differently.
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
    // Two entities share the bubble for a moment. After one has left, it still has a speaker, so
    // its canvas must not be taken for the new texts below, although more than `MANY_BUBBLES`
    // exist by now.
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
    // The first text's timer would have fired at 5000. The second text replaced it with one that
    // fires at 3000 + 5000.
    TickTimers.process(7999);
    expect([dialog.display, dialog.text]).toEqual([true, 'two']);
    TickTimers.process(8000);
    expect([dialog.display, dialog.text]).toEqual([false, '']);
});

test("others' bubbles leave the player's character in sight, and its own stays above it", () => {
    Object.assign(Renderer, { width: 844, height: 390 });
    const player = new Entity();
    Session.Entity = player;
    onTestFinished(() => {
        Session.Entity = undefined;
    });
    Object.assign(player.boundingRect, { x1: 402, y1: 150, x2: 442, y2: 200 });
    const isOver = (dialog: EntityDialog) => {
        dialog.set('I have been standing here for quite a while.');
        // The speaker stands just below the character, and its bubble would lie on it.
        dialog.render(mat4.fromValues(1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 1 - (2 * 205) / 390, 0, 1));
        // Only the middle of the character counts: its box less 12 pixels on each side. Without a
        // shift, the bubble would end at 203, two pixels above the speaker's point at 205, and
        // cover it.
        const { left, top, width, height } = dialog.overlay;
        return left < 430 && left + width > 414 && top < 188 && top + height > 162;
    };
    // The player's own bubble does not count the character among the places to avoid.
    expect([new EntityDialog(), player.dialog].map(isOver)).toEqual([false, true]);
});

test('ten speakers in a crowd can all be read on a phone, and none of their bubbles moves for a newer one', () => {
    const [width, height] = [844, 390];
    Object.assign(Renderer, { width, height });
    const draw = (dialog: EntityDialog, x: number, y: number) => {
        const clipMatrix = mat4.fromTranslation(mat4.create(), [(2 * x) / width - 1, 1 - (2 * y) / height, 0]);
        dialog.render(mat4.scale(clipMatrix, clipMatrix, [1, 0, 1])); // of no height, so that the head is at the feet
        const { left, top, width: own, height: high } = dialog.overlay;
        return { left, top, right: left + own, bottom: top + high };
    };
    type Box = ReturnType<typeof draw>;
    const isOver = (one: Box, other: Box) =>
        one.left < other.right && other.left < one.right && one.top < other.bottom && other.top < one.bottom;

    // The columns are 35 pixels apart, far less than a bubble's width, so the bubbles would
    // overlap if each stayed above its speaker. Ten speakers are fewer than `MOST_APART`, so all
    // of them look for a clear place.
    const places = Array.from({ length: 8 }, (_, i) => [370 + 35 * (i % 4), 200 + 30 * (i >> 2)] as const);
    const speakers = [...places, [5, 200] as const, [width - 5, 5] as const].map((place) => {
        const dialog = new EntityDialog();
        dialog.set('I have been standing here for quite a while.');
        return { dialog, place, first: draw(dialog, ...place) };
    });
    for (const { dialog, place, first } of speakers) {
        // Among the bubbles, only older ones can push one away, so drawing it again must give the
        // same place.
        expect(draw(dialog, ...place)).toEqual(first);
        expect(speakers.filter((other) => other.dialog !== dialog && isOver(first, other.first))).toEqual([]);
        expect(first.left >= 0 && first.top >= 0 && first.right <= width && first.bottom <= height).toBe(true);
    }
    // A bubble leaves the screen only with its speaker.
    expect(draw(speakers[0].dialog, -300, 200).right).toBeLessThanOrEqual(0);
});
