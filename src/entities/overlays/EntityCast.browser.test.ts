/*
 * Drives the cast bar with a clock that is moved by hand. After each step of time, `render` either
 * draws the progress or ends the cast, so nothing changes until it is called. The tests then look
 * at the filled pixels, the flags and the calls of the callback.
 */
import { mat4 } from 'gl-matrix';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clock } from '../../core/clock';
import { EntityCast } from './EntityCast';

const MATRIX = mat4.create();
let now = 0;

beforeEach(() => {
    now = 1_700_000_000_000;
    vi.spyOn(clock, 'now').mockImplementation(() => now);
});
afterEach(() => vi.restoreAllMocks());

/** The number of pixels that are filled with green. */
function countFilled({ canvas }: EntityCast): number {
    const { data } = canvas.getContext('2d')!.getImageData(0, 2, canvas.width, 1);
    return data.filter((value, i) => i % 4 === 1 && value === 255).length;
}

test('the bar fills with the cast, whose end is reported once', () => {
    const cast = new EntityCast();
    const completed: boolean[] = [];
    // `set` clears the callback, so it has to be assigned afterwards. The cast begun inside the
    // callback therefore reports nothing.
    cast.set(2000);
    // The callback may start the next cast.
    cast.onComplete = () => {
        completed.push(cast.display);
        cast.set(500);
    };
    now += 1000;
    cast.render(MATRIX);
    expect([countFilled(cast), cast.overlay.isShown, completed]).toEqual([29, true, []]);
    // 1999 of 2000 ms rounds to 1.00, so all 58 pixels are filled a millisecond before the end.
    now += 999;
    cast.render(MATRIX);
    expect([countFilled(cast), completed]).toEqual([58, []]);
    now += 1;
    cast.render(MATRIX);
    expect([completed, cast.display, cast.overlay.isShown]).toEqual([[false], true, false]);
    now += 500;
    cast.render(MATRIX);
    expect([completed.length, cast.display]).toEqual([1, false]);
});

test('a cast without a duration ends with the next frame, one that is stopped tells nobody', () => {
    const cast = new EntityCast();
    cast.set(0);
    cast.render(MATRIX);
    expect(cast.display).toBe(true);
    now++;
    cast.render(MATRIX);
    expect(cast.display).toBe(false);

    const onComplete = vi.fn();
    cast.set(100);
    cast.onComplete = onComplete;
    cast.remove();
    cast.set(100);
    now += 100;
    cast.render(MATRIX);
    expect(onComplete).not.toHaveBeenCalled();
});
