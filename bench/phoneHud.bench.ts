import type { Game } from '../tools/stories/helper/probe';
import { Stage } from '../tools/stories/helper/Stage';
import { setup } from '../tools/stories/helper/setUpStories';

// The script, style and layout time of standing in the meadow of the built game with the phone's HUD, against the same
// without it; and how often the HUD writes to the page meanwhile.

const BLOCKS = 5;
const BLOCK_MS = 2000;
/** After this time, the map's name has faded and all services have answered. */
const SETTLE_MS = 8000;
const WORK = ['ScriptDuration', 'RecalcStyleDuration', 'LayoutDuration'];

function showHud({ MobileUI, BasicInfo }: Game, isShown: boolean): void {
    for (const part of [BasicInfo.getUI()!, MobileUI]) {
        if (isShown) part.append();
        else part.remove();
    }
}

async function countWrites({ MobileUI, BasicInfo }: Game, ms: number): Promise<number> {
    let writes = 0;
    const watch = new MutationObserver((changes) => (writes += changes.length));
    const parts = [MobileUI.getRoot(), BasicInfo.getUI()!.getRoot(), document.getElementById('hvl-bottom-experience')];
    for (const part of parts)
        watch.observe(part!, { subtree: true, childList: true, attributes: true, characterData: true });
    await new Promise((done) => setTimeout(done, ms));
    watch.disconnect();
    return writes;
}

const tearDown = setup();
const stage = new Stage({ wildlife: false });
try {
    await stage.open();
    const screen = { width: 844, height: 390, hasTouch: true };
    const rowan = await stage.play('Rowan', { screen, graphics: { quality: 10, fpslimit: 30 } });
    const browser = await rowan.page.context().newCDPSession(rowan.page);
    // Measures the processor time of the page's thread, so that other work on the machine hardly counts.
    await browser.send('Performance.enable', { timeDomain: 'threadTicks' });
    const readWorkMs = async () => {
        const { metrics } = await browser.send('Performance.getMetrics');
        return metrics.reduce((sum, { name, value }) => sum + (WORK.includes(name) ? value * 1000 : 0), 0);
    };
    const timeBlock = async (isShown: boolean) => {
        await rowan.read(showHud, isShown);
        await rowan.page.waitForTimeout(BLOCK_MS / 4);
        const before = await readWorkMs();
        await rowan.page.waitForTimeout(BLOCK_MS);
        return (await readWorkMs()) - before;
    };

    await rowan.page.waitForTimeout(SETTLE_MS);
    const writes = await rowan.read(countWrites, BLOCK_MS);
    const [shown, plain]: number[][] = [[], []];
    for (let block = 0; block < BLOCKS; block++) {
        plain.push(await timeBlock(false));
        shown.push(await timeBlock(true));
    }
    const [shownMs, plainMs] = [shown, plain].map((times) => times.sort((a, b) => a - b)[BLOCKS >> 1]);
    const perSecond = ((plainMs * 1000) / BLOCK_MS).toFixed(1);
    console.log(
        `Phone HUD: standing takes ${(shownMs / plainMs).toFixed(2)} times as much as without it (${perSecond} ms a second)`,
    );
    console.log(`Phone HUD: ${writes} writes to the page while nothing changes`);
} finally {
    await stage.close();
    tearDown();
}
