import type { Page } from 'playwright';
import { expect } from 'vitest';
import type { Visitor } from '../helper/Visitor';
import { skipTime } from './pageTime';
import { IS_LONG, runSize } from './runSize';

type Counts = Record<string, number>;

declare global {
    function countMadeThings(): Counts;
}

/** How long the page rests before the count: longer than the caches keep unused files. */
const IDLE_MS = 60_000;
/** How much the whole heap may grow. The browser compiles more code the longer the game runs, and keeps it there. */
const HEAP_SLACK_KB = 5000;
/**
 * How much the objects, arrays and texts on the heap may grow. Some growth is no leak: the browser keeps a description
 * of each new kind of object, and some of the game's lists grow up to a limit.
 */
const DATA_SLACK_KB = 300;
/**
 * Number of extra objects of each kind that is allowed, because some are first created late in a long run: the texts of
 * a card that is seldom shown, the part that the browser gives an image once it has nothing to show, the picture of a
 * rare pose. A leak adds one at each change.
 */
const LATE_COMERS = runSize(0, 5);
const SETTLE_MS = 250;
const MOST_RECOUNTS = runSize(3, 20);
/**
 * How often a lap is played at most. In a short run, some objects are first created during the first laps. Only a leak
 * grows in every lap.
 */
const MOST_LAPS = runSize(4, 1);

/** Runs on the page, not in the test's own process. */
function watchMadeThings(): void {
    const [timers, graphics] = [new Set<number>(), new Set<object>()];
    let everMade: WeakRef<object>[] = [];
    const { setInterval, setTimeout, clearTimeout } = window;
    const note = <Thing>(things: Set<Thing>, thing: Thing) => things.add(thing) && thing;
    const clear = (id: number) => {
        timers.delete(id);
        clearTimeout(id);
    };
    Object.assign(window, {
        // A page that draws in software is never idle, and its caches would take minutes to empty.
        requestIdleCallback: (task: IdleRequestCallback) =>
            setTimeout(task, 0, { didTimeout: true, timeRemaining: () => 50 }),
        clearInterval: clear,
        clearTimeout: clear,
        setInterval: (task: () => void, ms: number) => note(timers, setInterval(task, ms)),
        setTimeout(task: () => void, ms: number) {
            const id: number = setTimeout(() => timers.delete(id) && task(), ms);
            return note(timers, id);
        },
    });

    const gl = WebGL2RenderingContext.prototype as unknown as Record<string, (given?: object) => object | undefined>;
    for (const kind of ['Texture', 'Buffer', 'VertexArray', 'Framebuffer', 'Renderbuffer', 'Program', 'Shader']) {
        const [create, remove] = [gl[`create${kind}`], gl[`delete${kind}`]];
        gl[`create${kind}`] = function (type) {
            const made = create.call(this, type);
            if (made) everMade.push(new WeakRef(note(graphics, made)));
            return made;
        };
        gl[`delete${kind}`] = function (made) {
            if (made) graphics.delete(made);
            return remove.call(this, made);
        };
    }
    addEventListener('webglcontextlost', () => graphics.clear(), true);

    globalThis.countMadeThings = () => {
        everMade = everMade.filter((made) => made.deref());
        const files = storyGame.MemoryManager.search(/./).length;
        const counts: Counts = { timers: timers.size, files };
        for (const { constructor: kind } of graphics) counts[kind.name] = (counts[kind.name] ?? 0) + 1;
        // Objects that were deleted, or lost with their context, but are still in memory.
        return { ...counts, deadGlObjects: everMade.length - graphics.size };
    };
}

/** Starts counting. Call it on the start page, before the game starts. */
export async function watchLeftovers({ page }: Visitor): Promise<void> {
    await page.evaluate(watchMadeThings);
}

async function count(page: Page): Promise<Counts> {
    const browser = await page.context().newCDPSession(page);
    await browser.send('Runtime.discardConsoleEntries');
    await browser.send('HeapProfiler.collectGarbage');
    const made = await page.evaluate(() => countMadeThings());
    await browser.send('HeapProfiler.collectGarbage');
    const { nodes, jsEventListeners: listeners } = await browser.send('Memory.getDOMCounters');
    const { usedSize, backingStorageSize } = await browser.send('Runtime.getHeapUsage');
    await browser.detach();
    return { heapKb: Math.round((usedSize + backingStorageSize) / 1024), nodes, listeners, ...made };
}

