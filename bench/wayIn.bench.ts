import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright';
import { build } from 'vite';
import type { ThreadRequest } from '../src/core/files/ThreadMessages';
import { Stage } from '../tools/stories/helper/Stage';
import type { Visitor } from '../tools/stories/helper/Visitor';

// The app as it ships, on a slowed processor: from "Play" to the login window, and from the character select to the
// first frame of the map. The yardstick is a fresh start page that gets the very files which that step asked for, all
// at once: scripts are imported, the interpreter is compiled, the game's file worker reads and parses the game's files,
// and the page decodes the pictures. It runs no Lua, fills no table, and makes no window, shader or texture.

const SLOWDOWN = 4;
/** Time that a player takes to choose a character. The game prepares itself meanwhile. */
const CHOICE_MS = 1000;
const ROUNDS = 3;
const SCREEN = { width: 844, height: 390, hasTouch: true };
const STEPS = { login: '"Play" to the login window', map: 'Character select to the first frame' } as const;
type Step = keyof typeof STEPS;

interface Needs {
    /** Addresses of scripts and WebAssembly. */
    readonly code: readonly string[];
    readonly requests: readonly ThreadRequest[];
}

declare global {
    /** Requests of the game to its file worker. */
    var fileRequests: ThreadRequest[];
    /** The worker that the yardstick uses. */
    var fileWorker: Worker | undefined;
}

/** Records the game's requests to its worker. Runs on the page, like the next two functions. */
function watchFileRequests(): void {
    const { postMessage } = Worker.prototype;
    globalThis.fileRequests = [];
    Worker.prototype.postMessage = function (message: ThreadRequest, ...transfer: []) {
        // The search for file names isn't counted: it runs after the files have loaded, and nothing waits for it.
        if (message.uid !== undefined && message.type !== 'FIND_NAMES') fileRequests.push(message);
        postMessage.call(this, message, ...transfer);
    };
}

async function takeStep(step: Step): Promise<Needs & { ms: number }> {
    const find = (selector: string) =>
        [...document.body.children].map((host) => host.shadowRoot?.querySelector(selector)).find(Boolean);
    const readMap = () => Reflect.get(globalThis, 'mobileOnline').snapshot().map;
    const isDone = () => (step === 'login' ? find('input.user') : readMap().loading === false);
    const nextFrame = () => new Promise(requestAnimationFrame);
    fileRequests.splice(0);
    const startedAt = performance.now();
    if (step === 'login') document.getElementById('play')!.click();
    else for (const type of ['mousedown', 'dblclick']) find('canvas#slot0')!.dispatchEvent(new MouseEvent(type));
    while (step === 'map' && !readMap().name) await nextFrame();
    while (!isDone()) await nextFrame();
    // The time ends with the next frame, which begins only after the window or the map was drawn.
    await nextFrame();
    const ms = performance.now() - startedAt;
    // The login window requests its pictures only after it was drawn. One more frame lets these requests be recorded.
    if (step === 'login') await nextFrame();
    const requests = [...fileRequests];
    const code = performance
        .getEntriesByType('resource')
        .filter(({ name, startTime }) => startTime >= startedAt && /(?<!Worker-[\w-]+)\.(js|wasm)$/.test(name))
        .map(({ name }) => name);
    return { ms, code: [...new Set(code)], requests };
}

