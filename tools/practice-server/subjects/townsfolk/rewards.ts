/*
 * Tracks kills, achievements and attendance in one `Standing` for each player and reports them to
 * the client. Kills and the `ready` event lead to `tellProgress`, which records achievements that
 * are newly met and then sends the reputation. Claims and titles depend on what was recorded
 * there. Attendance shares the standing but follows its own path, from a request to a single gift.
 */
import { type PacketWriter, packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import { MAPS } from '../../world/maps';
import { Player } from '../../world/Player';
import { UNIT_TYPE } from '../../world/Unit';
import { describeName } from '../presence/names';

const DRAUGHT = 501;
const APPLE = 512;
const POINTS_A_RANK = 20;
const ATTENDANCE = { asked: 5, opened: 7 };

interface Standing {
    kills: number;
    hasAttended: boolean;
    /** The achievements that were reached, by id. */
    readonly achieved: Map<number, { readonly at: number; isClaimed: boolean }>;
}

interface Achievement {
    readonly id: number;
    readonly score: number;
    readonly item?: number;
    readonly title?: number;
    isMet(standing: Standing, player: Player): boolean;
}

/**
 * `tellProgress` tests these in order. An entry without `item` can still be claimed but gives
 * nothing, and one without `title` unlocks none.
 */
const ACHIEVEMENTS: readonly Achievement[] = [
    { id: 200_001, score: 10, item: DRAUGHT, title: 1001, isMet: ({ kills }) => kills >= 1 },
    { id: 200_101, score: 20, item: DRAUGHT, isMet: ({ kills }) => kills >= 10 },
    { id: 200_102, score: 10, isMet: (_, { map }) => map === MAPS.orchard },
];

function writeAchieved(w: PacketWriter, { achieved }: Standing, onlyId?: number): PacketWriter {
    const points = ACHIEVEMENTS.reduce((sum, { id, score }) => sum + (achieved.has(id) ? score : 0), 0);
    // With 30 points the rank is 1, with 10 of 20 points towards the next.
    w.u32(points)
        .u16(Math.floor(points / POINTS_A_RANK))
        .u32(points % POINTS_A_RANK, POINTS_A_RANK);
    for (const [id, { at, isClaimed }] of achieved) {
        // Without `onlyId` the id is compared with itself, so all entries are written. The points
        // above count every achievement in both cases.
        if (id === (onlyId ?? id)) w.u32(id).u8(1).zeros(40).u32(at).u8(Number(isClaimed));
    }
    return w;
}

/** Describes the player's reputation. Each kill raises it with the mill and lowers it with the thistlebacks. */
const describeRepute = ({ kills }: Standing) =>
    packet(0x0b8d, -1)
        .u8(1)
        .u64(1)
        .u64(1250 + kills * 50)
        .u64(3)
        .i32(-300 - kills * 100)
        .i32(-1);

const describeAttendance = ({ hasAttended }: Standing) =>
    packet(0x0ae2, 7)
        .u8(ATTENDANCE.opened)
        .u32(hasAttended ? 11 : 0);

/** Achievements and their titles, reputation, and the first day of an attendance event. */
export const rewards = subject((world) => {
    const standings = new Map<Player, Standing>();

    function standingOf(player: Player): Standing {
        const standing = standings.get(player) ?? { kills: 0, hasAttended: false, achieved: new Map() };
        // Stores a new standing at once, so that later calls get the same object and changes to it
        // last.
        standings.set(player, standing);
        return standing;
    }

    function tellProgress(player: Player): void {
        const standing = standingOf(player);
        for (const { id, isMet } of ACHIEVEMENTS) {
            if (standing.achieved.has(id) || !isMet(standing, player)) continue;
            // Must come before the packet is written, which takes both the entry and the new total
            // of points from `achieved`.
            standing.achieved.set(id, { at: Math.floor(Date.now() / 1000), isClaimed: false });
            player.send(writeAchieved(packet(0x0a24, 66), standing, id));
        }
        player.send(describeRepute(standing));
    }

    function claim(player: Player, achievementId: number): void {
        const entry = standingOf(player).achieved.get(achievementId);
        const item = ACHIEVEMENTS.find(({ id }) => id === achievementId)?.item;
        // True just for an achievement that was reached and not yet claimed. One that was not
        // reached has no entry, and undefined is not false, so it is refused like a second claim.
        const isDue = entry?.isClaimed === false;
        if (isDue) entry.isClaimed = true;
        if (isDue && item) player.give(item, 1);
        player.send(packet(0x0a26, 7).u8(Number(!isDue)).u32(achievementId));
    }

    function wear(player: Player, titleId: number): void {
        const { achieved } = standingOf(player);
        // Title 0 needs no achievement. Title 1001 needs 200_001, which takes one kill.
        const isEarned = titleId === 0 || ACHIEVEMENTS.some(({ id, title }) => title === titleId && achieved.has(id));
        player.send(packet(0x0a2f, 7).u8(Number(!isEarned)).u32(titleId));
        if (!isEarned) return;
        player.label.titleId = titleId;
        player.sendAround(describeName(player));
    }

    function attend(player: Player): void {
        const standing = standingOf(player);
        // A second request gives no apple, as the flag is set after the first.
        if (!standing.hasAttended) player.give(APPLE, 1);
        standing.hasAttended = true;
    }

    // Without this packet, the client says on arrival that there is no event.
    world.entered.on((player) => player.send(describeAttendance(standingOf(player))));

    world.ready.on((player) => {
        const standing = standingOf(player);
        // Goes out before `tellProgress`, so the list holds what was reached earlier, and anything
        // met just now follows in a packet of its own.
        player.send(writeAchieved(packet(0x0a23, -1).u32(standing.achieved.size), standing));
        tellProgress(player);
    });

    world.died.on((unit, killer) => {
        if (unit.type !== UNIT_TYPE.MONSTER || !(killer instanceof Player)) return;
        // Counted before the conditions are tested, so the tenth kill itself reaches 200_101.
        standingOf(killer).kills++;
        tellProgress(killer);
    });

    return {
        requests: [
            [0x0a25, 6, (player, r) => claim(player, r.u32())],
            [0x0a2e, 6, (player, r) => wear(player, r.u32())],
            [
                0x0a68,
                3,
                (player, r) => r.u8() === ATTENDANCE.asked && player.send(describeAttendance(standingOf(player))),
            ],
            [0x0aef, 2, attend],
        ],
    };
});
