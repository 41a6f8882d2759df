/*
 * Checks the bar's throttling and removal with a mocked time, which must be set before the
 * constructor records its starting time.
 */
import { expect, test, vi } from 'vitest';
import { SaveProgressBar } from './SaveProgressBar';

test('the bar follows the copying of files in small steps, and is removed at the end', () => {
    const elementCount = document.body.childElementCount;
    const clock = vi.spyOn(Date, 'now').mockReturnValue(1000);
    const bar = new SaveProgressBar();
    const [line, label] = [...document.body.children].slice(elementCount) as HTMLElement[];
    const update = (now: number, perc: string) => {
        clock.mockReturnValue(now);
        bar.update({ total: 100, loaded: 0, perc });
    };
    // Exactly 400 ms after the start is still too early; 401 ms is enough. The browser shortens
    // the width "12.50%" to "12.5%".
    update(1400, '10.00');
    expect(label.textContent).toBe('Saving fullclient... (0.00 %)');
    update(1401, '12.50');
    expect([line.style.width, label.textContent]).toEqual(['12.5%', 'Saving fullclient... (12.50 %)']);

    bar.dispose();
    expect(document.body.childElementCount).toBe(elementCount);
    clock.mockRestore();
});
