import { createServer, type Plugin } from 'vite';
import type { PracticeServer } from './practice-server/PracticeServer';
import { answerBefore, leadTo } from './practice-server/serveApp';

// `npm run dev`: serves the sources together with a practice server. Changes of the sources, of this server and of the
// sample game are brought to the page. A window takes its new styles and markup at once. After other changes the page
// reloads, and comes back to its map by itself.

/** The time to wait for further changes, because several files are often saved at once. */
const QUIET_MS = 100;
const SAMPLE_GAME = /\/tools\/sample-game\//;
const WATCHED = /\/tools\/(sample-game|practice-server)\/(?!.*\.test\.ts$).*\.(ts|json)$/;
const WINDOW_TEXT = /\.(css|html)\?raw$/;

let running: { readonly server: PracticeServer; readonly socketProxy: string } | undefined;

/** Chooses the character for a reloaded page: the one it played last, or else one of an account that nobody plays. */
const tellPlayer = answerBefore('practice-player', (request, response, next) => {
    const address = new URL(request.url ?? '', 'http://page');
    if (address.pathname !== '/dev-player' || !running) return next();
    const { world } = running.server;
    const player =
        world.players.find(({ name }) => name === address.searchParams.get('name')) ??
        world.players.find(({ account }) => !account.characters.some(({ isOnline }) => isOnline));
    const { user, password } = player?.account.settings ?? {};
    response.writeHead(200, { 'Content-Type': 'application/json' });
    response.end(JSON.stringify(player ? { name: player.name, slot: player.slot, user, password } : null));
});

const comeBack: Plugin = {
    name: 'come-back',
    transformIndexHtml: {
        order: 'pre',
        handler: () => [{ tag: 'script', attrs: { type: 'module', src: '/tools/comeBack.ts' }, injectTo: 'body' }],
    },
};

/** Gives the new text of a changed style sheet or markup file to the modules that import it, and to windows. */
const replaceTexts: Plugin = {
    name: 'replace-texts',
    transform(code, id) {
        if (this.environment.name !== 'client' || !WINDOW_TEXT.test(id)) return;
        const live = `${code.replace('export default', 'let text =')};
            export { text as default };
            // Importers stay bound to the text of the first version, so each later one is set there.
            import.meta.hot.data.set ??= (now) => {
                const before = text;
                text = now;
                return before;
            };
            import.meta.hot.accept(async (changed) => {
                const { replaceText } = await import('/tools/replaceText.ts');
                const before = import.meta.hot.data.set(changed.default);
                if (!replaceText(before, changed.default)) location.reload();
            });`;
        return { code: live, map: { mappings: '' } };
    },
};

const sources = await createServer({
    // Serves the modules in a few bundles. Loading thousands of files would take the page longer than the rest of its
    // way to the map.
    experimental: { bundledDev: true },
    build: { rolldownOptions: { experimental: { devMode: { lazy: false } }, checks: { filenameConflict: false } } },
    plugins: [
        answerBefore('practice-server', (request, response, next) =>
            running ? running.server.serveWeb(request, response, next) : next(),
        ),
        tellPlayer,
        leadTo(() => running?.socketProxy ?? '', { enableConsole: true }),
        comeBack,
        replaceTexts,
    ],
});

async function startServer(): Promise<void> {
    await running?.server.close();
    running = undefined;
    const { openPracticeServer } = await sources.ssrLoadModule('/tools/practice-server/openPracticeServer.ts');
    // No conversation about the daily reward, because it would cover the map after every change.
    running = await openPracticeServer({ greetsWithReward: false });
}

const changed = new Set<string>();
let isBusy = false;

async function bringChanges(): Promise<void> {
    if (isBusy || changed.size === 0) return;
    isBusy = true;
    const drawsAnew = [...changed].some((path) => SAMPLE_GAME.test(path));
    changed.clear();
    try {
        if (drawsAnew) {
            const { buildSampleGame } = await sources.ssrLoadModule('/tools/sample-game/buildSampleGame.ts');
            buildSampleGame();
        }
        await startServer();
        sources.ws.send({ type: 'full-reload' });
    } catch (error) {
        console.error(error);
    }
    isBusy = false;
    await bringChanges();
}

sources.watcher.add(['practice-server', 'sample-game'].map((folder) => `${sources.config.root}/tools/${folder}`));
sources.watcher.on('all', (_, path) => {
    if (!WATCHED.test(path.replaceAll('\\', '/'))) return;
    changed.add(path);
    setTimeout(bringChanges, QUIET_MS);
});
await startServer();
await sources.listen();
console.log(`Play at          ${sources.resolvedUrls!.local[0]}\n`);
