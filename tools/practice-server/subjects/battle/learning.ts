/*
 * Keeps which skill levels each player has learned and tells the client what can be learned next.
 * The skill table joins the sample game's data with the way each active skill works, and casting
 * looks skills and levels up here. `learn` checks a player's request and spends a point, while
 * `teach` does the raising itself and can be called without any cost. The whole list is sent
 * whenever a player is ready on a map.
 */
import { sampleSkills } from '../../../sample-game/content/sampleSkills';
import { type PacketWriter, packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';

/**
 * The client gets these numbers in every skill record, with 0 for a passive skill.
 */
export const AIM = { ENEMY: 1, PLACE: 2, SELF: 4, FRIEND: 16 } as const;

export interface Use {
    readonly aim: number;
    /** Damage, or healing for oneself and friends, for each level. */
    readonly power: number;
    readonly castMs: number;
    readonly cooldownMs: number;
}

/** How each active skill works. The other skills of the sample game are passive. */
const USES: Readonly<Partial<Record<string, Use>>> = {
    NV_FIRSTAID: { aim: AIM.SELF, power: 5, castMs: 0, cooldownMs: 3000 },
    SM_BASH: { aim: AIM.ENEMY, power: 14, castMs: 0, cooldownMs: 2000 },
    MG_FIREBOLT: { aim: AIM.ENEMY, power: 12, castMs: 1500, cooldownMs: 3000 },
    MG_THUNDERSTORM: { aim: AIM.PLACE, power: 10, castMs: 2000, cooldownMs: 6000 },
    AL_HEAL: { aim: AIM.FRIEND, power: 10, castMs: 500, cooldownMs: 2000 },
};
const FIRST_LEVELS = { NV_BASIC: 1, NV_FIRSTAID: 1 };

/**
 * Only the id, the key and the last entry of each row are used. A row without that last entry is a
 * skill of one level that costs no SP and needs no other skill.
 */
const SKILLS = sampleSkills.map(([id, key, , , , , { maxLevel = 1, sp = 0, range = 1, needs = {} } = {}]) => {
    return { id, key, maxLevel, sp, range, needs, use: USES[key] };
});
export type Skill = (typeof SKILLS)[number];

export const findSkill = (skillId: number): Skill | undefined => SKILLS.find(({ id }) => id === skillId);

/** The sample game's skills, and raising them with skill points. */
export const learning = subject((world) => {
    const learned = new Map<Player, Record<string, number>>();
    // Players without an entry share this one object, so it must never be changed in place;
    // `teach` makes a copy.
    const levelsOf = (player: Player): Record<string, number> => learned.get(player) ?? FIRST_LEVELS;
    const levelOf = (player: Player, key: string): number => levelsOf(player)[key] ?? 0;
    // A skill without needs is open to everybody, as `every` is true for an empty list.
    const isOpen = (player: Player, { needs }: Skill) =>
        Object.entries(needs).every(([key, level]) => levelOf(player, key) >= level);
    const canRaise = (player: Player, skill: Skill) =>
        isOpen(player, skill) && levelOf(player, skill.key) < skill.maxLevel;

    // Writes 15 bytes, which with the packet number make the 17 of a single update. The full list
    // repeats the same record.
    function writeSkill(w: PacketWriter, player: Player, skill: Skill): PacketWriter {
        const level = levelOf(player, skill.key);
        w.u16(skill.id).u32(skill.use?.aim ?? 0);
        return w
            .u16(level)
            .u16(skill.sp)
            .u16(skill.range)
            .u8(Number(canRaise(player, skill)))
            .u16(level);
    }

    /** Lists the skills that the player has learned or can learn. */
    const listKnown = (player: Player) => SKILLS.filter((skill) => levelOf(player, skill.key) || isOpen(player, skill));

    /** Raises a skill to a level without any cost, and sends the skills that can be learned now. */
    function teach(player: Player, key: string, level: number): void {
        // Has to be read before the new level is stored, or no skill would look newly opened
        // below.
        const known = listKnown(player);
        learned.set(player, { ...levelsOf(player), [key]: level });
        // Raising one skill can open others. Those are sent as additions, and the raised skill as
        // a change.
        for (const skill of listKnown(player)) {
            if (!known.includes(skill)) player.send(writeSkill(packet(0x0b31, 17), player, skill));
            else if (skill.key === key) player.send(writeSkill(packet(0x0b33, 17), player, skill));
        }
    }

    function learn(player: Player, skillId: number): void {
        const skill = findSkill(skillId);
        // A request for an unknown, closed or fully raised skill, or one without a point to spend,
        // changes nothing and gets no answer.
        if (!skill || player.skillPoints < 1 || !canRaise(player, skill)) return;
        teach(player, skill.key, levelOf(player, skill.key) + 1);
        player.set({ skillPoints: player.skillPoints - 1 });
    }

    world.ready.on((player) =>
        player.send(packet(0x0b32, -1).list(listKnown(player), (w, skill) => writeSkill(w, player, skill))),
    );

    return { teach, levelOf, requests: [[0x0112, 4, (player, r) => learn(player, r.u16())]] };
});
