import { randomInt } from 'node:crypto';
import type { Cell } from '../../PacketWriter';
import { subject } from '../../Subject';
import { createItem } from '../../world/items';
import { distance, findWay, isFree, MAPS } from '../../world/maps';
import { Player } from '../../world/Player';
import { UNIT_TYPE, type Unit, type UnitSettings } from '../../world/Unit';
import { gainExperience } from '../presence/status';
import { strike } from './fighting';
import { loot } from './loot';

const THINK_MS = 200;
const BLOW_MS = 1600;
const RESPAWN_MS = 10_000;
/** A wild monster without a foe sets out for a stroll once in this many times that it thinks. */
const STROLL_ODDS = 25;
const STROLL_CELLS = 4;
const CHASE_CELLS = 12;

const THISTLEBACK = { name: 'Thistleback', job: 1002, level: 3, maxHp: 36, attack: 4, speed: 300 };

interface MonsterSettings extends Partial<UnitSettings> {
    /** The ids of the items that the monster leaves. It always leaves all of them. */
    readonly drops?: readonly number[];
    readonly exp?: number;
    /** Whether the monster strolls around its first cell and is replaced after its death. */
    readonly isWild?: boolean;
}

const WILDLIFE: readonly MonsterSettings[] = [
    { cell: [50, 38] },
    { cell: [38, 32] },
    { cell: [56, 47] },
    { cell: [36, 52], drops: [909, 501, 1201] },
    { map: MAPS.orchard, cell: [20, 30] },
    { map: MAPS.orchard, cell: [30, 32], name: 'Old Thistleback', level: 12, maxHp: 150, attack: 18, exp: 80 },
];

interface Mind {
    readonly settings: MonsterSettings;
    readonly home: Cell;
    foe?: Unit;
    nextBlowAt: number;
}

function fight(monster: Unit, mind: Mind, foe: Unit): void {
    const { world, map, cell } = monster;
    const gap = distance(cell, foe.cell);
    if (foe.isDead || world.units.get(foe.id) !== foe || foe.map !== map || gap > CHASE_CELLS) mind.foe = undefined;
    else if (gap > 1) {
        const beside = monster.isWalking ? undefined : findWay(map, cell, foe.cell).at(-2);
        if (beside) monster.walkTo(beside);
    } else if (world.tick >= mind.nextBlowAt && monster.attack > 0) {
        mind.nextBlowAt = world.tick + BLOW_MS;
        monster.halt();
        strike(monster, foe);
    }
}

function stroll(monster: Unit, [x, y]: Cell): void {
    const stray = () => randomInt(-STROLL_CELLS, STROLL_CELLS + 1);
    const goal: Cell = [x + stray(), y + stray()];
    if (isFree(monster.map, goal)) monster.walkTo(goal);
}

/** Monsters stroll, fight back, and leave loot and experience. */
export const monsters = subject((world) => {
    const minds = new Map<Unit, Mind>();

    /** A thistleback that stands still until it is hurt, unless the settings say otherwise. */
    function spawn(settings: MonsterSettings = {}): Unit {
        const monster = world.spawn({ ...THISTLEBACK, type: UNIT_TYPE.MONSTER, ...settings });
        minds.set(monster, { settings, home: monster.cell, nextBlowAt: 0 });
        return monster;
    }

    world.every(THINK_MS, () => {
        for (const [monster, mind] of minds) {
            if (!world.units.has(monster.id)) minds.delete(monster);
            else if (mind.foe) fight(monster, mind, mind.foe);
            else if (mind.settings.isWild && randomInt(STROLL_ODDS) === 0) stroll(monster, mind.home);
        }
    });

    world.hurt.on((unit, attacker) => {
        const mind = minds.get(unit);
        if (!mind || mind.foe) return;
        mind.foe = attacker;
        unit.halt();
    });

    world.died.on((unit, killer) => {
        const settings = minds.get(unit)?.settings;
        if (!settings) return;
        const { drops = [909], exp = 30, isWild } = settings;
        for (const id of drops) world.use(loot).drop(createItem(id), unit);
        if (killer instanceof Player) gainExperience(killer, exp, Math.floor(exp / 2));
        if (isWild) world.after(RESPAWN_MS, () => spawn(settings));
    });

    if (world.settings.wildlife) for (const settings of WILDLIFE) spawn({ ...settings, isWild: true });

    return { spawn };
});
