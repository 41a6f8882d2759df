import type { Game } from '../tools/stories/helper/probe';
import { Stage } from '../tools/stories/helper/Stage';
import { setup } from '../tools/stories/helper/setUpStories';

// The script time of a frame of the built game with mini map and navigation shown, against the same frame without
// them. The route leads through 1,000 maps with 5,000 links, and over a grid of 400 x 400 cells.

function leadFarAway({ LoadedTables, Navigation }: Game): void {
    const [maps, linksPerMap, side] = [1000, 5, 400];
    const { guide } = Navigation;
    const grid = guide.grid!;
    const nameOf = (map: number) => (map % maps === 0 ? grid.map : `map${map % maps}`);
    LoadedTables.Navi_Link = Array.from({ length: maps * linksPerMap }, (_, id) => {
        const map = Math.floor(id / linksPerMap);
        return [nameOf(map), id, 200, 0, '', '', side - 5, side - 5, nameOf(map + 1 + (id % linksPerMap) ** 2), 5, 5];
    });
    guide.grid = { ...grid, width: side, height: side, cellTypes: new Uint8Array(side * side).fill(grid.walkableType) };
    Navigation.show();
    Navigation.setNaviInfo(`${nameOf(maps - 1)},5,5`);
}

/**
 * The median time of a frame, over blocks of half a second. In each block the player takes a step, and the route is
 * searched once.
 */
async function timeFrames({
    MiniMap,
    Navigation,
    Renderer,
    getPlayer,
}: Game): Promise<{ shownMs: number; plainMs: number }> {
    const [blocks, frames, frameMs] = [15, 31, 1000 / 60];
    // This time is far ahead of the game's clock, so that the game's own frames start no search during the measurement.
    let tick = Renderer.tick + 3_600_000;
    const { position } = getPlayer()!;
    let step = 1;
    const timeBlock = async (isShown: boolean) => {
        for (const { renderCanvas } of [MiniMap.getUI()!, Navigation]) {
            if (isShown) Renderer.render(renderCanvas);
            else Renderer.stop(renderCanvas);
        }
        do await new Promise(requestAnimationFrame);
        while (Navigation.guide.search.isPending);
        if (isShown) step = -step;
        position[0] += step;
        const startedAt = performance.now();
        for (let frame = 0; frame < frames; frame++) {
            tick += frameMs;
            Renderer.renderCallbacks.run(tick, Renderer.gl!, () => false);
        }
        return (performance.now() - startedAt) / frames;
    };
    const [shown, plain]: number[][] = [[], []];
    for (let block = 0; block < blocks; block++) {
        shown.push(await timeBlock(true));
        plain.push(await timeBlock(false));
    }
    const median = (times: number[]) => times.sort((a, b) => a - b)[blocks >> 1];
    return { shownMs: median(shown), plainMs: median(plain) };
}

const tearDown = setup();
const stage = new Stage({ wildlife: false });
try {
    await stage.open();
    const rowan = await stage.play('Rowan', { graphics: { quality: 10 } });
    await rowan.read(({ Navigation }) => Navigation.show());
    await rowan.until(({ Navigation }) => Boolean(Navigation.guide.grid));
    await rowan.read(leadFarAway);
    await rowan.until(({ Navigation }) => Navigation.guide.path.length > 300);
    const { shownMs, plainMs } = await rowan.read(timeFrames);
    const ratio = (shownMs / plainMs).toFixed(2);
    console.log(
        `Navigation: a frame with mini map and route takes ${ratio} times one without (${plainMs.toFixed(2)} ms)`,
    );
} finally {
    await stage.close();
    tearDown();
}
