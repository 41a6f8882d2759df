/*
 * Shows spells, songs, weather and skill effects in the client and waits for proof that each was
 * drawn. Most effects are not cast but sent as packets by the practice server, which makes them
 * repeatable and independent of what the player has learned. The proof is either a higher number
 * of active effects or the names of files in the client's cache. The first story keeps lasting
 * effects through a lost context and two warps. The second goes through many short ones, and
 * starts each only when the map has become quiet.
 */
import { expect } from 'vitest';
import { SKID } from '../../src/db/tables/skills/SKID';
import { type Cell, packet } from '../practice-server/PacketWriter';
import { effects } from '../practice-server/subjects/battle/effects';
import { learning } from '../practice-server/subjects/battle/learning';
import { monsters } from '../practice-server/subjects/battle/monsters';
import { PASSAGES } from '../practice-server/subjects/presence/passages';
import { MAPS } from '../practice-server/world/maps';
import type { Unit } from '../practice-server/world/Unit';
import { story } from './helper/story';
import type { Visitor } from './helper/Visitor';

const SKILL = { FROST_DIVER: 15, EMBER_DART: 19, CLOUDBURST: 21, MEND: 28, STONE_FIELD: 91 };
const GROUND = {
    PORTAL: 128,
    SANCTUARY: 131,
    ICE_WALL: 141,
    LULLABY: 158,
    ANKLE_SNARE: 145,
    LAND_MINE: 147,
    FIRE_WALL: 127,
    POOL: 187,
};
const EFFECT = { SNOW: 162, HEAL: 312, LEVEL_UP: 371, REFINED: 154, NOT_REFINED: 155, AWARD: 68, POTION: 204 };
const HAT = { FIREFLIES: 1, GLOW: 2 };
/**
 * Must outlast the waits and the picture, because the cast is ended by a packet and not by its
 * time.
 */
const LONG_CAST_MS = 15_000;
/** The most effects that a map has by itself. */
const QUIET_MAP = 8;

const countEffects = (visitor: Visitor) => visitor.read(({ EffectManager }) => EffectManager.mobileStats().active);

/** Waits for more effects than `before`. It also notices those with the app's own pictures, which load no files. */
const untilSeen = (visitor: Visitor, before = QUIET_MAP) =>
    visitor.until(({ EffectManager }, least) => EffectManager.mobileStats().active > least, before);

/**
 * Waits until an effect was drawn. It requests its files when it is first drawn, and the cache still lists them
 * afterwards.
 */
const untilDrawn = (visitor: Visitor, ...files: string[]) =>
    visitor.until(
        ({ MemoryManager }, names) => names.every((name) => MemoryManager.search(new RegExp(name)).length),
        files,
    );

/** Begins a cast that lasts long enough to be looked at. */
function beginLongCast(caster: Unit, skillId: number, element: number, targetId: number, [x, y]: Cell): void {
    // The fields fill the stated 29 bytes: 2 for the packet's id, 8 for the two units, 6 for cell
    // and skill, 8 for element and time, then 1 and 4. A changed field needs a changed length. A
    // `targetId` of 0 leaves just the cell as the target.
    const w = packet(0x0b1a, 29).u32(caster.id, targetId).u16(x, y, skillId);
    caster.sendAround(w.u32(element, LONG_CAST_MS).u8(0).u32(0));
}

function strike(caster: Unit, skillId: number, target: Unit): void {
    // Again the length must fit: 2 + 2 + 12 + 12 + 4 + 1 = 33 bytes. The damage is only told to
    // the clients, and the target loses no hit points on the server through this packet.
    const w = packet(0x01de, 33).u16(skillId).u32(caster.id, target.id, caster.world.tick);
    caster.sendAround(w.i32(400, 300, 7).u16(1, 1).u8(6));
}

