import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright';
import { createServer } from 'vite';
import { chromiumOptions } from './chromiumOptions';

// A benchmark is a module of bench/ that logs one line a figure while it loads, as a ratio to a yardstick measured in
// the same run. Those named *.browser.bench.ts run on a page of their own, the others in Node.

const FOLDER = 'bench';
const IN_BROWSER = '.browser.bench.ts';

const wanted = process.argv.slice(2);
const benches = readdirSync(FOLDER)
    .filter((name) => name.endsWith('.bench.ts'))
    .filter((name) => wanted.length === 0 || wanted.some((part) => name.includes(part)));

async function runInBrowser(names: readonly string[]): Promise<void> {
    const server = await createServer({
        server: { port: 0, hmr: false, watch: null },
        logLevel: 'error',
    });
    await server.listen();
    const browser = await chromium.launch(chromiumOptions);
    try {
        const address = server.resolvedUrls!.local[0];
        for (const name of names) {
            const page = await browser.newPage();
            page.on('console', (message) => {
                if (message.type() === 'log') console.log(message.text());
            });
            await page.goto(`${address}bench/bench.html`);
            await page.evaluate((path) => import(path), `/${FOLDER}/${name}`);
            await page.close();
        }
    } finally {
        await browser.close();
        await server.close();
    }
}

for (const name of benches.filter((bench) => !bench.endsWith(IN_BROWSER))) {
    const { status } = spawnSync('npx', ['tsx', join(FOLDER, name)], { stdio: 'inherit' });
    if (status !== 0) process.exitCode = 1;
}
const inBrowser = benches.filter((bench) => bench.endsWith(IN_BROWSER));
if (inBrowser.length > 0) await runInBrowser(inBrowser);
