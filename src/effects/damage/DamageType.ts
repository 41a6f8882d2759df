/** Kinds of floating numbers; a number may have several. */
export const DamageType = {
    HEAL: 1,
    MISS: 2,
    DAMAGE: 4,
    /** The target is a player character. `Damage` adds this kind by itself. */
    ENEMY: 8,
    /** The running total of an attack of many hits. */
    COMBO: 16,
    COMBO_FINAL: 32,
    SP: 64,
    CRIT: 128,
    LUCKY: 256,
    /** A hit at which the target doesn't flinch. */
    ENDURE: 512,
    /** A running total in the blue style. */
    COMBO_B: 1024,
} as const;
