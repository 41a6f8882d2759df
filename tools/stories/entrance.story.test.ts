/*
 * Takes a browser through the entrance of the game and checks both what the page shows and what
 * the practice server's world holds. The first story goes from "Play" through two logins,
 * character creation and the map to a deletion. Its steps must keep their order, since each one
 * works on the window or the row that the step before has brought up. The second story stops at
 * "Play", with a browser that claims to support nothing.
 */
import { transformSync } from 'esbuild';
import { expect } from 'vitest';
import { START_PAGE_TARGET } from '../lowerStartPage';
import { story } from './helper/story';

/**
 * The tags are part of the name. A list that took them for markup would show only "x", and the
 * search for the full text would find no row.
 */
const NAME = '<b>x</b>';
/** The start page's own scripts are much smaller than this, and the game's much larger. */
const START_PAGE_BYTES = 100_000;

/** Returns the size of all scripts, and of those that were requested before the page had loaded. */
function weighScripts(): { early: number; all: number } {
    // This function runs inside the page, so it can use its own variables and the browser's
    // globals, but not this module's constants.
    const [{ loadEventStart }] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
    const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    // Both times count from the start of the navigation, so they can be compared directly.
    // Infinity lets every script through. With 60,000 bytes before the load event and 900,000
    // after it, the result is 60,000 early and 960,000 in all.
    const weigh = (until: number) =>
        files
            .filter(({ name, startTime }) => name.endsWith('.js') && startTime < until)
            .reduce((sum, { decodedBodySize }) => sum + decodedBodySize, 0);
    return { early: weigh(loadEventStart), all: weigh(Number.POSITIVE_INFINITY) };
}

story('a newcomer logs in, creates a character, plays it and deletes it', async (stage) => {
    const visitor = await stage.visit({ screen: 'phone' });
    const { page } = visitor;
    const { account } = stage.world.player('Rowan');
    const rows = page.locator('.wo-character-row');
    const acknowledge = async (text: string) => {
        // The same window shows different messages. Waiting for the text first keeps the press
        // from closing another one.
        await page.locator('#WinMSG').getByText(text).waitFor();
        await visitor.press('#WinMSG .btn');
    };
    const create = async (name: string) => {
        await page.locator('#char_name').fill(name);
        await visitor.press('#charcreate_v4 .make');
    };

    await visitor.pressPlay();
    // The start page did not wait for the game's code.
    const scripts = await page.evaluate(weighScripts);
    expect(scripts.early).toBeLessThan(START_PAGE_BYTES);
    expect(scripts.all).toBeGreaterThan(START_PAGE_BYTES);

    await visitor.logIn('player', 'orchard');
    await acknowledge('The password is wrong');
    // The hold has to be in place before the login that causes this packet. Otherwise the list
    // could arrive before the loading text was seen.
    const sendCharacters = stage.server.mishaps.hold(0x0b72);
    await visitor.logIn('player', 'meadow');
    await page.getByText('Loading characters…').waitFor();
    sendCharacters();

    await rows.getByText('Wren').waitFor();
    // The index counts from zero, so this is the third row, after those of Rowan and Wren. It
    // becomes slot 2 below.
    await visitor.press(rows.nth(2));
    await visitor.press('.wo-character-primary');
    // The numbers in these two labels come back below as hair 3 and hair colour 4.
    await visitor.press('label[for="3_human_male"]');
    await visitor.press('label[for="4_color"]');
    await visitor.shoot('entrance-creation');
    await create('Hazel');
    await acknowledge('This name is taken');
    await create(NAME);
    await rows.getByText(NAME).waitFor();

    const created = stage.world.player(NAME);
    expect(created).toMatchObject({ slot: 2, look: { hair: 3, hairColour: 4 } });

    await visitor.enterAs(created);
    await page.keyboard.press('Escape');
    await visitor.press('#Escape .charselect');

    await visitor.press(rows.filter({ hasText: NAME }));
    await visitor.press('[data-native="delete"]');
    await visitor.press('[data-native="finaldelete"]');
    await visitor.press(page.locator('#WinPrompt .btn').first());
    await page.locator('#InputBox input').fill(account.settings.birthDate);
    await visitor.press('#InputBox ui-button');
    // The row goes once the deletion has reached the page, so the account is read only after that.
    await rows.getByText(NAME).waitFor({ state: 'detached' });
    expect(account.characters.map(({ name }) => name)).toEqual(['Rowan', 'Wren']);
});

story('a browser that is too old for the game gets a sentence at "Play"', async (stage) => {
    stage.tolerate(/does not offer/);
    const { page } = await stage.visit({ screen: 'phone' });
    await page.evaluate(() => {
        CSS.supports = () => false;
    });
    await page.locator('#play').tap();
    await page.getByText('which this browser does not offer. An update may bring it.').waitFor();

    // Even older ones can read the start page's script.
    const code = await page.evaluate(async () => {
        const { src } = document.querySelector<HTMLScriptElement>('script[type="module"]')!;
        return (await fetch(src)).text();
    });
    // Both sides pass through esbuild, so differences in layout cancel out. They are equal only if
    // the target forces no syntax to be rewritten.
    expect(transformSync(code, { target: START_PAGE_TARGET }).code).toBe(transformSync(code).code);
});