story('spells, songs and weather are seen, and outlast a warp and a lost context', async (stage) => {
    const { world } = stage;
    const { layGroundUnit, setSpheres, toggleHat, show } = world.use(effects);
    const rowan = await stage.play('Rowan');
    const { player } = rowan;
    const monster = world.use(monsters).spawn({ cell: [50, 46], maxHp: 5000 });

    /** Repeats an action until its effect was seen, because the effect is short. */
    async function watch(name: string, everyMs: number, act: () => void, untilSeen: () => Promise<unknown>) {
        act();
        const stop = world.every(everyMs, act);
        await untilSeen();
        await rowan.shoot(`effects-${name}`);
        stop();
    }

    // Real casts, which the server answers.
    for (const key of ['AL_HEAL', 'MG_FIREBOLT']) world.use(learning).teach(player, key, 1);
    player.set({ hp: 40 });
    await rowan.until(({ EntityManager }, id) => Boolean(EntityManager.get(id)), monster.id);
    const cast = (skillId: number, { id }: Unit) =>
        rowan.read(({ skillRequests }, [skill, target]) => skillRequests.useOnTarget(skill, 1, target), [skillId, id]);
    // Counted with the map already shown, so the mending has to add to what is there. The `heal`
    // step below measures against the same number.
    const before = await countEffects(rowan);
    await cast(SKILL.MEND, player);
    await untilSeen(rowan, before);
    await expect.poll(() => player.hp).toBeGreaterThan(40);
    await cast(SKILL.EMBER_DART, monster);
    await untilDrawn(rowan, 'lockon128', 'ring_yellow', 'ember.str');
    world.remove(monster); // the monster must not strike back
    const bystander = world.use(monsters).spawn({ cell: [50, 44] });

    await watch(
        'heal',
        600,
        () => show(player, EFFECT.HEAL),
        () => untilSeen(rowan, before),
    );

    // The blue ring shows the arrival of another player, so it is not loaded before.
    expect(await rowan.read(({ MemoryManager }) => MemoryManager.search(/ring_blue/))).toEqual([]);
    const hazel = await stage.play('Hazel', { screen: 'phone' });
    // The cache keeps the name, so it does not matter if the ring has already faded.
    await untilDrawn(rowan, 'ring_blue');
    await hazel.page.close();

    await watch(
        'ice',
        200,
        () => strike(player, SKILL.FROST_DIVER, bystander),
        () => untilDrawn(rowan, 'ice.tga'),
    );
    const raiseStones = () =>
        player.sendAround(packet(0x0117, 18).u16(SKILL.STONE_FIELD).u32(player.id).u16(1, 48, 41).u32(0));
    await watch('stones', 900, raiseStones, async () => {
        // The quake is brief and is waited for first. The file stays listed and can be looked up
        // afterwards.
        await rowan.until(({ Camera }) => Camera.quakes.length > 0);
        await untilDrawn(rowan, 'stone.bmp');
    });

    // Only the map's own effects are left.
    await expect.poll(() => countEffects(rowan)).toBeLessThanOrEqual(QUIET_MAP);
    beginLongCast(player, SKILL.CLOUDBURST, 1, 0, [48, 42]);
    await untilDrawn(rowan, 'magic_target');
    await rowan.until(({ getPlayer }) => (getPlayer()?.cast.percent ?? 0) > 0.2);
    await rowan.shoot('effects-area');
    // Ends the cast early, and the bar above the player has to disappear with it.
    player.sendAround(packet(0x01b9, 6).u32(player.id));
    await rowan.until(({ getPlayer }) => !getPlayer()?.cast.display);

    // Each call lays one unit and returns the function that removes it. For each of three columns
    // there are one wall, three cells of song and one of sanctuary, which makes 15, and the portal
    // is the sixteenth.
    const takeAway = [0, 1, 2].flatMap((i) => [
        layGroundUnit(player, GROUND.ICE_WALL, [47 + i, 48]),
        ...[40, 41, 42].map((y) => layGroundUnit(player, GROUND.LULLABY, [47 + i, y])),
        layGroundUnit(player, GROUND.SANCTUARY, [42 + i, 40]),
    ]);
    takeAway.push(layGroundUnit(player, GROUND.PORTAL, [41, 43]));
    setSpheres(player, 5);
    toggleHat(player, HAT.FIREFLIES);
    toggleHat(player, HAT.GLOW);
    show(player, EFFECT.SNOW);
    await untilDrawn(rowan, 'zz.bmp', 'thunder_center', 'gold.str', 'pikapika2', 'ef_snow.act');
    await rowan.until(({ SnowWeather }) => Boolean(SnowWeather.isActive()));
    await rowan.walkTo([44, 46]);
    await rowan.shoot('effects-grounds');
    show(player, EFFECT.SNOW, 0);
    // Snow that is told to stop may still be falling out. An end that has been set counts, and so
    // does snow that is already gone, for which the 1 stands.
    await rowan.until(({ SnowWeather }) => (SnowWeather.isActive()?.endTick ?? 1) > 0);

    await rowan.loseContext();
    await rowan.untilOnMap();
    await rowan.walkTo([43, 45]);
    await rowan.shoot('effects-restored');
    // The ground units, spheres and hats were laid before the context was lost, and nobody has
    // sent them again. More than 30 effects show that the client has rebuilt them.
    expect(await countEffects(rowan)).toBeGreaterThan(30);
    for (const remove of takeAway) remove();
    // Not 0, because the hats and the map's own effects stay.
    await expect.poll(() => countEffects(rowan)).toBeLessThan(10);

    // Used after both warps, as each new map has to show the two hats again without a new
    // `toggleHat`.
    const untilHatsAreOn = () => rowan.until(({ getPlayer }) => getPlayer()?.hatEffects.ids.length === 2);
    player.warp({ map: MAPS.meadow, cell: [34, 49] });
    await untilDrawn(rowan, 'waterfall11');
    await rowan.untilOnMap();
    await untilHatsAreOn();
    await rowan.walkTo([33, 50]);
    await rowan.shoot('effects-waterfall');

    player.warp(PASSAGES.toOrchard.to);
    await rowan.untilOnMap(MAPS.orchard);
    await untilHatsAreOn();
    await rowan.walkTo([25, 34]);
    await rowan.shoot('effects-passage');
});

