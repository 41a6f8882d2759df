import { expect } from 'vitest';
import { monsters } from '../practice-server/subjects/battle/monsters';
import { story } from './helper/story';

story('a story notices what goes wrong on its page', async (stage) => {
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

story('a monster whose files were lost on their way shows when they can be had again', async (stage) => {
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
    // A picture that was lost with it may still be on its way.
    stage.tolerate(/Failed to load resource/, /missing picture/);
});
