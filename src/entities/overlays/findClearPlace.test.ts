/*
 * Boxes 25 pixels high are placed among two lists and a speaker on a small screen, and the chosen
 * place is compared with the expected one.
 */
import { expect, test } from 'vitest';
import { clearPlace, findClearPlace } from './findClearPlace';

const screen = { width: 400, height: 800 };

const quests = { left: 230, top: 260, right: 390, bottom: 340 };
const party = { left: 0, top: 200, right: 130, bottom: 310 };
const speaker = { left: 180, top: 340, right: 220, bottom: 450 };

// The long box at 70 goes above the party list, to 200 - 25 - 2 = 173, for 127 * 5 = 635. Below
// the quests, at 342, it would cost 42 * 5 = 210 plus 40 * 25 = 1000 for the covered speaker.
test.each([
    ['a short box keeps its place', [180, 300, 40], [180, 300]],
    ['a box may cover the edge of a list', [190, 300, 45], [190, 300]],
    ['a short box that would cover a list moves aside', [160, 300, 90], [138, 300]],
    ['a long box has no room beside the lists, and moves above them', [70, 300, 260], [70, 173]],
    ['a long box at the edge of the screen also moves inwards', [-10, 300, 260], [0, 173]],
    ['a box that fits nowhere covers as little as possible', [0, 300, 400], [0, 173]],
    ['a box that is larger than the screen keeps its place', [-50, 300, 500], [-50, 300]],
])('%s', (_, [x, y, width], place) => {
    // The result is left in the shared `clearPlace`, so it is read before another call.
    findClearPlace(x, y, width, 25, [quests, party, speaker], screen);
    expect([clearPlace.x, clearPlace.y]).toEqual(place);
});
