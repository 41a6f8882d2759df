import { Client } from '../src/core/files/Client';
import { loadItemInfo } from '../src/db/lua/loaders/loadItemInfo';
import { createLuaVMs } from '../src/db/lua/machine/createLuaVMs';
import { LuaVM } from '../src/db/lua/machine/LuaVM';
import { ItemTable } from '../src/db/tables/items/ItemTable';

// Loads a list of items with their descriptions, against the bare interpreter that only runs the file, and watches the
// frames meanwhile.

const ITEM_COUNT = 30_000;
const FIRST_ID = 1_000_000;
const ROUNDS = 7;
/**
 * The pause between the start of the interpreters and the loading of the list. The game needs about as long to read the
 * file, and everything else that starts with the interpreters is ready by then, even on a busy machine.
 */
const READ_MS = 1500;
const FILE = 'System/itemInfo.lua';

const WORDS = 'sword of the ancient king who once ruled over this wide and quiet land'.split(' ');

function writeItems(): Uint8Array<ArrayBuffer> {
    let seed = 1;
    const pick = (count: number) => {
        seed = (seed * 16_807) % 2_147_483_647;
        return seed % count;
    };
    const line = () => `"${Array.from({ length: 7 }, () => WORDS[pick(WORDS.length)]).join(' ')} ${pick(10_000)}"`;
    const items = Array.from(
        { length: ITEM_COUNT },
        (_, i) => `[${FIRST_ID + i}] = {
            unidentifiedDisplayName = "Item ${i % 900}", unidentifiedResourceName = "item_${i % 900}",
            unidentifiedDescriptionName = { "Unknown, can be identified." },
            identifiedDisplayName = "Item ${i}", identifiedResourceName = "item_${i % 5000}",
            identifiedDescriptionName = { ${line()}, ${line()}, ${line()}, "Class: Sword", "Weight: ${i % 500}" },
            slotCount = ${i % 5}, ClassNum = ${i % 100} },\n`,
    );
    return new TextEncoder().encode(`tbl = {\n${items.join('')}}`);
}

const median = (values: readonly number[]) => [...values].sort((a, b) => a - b)[values.length >> 1];

async function runBare(code: Uint8Array): Promise<number> {
    const lua = await LuaVM.create();
    lua.mountFile(FILE, code);
    const startedAt = performance.now();
    lua.doStringSync(`dofile("${FILE}")`);
    return performance.now() - startedAt;
}

/** Counts frames and times the longest pause between two. Returns a function that ends this and returns both. */
function watchFrames() {
    let count = 0;
    let longestPause = 0;
    let lastAt = performance.now();
    let request = 0;
    const look = () => {
        const now = performance.now();
        longestPause = Math.max(longestPause, now - lastAt);
        lastAt = now;
    };
    const onFrame = () => {
        look();
        count++;
        request = requestAnimationFrame(onFrame);
    };
    request = requestAnimationFrame(onFrame);
    return () => {
        cancelAnimationFrame(request);
        look();
        return { count, longestPause };
    };
}

async function loadItems() {
    await createLuaVMs();
    await new Promise((resolve) => setTimeout(resolve, READ_MS));
    for (let id = FIRST_ID; id < FIRST_ID + ITEM_COUNT; id++) delete ItemTable[id];
    const stopWatching = watchFrames();
    const startedAt = performance.now();
    await loadItemInfo(FILE);
    const time = performance.now() - startedAt;
    const last = ItemTable[FIRST_ID + ITEM_COUNT - 1];
    if (last?.identifiedDescriptionName?.length !== 5) throw new Error('the items are not there');
    return { time, ...stopWatching() };
}

const code = writeItems();
Client.loadFile = (_path, onload) => {
    onload?.(code as never);
    return undefined;
};
const bare: number[] = [];
const loads: Awaited<ReturnType<typeof loadItems>>[] = [];
const { log } = console;
for (let round = 0; round < ROUNDS; round++) {
    bare.push(await runBare(code));
    console.log = () => {};
    loads.push(await loadItems());
    console.log = log;
}
const bareTime = median(bare);
const ratio = median(loads.map((load, round) => load.time / bare[round]));
const pause = median(loads.map((load) => load.longestPause));
const frames = median(loads.map((load) => load.count));
const size = `${ITEM_COUNT} items, ${(code.length / 1e6).toFixed(1)} MB`;
console.log(`Item list (${size}): ${ratio.toFixed(2)} times the bare interpreter's run (${bareTime | 0} ms)`);
console.log(
    `Item list: ${frames} frames meanwhile, longest pause ${(pause / bareTime).toFixed(2)} of that run (${pause | 0} ms)`,
);
