/*
 * Breaks the loading of files in different ways and checks that the game recovers or tells the
 * player what to do. The faults are made by routes on the browser's context, which abort requests,
 * answer 404 or swap in other content. A route has to be set before the page asks for the file, so
 * several stories visit first, add their routes and then load the page again. Each story ends by
 * tolerating the faults that it caused itself.
 */
import { expect } from 'vitest';
import { APP_ORIGIN } from '../../src/platform/appOrigin';
import { monsters } from '../practice-server/subjects/battle/monsters';
import { MAPS } from '../practice-server/world/maps';
import { sampleGameFiles } from '../sample-game/sampleGameFiles';
import { writeDpk } from '../sample-game/writers/writeDpk';
import { story } from './helper/story';
import type { Visitor } from './helper/Visitor';

/**
 * Matches everything in two folders, and map files by their ending wherever they are: "data/x.gat"
 * matches, "data/x.txt" doesn't.
 */
const OF_MAPS = /^data\/(model|texture\/hearthvale)\/|\.(rsw|gat|gnd)$/;

/** Opens the page at the phone app's address, with an installed patch that lacks the files whose names match. */
async function openWithDamagedPatch({ page }: Visitor, damaged: RegExp): Promise<void> {
    // Read before the page moves to the app's address, because the route below still fetches the
    // real files from here.
    const home = new URL(page.url()).origin;
    const shipped: object = await page.evaluate(async () => (await fetch('/asset-index.json')).json());
    const names = Object.keys(shipped).filter((name) => damaged.test(name));
    // Every matching file is listed with the hash "lost", which leads the page to a "lost.bin".
    // The route answers that with 404, so the patch names files that can't be had.
    const patches = Object.fromEntries(names.map((name) => [name, { hash: 'lost', size: 8 }]));
    await page.context().route(`${APP_ORIGIN}/**`, async (route) => {
        const { pathname } = new URL(route.request().url());
        // The order of the branches matters: the last one passes everything else on to the real
        // server, which would otherwise also get the two special requests.
        if (pathname.endsWith('/lost.bin')) await route.fulfill({ status: 404 });
        else if (pathname === '/_mobile_patches/index.json') await route.fulfill({ json: patches });
        else await route.fulfill({ response: await route.fetch({ url: home + pathname }) });
    });
    await page.goto(APP_ORIGIN);
}

story('a story notices the faults on its page', async (stage) => {
    const visitor = await stage.visit({ screen: 'phone' });
    await visitor.pressPlay();
    await visitor.page.evaluate(() => {
        console.error('planted error');
        // Nothing handles this promise, so the browser reports an unhandled rejection. "void" only
        // marks that as intended.
        void Promise.reject(new Error('planted rejection'));
        // The picture and the text sit in a shadow root, which a plain query on the document
        // doesn't enter. The search for faults has to look inside it.
        const root = document.body.appendChild(document.createElement('div')).attachShadow({ mode: 'open' });
        root.innerHTML = '<p style="position: fixed; top: 0"><ui-image src="planted.bmp"></ui-image>NO MSG 99999</p>';
    });
    const planted = [/planted error/, /planted rejection/, /missing picture planted/, /NO MSG 99999/];
    // Faults arrive with a delay, hence the poll. Each pattern needs at least one match, and
    // further faults don't matter.
    await expect
        .poll(() => stage.listFaults())
        .toEqual(expect.arrayContaining(planted.map((fault) => expect.stringMatching(fault))));
    stage.tolerate(...planted);
});

story('a monster whose files failed to load appears once the connection is back', async (stage) => {
    const rowan = await stage.play('Rowan', { screen: 'phone' });
    // The route reads this variable at every request, so the connection comes back without a
    // change to the routes.
    let isOffline = true;
    let losses = 0;
    await rowan.page.context().route('**/game-assets/**', (route) => {
        if (!isOffline) return route.continue();
        losses++;
        return route.abort();
    });
    const monster = stage.world.use(monsters).spawn({ cell: [46, 44] });
    // Without a lost request the story would prove nothing, so the connection stays down until at
    // least one has failed.
    await expect.poll(() => losses).toBeGreaterThan(0);
    isOffline = false;
    await rowan.until(({ EntityManager }, id) => EntityManager.get(id)?.files.body.spr, monster.id);
    // Other pictures may also have failed while the connection was down, and some may still be missing.
    stage.tolerate(/Failed to load resource/, /missing picture/);
});

story('files that fail to load at the start of the game or of the next map are requested again', async (stage) => {
    const rowan = await stage.visit({ screen: 'phone' });
    const shipped: object = await rowan.page.evaluate(async () => (await fetch('/asset-index.json')).json());
    // An empty array vanishes in flatMap, so this filters and maps in one step: names of map files
    // give their paths, and all others give nothing.
    const ofMaps = Object.entries(shipped).flatMap(([name, path]) => (OF_MAPS.test(name) ? path : []));
    const lost = new Set<string>();
    const arrived = new Set<string>();
    // Stays false until the player is on the first map. Up to then only scripts fail, and
    // afterwards the files of maps do too.
    let losesMaps = false;
    // The first request for each file fails.
    await rowan.page.context().route(/\/(game-assets|fileWorker|luaTableLoaders|packets20)/, (route) => {
        const path = new URL(route.request().url()).pathname.slice(1);
        // A path is aborted once at most. The first request for "a.js" puts it into "lost", and
        // the second finds it there, goes through and puts it into "arrived".
        const isLost = !lost.has(path) && (path.endsWith('.js') || (losesMaps && ofMaps.includes(path)));
        (isLost ? lost : arrived).add(path);
        return isLost ? route.abort() : route.continue();
    });
    await rowan.page.reload();
    await rowan.play(stage.world.player('Rowan'));
    losesMaps = true;
    rowan.player.warp({ map: MAPS.orchard, cell: [44, 44] });
    await rowan.untilOnMap(MAPS.orchard);
    // An empty "lost" would also pass the next check, so this makes sure that enough files failed.
    expect(lost.size).toBeGreaterThan(8);
    expect([...lost].filter((path) => !arrived.has(path))).toEqual([]);
    stage.tolerate(/Failed to load resource/, /missing picture/);
});

