/*
 * Tells clients their character's figures and changes those figures through rest, stat raises and
 * experience. On the latest client version, a finished map load brings the status block, the
 * attack range and the figures, a timer restores sitting players, and stat requests are answered;
 * older versions get a fixed list of figures and nothing more. gainExperience is exported for
 * other subjects and works without this one being set up. Stat points link the parts: a level adds
 * them and a raise spends them.
 */
import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import { FIGURES, type Figure, type Player } from '../../world/Player';
import { POSTURE } from '../../world/Unit';

/** Status points that it costs to raise a stat by one. */
const STAT_COST = 2;

const FIGURES_OF_OLD: readonly Figure[] = ['speed', 'maxHp', 'hp', 'maxSp', 'sp', 'level', 'jobLevel'];
const STATS = ['str', 'agi', 'vit', 'int', 'dex', 'luk'] as const;
const FIRST_STAT_ID = 13;
const HIGHEST_STAT = 99;
const REST_MS = 4000;
/**
 * The id tells the client which figure has grown, and limit names the player's field that caps the
 * gain.
 */
const RESTED = { hp: { id: 5, limit: 'maxHp', amount: 8 }, sp: { id: 7, limit: 'maxSp', amount: 3 } } as const;
const STAT_POINTS_A_LEVEL = 3;
const HP_A_LEVEL = 6;

function writeStatusBlock(player: Player) {
    const { str, agi, vit, int, dex, luk, level } = player;
    const w = packet(0x00bd, 44).u16(player.statPoints);
    w.list([str, agi, vit, int, dex, luk], (_, value) => w.u8(value).u8(STAT_COST));
    w.u16(player.attack)
        .u16(0)
        .u16(int * 2)
        .u16(int); // attack, then magic
    w.u16(0).u16(vit).u16(0).u16(int); // the two defences
    w.u16(level + dex)
        .u16(level + agi)
        .u16(1)
        .u16(luk); // hit, flee, dodge and critical
    return w.u16(600).u16(0); // attack speed
}

function rest(player: Player): void {
    for (const name of ['hp', 'sp'] as const) {
        const { id, limit, amount } = RESTED[name];
        // The gain stops at the limit: with 95 of 100 hp it is 5 rather than 8. A full figure
        // gives 0, so it is skipped and no packet goes out.
        const gain = Math.min(amount, player[limit] - player[name]);
        if (gain <= 0) continue;
        player[name] += gain;
        player.send(packet(0x0a27, 8).u16(id).u32(gain));
    }
}

function raiseStat(player: Player, id: number): void {
    // Ids run from 13 for str to 18 for luk. Another id finds undefined, and the request is then
    // answered as refused, with the value 0.
    const stat = STATS[id - FIRST_STAT_ID];
    const isRaised = stat !== undefined && player.statPoints >= STAT_COST && player[stat] < HIGHEST_STAT;
    if (isRaised) player.set({ [stat]: player[stat] + 1, statPoints: player.statPoints - STAT_COST });
    const answer = packet(0x00bc, 6).u16(id).u8(Number(isRaised));
    // Read after the set above, so a raise from 9 to 10 is answered with 10.
    player.send(answer.u8(isRaised ? player[stat] : 0));
}

/** Adds experience, with the levels that it brings. */
export function gainExperience(player: Player, base: number, job: number, isFromQuest = false): void {
    const showEffect = (id: number) => player.sendAround(packet(0x019b, 10).u32(player.id).u32(id));
    for (const [i, amount] of [base, job].entries()) {
        const notice = packet(0x0acc, 18).u32(player.id).u64(amount);
        if (amount > 0) player.send(notice.u16(i + 1).u16(Number(isFromQuest)));
    }
    let [exp, jobExp] = [player.exp + base, player.jobExp + job];
    // A large gain may bring several levels at once. Each pass adds 3 stat points and 6 to maxHp,
    // and the experience left over is stored only after both loops.
    for (; exp >= player.nextExp; exp -= player.nextExp) {
        const maxHp = player.maxHp + HP_A_LEVEL;
        player.set({ level: player.level + 1, statPoints: player.statPoints + STAT_POINTS_A_LEVEL, maxHp });
        // A dead character gets the level and its points, but its hp and sp stay as they are.
        if (!player.isDead) player.set({ hp: maxHp, sp: player.maxSp });
        showEffect(0);
    }
    for (; jobExp >= player.nextJobExp; jobExp -= player.nextJobExp) {
        player.set({ jobLevel: player.jobLevel + 1, skillPoints: player.skillPoints + 1 });
        showEffect(1);
    }
    player.set({ exp, jobExp });
}

/** A character's figures: told after each map load, and restored while it sits. */
export const status = subject((world) => {
    if (!world.isLatest) {
        world.ready.on((player) => player.sendFigures(...FIGURES_OF_OLD));
        return {};
    }
    world.ready.on((player) => {
        player.send(writeStatusBlock(player), packet(0x013a, 4).u16(player.attackRange));
        // The client knows its levels from the character list. If the server sent them again, it would take them for
        // new ones.
        player.sendFigures(...(Object.keys(FIGURES) as Figure[]).filter((name) => !/level$/i.test(name)));
    });
    // Resting depends on the posture at the moment of the tick, so sitting down just before one
    // brings the first gain early.
    world.every(REST_MS, () => {
        for (const player of world.playersOnline) if (player.posture === POSTURE.SITTING) rest(player);
    });
    return { requests: [[0x00bb, 5, (player, r) => raiseStat(player, r.u16())]] };
});
