/*
 * Leads one player through four services in a row, each checked in the page and, where it matters,
 * in the state of the practice server. The login reward comes first, since it covers the start of
 * the game, then a code, a fight by auto-battle, a lost connection in the middle of a second run,
 * and party voice. The server is steered directly where touch cannot do it: it spawns the prey,
 * sets its health and goes down on demand.
 */
import { expect } from 'vitest';
import { monsters } from '../practice-server/subjects/battle/monsters';
import { recovery } from '../practice-server/subjects/presence/recovery';
import { autoBattle } from '../practice-server/subjects/services/autoBattle';
import { voice } from '../practice-server/subjects/services/voice';
import { story } from './helper/story';

story(
    'by touch: the login reward, a code, a run of auto-battle and party voice',
    async (stage) => {
        const rowan = await stage.visit({ screen: 'phoneSideways', config: { voiceOrigin: stage.serverOrigin } });
        const { page } = rowan;
        // The match has to be exact, because "Redeem" is also the beginning of "Redeem code".
        const button = (name: string) => page.getByRole('button', { name, exact: true });
        await rowan.play(stage.world.player('Rowan'));
        const { player } = rowan;

        await page.locator('.hvl-reward-cell.ready').waitFor();
        await rowan.shoot('login-reward');
        await rowan.press('#hvl-daily-claim-all');
        await page.locator('.hvl-reward-cell.claimed').waitFor();
        // Counted after the claim, so that the difference of 5 comes from the code alone, whatever
        // the login reward contained.
        const draughts = player.inventory.countOf(501);
        await rowan.press(button('Redeem'));
        await page.getByPlaceholder('Enter redeem code').fill('welcome');
        await rowan.press(button('Redeem code'));
        await expect.poll(() => page.locator('#hvl-redeem-result').textContent()).toMatch(/^Your gift/);
        expect(player.inventory.countOf(501)).toBe(draughts + 5);
        await rowan.press('.touch-close');

        // With 5000 HP and no attack, neither side falls before the picture is taken. Setting hp
        // to 1 afterwards lets the next hit end the fight.
        const prey = stage.world.use(monsters).spawn({ cell: [45, 44], maxHp: 5000, attack: 0 });
        await rowan.until(({ EntityManager }, id) => Boolean(EntityManager.get(id)), prey.id);
        await rowan.press('#hvl-semi-auto');
        await rowan.press('.hvl-monster-row:has-text("Thistleback")');
        await page.locator('.hvl-target-card:has-text("Thistleback")').waitFor();
        await rowan.shoot('auto-battle');
        prey.hp = 1;
        // The text of both gains is read as one string, so there is no space between "+30" and
        // "Job".
        await expect.poll(() => page.locator('.hvl-exp-pop').textContent()).toBe('Base EXP +30Job EXP +15');
        await rowan.press(button('Stop Auto-Battle'));
        await expect.poll(() => stage.world.use(autoBattle).runs.size).toBe(0);

        const { canResume, goDown } = stage.world.use(recovery);
        // The connection may only be cut once the server can resume this player; otherwise the
        // reconnect below has nothing to return to.
        await expect.poll(() => canResume(player)).toBe(true);
        await rowan.press('#hvl-semi-auto');
        await rowan.press('.hvl-monster-row:has-text("All Monsters")');
        await page.locator('#hvl-semi-auto:has-text("Cancel")').waitFor();
        // The server stays down until the returned function is called, which happens only after
        // the button for reconnecting has been pressed.
        const comeUp = goDown();
        player.connection?.close();
        await rowan.press(button('Reconnect with automation stopped'));
        comeUp();
        await page.locator('#hvl-recovery').waitFor({ state: 'detached' });
        await rowan.untilOnMap();
        // The button showed "Cancel" before the connection broke. Its first label shows that the
        // run did not start again by itself.
        await page.locator('#hvl-semi-auto:has-text("Semi-Auto")').waitFor();

        await rowan.press('#hvl-menu-toggle');
        await rowan.press(button('Connect'));
        const voicePage = page.frameLocator('.mobile-voice-panel');
        await voicePage.getByRole('heading', { name: 'Party voice' }).waitFor();
        await rowan.press(voicePage.locator('#connect'));
        await expect.poll(() => [...stage.world.use(voice).approved.values()].map(({ id }) => id)).toEqual([player.id]);
        await page.locator('#hvl-voice[aria-pressed="true"]').waitFor();
        await rowan.shoot('voice');
        await rowan.press(voicePage.locator('#close'));
        await rowan.press('#hvl-voice');
        await page.locator('.mobile-voice-panel').waitFor({ state: 'detached' });
        expect(await page.getByText(/HVL[A-Z]/).count()).toBe(0);
    },
    { greetsWithReward: true },
);
