/*
 * Serves the repository with Vite, opens the studio's page in a Chromium browser and has the
 * effects drawn there, because the drawing needs WebGL and a canvas. Only plain data crosses
 * between Node and the page: the order goes in, and addresses of pictures and a list of names come
 * out. Each address becomes a numbered PNG file. Browser and server are closed even when the
 * drawing fails.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { chromium } from 'playwright';
import { createServer } from 'vite';
import { chromiumOptions } from '../chromiumOptions';

// Draws what effects look like in play, each in its fullest moment:
//   npx tsx tools/effect-sheets/drawEffectSheets.ts skills '^WZ_' --ground snow --moments 5

const FOLDER = process.env.STORY_SHOTS ?? 'tools/stories/shots';
const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: {
        ground: { type: 'string', default: 'grass,sand,stone,snow,night' },
        moments: { type: 'string', default: '1' },
        side: { type: 'string', default: '150' },
        sharpness: { type: 'string', default: '1' },
        columns: { type: 'string', default: '10' },
        rows: { type: 'string', default: '7' },
    },
});
const [kind = 'skills', pattern = ''] = positionals;
const [moments, side, sharpness, columns, rows] = (['moments', 'side', 'sharpness', 'columns', 'rows'] as const).map(
    (name) => Number(values[name]),
);
const order = { kind, pattern, grounds: values.ground.split(','), moments, side, sharpness, columns, rows };

/**
 * Port 0 takes any free port, so a running development server is not in the way. Without watching,
 * a file saved meanwhile cannot reload the page and lose the drawing.
 */
const server = await createServer({ server: { port: 0, hmr: false, watch: null }, logLevel: 'error' });
await server.listen();
const browser = await chromium.launch(chromiumOptions);
try {
    const page = await browser.newPage();
    page.on('pageerror', (error) => console.error(error));
    await page.goto(`${server.resolvedUrls!.local[0]}bench/bench.html`);
    const { sheets, unseen } = await page.evaluate(async (wanted) => {
        // A constant instead of a literal in the import, so that the path is left for the server
        // to resolve.
        const path = '/tools/effect-sheets/drawSheet.ts';
        const { drawSheets } = (await import(path)) as typeof import('./drawSheet');
        return drawSheets(wanted as Parameters<typeof drawSheets>[0]);
    }, order);
    mkdirSync(FOLDER, { recursive: true });
    sheets.forEach((address, i) => {
        const path = join(FOLDER, `effects-${kind}-${i + 1}.png`);
        writeFileSync(path, Buffer.from(address.slice(address.indexOf(',') + 1), 'base64'));
        console.log(path);
    });
    console.log(`${unseen.length} show nothing: ${unseen.join(', ')}`);
} finally {
    await browser.close();
    await server.close();
}