/** Skills for all kinds of looks: missiles, falling, rising, spreading and striking ones, help and harm. */
const BLOWS = [
    SKID.AC_DOUBLE,
    SKID.MG_FIREBALL,
    SKID.MG_LIGHTNINGBOLT,
    SKID.WZ_METEOR,
    SKID.WZ_FROSTNOVA,
    SKID.KN_PIERCE,
    SKID.NPC_BLOODDRAIN,
];
/**
 * These are announced by a packet that carries no damage, with the player as both source and
 * target.
 */
const FAVOURS = [
    SKID.PR_GLORIA,
    SKID.AL_INCAGI,
    SKID.AL_DECAGI,
    SKID.KN_TWOHANDQUICKEN,
    SKID.BD_LULLABY,
    SKID.RG_STRIPWEAPON,
];

story('a blow, a favour, a trap and a potion are seen, and end in time', async (stage) => {
    const { world } = stage;
    const { layGroundUnit, show } = world.use(effects);
    const rowan = await stage.play('Rowan', { screen: 'phoneSideways', graphics: { quality: 100 } });
    const { player } = rowan;
    // The monster and the traps are placed relative to the player, so they are in view wherever
    // the player starts.
    const [x, y] = player.cell;
    const monster = world.use(monsters).spawn({ cell: [x + 3, y] });
    await rowan.until(({ EntityManager }, id) => Boolean(EntityManager.get(id)), monster.id);

    async function see(name: string, act: () => void): Promise<void> {
        // Effects of the step before must have ended, or they would be taken for the new one. With
        // at most 8 before and more than 8 after, the rise belongs to this step. The wait also
        // proves that each effect ends in time.
        await expect.poll(() => countEffects(rowan)).toBeLessThanOrEqual(QUIET_MAP);
        act();
        // Replaces the bare timeout by a message that names the effect, as the loops below run
        // many of them through this line.
        await untilSeen(rowan).catch(() => expect.unreachable(`${name} was not seen`));
        await rowan.shoot(`effects-seen-${name}`);
    }
    for (const skill of BLOWS) await see(`blow-${skill}`, () => strike(player, skill, monster));
    for (const skill of FAVOURS) {
        const w = () => packet(0x09cb, 17).u16(skill).i32(1).u32(player.id, player.id).u8(1);
        await see(`favour-${skill}`, () => player.sendAround(w()));
    }
    for (const effect of [EFFECT.LEVEL_UP, EFFECT.REFINED, EFFECT.NOT_REFINED, EFFECT.AWARD, EFFECT.POTION]) {
        await see(`effect-${effect}`, () => show(player, effect));
    }
    // Filled inside the callback, because `see` lays the traps only after the map is quiet. With
    // the player at x = 10 and y = 20, they lie at x 9 to 12 and y 22.
    let removals: (() => void)[] = [];
    await see('traps', () => {
        removals = [GROUND.ANKLE_SNARE, GROUND.LAND_MINE, GROUND.FIRE_WALL, GROUND.POOL].map((type, i) =>
            layGroundUnit(player, type, [x - 1 + i, y + 2]),
        );
    });
    for (const remove of removals) remove();
    // The last step has no successor to wait for quiet, so the end of the traps is checked here.
    await expect.poll(() => countEffects(rowan)).toBeLessThanOrEqual(QUIET_MAP);
});
