import { expect } from 'vitest';
import { MAPS, START_CELL } from '../practice-server/world/maps';
import { story } from './helper/story';

const MAP_CHANGE = 0x0091;
const RESTART_ANSWER = 0x00b3;

/** Fills the local storage, so that no setting can be saved. */
function fillStorage(): void {
    for (let size = 5_000_000, count = 0; size >= 1; ) {
        try {
            localStorage.setItem(`filler${count}`, 'x'.repeat(size));
            count++;
        } catch {
            size = Math.floor(size / 2);
        }
    }
}

story('a player who leaves while a map loads can come back, and that map is not shown', async (stage) => {
    const rowan = await stage.play('Rowan', { screen: 'phone' });
    const { mishaps, world } = stage.server;
    const wren = world.player('Wren');
    const hero = rowan.player;

    // Leaves during a change to another map, before its files are requested and while they are read, and then during a
    // move within one map.
    const rounds = [
        { map: MAPS.orchard, laterMs: 0 },
        { map: MAPS.orchard, laterMs: 700 },
        { map: MAPS.meadow, laterMs: 0 },
        { map: MAPS.meadow, laterMs: 200 },
    ];
    for (const { map, laterMs } of rounds) {
        hero.warp({ map, cell: START_CELL });
        await rowan.untilOnMap(map);
        mishaps.delay(MAP_CHANGE, 500);
        mishaps.delay(RESTART_ANSWER, 500 + laterMs);
        await rowan.read(({ Escape }) => {
            Escape.onReturnSavePointRequest();
            Escape.onCharSelectionRequest();
        });
        await rowan.page.locator('.wo-character-row').first().waitFor();
        expect(await rowan.read(({ MapScene, Session }) => [MapScene.loading, Session.Playing])).toEqual([
            false,
            false,
        ]);
        // The characters are chosen by real touches. If an old screen still covered the page, it would catch them.
        await rowan.enterByLobby(wren);
        await rowan.read(({ Escape }) => Escape.onCharSelectionRequest());
        await rowan.enterByLobby(hero);
    }

    await rowan.page.evaluate(`(${fillStorage})()`);
    hero.warp({ map: MAPS.orchard, cell: START_CELL });
    await rowan.untilOnMap(MAPS.orchard);
    await rowan.shoot('full-storage');
});
