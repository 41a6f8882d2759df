/*
 * Follows one quest from the first kill to the next login, with a newly learned skill tree entry,
 * a changed key, a title and daily rewards on the way. Rowan's hotkey bar is filled on the server
 * before the login, and the first slot is then moved to F7. The hunt runs twice, before and after
 * a reload, and shares its count of kills with the quest and with the skill requests that the
 * server received. The browser's storage is emptied in between, so the key can work the second
 * time only if the server kept it.
 */
import { expect } from 'vitest';
import { learning } from '../practice-server/subjects/battle/learning';
import { monsters } from '../practice-server/subjects/battle/monsters';
import { hotkeys } from '../practice-server/subjects/presence/hotkeys';
import { story } from './helper/story';

const BOLT = 19;
const APPLE = 512;
const USE_SKILL = 0x0438;

story(
    'a planned skill on a new key wins a quest and its rewards, and the key is back at the next login',
    async (stage) => {
        const { world } = stage;
        const { barOf, keys } = world.use(hotkeys);
        // Written before Rowan enters, so that the skill is already in the bar when the game loads
        // it.
        barOf(world.player('Rowan'))[0] = { isSkill: 1, id: BOLT, count: 1 };
        const rowan = await stage.play('Rowan');
        const { page, player } = rowan;
        const click = async (...targets: string[]) => {
            for (const target of targets) await rowan.press(target);
        };
        // Takes the total number of kills so far, not the number for this call. The new monster
        // has 1 hit point, and it gives no experience and drops nothing, so it changes little
        // besides the quest.
        const hunt = async (kills: number) => {
            const monster = world.use(monsters).spawn({ cell: [48, 44], maxHp: 1, exp: 0, drops: [] });
            // The key picks the skill and the press on the monster gives it its target.
            await page.keyboard.press('F7');
            await rowan.pressUnit(monster);
            await page.locator('#QuestWindow .hunt', { hasText: `( ${kills} / 5 )` }).waitFor();
            // Each kill must have taken exactly one skill request. After the reload the server's
            // list still holds the first, so the second hunt expects 2.
            expect(stage.server.received(USE_SKILL)).toHaveLength(kills);
        };

        await page.keyboard.press('Alt+s');
        // The icon plans the skill, and Apply has it learned. The level is then read on the
        // server.
        await click('.hvl-skill-modes button:first-child', '.skillCol .id21 .icon', '#SkillListV2 .apply');
        await expect.poll(() => world.use(learning).levelOf(player, 'MG_THUNDERSTORM')).toBe(1);
        await page.keyboard.press('Alt+s');

        await page.keyboard.press('Escape');
        await click('#Escape .hotkey', '#ShortCutOption .customize >> nth=0');
        // Pressed while the first entry waits for a new key, so here F7 is recorded and not used
        // to cast.
        await page.keyboard.press('F7');
        await click('#ShortCutOption .ok', '#ShortCutOption [data-close]');
        // This setting makes the game load every sprite again.
        await click(
            '#Escape .graphics',
            '[data-tab="advanced"]',
            '[name="pixelPerfectSprites"]',
            '#GraphicsOption .close',
        );
        await page.keyboard.press('Escape');
        await hunt(1);
        // The same kill also completes a second goal that asks for a single monster.
        await page.locator('#QuestWindow .hunt', { hasText: '( 1 / 1 )' }).waitFor();
        await rowan.shoot('progress-tracker');

        await page.keyboard.press('Alt+k');
        await click('#Achievement .tab:text("Battle")', '#Achievement .claim');
        // The button disappears when the reward has been claimed, so the window is not closed
        // before that.
        await page.locator('#Achievement .claim').waitFor({ state: 'hidden' });
        await page.keyboard.press('Alt+k');
        await page.keyboard.press('Alt+q');
        await click('a[href="#title"]', '.hvl-title-list [value="1001"]', '.hvl-title-detail .apply');
        await page.getByText('Friend of the Meadow · Equipped').waitFor();
        await rowan.shoot('progress-title');
        await page.keyboard.press('Alt+q');

        const apples = player.inventory.countOf(APPLE);
        await rowan.read(({ CheckAttendance }) => CheckAttendance.toggle());
        await click('#CheckAttendance .claim', '#CheckAttendance [data-close]');
        await expect.poll(() => player.inventory.countOf(APPLE)).toBe(apples + 1);

        player.hurt(999);
        await click('#Escape .savepoint');
        // The player must be alive on the server and the window gone from the page before Escape
        // can open it again for the exit.
        await expect.poll(() => player.isDead).toBe(false);
        await page.locator('#Escape .savepoint').waitFor({ state: 'hidden' });
        await rowan.untilOnMap();
        await page.keyboard.press('Escape');
        await click('#Escape .exit');
        // Waits until the server has stored the change: entry 0 now has key code 118, which is F7.
        await expect
            .poll(() => [...(keys.get(player.account)?.values() ?? [])].join())
            .toContain('"index":0,"key1":118');
        // The old session must have ended before the same character enters again.
        await expect.poll(() => player.isOnline).toBe(false);

        // Clears the storage at the moment the page is left, so nothing that the page writes up to
        // then can remain for the next login.
        await page.evaluate(() => addEventListener('pagehide', () => localStorage.clear()));
        await page.reload();
        await rowan.play();
        // The quests arrive after the skills and the hotkey bar, so those are there by then.
        await page.getByText('( 1 / 5 )').waitFor();
        // Casts with F7 again and brings the quest to 2 of 5.
        await hunt(2);
    },
);