async function fetchAndDecode({ code, requests, workerAddress }: Needs & { workerAddress: string }): Promise<number> {
    const hear = (worker: Worker, isMeant: (message: { type?: string; uid?: number }) => boolean) =>
        new Promise<unknown[] | undefined>((resolve) => {
            worker.addEventListener('message', ({ data }) => isMeant(data) && resolve(data.arguments));
        });
    const startWorker = async () => {
        const worker = new Worker(workerAddress, { type: 'module' });
        await hear(worker, ({ type }) => type === 'THREAD_READY');
        return worker;
    };
    globalThis.fileWorker ??= await startWorker();
    const worker = globalThis.fileWorker;
    async function readFiles(): Promise<void> {
        const waiting = new Map<number, (reply: unknown[]) => void>();
        worker.onmessage = ({ data }) => waiting.get(data.uid)?.(data.arguments);
        const ask = async (request: ThreadRequest) => {
            worker.postMessage(request);
            if (!request.uid) return;
            const [content] = await new Promise<unknown[]>((resolve) => waiting.set(request.uid, resolve));
            if (request.type !== 'LOAD_FILE' || !/\.(bmp|jpg|png)$/i.test(request.data.filename) || !content) return;
            await Object.assign(new Image(), { src: content }).decode();
        };
        const opening = requests.findIndex(({ type }) => type === 'CLIENT_INIT') + 1;
        await Promise.all(requests.slice(0, opening).map(ask));
        await Promise.all(requests.slice(opening).map(ask));
    }
    const loadCode = (file: string) =>
        file.endsWith('.js') ? import(file) : WebAssembly.compileStreaming(fetch(file));
    const startedAt = performance.now();
    await Promise.all([...code.map(loadCode), readFiles()]);
    return performance.now() - startedAt;
}

/** Opens a start page and waits a moment, so that it has loaded everything that it loads in advance. */
async function visit(stage: Stage): Promise<Visitor> {
    const visitor = await stage.visit({ screen: SCREEN, isTimed: true });
    await visitor.page.waitForLoadState('networkidle');
    const browser = await visitor.page.context().newCDPSession(visitor.page);
    await browser.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
    return visitor;
}

async function playIn(stage: Stage) {
    const visitor = await visit(stage);
    const { page } = visitor;
    const { account } = stage.world.player('Rowan');
    await page.evaluate(watchFileRequests);
    const login = await page.evaluate(takeStep, 'login' as const);
    await visitor.logIn(account.settings.user, account.settings.password);
    await page.locator('.wo-character-row', { hasText: 'Rowan' }).click({ trial: true });
    await page.waitForTimeout(CHOICE_MS);
    const map = await page.evaluate(takeStep, 'map' as const);
    await page.close();
    return { login, map };
}

async function timeYardstick(page: Page, steps: Awaited<ReturnType<typeof playIn>>) {
    const workerAddress = `/assets/${readdirSync(join(outDir, 'assets')).find((name) => name.startsWith('fileWorker'))}`;
    const login = await page.evaluate(fetchAndDecode, { ...steps.login, workerAddress });
    const map = await page.evaluate(fetchAndDecode, { ...steps.map, workerAddress });
    await page.close();
    return { login, map };
}

async function timeRound(stage: Stage) {
    const played = await playIn(stage);
    return { played, yardstick: await timeYardstick((await visit(stage)).page, played) };
}

const median = (values: readonly number[]) => values.toSorted((a, b) => a - b)[values.length >> 1];

const outDir = mkdtempSync(join(tmpdir(), 'hearthvale-'));
const stage = new Stage();
try {
    await build({ build: { outDir, emptyOutDir: true }, logLevel: 'error' });
    process.env.STORY_APP = outDir;
    await stage.open();
    const rounds: Awaited<ReturnType<typeof timeRound>>[] = [];
    while (rounds.length < ROUNDS) rounds.push(await timeRound(stage));
    for (const step of ['login', 'map'] as const) {
        const filesMs = median(rounds.map(({ yardstick }) => yardstick[step]));
        const ms = median(rounds.map(({ played }) => played[step].ms));
        const { code, requests } = rounds[0].played[step];
        console.log(`${STEPS[step]}: ${(ms / filesMs).toFixed(2)} times fetching and decoding its files (at most 2)`);
        console.log(
            `  ${ms.toFixed(0)} ms against ${filesMs.toFixed(0)} ms for ${code.length + requests.length} files`,
        );
    }
    const faults = await stage.listFaults();
    if (faults.length > 0) throw new Error(faults.join('\n'));
} finally {
    await stage.close();
    rmSync(outDir, { recursive: true });
}
