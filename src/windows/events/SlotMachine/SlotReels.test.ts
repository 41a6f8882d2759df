/*
 * Tests the reels without a sprite, by passing made-up actions and ticks to them.
 */
import { expect, test } from 'vitest';
import { SlotReels } from './SlotReels';

/**
 * The actions for idle, spin, win and loss, with 2, 4, 3 and 2 frames of 100 ms.
 */
const actions = [2, 4, 3, 2].map((length) => ({ animations: { length }, delay: 100 }));

/** Lists the shown "action:frame" for every 100 ms after the result, until the end. */
function play(isWon: boolean, available = actions): string {
    const reels = new SlotReels();
    reels.spin(isWon, 1000);
    const shown: string[] = [];
    // The limit of 5000 ends the loop even if the reels never finish.
    for (let tick = 1000; !reels.isOver && tick < 5000; tick += 100) {
        reels.update(available, tick);
        shown.push(`${reels.action}:${reels.frame}`);
    }
    return shown.join(' ');
}

// A win spins for 4 + 7 = 11 steps, shown as twelve entries from step 0. The next action starts on
// the tick of the last one, so its first entry is frame 1.
test.each([
    ['a catch spins seven frames longer', true, actions, '1:0 1:1 1:2 1:3 1:0 1:1 1:2 1:3 1:0 1:1 1:2 1:3 2:1 2:2 2:0'],
    ['a miss spins three frames longer', false, actions, '1:0 1:1 1:2 1:3 1:0 1:1 1:2 1:3 3:1 3:0'],
    ['a file without these actions ends at once', true, [], '1:0 2:0'],
])('%s', (_, isWon, available, frames) => expect(play(isWon, available)).toBe(frames));

test('the idle loop runs at double speed and never ends', () => {
    const reels = new SlotReels();
    reels.idle(0);
    // 100,050 / 100 * 2 is step 2001, which is frame 1 of 2.
    reels.update(actions, 100_050);
    expect(reels).toMatchObject({ action: 0, frame: 1, isOver: false, isIdle: true });
});
