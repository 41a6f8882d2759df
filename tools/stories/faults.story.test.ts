import { expect } from 'vitest';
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
