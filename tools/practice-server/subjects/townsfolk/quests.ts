/*
 * Gives each player a quest log at the first `ready` event and keeps it in `logs`. Kills raise the
 * hunt counts in it, and requests switch its quests on and off. Each change is sent to the player
 * at once, while the whole log goes out at every `ready`.
 */
import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import { Player } from '../../world/Player';

const THISTLEBACK = 1002;
const DAY_SECONDS = 86_400;

interface Quest {
    readonly id: number;
    isActive: boolean;
    readonly endsAt?: number;
    readonly hunt?: { count: number; readonly goal: number };
}

/**
 * A function, so that players do not share counters and the end of 7005 lies a day after the log's
 * creation. Times are in seconds.
 */
const createLog = (): Quest[] => [
    { id: 7001, isActive: true, hunt: { count: 0, goal: 5 } },
    { id: 7002, isActive: true, hunt: { count: 0, goal: 1 } },
    { id: 7003, isActive: false },
    { id: 7004, isActive: false, hunt: { count: 0, goal: 20 } },
    { id: 7005, isActive: true, endsAt: Math.floor(Date.now() / 1000) + DAY_SECONDS },
];

function describeLog(log: readonly Quest[]) {
    const w = packet(0x0aff, -1).u32(log.length);
    for (const { id, isActive, endsAt = 0, hunt } of log) {
        w.u32(id)
            .u8(Number(isActive))
            .u32(0, endsAt)
            .u16(hunt ? 1 : 0);
        if (hunt) w.u32(id, 0, 0, THISTLEBACK).u16(0, 0, hunt.count, hunt.goal).text('Thistleback', 24);
    }
    return w;
}

/** Five quests, which every player has. A hunt has the id of its quest, and counts while that quest is active. */
export const quests = subject((world) => {
    const logs = new Map<Player, Quest[]>();
    // Before the first `ready` there is no log, so kills and requests find an empty one and change
    // nothing.
    const logOf = (player: Player) => logs.get(player) ?? [];

    world.ready.on((player) => {
        if (!logs.has(player)) logs.set(player, createLog());
        player.send(describeLog(logOf(player)));
    });

    world.died.on((unit, killer) => {
        if (unit.job !== THISTLEBACK || !(killer instanceof Player)) return;
        for (const { id, isActive, hunt } of logOf(killer)) {
            // One kill can advance several hunts: the first raises both 7001 and 7002. After that
            // 7002 is at its goal of 1 and is passed over.
            if (!isActive || !hunt || hunt.count === hunt.goal) continue;
            hunt.count++;
            killer.send(packet(0x0afe, -1).u16(1).u32(id, id, 0).u16(hunt.goal, hunt.count));
        }
    });

    function activate(player: Player, questId: number, active: number): void {
        const quest = logOf(player).find(({ id }) => id === questId);
        if (!quest) return;
        // The hunt count is left alone, so a quest switched on again resumes where it stopped.
        quest.isActive = active !== 0;
        player.send(packet(0x02b7, 7).u32(questId).u8(Number(quest.isActive)));
    }

    return { requests: [[0x02b6, 7, (player, r) => activate(player, r.u32(), r.u8())]] };
});
