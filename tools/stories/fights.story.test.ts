/*
 * Follows one player's body through walking, being hit, changing shape, casting, dying and
 * reviving. The practice server causes each change, and the story waits until the page's own
 * entity shows the matching action before it causes the next. The order matters: every part starts
 * from the state in which the last one left the player.
 */
import { expect } from 'vitest';
import { EFST_IDs } from '../../src/db/tables/skills/EFST_IDs';
import type { ActionTable } from '../../src/entities/entityTypes';
import { packet } from '../practice-server/PacketWriter';
import { strike } from '../practice-server/subjects/battle/fighting';
import { monsters } from '../practice-server/subjects/battle/monsters';
import { story } from './helper/story';

const THISTLEBACK = 1002;
const EMBER_DART = 19;

story('a blow on the way does not end the attack, and a dead player stays dead whatever comes', async (stage) => {
    const { world } = stage;
    const rowan = await stage.play('Rowan', { graphics: { quality: 100 } });
    const { player } = rowan;
    const setStatus = (name: keyof typeof EFST_IDs, state: number, value = 0) => {
        // The fields fill the declared 25 bytes: 2 for the packet's number, 2 + 4 + 1 here and
        // four times 4 below. State 1 starts a status, and 0 ends it.
        const status = packet(0x043f, 25).u16(EFST_IDs[name]).u32(player.id).u8(state);
        player.send(status.u32(9999).u32(value).u32(0).u32(0));
    };
    const untilIn = (action: keyof ActionTable) =>
        rowan.until(({ getPlayer }, name) => {
            const entity = getPlayer();
            // The number is looked up in the entity's own table, because it changes with the
            // shape: DIE is 4 as this monster and 8 as a player.
            return entity?.action === entity?.ACTION[name];
        }, action);

    const foe = world.use(monsters).spawn({ cell: [44, 46], attack: 1 });
    // The prey stands eight columns away from the foe, so that there is a walk during which the
    // foe can strike.
    const prey = world.use(monsters).spawn({ cell: [52, 44], maxHp: 400 });
    await rowan.pressUnit(prey);
    await untilIn('WALK');
    strike(foe, player);
    await untilIn('HURT');
    // The prey was pressed only once, before the blow. Its loss of health shows that the attack
    // went on by itself.
    await expect.poll(() => prey.hp).toBeLessThan(prey.maxHp);
    world.remove(prey);

    // A player in a monster's shape must not fall dead after a hit: READYFIGHT has the number of a monster's DIE.
    setStatus('MONSTER_TRANSFORM', 1, THISTLEBACK);
    await rowan.until(({ getPlayer }) => getPlayer()?.ACTION.DIE === 4);
    await untilIn('IDLE');
    strike(foe, player);
    await untilIn('HURT');
    await untilIn('IDLE');
    await rowan.shoot('fights-shape');
    setStatus('MONSTER_TRANSFORM', 0);
    await rowan.until(({ getPlayer }) => getPlayer()?.ACTION.DIE === 8);

    const cast = packet(0x07fb, 25).u32(player.id).u32(player.id).u16(0).u16(0).u16(EMBER_DART);
    player.send(cast.u32(0).u32(60_000).u8(0));
    await untilIn('SKILL');
    await rowan.shoot('fights-cast');
    // This packet breaks off the cast, and the player has to leave the casting pose.
    player.send(packet(0x01b9, 6).u32(player.id));
    await untilIn('IDLE');
    await rowan.shoot('fights-cast-broken');

    player.hurt(9999);
    await rowan.page.locator('#Escape .savepoint').waitFor();
    // Ending a status can change the pose, so four of them are ended on the dead player, and none
    // may raise the body.
    for (const name of ['TRUESIGHT', 'STORMKICK_READY', 'TRICKDEAD', 'SU_STOOP'] as const) setStatus(name, 0);
    await rowan.say('Help');
    // The line is sent after the status packets, so its arrival shows that the page had time to
    // handle them before the check.
    await rowan.page.getByText('Rowan : Help').first().waitFor({ state: 'attached' });
    expect(await rowan.read(({ getPlayer }) => getPlayer()?.isDead())).toBe(true);
    await rowan.shoot('fights-corpse');
    player.revive();
    await untilIn('IDLE');
});
