/*
 * Plays a whole session in a real browser against a practice server, once for each pairing of
 * client date and feed listed below. The client code is bundled once in memory and handed out by a
 * small web server, which all cases share along with the browser. Each case opens its own
 * PracticeServer and page, runs playOnPage there, and compares the summary that comes back.
 */
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { fileURLToPath } from 'node:url';
import { type Browser, chromium } from 'playwright';
import { build, type Rolldown } from 'vite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { chromiumOptions } from '../chromiumOptions';
import { PracticeServer } from './PracticeServer';

const START_UP_MS = 60_000;

let files: Server;
let browser: Browser;

beforeAll(async () => {
    // Nothing is written to disk. The strict signature keeps the export that the page calls, and
    // without code splitting the whole client is in output[0].
    const result = await build({
        configFile: false,
        publicDir: false,
        logLevel: 'error',
        build: {
            write: false,
            minify: false,
            rolldownOptions: {
                input: fileURLToPath(new URL('playOnPage.ts', import.meta.url)),
                preserveEntrySignatures: 'strict',
                output: { codeSplitting: false },
            },
        },
    });
    const { output } = result as Rolldown.RolldownOutput;
    files = createServer(({ url }, response) => {
        // The root is an empty page that only gives the import an origin. Every other path gets
        // the bundle, with a script type, since browsers refuse modules of other types.
        response.setHeader('Content-Type', url === '/' ? 'text/html' : 'text/javascript');
        response.end(url === '/' ? '' : output[0].code);
    });
    await new Promise<void>((resolve) => files.listen(0, 'localhost', resolve));
    browser = await chromium.launch(chromiumOptions);
}, START_UP_MS);

afterAll(async () => {
    // Either may be unset if the setup failed early.
    await browser?.close();
    files?.close();
});

/**
 * Where end differs from walkTo, the walk has to stop early: the lumps case asks for [54, 41] and
 * ends two cells short, at [52, 41].
 */
const cases = [
    { clientDate: 20_250_716, feed: 'packets', walkTo: [55, 41], end: [55, 41] }, // the way leads around a tree
    { clientDate: 20_250_716, feed: 'bytes', walkTo: [48, 41], end: [48, 41] },
    { clientDate: 20_180_620, feed: 'packets', walkTo: [48, 41], end: [48, 41] },
    { clientDate: 20_180_620, feed: 'bytes', walkTo: [48, 41], end: [48, 41] },
    { clientDate: 20_180_620, feed: 'lumps', walkTo: [54, 41], end: [52, 41] }, // a tree stands there
    { clientDate: 20_031_223, feed: 'packets', walkTo: [44, 38], end: [44, 38] },
    { clientDate: 20_031_223, feed: 'bytes', walkTo: [38, 44], end: [38, 44] },
] as const;

test.each(cases)(
    'a client of $clientDate logs in, enters the map and walks, fed by $feed',
    async ({ clientDate, feed, walkTo, end }) => {
        const faults: string[] = [];
        const server = new PracticeServer({ clientDate, feed, report: (line) => faults.push(line) });
        const options = JSON.stringify({ socketProxy: await server.listen(), clientDate, walkTo });
        const page = await browser.newPage();
        await page.goto(`http://localhost:${(files.address() as AddressInfo).port}/`);
        // The page gets this code as text, because the test runner would rewrite the `import` in a function.
        const play = `import('/playOnPage.js').then((page) => page.playOnPage(${options}))`;
        // A failure in the page becomes a text instead of an exception, so the page and the server
        // are still closed. The text then fails the comparison with the expected object.
        const told = await page.evaluate(play).catch((error: Error) => error.message);
        await page.close();
        await server.close();
        // Checked before the summary, so that a fault reported by the server shows up first.
        expect(faults).toEqual([]);
        expect(told).toEqual({
            refusal: 1,
            servers: ['Practice:6121'],
            character: { name: 'Rowan', level: 5, hp: 61, maxhp: 64, Luk: 2, CharNum: 0 },
            accountIds: [2000001, 2000001, 2000001],
            map: 'new_zone01.gat:5121',
            start: [44, 44, 0],
            walk: [44, 44, ...end],
            clockRuns: true,
            hp: [61, 64],
            names: ['Rowan', 'Rowan'],
            savePoint: ['new_zone01.gat', 44, 44],
            restart: 1,
        });
    },
    START_UP_MS,
);
