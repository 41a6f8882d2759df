/*
 * Leads one player through the company of a pet, a homunculus and a mercenary, and checks after
 * the steps in the client what the practice server holds. The companions are called one after
 * another, and pet and homunculus stay while the mercenary comes and goes. The closing warp relies
 * on this: one of the two is dismissed on the way, and the client has to forget it while it keeps
 * the other.
 */
import { expect } from 'vitest';
import { monsters } from '../practice-server/subjects/battle/monsters';
import { fighters } from '../practice-server/subjects/companions/fighters';
import { pets } from '../practice-server/subjects/companions/pets';
import { distance, MAPS } from '../practice-server/world/maps';
import { story } from './helper/story';
import type { Visitor } from './helper/Visitor';

const APPLE = 512;
const BERRY_DRAUGHT = 501;

const agree = (visitor: Visitor) => visitor.press(visitor.page.locator('#WinPrompt .btn').first());

story('a pet is caught and evolves, a homunculus obeys and fights, a mercenary is dismissed', async (stage) => {
    const { world } = stage;
    const rowan = await stage.play('Rowan');
    const { page, player } = rowan;
    // Both apples have to be gone after the homunculus's meal, where the count is expected to be
    // 0.
    player.give(APPLE, 2);
    player.give(BERRY_DRAUGHT, 2);

    const wild = world.use(monsters).spawn({ cell: [47, 44] });
    await rowan.say('@tame');
    // The command makes the client ask for a target. A press on the monster before that would be
    // an ordinary click.
    await rowan.until(({ MouseState }) => MouseState.state === MouseState.MOUSE_STATE.USESKILL);
    await rowan.pressUnit(wild);
    await expect
        .poll(async () => {
            // Polling repeats the press for as long as the monster is in the world. Once it is
            // caught, the canvas goes away, and a further press would wait for it in vain.
            if (world.units.has(wild.id)) await rowan.press('#SlotMachine canvas'); // ignored before its sprite loads
            return player.inventory.countOf(9001);
        })
        .toBe(1);
    await page.locator('#SlotMachine canvas').waitFor({ state: 'detached' });
    await rowan.say('@hatch');
    await rowan.press('#ItemSelection .ok');
    await page.selectOption('#PetInformations .commands', 'feed');
    await agree(rowan);
    await expect.poll(() => stage.server.received(0x01a9).length).toBe(2); // the pet's emotion and its line
    await page.selectOption('#PetInformations .commands', { label: 'Evolution - Emberback' });
    await rowan.shoot('pet');
    await rowan.press('#PetEvolution .evolve');
    await expect.poll(() => world.use(pets).following.of(player)?.unit.name).toBe('Emberback');

    const mossling = world.use(fighters).callHomunculus(player).unit;
    await rowan.until(({ Session }) => Session.homunId);
    // Turns the map cell into a point on the page, which depends on the camera.
    const goal = await rowan.read(({ findCellPoint }) => findCellPoint(49, 43));
    await page.keyboard.down('Alt');
    await page.mouse.move(goal.x, goal.y);
    // The client works out the cell under the pointer in its own time. A click before that could
    // send the homunculus to the previous cell.
    await rowan.until(({ MouseState }) => MouseState.world.x === 49 && MouseState.world.y === 43);
    await page.mouse.click(goal.x, goal.y, { button: 'right' });
    // Alt has to stay down during the right click and must be released afterwards, or the later
    // keys would be pressed together with it.
    await page.keyboard.up('Alt');
    await expect.poll(() => mossling.cell).toEqual([49, 43]);

    await page.keyboard.press('Alt+r');
    await page.fill('#HomunInformations input', 'Moss');
    await page.keyboard.press('Enter');
    await rowan.press('#HomunInformations .feed');
    await agree(rowan);
    await expect.poll(() => [mossling.name, player.inventory.countOf(APPLE)]).toEqual(['Moss', 0]);

    const bram = world.use(fighters).hireMercenary(player).unit;
    await rowan.until(({ Session }) => Session.mercId);
    await page.keyboard.press('Alt+r');
    await page.keyboard.press('Control+r');
    // The time runs on while the window opens, so a half hour may already show as 29 minutes.
    await expect.poll(() => page.textContent('#MercenaryInformations .time')).toMatch(/0h (29|30)m/);
    await rowan.shoot('companions');
    await rowan.press('#MercenaryInformations .dismiss');
    await agree(rowan);
    await expect.poll(() => world.units.has(bram.id)).toBe(false);

    player.warp({ map: MAPS.orchard, cell: [24, 30] });
    world.use(pets).following.dismiss(player); // while its owner is on no map, so no packet tells of it
    await rowan.untilOnMap(MAPS.orchard);
    // Checks both at once: the client must drop the dismissed pet and still know the homunculus
    // after the change of map.
    await rowan.until(({ Session }) => Session.petId === 0 && Session.homunId !== 0);
    await rowan.walkTo([20, 30]);
    // Following means staying near, so a distance below 4 cells is enough.
    await expect.poll(() => distance(mossling.cell, player.cell)).toBeLessThan(4);
    // Few hit points keep the fight short. The player never presses the prey, so its death shows
    // that the homunculus fought.
    const prey = world.use(monsters).spawn({ map: MAPS.orchard, cell: [26, 31], maxHp: 10 });
    await page.keyboard.press('Alt+t');
    await expect.poll(() => prey.isDead).toBe(true);
});
