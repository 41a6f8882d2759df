/*
 * Checks how 3D models are loaded, animated and freed in the page: a box monster, a guild flag
 * with an emblem and a guardian, next to a model whose data is broken. Rowan's page is prepared
 * with the broken file before it enters the game, and the guild is founded before the flag is
 * raised. The box and flag are drawn, drawn again after the graphics context is lost, and followed
 * through damage and death. At the end a warp must free the flag's graphics objects, while a new
 * box and flag appear on the next map.
 */
import { expect } from 'vitest';
import { castle } from '../practice-server/subjects/battle/castle';
import { monsters } from '../practice-server/subjects/battle/monsters';
import { PASSAGES } from '../practice-server/subjects/presence/passages';
import { guilds, showMembership } from '../practice-server/subjects/social/guilds';
import { Guild } from '../practice-server/world/Guild';
import type { Unit } from '../practice-server/world/Unit';
import { Canvas, colour } from '../sample-game/art/Canvas';
import { writeBmp } from '../sample-game/writers/writeBmp';
import { story } from './helper/story';
import type { Visitor } from './helper/Visitor';

const EMPERIUM = 1288;
const GUARDIAN = 'data/model/3dmob/kguardian90_7.gr2';
const TABLET = { width: 960, height: 640, hasTouch: true };
const SLOT = { DEAD: 3, DAMAGE: 4 };

/**
 * Must run before the page loads its asset index. The real index is fetched and one entry is
 * pointed at a file that holds plain text, so the other models still load as usual.
 */
async function shipBrokenEmperium({ page }: Visitor): Promise<void> {
    await page.context().route('**/broken.bin', (route) => route.fulfill({ body: 'no model at all' }));
    await page.context().route('**/asset-index.json', async (route) => {
        const index = await (await route.fetch()).json();
        await route.fulfill({ json: { ...index, 'data/model/3dmob/empelium90_0.gr2': 'broken.bin' } });
    });
}

function foundGuild({ player }: Visitor): void {
    const guild = new Guild(player.world.takeId(), 'Millers');
    // Rows 0 to 15 are red and rows 16 to 23 are cream, with a yellow disc of radius 5 around (8,
    // 8).
    const sunrise = new Canvas(24, 24).fill((_, y) => colour(y < 16 ? 'b02a30' : 'f4ecd8'));
    sunrise.disc(8, 8, 5, colour('ffd040'));
    Object.assign(guild, { emblem: new Blob([writeBmp(sunrise)], { type: 'image/bmp' }), emblemVersion: 1 });
    player.world.use(guilds).all.add(guild);
    guild.admit(player);
    showMembership(player, guild);
}

/**
 * A screen rectangle on both models shows that they were drawn. The emblem is asked of the current
 * graphics context as well, because a texture from a lost context no longer counts as one.
 */
const untilDrawn = (visitor: Visitor, box: Unit, flag: Unit) =>
    visitor.until(
        ({ EntityManager, GraphicsDevice: { gl } }, ids) => {
            const [boxModel, flagModel] = ids.map((id) => EntityManager.get(id)?.gr2Model);
            const emblem = flagModel?.emblem.texture;
            return Boolean(boxModel?.screenRect && flagModel?.screenRect && emblem && gl?.isTexture(emblem));
        },
        [box.id, flag.id],
    );