/**
 * Returns the size of all objects, arrays, texts and closures on the heap, in KB. Only long runs call this, because it
 * takes a snapshot of the heap.
 */
async function weighData(page: Page): Promise<number> {
    const browser = await page.context().newCDPSession(page);
    const chunks: string[] = [];
    browser.on('HeapProfiler.addHeapSnapshotChunk', ({ chunk }) => chunks.push(chunk));
    await browser.send('HeapProfiler.takeHeapSnapshot');
    await browser.detach();
    const { snapshot, nodes } = JSON.parse(chunks.join(''));
    const { node_fields: fields, node_types: types } = snapshot.meta;
    const sizeAt = fields.indexOf('self_size');
    let bytes = 0;
    for (let at = 0; at < nodes.length; at += fields.length) {
        if (!['code', 'native'].includes(types[0][nodes[at]])) bytes += nodes[at + sizeAt];
    }
    return Math.round(bytes / 1024);
}

/**
 * Counts the objects that stay on an idle page. The chat keeps its lines on purpose, so it is emptied first. After each
 * map and each loss of the context, the game draws its own pictures of effects one by one. Each of them adds a texture
 * and, when it is drawn for the first time, the nodes of its SVG, which the browser keeps. So the count waits for all.
 */
async function countAtRest(visitor: Visitor): Promise<Counts> {
    await visitor.read(({ ChatBox }) => ChatBox.clean());
    await visitor.until(({ areEffectsDrawn }) => areEffectsDrawn());
    await skipTime(visitor.page, IDLE_MS);
    // The caches are emptied from within a frame.
    await visitor.until(
        ({ Renderer }, tick) => Renderer.tick > tick,
        (await visitor.read(() => Date.now())) + SETTLE_MS,
    );
    return count(visitor.page);
}

/** Counts until no number falls any more, and returns the lowest ones, because timers and files come and go. */
export async function settle(visitor: Visitor, lowest?: Counts): Promise<Counts> {
    const counts = await countAtRest(visitor);
    if (!lowest) return settle(visitor, counts);
    const hasFallen = Object.keys(lowest).some((kind) => kind !== 'heapKb' && (counts[kind] ?? 0) < lowest[kind]);
    const lower = Object.fromEntries(
        Object.keys(counts).map((kind) => [kind, Math.min(counts[kind], lowest[kind] ?? 0)]),
    );
    return hasFallen ? settle(visitor, lower) : lower;
}

function findGrown(before: Counts, after: Counts): string[] {
    const slackOf = (kind: string) => (kind === 'heapKb' ? HEAP_SLACK_KB : LATE_COMERS);
    return Object.keys(after).filter((kind) => after[kind] > (before[kind] ?? 0) + slackOf(kind));
}

/**
 * Plays a lap that ends with the same things in sight as it began, and expects no count to be higher than before. A short
 * run repeats the lap while some counts are higher than in all laps before it, and only those that rose every time are
 * leaks. The number of textures goes up and down: each character has one for every pose that it showed in the last two
 * seconds.
 */
export async function expectNoGrowth(visitor: Visitor, playLap: () => Promise<void>): Promise<void> {
    let highest = await settle(visitor);
    const dataKb = IS_LONG ? await weighData(visitor.page) : 0;
    let grown: string[] = [];
    for (let lap = 0; lap === 0 || (grown.length > 0 && lap < MOST_LAPS); lap++) {
        await playLap();
        let after = await settle(visitor);
        const suspects = grown;
        const findLeaks = () => findGrown(highest, after).filter((kind) => lap === 0 || suspects.includes(kind));
        for (let again = 0; again < MOST_RECOUNTS && findLeaks().length > 0; again++) {
            after = await settle(visitor, after);
        }
        grown = findLeaks();
        if (IS_LONG || grown.length > 0)
            console.log(`before ${JSON.stringify(highest)}\nafter  ${JSON.stringify(after)}`);
        highest = Object.fromEntries(
            Object.keys({ ...highest, ...after }).map((kind) => [kind, Math.max(highest[kind] ?? 0, after[kind] ?? 0)]),
        );
    }
    expect.soft(grown, 'what has grown').toEqual([]);
    if (!IS_LONG) return;
    const laterKb = await weighData(visitor.page);
    console.log(`data on the heap: ${dataKb} KB before, ${laterKb} KB after`);
    expect(laterKb, 'data on the heap').toBeLessThanOrEqual(dataKb + DATA_SLACK_KB);
}
