import { expect } from 'vitest';
import { monsters } from '../practice-server/subjects/battle/monsters';
import { MAPS } from '../practice-server/world/maps';
import { story } from './helper/story';

const OF_MAPS = /^data\/(model|texture\/hearthvale)\/|\.(rsw|gat|gnd)$/;

story('a story notices the faults on its page', async (stage) => {
    const visitor = await stage.visit({ screen: 'phone' });
    await visitor.pressPlay();
    await visitor.page.evaluate(() => {
        console.error('planted error');
        void Promise.reject(new Error('planted rejection'));
        const root = document.body.appendChild(document.createElement('div')).attachShadow({ mode: 'open' });
        root.innerHTML = '<p style="position: fixed; top: 0"><ui-image src="planted.bmp"></ui-image>NO MSG 99999</p>';
    });
    const planted = [/planted error/, /planted rejection/, /missing picture planted/, /NO MSG 99999/];
    await expect
        .poll(() => stage.listFaults())
        .toEqual(expect.arrayContaining(planted.map((fault) => expect.stringMatching(fault))));
    stage.tolerate(...planted);
});

story('a monster whose files failed to load appears once the connection is back', async (stage) => {
    const rowan = await stage.play('Rowan', { screen: 'phone' });
    let isOffline = true;
    let losses = 0;
    await rowan.page.context().route('**/game-assets/**', (route) => {
        if (!isOffline) return route.continue();
        losses++;
        return route.abort();
    });
    const monster = stage.world.use(monsters).spawn({ cell: [46, 44] });
    await expect.poll(() => losses).toBeGreaterThan(0);
    isOffline = false;
    await rowan.until(({ EntityManager }, id) => EntityManager.get(id)?.files.body.spr, monster.id);
    // Other pictures may also have failed while the connection was down, and some may still be missing.
    stage.tolerate(/Failed to load resource/, /missing picture/);
});

story('files that fail to load at the start of the game or of the next map are requested again', async (stage) => {
    const rowan = await stage.visit({ screen: 'phone' });
    const shipped: object = await rowan.page.evaluate(async () => (await fetch('/asset-index.json')).json());
    const ofMaps = Object.entries(shipped).flatMap(([name, path]) => (OF_MAPS.test(name) ? path : []));
    const lost = new Set<string>();
    const arrived = new Set<string>();
    let losesMaps = false;
    // The first request for each file fails.
    await rowan.page.context().route(/\/(game-assets|fileWorker|luaTableLoaders|packets20)/, (route) => {
        const path = new URL(route.request().url()).pathname.slice(1);
        const isLost = !lost.has(path) && (path.endsWith('.js') || (losesMaps && ofMaps.includes(path)));
        (isLost ? lost : arrived).add(path);
        return isLost ? route.abort() : route.continue();
    });
    await rowan.page.reload();
    await rowan.play(stage.world.player('Rowan'));
    losesMaps = true;
    rowan.player.warp({ map: MAPS.orchard, cell: [44, 44] });
    await rowan.untilOnMap(MAPS.orchard);
    expect(lost.size).toBeGreaterThan(8);
    expect([...lost].filter((path) => !arrived.has(path))).toEqual([]);
    stage.tolerate(/Failed to load resource/, /missing picture/);
});