story('a box, a flag and a guardian stand as models, and a broken one as a sprite', async (stage) => {
    const { world } = stage;
    const { placeBox, raiseFlag } = world.use(castle);
    // Set before the player enters, so that the box and flag are placed around this spot.
    world.player('Rowan').cell = [47, 48];
    const rowan = await stage.visit({ screen: TABLET });
    await shipBrokenEmperium(rowan);
    await rowan.play(world.player('Rowan'));
    const { player, page } = rowan;
    foundGuild(rowan);
    let [box, flag] = [placeBox(player), raiseFlag(player)];
    await rowan.read(
        ({ GR2ModelRenderer }, path) => void GR2ModelRenderer.spawn(path, { pos: [51, 50], dir: 1 }),
        GUARDIAN,
    );

    // The list and its listener must be in place before the broken monsters appear, or the message
    // could be missed.
    const complaints: string[] = [];
    stage.tolerate(/decode failed.*empelium/i);
    page.on('console', (line) => line.text().includes('[GR2ModelRenderer]') && complaints.push(line.text()));
    const broken = [45, 46].map((x) => world.use(monsters).spawn({ job: EMPERIUM, cell: [x, 46] }));
    await rowan.until(
        ({ EntityManager }, ids) => ids.every((id) => EntityManager.get(id)?.files.body.spr?.includes('radere')),
        broken.map(({ id }) => id),
    );
    // Two monsters share the broken model, but a single message is expected, so the failed file
    // must not be reported once per monster.
    expect(complaints).toEqual([expect.stringContaining('decode failed')]);
    await untilDrawn(rowan, box, flag);
    await rowan.shoot('models-standing');

    await rowan.loseContext();
    await rowan.untilOnMap();
    await untilDrawn(rowan, box, flag);

    // The monster is a box that opens when it dies. It would soon be taken away, so the page keeps it longer.
    const watched = await page.evaluateHandle((id) => storyGame.EntityManager.get(id), box.id);
    // Waits until the wanted animation has run for at least the given time. While it polls, it
    // also puts off the removal of a dead entity, so the wait is part of what keeps the box in
    // sight.
    const untilShown = (slot: number, seconds: number) =>
        page.waitForFunction(
            ([entity, wanted, time]) => {
                if (entity?.remove_tick) entity.remove_delay = 600_000;
                return entity?.gr2Model?.actor.animIndex === wanted && entity.gr2Model.actor.t >= time;
            },
            [watched, slot, seconds] as const,
        );
    // Enough hit points to survive the first blows, so that the damage animation can be seen
    // before the box dies.
    box.hp = box.maxHp = 5000;
    await rowan.pressUnit(box);
    await untilShown(SLOT.DAMAGE, 0);
    // Started without awaiting it, so that the polling already runs when the box dies and can put
    // off its removal in time.
    const opened = untilShown(SLOT.DEAD, 0.8);
    box.hp = 1; // the attacks continue
    await opened;
    await rowan.read(
        ({ MapScene }) => void Object.assign(MapScene.fog, { use: true, exist: true, near: 50, far: 170 }),
    );
    await rowan.shoot('models-opened-in-fog');
    // Asked again after the picture, to show that the box still stood in its opened state while
    // the fog was on.
    await untilShown(SLOT.DEAD, 0.8);

    // Collects the emblem texture and, for each part of the flag's model, its vertex array and its
    // texture. Holding them keeps them from being garbage collected, so a later count of 0 means
    // that they were really deleted.
    const held = await page.evaluateHandle((id) => {
        const instance = storyGame.EntityManager.get(id)?.gr2Model;
        return [instance?.emblem.texture, ...(instance?.model.submeshes ?? []).flatMap(({ vao, tex }) => [vao, tex])];
    }, flag.id);
    const countAlive = () =>
        held.evaluate((objects) => {
            const { gl } = storyGame.GraphicsDevice;
            // A missing object becomes null, for which the context answers false, so it is not
            // counted as alive.
            return objects.filter((o) => (o instanceof WebGLTexture ? gl?.isTexture(o) : gl?.isVertexArray(o ?? null)))
                .length;
        });
    // One emblem plus two objects for each of two parts: 1 + 2 × 2 = 5.
    expect(await countAlive()).toBe(5);
    // The box has died and may have left the world by itself, so each unit is looked up before it
    // is removed.
    for (const unit of [box, flag]) if (world.units.has(unit.id)) world.remove(unit);
    const place = PASSAGES.toOrchard.to;
    player.warp(place);
    await rowan.untilOnMap(place.map);
    [box, flag] = [placeBox(player), raiseFlag(player)];
    await untilDrawn(rowan, box, flag);
    expect(await countAlive()).toBe(0);
});
