/*
 * Times the same filling and hovering on a plain list and on the Storage window, in alternating
 * rounds, and logs the median ratio. Icons and item names are made up beforehand, and
 * Client.loadFile is replaced so that pictures come from memory. The function time does the
 * measuring for both lists, which therefore need rows 32 pixels high as direct children.
 */
import { Client } from '../src/core/files/Client';
import { PACKETVER } from '../src/core/state/PACKETVER';
import { ItemTable } from '../src/db/tables/items/ItemTable';
import { Storage } from '../src/windows/items/Storage/Storage';

// Fills the storage with 600 entries of one tab and moves the pointer over those in view, against as many plain rows
// with the same pictures and texts. Both times include the layout and what the windows do when their content changes.

const ENTRY_COUNT = 600;
const FIRST_ID = 1_000_000;
const HOVER_COUNT = 60;
const ROWS_IN_VIEW = 8;
const ROUNDS = 15;

const median = (values: readonly number[]) => [...values].sort((a, b) => a - b)[values.length >> 1];

function paintIcon(seed: number): string {
    const canvas = Object.assign(document.createElement('canvas'), { width: 24, height: 24 });
    const context = canvas.getContext('2d')!;
    // The hue stays below a full circle: the last seed, 599, gives 359.4.
    context.fillStyle = `hsl(${seed * 0.6} 70% 50%)`;
    context.arc(12, 12, 4 + (seed % 8), 0, 2 * Math.PI);
    context.fill();
    return canvas.toDataURL();
}

const icons = Array.from({ length: ENTRY_COUNT }, (_, index) => paintIcon(index));
const entries = icons.map((_, index) => ({ index, ITID: FIRST_ID + index, type: 0, count: 5, IsIdentified: 1 }));
for (const { ITID, index } of entries) {
    ItemTable[ITID] = { identifiedDisplayName: `Draught ${index}`, identifiedResourceName: String(index) };
}
// The resource name is the entry's index, so a path with "item/37" gets icon 37. The callback runs
// at once, which keeps waiting for files out of the times.
Client.loadFile = (path, onload) => {
    const index = /item\/(\d+)/.exec(path)?.[1];
    if (index) onload?.(icons[Number(index)] as never);
    return undefined;
};

async function time(list: HTMLElement, fill: () => void): Promise<number> {
    // Lets the page paint what came before, so that the clock does not include it.
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve, 20)));
    const startedAt = performance.now();
    fill();
    // Gives callbacks that wait for the end of the current code, such as those of mutation
    // observers, their turn within the measured time.
    await Promise.resolve();
    // Reading the height forces the layout, and 600 rows must give 19,200 pixels.
    if (list.scrollHeight !== ENTRY_COUNT * 32) throw new Error('the rows are not there');
    for (let step = 0; step < HOVER_COUNT; step++) {
        const row = list.children[step % ROWS_IN_VIEW];
        row.dispatchEvent(new MouseEvent('mouseover', { bubbles: true }));
        await Promise.resolve();
        // Forces the layout again while the row is hovered, so that its cost is counted.
        row.getBoundingClientRect();
        row.dispatchEvent(new MouseEvent('mouseout', { bubbles: true }));
    }
    return performance.now() - startedAt;
}

async function timePlainRows(): Promise<number> {
    const list = document.body.appendChild(document.createElement('div'));
    list.style.cssText = 'position: absolute; width: 250px; height: 256px; overflow: auto';
    const took = await time(list, () => {
        for (const { index, count } of entries) {
            const row = list.appendChild(document.createElement('div'));
            row.style.cssText = `height: 32px; background: url("${icons[index]}") no-repeat`;
            row.textContent = `${count} Draught ${index}`;
        }
    });
    list.remove();
    return took;
}

async function timeStorage(): Promise<number> {
    Storage.append();
    // Opening and closing the window stay outside the measured time.
    const took = await time(Storage.query('.content'), () => Storage.setItems(entries));
    Storage.remove();
    return took;
}

const { log } = console;
console.log = () => {};
PACKETVER.value = 20_250_716;
Storage.selectUIVersion();
const plain: number[] = [];
const ratios: number[] = [];
for (let round = 0; round < ROUNDS; round++) {
    plain.push(await timePlainRows());
    // Each ratio uses the plain time taken just before, so a slow spell of the machine affects
    // both sides.
    ratios.push((await timeStorage()) / plain[round]);
}
const yardstick = `${ENTRY_COUNT} plain rows (${median(plain).toFixed(1)} ms)`;
log(`Storage: filling and hovering ${ENTRY_COUNT} entries takes ${median(ratios).toFixed(2)} times ${yardstick}`);
