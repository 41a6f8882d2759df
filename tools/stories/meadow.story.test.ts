/*
 * Plays one long session in which Hazel and Rowan see each other walk, talk and sit, and Rowan
 * then fights, loots, changes maps, casts a skill, dies and returns to the character choice. Most
 * steps act through one page and check the result on the server or on the other player's page. The
 * steps form a chain, because each one starts from the place and state that the last one left.
 * Hazel's page is closed halfway, once it has seen Rowan leave.
 */
import { expect } from 'vitest';
import { learning } from '../practice-server/subjects/battle/learning';
import { loot } from '../practice-server/subjects/battle/loot';
import { monsters } from '../practice-server/subjects/battle/monsters';
import { PASSAGES } from '../practice-server/subjects/presence/passages';
import { MAPS } from '../practice-server/world/maps';
import { story } from './helper/story';

const EMBER_DART = 19;

story('two players meet; one hunts, loots, and travels', async (stage) => {
    const { world } = stage;
    const hazel = await stage.play('Hazel', { screen: 'tallPhone' });
    const rowan = await stage.play('Rowan');
    const { id } = rowan.player;

    await hazel.walkTo([42, 41]);
    await expect.poll(() => rowan.cellOf(hazel.player.id)).toEqual([42, 41]);
    await rowan.walkTo([46, 43]);
    await expect.poll(() => hazel.cellOf(id)).toEqual([46, 43]);

    await hazel.say('Good morning');
    await rowan.page.getByText('Hazel : Good morning').first().waitFor({ state: 'attached' });
    await hazel.say('/sit');
    await rowan.until(({ EntityManager }, GID) => {
        const unit = EntityManager.get(GID);
        return unit && unit.action === unit.ACTION.SIT;
    }, hazel.player.id);
    await rowan.shoot('meadow-company');

    await rowan.pressUnit(world.unit('Miller'));
    await rowan.page.getByText('leads to the orchard').first().waitFor({ state: 'attached' });

    // The 60 experience points are what lift Rowan to level 6, which is awaited below. The monster
    // keeps its default drops, since the story needs something to pick up.
    const monster = world.use(monsters).spawn({ cell: [50, 43], exp: 60 });
    await rowan.pressUnit(monster);
    await expect.poll(() => monster.hp).toBeLessThan(monster.maxHp);
    await rowan.shoot('meadow-fight');
    await rowan.until(({ getPlayer }) => getPlayer()?.clevel === 6);
    // Takes the first item on the ground. Nothing else has been dropped so far, so it comes from
    // the monster.
    const [down] = world.use(loot).lying.values();
    await rowan.pressUnit(down);
    await expect.poll(() => rowan.player.inventory.countOf(down.item.id)).toBe(1);
    // The item has to vanish from the page of the player who did not pick it up, too.
    await hazel.until(({ EntityManager }, itemId) => !EntityManager.get(itemId), down.id);
    await hazel.shoot('meadow-phone');

    rowan.player.walkTo(PASSAGES.toOrchard.cell);
    // Hazel's page must still be open here, as it is the one that shows Rowan leaving.
    await hazel.until(({ EntityManager }, GID) => !EntityManager.get(GID), id);
    await hazel.page.close();
    await rowan.untilOnMap(MAPS.orchard);
    await rowan.walkTo([24, 31]);
    await rowan.shoot('orchard');
    rowan.player.walkTo(PASSAGES.toOtherServer.cell);
    await rowan.untilOnMap(MAPS.meadow);
    // The map is the meadow again, so its name alone would not show that the player now has a
    // different connection.
    expect(rowan.player.connection?.role).toBe('otherMap');

    // The monster is out of range: the server refuses the skill unless the caster has walked closer.
    world.use(learning).teach(rowan.player, 'MG_FIREBOLT', 1);
    const [x, y] = rowan.player.cell;
    // Stands 13 cells to the east. With 1 hit point the first hit kills it, so its death shows
    // that the skill landed.
    const far = world.use(monsters).spawn({ cell: [x + 13, y], maxHp: 1, drops: [] });
    // The page must know the monster before it can be asked to aim at it.
    await rowan.until(({ EntityManager }, GID) => Boolean(EntityManager.get(GID)), far.id);
    const cast = () =>
        rowan.read(({ skillRequests }, [skill, GID]) => skillRequests.useOnTarget(skill, 1, GID), [EMBER_DART, far.id]);
    await cast();
    // A slow server may refuse the skill of a caster who has just arrived. The player then tries again.
    await expect.poll(() => far.isDead || cast(), { interval: 5000 }).toBe(true);
    // The monster stands to the east, so a larger x shows that the caster walked towards it.
    expect(rowan.player.cell[0]).toBeGreaterThan(x);

    rowan.player.hurt(999);
    await rowan.press('#Escape .savepoint');
    // The same window offers the return after death and the character choice, so the first use
    // must be over before Escape is pressed.
    await rowan.page.locator('#Escape .savepoint').waitFor({ state: 'hidden' });
    await rowan.untilOnMap();
    await rowan.page.keyboard.press('Escape');
    await rowan.press('#Escape .charselect');
    await rowan.enterAs(rowan.player);
});
