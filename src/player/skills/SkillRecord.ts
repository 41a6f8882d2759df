/** The bits of a skill's type: what it can be aimed at. */
export const SkillTargets = {
    ENEMY: 1,
    PLACE: 2,
    SELF: 4,
    FRIEND: 16,
    TRAP: 32,
    /** Skills for which the player chooses a target: enemy, place, friend or trap. */
    TARGET: 51,
    PET: 64,
    HOMUN: 128,
} as const;

/** A skill as the map server sends it. The skill book keeps this object and changes it in place. */
export interface SkillRecord {
    readonly SKID: number;
    /** Bits of `SkillTargets`; 0 for a passive skill. */
    type: number;
    /** 0 while the skill is not learned. */
    level: number;
    spcost: number;
    attackRange: number;
    /** Whether the player can raise the skill by a level now. */
    upgradable: number | boolean;
    /** The level at which to use the skill, chosen with the arrows beside it. */
    selectedLevel?: number;
    /** The level to use while the player is choosing the skill's target. */
    useLevel?: number;
}

/** An update of a skill. Older packets don't repeat its type. */
export type SkillUpdate = Omit<SkillRecord, 'type'> & { type?: number };
