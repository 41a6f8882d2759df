/*
 * Fights for players who ask for it by command. A start command stores a run for the player, and a
 * timer goes over the runs every 900 ms, looks for the nearest monster and strikes it or walks
 * towards it. A run lasts until the player stops it, dies or leaves. The skill choices sit in a
 * second map, which feeds the list told to the client and has no part in the fighting.
 */
import { sampleSkills } from '../../../sample-game/content/sampleSkills';
import { subject } from '../../Subject';
import { distance, findWay } from '../../world/maps';
import type { Player } from '../../world/Player';
import { POSTURE, UNIT_TYPE, type Unit } from '../../world/Unit';
import { strike } from '../battle/fighting';
import { AIM, findSkill, learning } from '../battle/learning';

const BLOW_MS = 900;
const START = /^start (\d+) (\d+) (semi|auto)$/;
const SWITCH = /^skill [23] (\d+) (on|off)$/;
/** The targets that tell attack skills (group 2) from buffs (group 3). */
const GROUPS = { 2: AIM.ENEMY | AIM.PLACE, 3: AIM.SELF | AIM.FRIEND };

interface Run {
    /** The monster's class; 0 means all monsters. */
    readonly job: number;
    /**
     * Measured from the player's current cell at each search, so the searched area moves along
     * with the player.
     */
    readonly radius: number;
    /**
     * False for the semi mode, which strikes what is in reach and never walks.
     */
    readonly mayWalk: boolean;
}

function findPrey(player: Player, { job, radius }: Run): Unit | undefined {
    const gap = (unit: Unit) => distance(player.cell, unit.cell);
    // For equal distances, the stable sort keeps the order of world.units. If no monster fits, the
    // index gives undefined.
    return [...player.world.units.values()]
        .filter((unit) => unit.type === UNIT_TYPE.MONSTER && unit.map === player.map && gap(unit) <= radius)
        .filter((unit) => job === 0 || unit.job === job)
        .sort((a, b) => gap(a) - gap(b))[0];
}

function fight(player: Player, run: Run): void {
    const prey = findPrey(player, run);
    // A player who walks, sits or is off the map skips this beat but keeps the run, which goes on
    // at a later one.
    if (!prey || !player.isOnMap || player.isWalking || player.posture !== POSTURE.STANDING) return;
    // With an attackRange of 1, a monster at distance 2 is still struck. Beyond that, the goal is
    // the last cell but one of the way found; a way with fewer than two cells has none, and the
    // player's own cell is used.
    if (distance(player.cell, prey.cell) <= player.attackRange + 1) strike(player, prey);
    else if (run.mayWalk) player.walkTo(findWay(player.map, player.cell, prey.cell).at(-2) ?? player.cell);
}

/** Fights for a player, with plain blows: the choice of skills is only kept. */
export const autoBattle = subject((world) => {
    const runs = new Map<Player, Run>();
    const chosenSkills = new Map<Player, Set<number>>();

    function tellSkills(player: Player): void {
        for (const [group, aims] of Object.entries(GROUPS)) {
            // An empty array makes flatMap drop the skill: one with level 0, or one whose aim
            // shares no bit with the group. Skill 28 at level 3, switched on, would become 28:3:1.
            const entries = sampleSkills.flatMap(([id, key]) => {
                const level = world.use(learning).levelOf(player, key);
                const isOn = chosenSkills.get(player)?.has(id) ?? false;
                return level && (findSkill(id)?.use?.aim ?? 0) & aims ? `${id}:${level}:${Number(isOn)}` : [];
            });
            player.tell(`HVLAutoSkills|${group}|${entries.join(',')}`);
        }
        player.tell('HVLAutoSkills|end');
    }

    function switchSkill(player: Player, [, id, state]: string[]): void {
        const chosen = chosenSkills.get(player) ?? new Set();
        chosenSkills.set(player, chosen);
        if (state === 'on') chosen.add(Number(id));
        else chosen.delete(Number(id));
        tellSkills(player);
    }

    function start(player: Player, [, job, radius, mode]: string[]): void {
        if (player.isDead) {
            player.tell('AUTO BATTLE could not start here. Check the server restriction message.');
            return;
        }
        const run = { job: Number(job), radius: Number(radius), mayWalk: mode === 'auto' };
        // There is one run per player, so a second start replaces the first.
        runs.set(player, run);
        player.tell(
            `${run.mayWalk ? 'Auto-Battle' : 'Semi-Auto'} target: ${findPrey(player, run)?.name ?? 'none yet'}`,
        );
    }

    function stop(player: Player): void {
        runs.delete(player);
        player.tell('Auto-Battle stopped.');
    }

    function obey(player: Player, words: string): void {
        const [started, switched] = [START.exec(words), SWITCH.exec(words)];
        if (started) start(player, started);
        else if (switched) switchSkill(player, switched);
        else if (words === 'skills') tellSkills(player);
        else if (words === 'stop') stop(player);
        else player.tell('Auto-Battle knows start, stop, skills and skill.');
    }

    world.every(BLOW_MS, () => {
        for (const [player, run] of runs) {
            // stop deletes from the map that is being looped over. A Map allows this, and the
            // other runs are still visited.
            if (player.isDead) stop(player);
            else fight(player, run);
        }
    });
    world.left.on((player) => runs.delete(player));

    return { runs, commands: { '@hvlcombat': obey } };
});
