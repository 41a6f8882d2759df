import { expect, test } from 'vitest';
import { clearPlace, findClearPlace } from './findClearPlace';

const screen = { width: 400, height: 800 };

const quests = { left: 230, top: 260, right: 390, bottom: 340 };
const party = { left: 0, top: 200, right: 130, bottom: 310 };
const speaker = { left: 180, top: 340, right: 220, bottom: 450 };

test.each([
    ['a short word stays', [180, 300, 40], [180, 300]],
    ['an edge may be covered', [190, 300, 45], [190, 300]],
    ['a short line goes aside', [160, 300, 90], [138, 300]],
    ['a long one has no room beside the lists, and goes over them', [70, 300, 260], [70, 173]],
    ['one that hangs over the edge of the screen comes in for it', [-10, 300, 260], [0, 173]],
    ['one that fits nowhere covers least', [0, 300, 400], [0, 173]],
    ['one that is larger than the screen stays', [-50, 300, 500], [-50, 300]],
])('%s', (_, [x, y, width], place) => {
    findClearPlace(x, y, width, 25, [quests, party, speaker], screen);
    expect([clearPlace.x, clearPlace.y]).toEqual(place);
});
