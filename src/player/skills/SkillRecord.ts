/** The bits of a skill's type: what it can be aimed at. */
export const SkillTargets = {
    ENEMY: 1,
    PLACE: 2,
    SELF: 4,
    FRIEND: 16,
    TRAP: 32,
    /** Enemy, place, friend or trap: the player has to choose. */
    TARGET: 51,
    PET: 64,
    HOMUN: 128,
} as const;

/** A skill as the map server tells it. Its list keeps the object and changes it in place. */
export interface SkillRecord {
    readonly SKID: number;
    /** Bits of `SkillTargets`; 0 for a passive skill. */
    type: number;
    /** 0 while it is not learned. */
    level: number;
    spcost: number;
    attackRange: number;
    /** It can be raised by a level now. */
    upgradable: number | boolean;
    /** Chosen with the level arrows. */
    selectedLevel?: number;
    /** Of the use in progress. */
    useLevel?: number;
}

/** The older updates don't repeat the type. */
export type SkillUpdate = Omit<SkillRecord, 'type'> & { type?: number };