story(
    'a player with a damaged game update is told once, in a box before the map and by a chat line on it',
    async (stage) => {
        const advice = 'A game update is damaged. Restart the app, open the Patcher and choose Repair files.';
        const rowan = await stage.visit({ screen: 'phoneSideways', isPhoneApp: true });
        // Matches two files, "mapnametable.txt" and "resnametable.txt". They are needed before the
        // map, so the advice comes in a box.
        await openWithDamagedPatch(rowan, /^data\/(map|res)nametable\.txt$/);
        await rowan.pressPlay();
        await rowan.page.locator('#WinError').getByText(advice).waitFor();
        await rowan.press('#WinError .btn');
        await rowan.page.locator('#WinError').waitFor({ state: 'detached' });

        const hazel = await stage.visit({ screen: 'phoneSideways', isPhoneApp: true });
        await openWithDamagedPatch(hazel, /^data\/sprite\/¸ó½ºåí\//);
        await hazel.play(stage.world.player('Hazel'));
        // The damaged files are sprites that are needed when a monster appears. It is spawned
        // after the player is on the map, where the advice comes as a chat line.
        stage.world.use(monsters).spawn({ cell: [42, 45] });
        const countLines = () =>
            hazel.read(({ chatLog }, text) => chatLog.lines.filter((line) => line.text === text).length, advice);
        await expect.poll(countLines).toBe(1);
        stage.tolerate(/Failed to load resource/, /missing picture/);
    },
);

story('a page that is older than the app on the server reaches the map, or offers the new version', async (stage) => {
    const rowan = await stage.visit({ screen: 'phone' });
    // The packet lengths are the last that the start page loads.
    const isReady = rowan.page.waitForEvent('console', (message) =>
        message.text().includes('Packet Length initialized'),
    );
    // The console listener above was set before this reload, so the message can't slip by unheard.
    await rowan.page.reload();
    await isReady;
    // From now on no script can be fetched from the assets folder. The player has to reach the map
    // with what the page has already loaded.
    await rowan.page.context().route(/\/assets\/.*\.js$/, (route) => route.fulfill({ status: 404 }));
    await rowan.play(stage.world.player('Rowan'));

    const hazel = await stage.visit({ screen: 'phone' });
    // Names a script that the running page doesn't have, which makes the page on the server differ
    // from the open one.
    const newPage = '<script type="module" src="/assets/index-new.js"></script>';
    await hazel.page.context().route('**/index.html', (route) => route.fulfill({ body: newPage }));
    await hazel.page.context().route(/luaTableLoaders/, (route) => route.fulfill({ status: 404 }));
    await hazel.page.reload();
    await hazel.pressPlay();
    await hazel.logIn('friend', 'meadow');
    await hazel.page.getByText('There is a new version of the game.').waitFor();
    // The wait starts before the press, since the load event could otherwise be over before anyone
    // listened.
    const reloaded = hazel.page.waitForEvent('load');
    await hazel.press('#load-new-version');
    await reloaded;
    stage.tolerate(/Failed to load resource/, /tables cannot be loaded/, /missing picture/);
});

story("the items' names that were lost during the login come back with a change of map", async (stage) => {
    const rowan = await stage.visit({ screen: 'phone', isPhoneApp: true });
    const nameOfItem = () => rowan.read(({ getItemInfo }) => getItemInfo(501).identifiedDisplayName);
    const shipped: object = await rowan.page.evaluate(async () => (await fetch('/asset-index.json')).json());
    // The index lists paths without a leading slash, but the pathname of a request has one, so it
    // is added here for the comparison below.
    const lost = Object.entries(shipped).flatMap(([name, path]) => (/iteminfo/.test(name) ? `/${path}` : []));
    // The phone's archive lacks the file, so it has to come from the server.
    const archived = new Map([...sampleGameFiles()].filter(([name]) => !/iteminfo/i.test(name)));
    const context = rowan.page.context();
    await context.route('**/sample.dpk', (route) => route.fulfill({ body: Buffer.from(writeDpk(archived)) }));
    let losses = 0;
    await context.route(
        ({ pathname }) => lost.includes(pathname),
        (route) => {
            losses++;
            return route.abort();
        },
    );
    await rowan.page.reload();
    await rowan.play(stage.world.player('Rowan'));
    // The login gets through without the file, and the item falls back to this name.
    expect(await nameOfItem()).toBe('Unknown Item');

    // While the file can't be had, a change of map asks for it only once, and doesn't wait for more.
    losses = 0;
    // The counter was set back to zero just before, so the losses of the login don't count towards
    // the single request expected here.
    rowan.player.warp({ map: MAPS.orchard, cell: [44, 44] });
    await rowan.untilOnMap(MAPS.orchard);
    expect(losses).toBe(1);

    // Removes every route of this context, so the next change of map can fetch the file.
    await context.unrouteAll();
    rowan.player.warp({ map: MAPS.meadow, cell: [44, 44] });
    await rowan.untilOnMap(MAPS.meadow);
    expect(await nameOfItem()).toBe('Berry Draught');
    stage.tolerate(/Failed to load resource/, /tryLoadLuaAliases/);
});
